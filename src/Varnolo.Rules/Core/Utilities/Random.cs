namespace Varnolo.Core.Utilities;

/// <summary>
/// The game's one generator for draws that must repeat: after <see cref="InitState"/> every draw follows from the
/// seed alone. It belongs to the main thread; workers use <see cref="ThreadSafeRandom"/>.
/// </summary>
public static class Random
{
    // A seeded System.Random keeps Knuth's subtractive sequence, which players in a duel must share.
    private static System.Random _random = new();

    /// <summary>Told every draw, as "Range(0, 6)" and its result.</summary>
    public static event Action<string, float>? OnRandomGenerated;

    public static void InitState(int seed) => _random = new(seed);

    /// <summary>Turns a text that both players of a duel hold into the seed that both use, on any machine.</summary>
    public static int SeedFrom(string sharedText)
    {
        // FNV-1a. The runtime's own text hash differs from process to process.
        var hash = 2166136261;
        foreach (var letter in sharedText) hash = unchecked((hash ^ letter) * 16777619);
        return unchecked((int)hash);
    }

    public static int Range(int minInclusive, int maxExclusive)
    {
        var drawn = _random.Next(minInclusive, maxExclusive);
        OnRandomGenerated?.Invoke($"Range({minInclusive}, {maxExclusive})", drawn);
        return drawn;
    }

    public static float Range(float minInclusive, float maxInclusive)
    {
        var drawn = minInclusive + (maxInclusive - minInclusive) * (float)_random.NextDouble();
        OnRandomGenerated?.Invoke($"Range({minInclusive}, {maxInclusive})", drawn);
        return drawn;
    }

    /// <summary>For what only looks different each time and never counts: no seed touches it.</summary>
    internal static float Cosmetic(float min, float max) => min + (max - min) * System.Random.Shared.NextSingle();

    /// <summary>A position in a list of this length, from this generator or from one that no seed touches.</summary>
    internal static int Index(int count, bool useCoreRandom) => useCoreRandom ? Range(0, count) : System.Random.Shared.Next(count);
}
