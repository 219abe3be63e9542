using System.Diagnostics;
using Newtonsoft.Json;
using Varnolo.Match.Duels;
using Varnolo.Online.Cloud;
using Varnolo.Online.Cloud.Remote;
using Varnolo.Tests.Online;

namespace Bench;

enum CrowdNewsKind { Connected, Lost, Joined, Sent, Accepted, Seen, Over }

/// <summary>Something that happened to a simulated player.</summary>
/// <param name="Time">A timestamp that can be compared between all processes on the machine.</param>
sealed record CrowdNews(CrowdNewsKind Kind, string Player, long Time, string Match = "", int Number = 0, DuelAction? Action = null);

/// <summary>Simulates several thousand players in a separate process, which prints everything that happens to them.</summary>
static class OnlineCrowd
{
    public const int SecondsBetweenMoves = 5;

    private static readonly TimeSpan SearchTimeout = TimeSpan.FromSeconds(10);

    public static CrowdNews Read(string line) => JsonConvert.DeserializeObject<CrowdNews>(line)!;

    /// <summary>Plays until the parent process has ended.</summary>
    public static async Task Play(int first, int end, string[] ports)
    {
        ThreadPool.SetMinThreads(16, 16);
        var connections = new ServerConnection[end - first];
        // Don't connect all players at once, because real players don't arrive at the same moment either.
        await Parallel.ForAsync(first, end, new ParallelOptions { MaxDegreeOfParallelism = 8 }, async (i, cancellation) =>
            connections[i - first] = await JoinMatch($"player{i}", i, [.. ports.Skip(i % ports.Length), .. ports.Take(i % ports.Length)], cancellation));

        var parentExit = Console.In.ReadToEndAsync();
        var wereConnected = new bool[connections.Length];
        while (await Task.WhenAny(parentExit, Task.Delay(1000)) != parentExit)
            for (var i = 0; i < connections.Length; i++)
            {
                if (wereConnected[i] && !connections[i].IsConnected) Print(new(CrowdNewsKind.Lost, $"player{first + i}", Stopwatch.GetTimestamp()));
                wereConnected[i] = connections[i].IsConnected;
            }
    }

    private static async Task<ServerConnection> JoinMatch(string name, int seed, IEnumerable<string> ports, CancellationToken cancellation)
    {
        OnlinePlayer? player = null;
        var connection = new ServerConnection([.. ports.Select(static port => new Uri($"http://127.0.0.1:{port}"))], AccountKey.Create(), new());
        connection.OnConnected += () => Report(CrowdNewsKind.Connected);
        while (!connection.IsConnected)
        {
            try
            {
                await connection.Connect(cancellation);
            }
            catch (CloudException)
            {
                // Try again. The servers are busy or still starting.
            }
        }
        player = new(new RemoteDocuments(connection), new RemoteFunctions(connection), name, seed)
        {
            Pace = static () => TimeSpan.FromSeconds(SecondsBetweenMoves * 2 * Random.Shared.NextDouble()),
            OnSend = (number, action) => Report(CrowdNewsKind.Sent, number, action),
            OnAccepted = (number, action) => Report(CrowdNewsKind.Accepted, number, action),
            OnAction = (number, action) => Report(CrowdNewsKind.Seen, number, action),
        };
        await player.Play(await FindMatch(player));
        Report(CrowdNewsKind.Joined);
        _ = player.Result.ContinueWith(_ => Report(CrowdNewsKind.Over), TaskScheduler.Default);
        return connection;

        void Report(CrowdNewsKind kind, int number = 0, DuelAction? action = null) =>
            Print(new(kind, name, Stopwatch.GetTimestamp(), player?.Terms?.MatchId ?? "", number, action));
    }

    private static void Print(CrowdNews news) => Console.WriteLine(JsonConvert.SerializeObject(news));

    /// <summary>Searches for a match. The connection may break on a busy machine, and then the player searches again.</summary>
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
                // The request may have arrived despite the error, so wait a while for a match.
                await Task.WhenAny(match, Task.Delay(SearchTimeout));
            }
        }
        return await match;
    }
}
