namespace Varnolo.Core.Utilities;

/// <summary>Random numbers for any thread: each has a generator of its own. For draws that must repeat, see <see cref="Random"/>.</summary>
public static class ThreadSafeRandom
{
    [ThreadStatic]
    private static System.Random? _threadLocalRandom;

    private static System.Random Generator => _threadLocalRandom ??= new();

    public static int Range(int minInclusive, int maxExclusive) => minInclusive < maxExclusive
        ? Generator.Next(minInclusive, maxExclusive)
        : throw new ArgumentOutOfRangeException(nameof(maxExclusive), $"maxExclusive ({maxExclusive}) must be greater than minInclusive ({minInclusive})");

    public static float Range(float minInclusive, float maxInclusive) => minInclusive < maxInclusive
        ? minInclusive + (maxInclusive - minInclusive) * (float)Generator.NextDouble()
        : throw new ArgumentOutOfRangeException(nameof(maxInclusive), $"maxInclusive ({maxInclusive}) must be greater than minInclusive ({minInclusive})");

    public static double NextDouble() => Generator.NextDouble();

    public static int Next() => Generator.Next();

    public static int Next(int maxValue) => Generator.Next(maxValue);

    /// <summary>Reseeds the calling thread's generator only.</summary>
    public static void InitState(int seed) => _threadLocalRandom = new(seed);
}
