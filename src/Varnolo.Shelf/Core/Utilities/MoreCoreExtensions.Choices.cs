namespace Varnolo.Core.Utilities;

/// <summary>The element selected by a score, with its score and index. For an empty sequence, all are default values.</summary>
public readonly record struct Extrema<T>(T? Item, float Value, int Index);

/// <summary>Whether a score replaces the best one so far.</summary>
public delegate bool IsMoreValid(float value1, float value2);

/// <summary>Returns how far a score is from the target. Negative if the score is on the wrong side of the target.</summary>
public delegate float ClosenessFactor(float value);

/// <summary>Extension methods that the game doesn't use. <see cref="CoreExtensions"/> has the others.</summary>
internal static partial class MoreCoreExtensions
{
    // In the following methods, the action returns the score of an element.

    /// <summary>Returns the element with the highest score, or the first of several equal ones.</summary>
    public static Extrema<T> MaxOf<T>(this IEnumerable<T> list, Func<T, float> action) =>
        list.ExtremeOf(action, static (value, best) => value > best);

    /// <summary>Returns the element with the lowest score, or the first of several equal ones.</summary>
    public static Extrema<T> MinOf<T>(this IEnumerable<T> list, Func<T, float> action) =>
        list.ExtremeOf(action, static (value, best) => value < best);

    /// <summary>Returns the element whose score is more valid than all others, or the first of several equal ones.</summary>
    public static Extrema<T> ExtremeOf<T>(this IEnumerable<T> list, Func<T, float> action, IsMoreValid isMoreValid)
    {
        var best = default(Extrema<T>);
        var index = 0;
        foreach (var item in list)
        {
            var value = action(item);
            if (index == 0 || isMoreValid(value, best.Value)) best = new(item, value, index);
            index++;
        }
        return best;
    }

    /// <summary>Returns the element with the lowest score that is at least the value, or the last element if there is none.</summary>
    public static Extrema<T> CeilOf<T>(this IEnumerable<T> list, Func<T, float> action, float value) =>
        list.ClosestExtremeOf(action, score => score - value);

    /// <summary>Returns the element with the highest score that is at most the value, or the last element if there is none.</summary>
    public static Extrema<T> BaseOf<T>(this IEnumerable<T> list, Func<T, float> action, float value) =>
        list.ClosestExtremeOf(action, score => value - score);

    /// <summary>Returns the element whose score is closest to a target on the right side of it, or the last element if all are on the wrong side.</summary>
    /// <param name="action">Returns the score of an element.</param>
    public static Extrema<T> ClosestExtremeOf<T>(this IEnumerable<T> list, Func<T, float> action, ClosenessFactor closenessFactor) =>
        list.ExtremeOf(action, (value, best) =>
        {
            var factor = closenessFactor(value);
            var bestFactor = closenessFactor(best);
            // While the best element is on the wrong side, any other one replaces it.
            if (bestFactor < 0) return true;
            return factor >= 0 && factor < bestFactor;
        });

    /// <summary>Returns a random element other than the excluded one. Equal elements count only once.</summary>
    public static T? GetRandom<T>(this IEnumerable<T> list, T exclusion, bool useCoreRandom) => list.GetRandom([exclusion], useCoreRandom);

    /// <summary>
    /// Returns random elements in the order in which they were drawn. Without repeats, each distinct element is drawn at most once.
    /// </summary>
    public static List<T> GetRandom<T>(this IEnumerable<T> list, int amount, bool repeat, bool useCoreRandom = true)
    {
        List<T> remaining = [.. repeat ? list : list.Distinct()];
        var picked = new List<T>();
        while (picked.Count < amount && remaining.Count > 0)
        {
            var index = Random.Index(remaining.Count, useCoreRandom);
            picked.Add(remaining[index]);
            if (!repeat) remaining.RemoveAt(index);
        }
        return picked;
    }

    /// <summary>
    /// Moves each element in turn to a random index. The last index isn't possible, because the list is shorter while the index is drawn. For example, two
    /// elements are always swapped.
    /// </summary>
    public static void Shuffle<T>(this IList<T> list, bool useCoreRandom = false)
    {
        foreach (var element in list.ToArray())
        {
            list.Remove(element);
            list.Insert(Random.Index(list.Count, useCoreRandom), element);
        }
    }
}
