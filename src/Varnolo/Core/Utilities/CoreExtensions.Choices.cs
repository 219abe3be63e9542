namespace Varnolo.Core.Utilities;

/// <summary>The element that a choice by score found, with its score and position. Nothing at all for an empty sequence.</summary>
public readonly record struct Extrema<T>(T? Item, float Value, int Index);

/// <summary>Whether a score replaces the best one so far.</summary>
public delegate bool IsMoreValid(float value1, float value2);

/// <summary>How far a score lies from a target: negative on the wrong side, else the smaller the closer.</summary>
public delegate float ClosenessFactor(float value);

public static partial class CoreExtensions
{
    /// <summary>The element with the highest score, the earliest of equals.</summary>
    public static Extrema<T> MaxOf<T>(this IEnumerable<T> list, Func<T, float> action) =>
        list.ExtremeOf(action, static (value, best) => value > best);

    /// <summary>The element with the lowest score, the earliest of equals.</summary>
    public static Extrema<T> MinOf<T>(this IEnumerable<T> list, Func<T, float> action) =>
        list.ExtremeOf(action, static (value, best) => value < best);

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

    /// <summary>The element with the lowest score that reaches the value. When none does, the last element.</summary>
    public static Extrema<T> CeilOf<T>(this IEnumerable<T> list, Func<T, float> action, float value) =>
        list.ClosestExtremeOf(action, score => score - value);

    /// <summary>The element with the highest score that the value reaches. When it reaches none, the last element.</summary>
    public static Extrema<T> BaseOf<T>(this IEnumerable<T> list, Func<T, float> action, float value) =>
        list.ClosestExtremeOf(action, score => value - score);

    public static Extrema<T> ClosestExtremeOf<T>(this IEnumerable<T> list, Func<T, float> action, ClosenessFactor closenessFactor) =>
        list.ExtremeOf(action, (value, best) =>
        {
            var factor = closenessFactor(value);
            var bestFactor = closenessFactor(best);
            return bestFactor < 0 || factor >= 0 && factor < bestFactor;
        });

    /// <summary>Any element, or an empty value when there is none.</summary>
    /// <param name="useCoreRandom">Whether to draw from the seeded <see cref="Random"/>.</param>
    public static T? GetRandom<T>(this IEnumerable<T> list, bool useCoreRandom) => Pick([.. list], useCoreRandom);

    /// <summary>Any element but one; equal elements count once.</summary>
    public static T? GetRandom<T>(this IEnumerable<T> list, T exclusion, bool useCoreRandom) => list.GetRandom([exclusion], useCoreRandom);

    public static T? GetRandom<T>(this IEnumerable<T> list, IEnumerable<T> exclusion, bool useCoreRandom = true) =>
        Pick([.. list.Except(exclusion)], useCoreRandom);

    /// <summary>Several elements in the order of the draws; without repeats as many as there are different ones.</summary>
    public static List<T> GetRandom<T>(this IEnumerable<T> list, int amount, bool repeat, bool useCoreRandom = true)
    {
        List<T> left = [.. repeat ? list : list.Distinct()];
        var picked = new List<T>();
        for (; amount > 0 && left.Count > 0; amount--)
        {
            var index = Random.Index(left.Count, useCoreRandom);
            picked.Add(left[index]);
            if (!repeat) left.RemoveAt(index);
        }
        return picked;
    }

    /// <summary>Puts every element in turn somewhere else in the list, never at its end.</summary>
    public static void Shuffle<T>(this IList<T> list, bool useCoreRandom = false)
    {
        foreach (var element in list.ToArray())
        {
            list.Remove(element);
            list.Insert(Random.Index(list.Count, useCoreRandom), element);
        }
    }

    private static T? Pick<T>(T[] candidates, bool useCoreRandom) =>
        candidates.Length == 0 ? default : candidates[Random.Index(candidates.Length, useCoreRandom)];
}
