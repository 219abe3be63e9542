using System.Collections.Concurrent;
using System.Diagnostics;
using Npgsql;
using Varnolo.Match.Duels;
using Varnolo.Online;
using Varnolo.Online.Cloud;
using Varnolo.Online.Cloud.Backend;
using Varnolo.Online.Cloud.Remote;
using Varnolo.Online.Referee;
using Varnolo.Server;
using Varnolo.Tests.Online;

namespace Bench;

/// <summary>
/// Thousands of players at two servers with one PostgreSQL: how soon a move reaches the opponent, what happens when a server
/// dies and when the database starts anew, and how long a leaderboard takes.
/// </summary>
static class OnlineBench
{
    private const int SecondsBetweenMoves = 5, SecondsToMeasure = 30, Cards = 100_000;

    private static readonly TimeSpan SearchPatience = TimeSpan.FromSeconds(10);

    private sealed record Seat(RemoteLine Line, OnlinePlayer Player)
    {
        public ConcurrentDictionary<int, DuelAction> Accepted { get; } = [];
        public ConcurrentDictionary<int, DuelAction> Seen { get; } = [];
        public long LastNews, LastConnected;
    }

    private static readonly ConcurrentDictionary<(string Match, int Number), long> Sent = [];
    private static readonly ConcurrentBag<double> Delays = [];
    private static readonly double[] Shares = [.5, .9, .99, 1];
    private static int _moves;

    public static async Task Serve(string database, int port)
    {
        await using var server = await CloudServer.Start(new([$"http://127.0.0.1:{port}"], database));
        await server.WaitForEnd();
    }

    public static async Task<int> Run(int players)
    {
        if (TestPostgres.Create() is not { } database)
        {
            Console.WriteLine("PostgreSQL is not installed");
            return 1;
        }
        ThreadPool.SetMinThreads(64, 64);
        await MeasureLeaderboard(database);
        int[] ports = [5171, 5172];
        var servers = Array.ConvertAll(ports, port => StartServer(database, port));
        try
        {
            var seats = await SitDown(players, ports);
            Console.WriteLine($"{players} players sit at their boards");

            await Measure("all is well", seats);
            servers[0].Kill();
            var faults = await Recover("a server was killed", seats);
            await Measure("one server is left", seats);
            TestPostgres.Restart();
            faults += await Recover("the database has started anew", seats);
            faults += await Check(database, seats);
            return faults == 0 ? 0 : 1;
        }
        finally
        {
            foreach (var server in servers)
                if (!server.HasExited) server.Kill();
        }
    }

    /// <summary>What it says is shown here. If nobody read that, it would stand still sooner or later.</summary>
    private static Process StartServer(string database, int port)
    {
        var server = GameProcess.Start("online-server", database, $"{port}");
        server.OutputDataReceived += (_, line) => Console.Write(line.Data == null ? "" : $"{port}: {line.Data}\n");
        server.BeginOutputReadLine();
        return server;
    }

    private static async Task<Seat[]> SitDown(int players, int[] ports)
    {
        var seats = new Seat[players];
        // Not all at once: also in life they come one after the other.
        await Parallel.ForAsync(0, players, new ParallelOptions { MaxDegreeOfParallelism = 32 }, async (i, cancellation) =>
        {
            var line = new RemoteLine([new($"http://127.0.0.1:{ports[i % 2]}"), new($"http://127.0.0.1:{ports[(i + 1) % 2]}")], AccountKey.Create(), new());
            while (!line.IsConnected)
            {
                try
                {
                    await line.Connect(cancellation);
                }
                catch (CloudException)
                {
                    // The servers are still starting, or busy.
                }
            }
            var name = $"player{i}";
            Seat seat = null!;
            line.OnConnected += () => seat.LastConnected = Stopwatch.GetTimestamp();
            seat = new(line, new(new RemoteDocuments(line), new RemoteFunctions(line), name, i)
            {
                Pace = () => TimeSpan.FromSeconds(SecondsBetweenMoves * 2 * Random.Shared.NextDouble()),
                OnSend = (number, _) => Sent.TryAdd((seat.Player.Terms!.MatchId, number), Stopwatch.GetTimestamp()),
                OnAccepted = (number, action) => seat.Accepted[number] = action,
                OnAction = (number, action) =>
                {
                    if (!seat.Seen.TryAdd(number, action)) return;
                    seat.LastNews = Stopwatch.GetTimestamp();
                    if (action.Player == name || !Sent.TryGetValue((seat.Player.Terms!.MatchId, number), out var sent)) return;
                    Interlocked.Increment(ref _moves);
                    Delays.Add(Stopwatch.GetElapsedTime(sent).TotalMilliseconds);
                },
            });
            seats[i] = seat;
            await seat.Player.Play(await FindMatch(seat.Player));
        });
        return seats;
    }

