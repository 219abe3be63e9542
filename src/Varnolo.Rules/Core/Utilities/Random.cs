namespace Varnolo.Core.Utilities;

/// <summary>
/// The game's only generator for repeatable random numbers: after <see cref="InitState"/> they depend on the seed alone.
/// For the main thread only; worker threads use <see cref="ThreadSafeRandom"/>.
/// </summary>
public static class Random
{
    // With a seed, System.Random always uses the same algorithm, so both players of a duel get the same numbers.
    private static System.Random _random = new();

    /// <summary>Raised for every number drawn, with the call, such as "Range(0, 6)", and its result.</summary>
    public static event Action<string, float>? OnRandomGenerated;

    public static void InitState(int seed) => _random = new(seed);

    /// <summary>Returns a seed for a string that both players of a duel know. It's the same on every machine.</summary>
    public static int SeedFrom(string sharedText)
    {
        // FNV-1a. The runtime's own string hash differs between processes.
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

    /// <summary>Returns a number for visual variation that doesn't affect play. It's independent of the seed.</summary>
    internal static float Cosmetic(float min, float max) => min + (max - min) * System.Random.Shared.NextSingle();

    /// <summary>Returns a random index into a list of this length. It's either drawn from this generator or independent of the seed.</summary>
    internal static int Index(int count, bool useCoreRandom) => useCoreRandom ? Range(0, count) : System.Random.Shared.Next(count);
}
