using Stagix;

namespace Varnolo.Core.Utilities;

/// <summary>A value with its weight; weights only count in relation to each other.</summary>
internal sealed record Probability<T>(T Value, float Weight);

/// <summary>Draws by weight from the seeded <see cref="Random"/>.</summary>
internal static class RandomProbability
{
    public static T GetRandomProbable<T>(IReadOnlyList<Probability<T>> list) => GetRandomProbability(list).Value;

    /// <summary>Draws several values. When <paramref name="exclusive"/>, none is drawn twice, and there are no more than the list has.</summary>
    public static List<T> GetRandomProbable<T>(IReadOnlyList<Probability<T>> list, int count, bool exclusive = false)
    {
        List<Probability<T>> left = [.. list];
        var values = new List<T>();
        for (; count > 0 && !(exclusive && left.Count == 0); count--)
        {
            var chosen = GetRandomProbability(left);
            values.Add(chosen.Value);
            if (exclusive) left.Remove(chosen);
        }
        return values;
    }

    /// <summary>A position on a curve, likelier where the curve is high. Between two keys it counts as high as the first.</summary>
    public static float RandomFromDensityBlocks(Curve curve)
    {
        var blocks = curve.Keys.Zip(curve.Keys.Skip(1), static (from, to) =>
            new Probability<(float From, float To)>((from.Time, to.Time), (to.Time - from.Time) * from.Value));
        var (start, end) = GetRandomProbable([.. blocks]);
        return Random.Range(start, end);
    }

    private static Probability<T> GetRandomProbability<T>(IReadOnlyList<Probability<T>> list)
    {
        // Sums in single precision, in the order of the list: players who share a seed must choose alike.
        var sum = 0f;
        foreach (var entry in list) sum += entry.Weight;
        var left = Random.Range(0, sum);
        foreach (var entry in list)
        {
            left -= entry.Weight;
            if (left <= 0) return entry;
        }
        // Rounding can leave a rest behind the last entry.
        return list.Last(static entry => entry.Weight > 0);
    }
}
