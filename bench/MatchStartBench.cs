using Gallery;

namespace Bench;

/// <summary>Starts the game in a match at full size and prints its longest frames, which a player would notice as stutter.</summary>
static class MatchStartBench
{
    public static void Run()
    {
        using var host = new PaintedHost(1080, 1920);
        host.Host.Stage.Scenes.Show("Match", LoneMatch.Build());
        var frames = host.Frames(400);
        Console.WriteLine($"longest frames, with their numbers: {string.Join(", ", frames.Select(static (ms, i) => (ms, i)).OrderByDescending(static frame => frame.ms).Take(12).Select(static frame => $"{frame.ms:F1} ms (#{frame.i})"))}");
    }
}
