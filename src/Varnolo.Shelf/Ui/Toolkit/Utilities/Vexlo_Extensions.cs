/*
 * Runs each fade as a routine on the shared Timer instead of on the group, and computes its
 * progress from the clock of the group's stage.
 */
using System.Collections;
using Stagix;
using Timer = Varnolo.Core.Timing.Timer;

namespace Varnolo.Ui.Toolkit.Utilities;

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
            // The exact comparison detects foreign changes because lastAlpha is the value written
            // last. A newer fade that changes the alpha thus ends this one.
            while (!group.IsDestroyed && group.Alpha == lastAlpha)
            {
                // A duration of zero or less finishes in the first step, without a division by
                // zero.
                var progress = duration > 0 ? (float)Math.Min(1, (clock.Time - start) / duration) : 1;
                lastAlpha = progress < 1 ? float.Lerp(from, alpha, progress) : alpha;
                group.Alpha = lastAlpha;
                if (progress >= 1) yield break;
                yield return null;
            }
        }
    }
}
