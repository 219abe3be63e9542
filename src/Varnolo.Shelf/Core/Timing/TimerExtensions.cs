/*
 * Lets callers write Timer.SavedRun, which passes its arguments straight on and adds no behaviour.
 */
namespace Varnolo.Core.Timing;

internal static class TimerExtensions
{
    extension(Timer)
    {
        /// <summary>Another name of <see cref="Timer.RunFromAnyThread"/>.</summary>
        public static void SavedRun(Action action, float delay = 0) => Timer.RunFromAnyThread(action, delay);
    }
}
