namespace Varnolo.Core.Utilities;

/// <summary>
/// The one generator of game randomness. Whoever needs a sequence that repeats, on this machine or on two, seeds it;
/// for worker threads see <see cref="ThreadSafeRandom"/>.
/// </summary>
public static class Random
{
    // With a seed, the platform's generator keeps to one published algorithm, so peers draw the same numbers.
    private static System.Random _random = new(Environment.TickCount);

    public static void InitState(int seed) => _random = new(seed);

    public static int Range(int minInclusive, int maxExclusive) => _random.Next(minInclusive, maxExclusive);

    public static float Range(float minInclusive, float maxInclusive) =>
        minInclusive + (maxInclusive - minInclusive) * (float)_random.NextDouble();
}
