/*
 * Prints how long leaderboard queries take, then starts two servers on one database and several
 * crowd processes, whose output lines arrive as CrowdNews. Record files the news in the shared
 * dictionaries, and the measuring methods read those while more news keeps coming. Run waits until
 * the players are in matches, measures a calm period, kills a server, measures again, restarts the
 * database, and finally compares the reported moves with the stored ones. The recoveries and the
 * comparison return faults, which decide the exit code.
 */
using System.Collections.Concurrent;
using System.Diagnostics;
using Npgsql;
using Varnolo.Match.Duels;
using Varnolo.Online;
using Varnolo.Online.Cloud;
using Varnolo.Online.Cloud.Backend;
using Varnolo.Online.Referee;
using Varnolo.Server;
using Varnolo.Tests.Online;

namespace Bench;

/// <summary>
/// Simulates thousands of players on two servers with one PostgreSQL database. Measures how soon a move reaches the opponent, what happens when a server dies
/// or the database restarts, and how long a leaderboard takes.
/// </summary>
static class OnlineBench
{
    private const int SecondsToMeasure = 30, Cards = 100_000;

    /// <summary>
    /// The number of processes that simulate players. With ten thousand connections in
    /// a single process, that process would be the bottleneck instead of the servers.
    /// </summary>
    private const int Crowds = 4;

    /// <summary>
    /// Record writes to it on the threads that read the processes' output while the measurements
    /// read it, hence the concurrent dictionaries.
    /// </summary>
    private sealed class PlayerRecord
    {
        public string Match { get; set; } = "";
        public bool IsOver { get; set; }
        public bool IsAway { get; set; }
        public long LastConnected { get; set; }
        public ConcurrentDictionary<int, DuelAction> Accepted { get; } = [];
        /// <summary>
        /// Holds the opponent's actions as well as the player's own, so Measure has to tell them
        /// apart by the action's player.
        /// </summary>
        public ConcurrentDictionary<int, (DuelAction Action, long Time)> Seen { get; } = [];
    }

    private static readonly ConcurrentDictionary<string, PlayerRecord> Players = [];
    /// <summary>
    /// When each action was first sent. Both players of a match share one numbering, so the
    /// receiver's match and the action's number are enough to find the sender's time.
    /// </summary>
    private static readonly ConcurrentDictionary<(string Match, int Number), long> Sent = [];
    private static readonly double[] Percentiles = [.5, .9, .99, 1];

    public static async Task<int> Run(int players)
    {
        if (TestPostgres.Create() is not { } database)
        {
            Console.WriteLine("PostgreSQL is not installed");
            return 1;
        }
        // This runs before the servers start, so that their load doesn't distort the times.
        await MeasureLeaderboard(database);
        string[] ports = ["5171", "5172"];
        var processes = ports.Select(port =>
            Listen(GameProcess.StartOther("Varnolo.Server", "--at", $"http://127.0.0.1:{port}", "--database", database), static _ => { })).ToList();
        try
        {
            // The ranges adjoin even if the players can't be divided evenly: 10 players become 0
            // to 2, 2 to 5, 5 to 7 and 7 to 10, each without its end.
            for (var crowd = 0; crowd < Crowds; crowd++)
                processes.Add(Listen(
                    GameProcess.Start(["online-players", $"{players * crowd / Crowds}", $"{players * (crowd + 1) / Crowds}", .. ports]),
                    static line => Record(OnlineCrowd.Read(line))));
            while (Players.Values.Count(static player => player.Match != "") < players) await Task.Delay(100);
            Console.WriteLine($"{players} players are in a match");

            await Measure("both servers are running");
            // The servers come first in the list, so this is the one on port 5171.
            processes[0].Kill();
            var faults = await MeasureRecovery("a server was killed");
            await Measure("only one server is running");
            TestPostgres.Restart();
            faults += await MeasureRecovery("the database was restarted");
            faults += await CompareWithDatabase(database);
            return faults == 0 ? 0 : 1;
        }
        finally
        {
            foreach (var process in processes)
                if (!process.HasExited) process.Kill();
        }
    }

