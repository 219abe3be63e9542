using Stagix;

namespace Varnolo.Core.Utilities;

/// <summary>A value and its relative weight.</summary>
internal sealed record Probability<T>(T Value, float Weight);

/// <summary>Makes weighted random choices with the seeded <see cref="Random"/>.</summary>
internal static class RandomProbability
{
    public static T GetRandomProbable<T>(IReadOnlyList<Probability<T>> list) => GetRandomProbability(list).Value;

    /// <summary>Draws several values. If <paramref name="exclusive"/>, no entry is drawn twice, so the result may have fewer values than requested.</summary>
    public static List<T> GetRandomProbable<T>(IReadOnlyList<Probability<T>> list, int count, bool exclusive = false)
    {
        List<Probability<T>> remaining = [.. list];
        var values = new List<T>();
        for (var i = 0; i < count; i++)
        {
            if (exclusive && remaining.Count == 0) break;
            var chosen = GetRandomProbability(remaining);
            values.Add(chosen.Value);
            if (exclusive) remaining.Remove(chosen);
        }
        return values;
    }

    /// <summary>
    /// Returns a random position on a curve, where high parts of the curve are more likely. Each key's height
    /// applies up to the next key.
    /// </summary>
    public static float RandomFromDensityBlocks(Curve curve)
    {
        var blocks = new List<Probability<(float Start, float End)>>();
        for (var i = 1; i < curve.Keys.Count; i++)
        {
            var from = curve.Keys[i - 1];
            var to = curve.Keys[i];
            var area = (to.Time - from.Time) * from.Value;
            blocks.Add(new((from.Time, to.Time), Weight: area));
        }
        var (start, end) = GetRandomProbable(blocks);
        return Random.Range(start, end);
    }

    private static Probability<T> GetRandomProbability<T>(IReadOnlyList<Probability<T>> list)
    {
        // Add the weights in single precision and in the list's order, because players with the same seed must get the same result.
        var sum = 0f;
        foreach (var entry in list) sum += entry.Weight;
        var remainingWeight = Random.Range(0, sum);
        foreach (var entry in list)
        {
            remainingWeight -= entry.Weight;
            if (remainingWeight <= 0) return entry;
        }
        // Rounding errors can leave a remainder after the last entry.
        return list.Last(static entry => entry.Weight > 0);
    }
}
