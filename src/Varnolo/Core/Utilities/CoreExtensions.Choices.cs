namespace Varnolo.Core.Utilities;

public static partial class CoreExtensions
{
    /// <summary>Returns a random element, or the default value if there are none.</summary>
    /// <param name="useCoreRandom">Whether to draw from the seeded <see cref="Random"/>.</param>
    public static T? GetRandom<T>(this IEnumerable<T> list, bool useCoreRandom) => Pick([.. list], useCoreRandom);

    /// <summary>Returns a random element that isn't one of the excluded ones, or the default value if there are none. Equal elements count only once.</summary>
    public static T? GetRandom<T>(this IEnumerable<T> list, IEnumerable<T> exclusion, bool useCoreRandom = true) =>
        Pick([.. list.Except(exclusion)], useCoreRandom);

    private static T? Pick<T>(T[] candidates, bool useCoreRandom) =>
        candidates.Length == 0 ? default : candidates[Random.Index(candidates.Length, useCoreRandom)];
}