    /// <summary>On a busy machine a line may break; then the player searches once more.</summary>
    private static async Task<string> FindMatch(OnlinePlayer player)
    {
        var match = player.WaitForMatch();
        while (!match.IsCompleted)
        {
            try
            {
                await player.Enter();
                break;
            }
            catch (CloudException exception) when (exception.Code == CloudError.Unavailable)
            {
                // Perhaps the last word has arrived all the same.
                await Task.WhenAny(match, Task.Delay(SearchPatience));
            }
        }
        return await match;
    }

    private static async Task Measure(string when, Seat[] seats)
    {
        Delays.Clear();
        _moves = 0;
        await Task.Delay(TimeSpan.FromSeconds(SecondsToMeasure));
        var sorted = Delays.Order().DefaultIfEmpty(double.NaN).ToArray();
        var delays = string.Join(", ", Shares.Select(share => $"{share:P0} within {sorted[(int)((sorted.Length - 1) * share)]:F0} ms"));
        Console.WriteLine($"While {when}: {_moves / (double)SecondsToMeasure:F0} moves a second reach the opponent, {delays}; {seats.Count(static seat => seat.Player.Result.IsCompleted) / 2} matches are over");
    }

    /// <returns>How many matches stand still.</returns>
    private static async Task<int> Recover(string what, Seat[] seats)
    {
        var start = Stopwatch.GetTimestamp();
        await Task.Delay(TimeSpan.FromSeconds(SecondsBetweenMoves * 6));
        var broken = seats.Where(seat => seat.LastConnected > start).Select(seat => Stopwatch.GetElapsedTime(start, seat.LastConnected).TotalSeconds)
            .Order().DefaultIfEmpty().ToArray();
        var waits = string.Join(", ", Shares.Select(share => $"{share:P0} after {broken[(int)((broken.Length - 1) * share)]:F1} s"));
        Console.WriteLine($"After {what}: {seats.Count(seat => seat.LastConnected > start)} lines were broken and stand again, {waits}; {seats.Count(static seat => !seat.Line.IsConnected)} do not");
        var still = seats.Count(seat => !seat.Player.Result.IsCompleted && seat.LastNews < start) / 2;
        if (still > 0) Console.WriteLine($"{still} matches stand still");
        return still;
    }

    /// <summary>Compares what players were told with what the database holds.</summary>
    private static async Task<int> Check(string database, Seat[] seats)
    {
        using var cloud = new PostgresDatabase(database);
        var faults = 0;
        foreach (var seat in seats)
        {
            // The matches go on meanwhile.
            var known = seat.Accepted.Concat(seat.Seen).ToList();
            var record = (await cloud.Run(session => new DocumentTable(session).Find(new(DuelDocument.Record(seat.Player.Terms!.MatchId)))))
                .Select(static entry => DuelDocument.TryReadAction(entry, out var number, out var action)
                    ? (number, action)
                    : throw new InvalidOperationException($"{entry.Id} is no action"))
                .ToDictionary();
            if (record.Count > 0 && record.Keys.Max() != record.Count - 1) faults++;
            faults += known.Count(move => !record.TryGetValue(move.Key, out var kept) || kept != move.Value && kept.Kind != DuelActionKind.Left);
        }
        Console.WriteLine($"{seats.Sum(static seat => seat.Accepted.Count)} moves were confirmed, {faults} of them are lost or doubled");
        return faults;
    }

    private static async Task MeasureLeaderboard(string database)
    {
        using var cloud = new PostgresDatabase(database);
        await cloud.Run(session => session.Execute("""
            INSERT INTO cards (player, card, country, trophies, version)
            SELECT 'card' || i, '{"Name":"Somebody","CountryName":"Land"}', 'Land', (i * 7919) % 2000, 1 FROM generate_series(1, $0) i
            """, Cards));
        // PostgreSQL does that by itself, up to a minute later.
        await using (var connection = new NpgsqlConnection(database))
        {
            await connection.OpenAsync();
            await using var command = new NpgsqlCommand("VACUUM ANALYZE cards", connection);
            await command.ExecuteNonQueryAsync();
        }
        var saves = new DocumentQuery(CloudPath.Of(FirestoreConstants.UserSavesCollectionName));
        var times = new List<double>();
        // Each of the database's connections is slow at first, which happens once in a server's life.
        for (var i = 0; i < 200; i++)
        {
            var start = Stopwatch.GetTimestamp();
            await cloud.Run(session =>
            {
                var cards = new CardTable(session);
                return cards.Find(saves.OrderByDescending("multiplayerProfile.Trophies").Take(50), static card => card).Count
                    + cards.Count(saves.Where("multiplayerProfile.Trophies", Comparison.Greater, 1000));
            });
            times.Add(Stopwatch.GetElapsedTime(start).TotalMilliseconds);
        }
        Console.WriteLine($"The first 50 of {Cards} players and one's own place: {times.Order().ElementAt(times.Count / 2):F1} ms");
        await cloud.Run(static session => session.Execute("DELETE FROM cards"));
    }
}
