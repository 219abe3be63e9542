namespace Varnolo.Economy.Chests;

/// <summary>Random draws for chests.</summary>
internal static class Draws
{
    /// <summary>Returns null if the list is empty or nothing in it has any weight.</summary>
    public static T? ByWeight<T>(IReadOnlyList<T> things, Func<T, int> weigh) where T : class
    {
        var total = things.Sum(thing => (long)Math.Max(0, weigh(thing)));
        if (total == 0) return null;
        // The total itself is never drawn.
        var rest = Random.Range(1, (int)Math.Min(total, int.MaxValue));
        foreach (var thing in things)
            if ((rest -= Math.Max(0, weigh(thing))) <= 0) return thing;
        return null;
    }

    /// <summary>The upper bound is only drawn if both are equal.</summary>
    public static int Between(int minimum, int maximum) => Random.Range(minimum, Math.Max(minimum, maximum));

    public static int Percent() => Random.Range(1, 100);
}
