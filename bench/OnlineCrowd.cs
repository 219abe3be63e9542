using System.Diagnostics;
using Newtonsoft.Json;
using Varnolo.Match.Duels;
using Varnolo.Online.Cloud;
using Varnolo.Online.Cloud.Remote;
using Varnolo.Tests.Online;

namespace Bench;

enum CrowdNewsKind { Connected, Lost, Sat, Sent, Accepted, Seen, Over }

/// <summary>What has happened to a player.</summary>
/// <param name="Time">By the clock that all processes of a machine share.</param>
sealed record CrowdNews(CrowdNewsKind Kind, string Player, long Time, string Match = "", int Number = 0, DuelAction? Action = null);

/// <summary>Some thousands of players in a process of their own, which tells all that happens to them.</summary>
static class OnlineCrowd
{
    public const int SecondsBetweenMoves = 5;

    private static readonly TimeSpan SearchPatience = TimeSpan.FromSeconds(10);

    public static CrowdNews Read(string line) => JsonConvert.DeserializeObject<CrowdNews>(line)!;

    /// <summary>Plays until the one who has started it is gone.</summary>
    public static async Task Play(int first, int end, string[] ports)
    {
        ThreadPool.SetMinThreads(16, 16);
        var lines = new RemoteLine[end - first];
        // Not all at once: also in life they come one after the other.
        await Parallel.ForAsync(first, end, new ParallelOptions { MaxDegreeOfParallelism = 8 }, async (i, cancellation) =>
            lines[i - first] = await SitDown($"player{i}", i, [.. ports.Skip(i % ports.Length), .. ports.Take(i % ports.Length)], cancellation));

        var parent = Console.In.ReadToEndAsync();
        var wereConnected = new bool[lines.Length];
        while (await Task.WhenAny(parent, Task.Delay(1000)) != parent)
            for (var i = 0; i < lines.Length; i++)
            {
                if (wereConnected[i] && !lines[i].IsConnected) Tell(new(CrowdNewsKind.Lost, $"player{first + i}", Stopwatch.GetTimestamp()));
                wereConnected[i] = lines[i].IsConnected;
            }
    }

    private static async Task<RemoteLine> SitDown(string name, int seed, IEnumerable<string> ports, CancellationToken cancellation)
    {
        OnlinePlayer? player = null;
        var line = new RemoteLine([.. ports.Select(static port => new Uri($"http://127.0.0.1:{port}"))], AccountKey.Create(), new());
        line.OnConnected += () => Say(CrowdNewsKind.Connected);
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
        player = new(new RemoteDocuments(line), new RemoteFunctions(line), name, seed)
        {
            Pace = static () => TimeSpan.FromSeconds(SecondsBetweenMoves * 2 * Random.Shared.NextDouble()),
            OnSend = (number, action) => Say(CrowdNewsKind.Sent, number, action),
            OnAccepted = (number, action) => Say(CrowdNewsKind.Accepted, number, action),
            OnAction = (number, action) => Say(CrowdNewsKind.Seen, number, action),
        };
        await player.Play(await FindMatch(player));
        Say(CrowdNewsKind.Sat);
        _ = player.Result.ContinueWith(_ => Say(CrowdNewsKind.Over), TaskScheduler.Default);
        return line;

        void Say(CrowdNewsKind kind, int number = 0, DuelAction? action = null) =>
            Tell(new(kind, name, Stopwatch.GetTimestamp(), player?.Terms?.MatchId ?? "", number, action));
    }

    private static void Tell(CrowdNews news) => Console.WriteLine(JsonConvert.SerializeObject(news));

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
}