    /// <param name="onLine">
    /// Called with each line of the process's output. If nothing read the output, the process would block at some point.
    /// </param>
    private static Process Listen(Process process, Action<string> onLine)
    {
        process.OutputDataReceived += (_, line) =>
        {
            // The data is null once, when the output ends.
            if (line.Data != null) onLine(line.Data);
        };
        process.BeginOutputReadLine();
        return process;
    }

    private static void Record(CrowdNews news)
    {
        var playerRecord = Players.GetOrAdd(news.Player, static _ => new());
        switch (news.Kind)
        {
            case CrowdNewsKind.Joined: playerRecord.Match = news.Match; break;
            // Keep the first time if an action is sent again, so that the delay includes the
            // failed attempts.
            case CrowdNewsKind.Sent: Sent.TryAdd((news.Match, news.Number), news.Time); break;
            case CrowdNewsKind.Accepted: playerRecord.Accepted[news.Number] = news.Action!; break;
            case CrowdNewsKind.Seen: playerRecord.Seen.TryAdd(news.Number, (news.Action!, news.Time)); break;
            case CrowdNewsKind.Over: playerRecord.IsOver = true; break;
            case CrowdNewsKind.Lost: playerRecord.IsAway = true; break;
            case CrowdNewsKind.Connected:
                playerRecord.IsAway = false;
                playerRecord.LastConnected = news.Time;
                break;
        }
    }

    private static async Task Measure(string situation)
    {
        var start = Stopwatch.GetTimestamp();
        await Task.Delay(TimeSpan.FromSeconds(SecondsToMeasure));
        // Count only moves of the opponent that arrived during this period. A move without a known
        // sending time yields 0 and is left out. Without any moves, the single NaN keeps the
        // percentiles from indexing an empty array.
        var delays = (
            from player in Players
            from seen in player.Value.Seen
            where seen.Value.Time > start && seen.Value.Action.Player != player.Key
            let sent = Sent.GetValueOrDefault((player.Value.Match, seen.Key))
            where sent != 0
            select Stopwatch.GetElapsedTime(sent, seen.Value.Time).TotalMilliseconds).Order().DefaultIfEmpty(double.NaN).ToArray();
        // Of 1000 sorted delays, a share of .99 picks index 989, and a share of 1 picks the last,
        // which is the longest.
        var percentiles = string.Join(", ", Percentiles.Select(share => $"{share:P0} within {delays[(int)((delays.Length - 1) * share)]:F0} ms"));
        Console.WriteLine(
            $"While {situation}: {delays.Length / (double)SecondsToMeasure:F0} moves a second reach the opponent, {percentiles}; "
            + $"{Players.Values.Count(static player => player.IsOver) / 2} matches are over");
    }

    /// <returns>The number of matches that have stalled.</returns>
    private static async Task<int> MeasureRecovery(string disruption)
    {
        var start = Stopwatch.GetTimestamp();
        // Six average pauses between moves give the players time to reconnect and then to move, so
        // a match without any action by then counts as stalled.
        await Task.Delay(TimeSpan.FromSeconds(OnlineCrowd.SecondsBetweenMoves * 6));
        // A player who reconnected several times counts once, with the last time.
        var recoveryTimes = Players.Values.Where(player => player.LastConnected > start)
            .Select(playerRecord => Stopwatch.GetElapsedTime(start, playerRecord.LastConnected).TotalSeconds)
            .Order().DefaultIfEmpty().ToArray();
        var percentiles = string.Join(", ", Percentiles.Select(share => $"{share:P0} after {recoveryTimes[(int)((recoveryTimes.Length - 1) * share)]:F1} s"));
        Console.WriteLine(
            $"After {disruption}: {Players.Values.Count(player => player.LastConnected > start)} connections were lost and restored, {percentiles}; "
            + $"{Players.Values.Count(static player => player.IsAway)} were not restored");
        // A match has stalled if it isn't over and its players have seen nothing since the
        // disruption. Both of its players are counted, hence the division by two.
        var stalled = Players.Values.Count(player => !player.IsOver && player.Seen.Values.All(seen => seen.Time < start)) / 2;
        if (stalled > 0) Console.WriteLine($"{stalled} matches have stalled");
        return stalled;
    }

