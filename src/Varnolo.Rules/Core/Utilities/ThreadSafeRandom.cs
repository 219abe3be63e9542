namespace Varnolo.Core.Utilities;

/// <summary>Random numbers for any thread. Each thread has its own generator. For repeatable numbers, see <see cref="Random"/>.</summary>
public static class ThreadSafeRandom
{
    [ThreadStatic]
    private static System.Random? _threadLocalRandom;

    private static System.Random Generator => _threadLocalRandom ??= new();

    /// <summary>Raised on the calling thread for every draw from a range, with the call, such as "Range(0, 6)", and its result.</summary>
    public static event Action<string, float>? OnRandomGenerated;

    public static int Range(int minInclusive, int maxExclusive)
    {
        if (minInclusive >= maxExclusive)
            throw new ArgumentOutOfRangeException(nameof(maxExclusive), $"maxExclusive ({maxExclusive}) must be greater than minInclusive ({minInclusive})");
        var drawn = Generator.Next(minInclusive, maxExclusive);
        OnRandomGenerated?.Invoke($"Range({minInclusive}, {maxExclusive})", drawn);
        return drawn;
    }

    public static float Range(float minInclusive, float maxInclusive)
    {
        if (minInclusive >= maxInclusive)
            throw new ArgumentOutOfRangeException(nameof(maxInclusive), $"maxInclusive ({maxInclusive}) must be greater than minInclusive ({minInclusive})");
        var drawn = minInclusive + (maxInclusive - minInclusive) * (float)Generator.NextDouble();
        OnRandomGenerated?.Invoke($"Range({minInclusive}, {maxInclusive})", drawn);
        return drawn;
    }

    public static double NextDouble() => Generator.NextDouble();

    public static int Next() => Generator.Next();

    public static int Next(int maxValue) => Generator.Next(maxValue);

    /// <summary>Reseeds the calling thread's generator only.</summary>
    public static void InitState(int seed) => _threadLocalRandom = new(seed);
}
