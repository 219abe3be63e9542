using Stagix;
using Varnolo.Core.Utilities;
using Varnolo.Ui.Toolkit.Effects;

namespace Varnolo.Ui.Toolkit.Motion;

/// <summary>Members of <see cref="TimeControl"/> that the game doesn't use.</summary>
internal static class TimeControlExtensions
{
    extension(TimeControl)
    {
        /// <summary>Returns the time of the clock that applies to a component.</summary>
        public static double GetTime(Stagelet target, bool useCached = false) => TimeControl.GetTimeControl(target, useCached)?.Time ?? target.Stage.Clock.Time;

        public static float GetDeltaTime(Stagelet target) => target.Stage.Clock.Delta * TimeControl.GetScale(target);

        public static float GetScale(Stagelet target) => TimeControl.GetTimeControl(target)?.Scale ?? 1;

        /// <summary>Sets the scale of the nearest control above a component, if there is one. Ignores <see cref="OverrideTimeControl"/>.</summary>
        public static void SetTimeScale(Stagelet target, float scale) => target.GetComponentInParents<TimeControl>()?.SetTimeScale(scale);

        /// <summary>Makes a routine wait for a number of seconds, measured by a component's clock.</summary>
        public static Wait WaitForSeconds(float time, Stagelet target)
        {
            var start = TimeControl.GetTime(target);
            var control = TimeControl.GetTimeControl(target);
            if (control == null) return Wait.Until(() => target.Stage.Clock.Time - start >= time);
            // Without its clock, nothing could end the wait.
            return Wait.Until(() => control.IsDestroyed || control.Time - start >= time);
        }
    }
}