    /// <summary>Compares the moves that players were told about with those in the database, and returns the number of differences.</summary>
    private static async Task<int> CompareWithDatabase(string database)
    {
        using var cloud = new PostgresDatabase(database);
        var faults = 0;
        foreach (var playerRecord in Players.Values)
        {
            // Copy the reported moves before reading the database, because the matches continue in the meantime.
            (int Number, DuelAction Action)[] reported =
            [
                .. playerRecord.Accepted.Select(static accepted => (accepted.Key, accepted.Value)),
                .. playerRecord.Seen.Select(static seen => (seen.Key, seen.Value.Action)),
            ];
            var storedActions = await ReadActions(cloud, playerRecord.Match);
            // The numbers start at 0 and are unique, so the highest must be one less than their
            // count. With 0, 1 and 3, the highest is 3 instead of 2, so an action is missing.
            var hasGaps = storedActions.Count > 0 && storedActions.Keys.Max() != storedActions.Count - 1;
            if (hasGaps) faults++;
            foreach (var (number, action) in reported)
            {
                // A stored action of the kind Left is accepted in place of whatever was reported
                // under its number.
                var isStored = storedActions.TryGetValue(number, out var stored) && (stored == action || stored.Kind == DuelActionKind.Left);
                if (!isStored) faults++;
            }
        }
        Console.WriteLine($"{Players.Values.Sum(static player => player.Accepted.Count)} moves were confirmed; {faults} of them were lost or duplicated");
        return faults;
    }

    /// <summary>Returns the recorded actions of a match by their numbers.</summary>
    private static async Task<Dictionary<int, DuelAction>> ReadActions(PostgresDatabase cloud, string match)
    {
        var entries = await cloud.Run(session => new DocumentTable(session).Find(new(DuelDocument.GetRecordPath(match))));
        var actions = new Dictionary<int, DuelAction>();
        foreach (var entry in entries)
        {
            if (!DuelDocument.TryReadAction(entry, out var number, out var action)) throw new InvalidOperationException($"{entry.Id} is not an action");
            // Add throws if two entries have the same number, so a duplicate ends the benchmark
            // instead of hiding another action.
            actions.Add(number, action);
        }
        return actions;
    }

    private static async Task MeasureLeaderboard(string database)
    {
        using var cloud = new PostgresDatabase(database);
        // 7919 and 2000 have no common divisor, so the trophies run through all values from 0 to
        // 1999 in a scattered order. With 100,000 cards, each value occurs 50 times, and 49,950
        // cards have more than 1000 trophies.
        await cloud.Run(session => session.Execute("""
            INSERT INTO cards (player, card, country, trophies, version)
            SELECT 'card' || i, '{"Name":"Somebody","CountryName":"Land"}', 'Land', (i * 7919) % 2000, 1 FROM generate_series(1, $0) i
            """, Cards));
        // Vacuum the table now, because PostgreSQL may take up to a minute to do it by itself.
        await using (var connection = new NpgsqlConnection(database))
        {
            await connection.OpenAsync();
            // PostgreSQL refuses VACUUM inside a transaction, so it runs as a single command on
            // its own connection. ANALYZE also updates the statistics by which queries are
            // planned.
            await using var command = new NpgsqlCommand("VACUUM ANALYZE cards", connection);
            await command.ExecuteNonQueryAsync();
        }
        var saves = new DocumentQuery(CloudPath.Of(FirestoreConstants.UserSavesCollectionName));
        var times = new List<double>();
        // Repeat the query, because the first ones on every database connection are slow. That only happens once in a server's life.
        for (var i = 0; i < 200; i++)
        {
            var start = Stopwatch.GetTimestamp();
            // Both queries count as one measurement: the top 50, and the number of players above
            // 1000 trophies, which gives the rank of a player who has that many.
            await cloud.Run(session =>
            {
                var cards = new CardTable(session);
                return cards.Find(saves.OrderByDescending("multiplayerProfile.Trophies").Take(50), static card => card).Count
                    + cards.Count(saves.Where("multiplayerProfile.Trophies", Comparison.Greater, 1000));
            });
            times.Add(Stopwatch.GetElapsedTime(start).TotalMilliseconds);
        }
        Console.WriteLine($"The first 50 of {Cards} players and the player's own rank: {times.Order().ElementAt(times.Count / 2):F1} ms");
        // Empty the table, so that the servers don't start with these cards.
        await cloud.Run(static session => session.Execute("DELETE FROM cards"));
    }
}
