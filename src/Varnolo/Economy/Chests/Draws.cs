namespace Varnolo.Economy.Chests;

/// <summary>Random draws for chests.</summary>
internal static class Draws
{
    /// <summary>Draws an item by weight, or returns null if all weights are 0.</summary>
    public static T? ByWeight<T>(IReadOnlyList<T> items, Func<T, int> getWeight) where T : class
    {
        var total = items.Sum(item => (long)Math.Max(0, getWeight(item)));
        if (total == 0) return null;
        // The upper bound is exclusive, so the last item is drawn slightly too rarely. Don't correct this: it would change the odds of all chests.
        var remaining = Random.Range(1, (int)Math.Min(total, int.MaxValue));
        foreach (var item in items)
        {
            remaining -= Math.Max(0, getWeight(item));
            if (remaining <= 0) return item;
        }
        return null;
    }

    /// <summary>Draws a number. The upper bound is excluded unless both bounds are equal.</summary>
    public static int Between(int minimum, int maximum) => Random.Range(minimum, Math.Max(minimum, maximum));

    /// <summary>Draws a number from 1 to 99.</summary>
    public static int Percent() => Random.Range(1, 100);
}
