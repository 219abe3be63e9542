using Gallery;

namespace Bench;

/// <summary>Starts the game in a match at full size and prints its longest frames, which a player would notice as stutter.</summary>
static class MatchStartBench
{
    public static void Run()
    {
        using var painted = new PaintedHost(1080, 1920);
        painted.Host.Stage.Scenes.Show("Match", LoneMatch.Build());
        var frames = painted.Frames(400);
        var longest = frames.Index().OrderByDescending(static frame => frame.Item).Take(12).Select(static frame => $"{frame.Item:F1} ms (#{frame.Index})");
        Console.WriteLine($"longest frames, with their numbers: {string.Join(", ", longest)}");
    }
}
