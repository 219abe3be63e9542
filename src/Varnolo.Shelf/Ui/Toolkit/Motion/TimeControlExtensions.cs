using System.Runtime.CompilerServices;
using Stagix;
using Varnolo.Core.Utilities;

namespace Varnolo.Ui.Toolkit.Motion;

/// <summary>Members of <see cref="TimeControl"/> that the game doesn't use.</summary>
internal static class TimeControlExtensions
{
    /// <summary>The control that was last found for each component.</summary>
    private static readonly ConditionalWeakTable<Stagelet, TimeControl> LastFound = [];

    extension(TimeControl)
    {
        /// <param name="useCached">Saves the search by returning the control that was found last time. Only for components that don't move in the tree.</param>
        public static TimeControl? GetTimeControl(Stagelet target, bool useCached)
        {
            if (TimeControl.FindOverride(target) is { } overriding) return overriding;
            if (useCached && LastFound.TryGetValue(target, out var cached) && !cached.IsDestroyed) return cached;
            var found = target.GetComponentInParents<TimeControl>();
            if (found != null) LastFound.AddOrUpdate(target, found);
            return found;
        }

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

    extension(TimeControl control)
    {
        public void ApplyScale() => control.ApplyScaleTo(control.Node);

        public List<T> GetTimeControlSubjects<T>() where T : Stagelet => [.. control.SubjectsBelow<T>(control.Node)];
    }
}
