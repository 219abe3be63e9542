namespace Varnolo.Core.Utilities;

/// <summary>One element, selected by its score, with the score and its index. For an empty sequence, all are default values.</summary>
public readonly record struct Extrema<T>(T? Item, float Value, int Index);

/// <summary>Returns whether a score is better than the best one so far.</summary>
public delegate bool IsMoreValid(float score, float bestScore);

/// <summary>Returns how far a score is beyond a limit, or a negative number if it doesn't reach the limit.</summary>
public delegate float ClosenessFactor(float score);

/// <summary>Extension methods that the game doesn't use. <see cref="CoreExtensions"/> has the others.</summary>
internal static partial class MoreCoreExtensions
{
    /// <summary>Returns the element with the highest score, or the first of several equal ones.</summary>
    public static Extrema<T> MaxOf<T>(this IEnumerable<T> list, Func<T, float> getScore) =>
        list.ExtremeOf(getScore, static (score, bestScore) => score > bestScore);

    /// <summary>Returns the element with the lowest score, or the first of several equal ones.</summary>
    public static Extrema<T> MinOf<T>(this IEnumerable<T> list, Func<T, float> getScore) =>
        list.ExtremeOf(getScore, static (score, bestScore) => score < bestScore);

    /// <summary>Returns the element with the best score, or the first of several equal ones.</summary>
    public static Extrema<T> ExtremeOf<T>(this IEnumerable<T> list, Func<T, float> getScore, IsMoreValid isBetter)
    {
        var best = default(Extrema<T>);
        var index = 0;
        foreach (var item in list)
        {
            var score = getScore(item);
            if (index == 0 || isBetter(score, best.Value)) best = new(item, score, index);
            index++;
        }
        return best;
    }

    /// <summary>Rounds up: returns the element with the lowest score that is at least the minimum, or the last element if there is none.</summary>
    public static Extrema<T> CeilOf<T>(this IEnumerable<T> list, Func<T, float> getScore, float min) =>
        list.ClosestExtremeOf(getScore, score => score - min);

    /// <summary>Rounds down: returns the element with the highest score that is at most the maximum, or the last element if there is none.</summary>
    public static Extrema<T> BaseOf<T>(this IEnumerable<T> list, Func<T, float> getScore, float max) =>
        list.ClosestExtremeOf(getScore, score => max - score);

    /// <summary>Returns the element whose score is closest to a limit that it reaches. Returns the last element if no score reaches the limit.</summary>
    public static Extrema<T> ClosestExtremeOf<T>(this IEnumerable<T> list, Func<T, float> getScore, ClosenessFactor getDistance) =>
        list.ExtremeOf(getScore, (score, bestScore) =>
        {
            var distance = getDistance(score);
            var bestDistance = getDistance(bestScore);
            var hasNoneReachedLimit = bestDistance < 0;
            if (hasNoneReachedLimit) return true;
            var reachesLimit = distance >= 0;
            return reachesLimit && distance < bestDistance;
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

    /// <summary>Takes out each element in turn and inserts it before a random other one. So two elements always change places.</summary>
    public static void Shuffle<T>(this IList<T> list, bool useCoreRandom = false)
    {
        foreach (var element in list.ToArray())
        {
            list.Remove(element);
            list.Insert(Random.Index(list.Count, useCoreRandom), element);
        }
    }
}
