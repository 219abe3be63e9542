using System.Collections;
using System.Numerics;
using Stagix;
using Varnolo.Core.Utilities;
using Timer = Varnolo.Core.Timing.Timer;

namespace Varnolo.Ui.Toolkit.Utilities;

/// <summary>Short names for functions that screens use often.</summary>
internal static class U
{
    /// <summary>Converts a position on one node to the coordinates of another.</summary>
    public static Vector2 Transform(Vector2 position, Stagenode from, Stagenode to) => to.ToLocal(from.ToWorld(position));

    public static float Asymptote(float value) => CoreU.Asymptote(value);

    public static int Cycle(int value, int within) => CoreU.Cycle(value, within);

    public static T? GetComponentInParents<T>(Stagelet component) where T : class => component.GetComponentInParents<T>();

    public static List<T> GetComponentsInParents<T>(Stagelet component) where T : class => component.GetComponentsInParents<T>();
}

/// <summary>Aliases of some functions in <see cref="U"/>, for pages and their components.</summary>
internal static class VexloU
{
    public static T? GetComponentInParents<T>(Stagelet behaviour) where T : class => behaviour.GetComponentInParents<T>();

    public static List<T> GetComponentsInParents<T>(Stagelet behaviour, Stagelet? upto = null) where T : class => behaviour.GetComponentsInParents<T>(upto);
}

internal static class VexloExtenstions
{
    public static Extrema<T> ExtremeOf<T>(IEnumerable<T> sequence, Func<T, float> action, IsMoreValid isMoreValid) => sequence.ExtremeOf(action, isMoreValid);

    public static Extrema<T> MaxOf<T>(IEnumerable<T> sequence, Func<T, float> action) => sequence.MaxOf(action);

    public static Extrema<T> MinOf<T>(IEnumerable<T> sequence, Func<T, float> action) => sequence.MinOf(action);
}

internal static class Vexlo_Extensions
{
    /// <summary>Fades a group, even while it is inactive. Stops if other code changes the group's alpha.</summary>
    public static void CrossFade(this Group group, float alpha, float duration)
    {
        var clock = group.Stage.Clock;
        var from = group.Alpha;
        var lastAlpha = group.Alpha;
        var start = clock.Time;
        Timer.Instance.StartRoutine(Steps());

        IEnumerator Steps()
        {
            while (!group.IsDestroyed && group.Alpha == lastAlpha)
            {
                var progress = duration > 0 ? (float)Math.Min(1, (clock.Time - start) / duration) : 1;
                lastAlpha = progress < 1 ? float.Lerp(from, alpha, progress) : alpha;
                group.Alpha = lastAlpha;
                if (progress >= 1) yield break;
                yield return null;
            }
        }
    }
}
