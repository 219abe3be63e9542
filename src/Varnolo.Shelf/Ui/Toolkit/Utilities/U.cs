using System.Numerics;
using Stagix;
using Varnolo.Core.Utilities;

namespace Varnolo.Ui.Toolkit.Utilities;

// These classes offer extension methods as ordinary static methods, for code that prefers to call them that way: U.Cycle(value, within) is
// value.Cycle(within). New code can call the extension methods directly.

internal static class U
{
    /// <summary>Converts a position on one node to the coordinates of another.</summary>
    public static Vector2 Transform(Vector2 position, Stagenode from, Stagenode to) => to.ToLocal(from.ToWorld(position));

    public static float Asymptote(float value) => CoreU.Asymptote(value);

    public static int Cycle(int value, int within) => CoreU.Cycle(value, within);

    public static T? GetComponentInParents<T>(Stagelet component) where T : class => component.GetComponentInParents<T>();

    public static List<T> GetComponentsInParents<T>(Stagelet component) where T : class => component.GetComponentsInParents<T>();
}

/// <summary>Like <see cref="U"/>, but a search for several components can end before the root.</summary>
internal static class VexloU
{
    public static T? GetComponentInParents<T>(Stagelet behaviour) where T : class => behaviour.GetComponentInParents<T>();

    /// <param name="upto">Where to stop searching, or null to search up to the root.</param>
    public static List<T> GetComponentsInParents<T>(Stagelet behaviour, Stagelet? upto = null) where T : class => behaviour.GetComponentsInParents<T>(upto);
}

/// <summary>Finds the item with the highest or lowest value.</summary>
internal static class VexloExtenstions
{
    public static Extrema<T> ExtremeOf<T>(IEnumerable<T> sequence, Func<T, float> action, IsMoreValid isMoreValid) => sequence.ExtremeOf(action, isMoreValid);

    public static Extrema<T> MaxOf<T>(IEnumerable<T> sequence, Func<T, float> action) => sequence.MaxOf(action);

    public static Extrema<T> MinOf<T>(IEnumerable<T> sequence, Func<T, float> action) => sequence.MinOf(action);
}
