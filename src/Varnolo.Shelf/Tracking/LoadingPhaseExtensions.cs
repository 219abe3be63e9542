/*
 * Wraps startup steps in lambdas that return what ILoadingPhaseTrackingManager expects, with an
 * empty parameter array where a step has none to report. Asynchronous steps with a value all end
 * in the tuple overload, which keeps the value in a local while the manager gets only the
 * parameters.
 */
using Varnolo.Core.Services;

namespace Varnolo.Tracking;

/// <summary>Ways to track startup steps that the game doesn't use: without parameters for the report, or with a value from an asynchronous step.</summary>
internal static class LoadingPhaseExtensions
{
    extension(ILoadingPhaseTrackingManager phases)
    {
        public void TrackLoadingPhaseDelegate(Action loadingPhase, string loadingPhaseName) => phases.TrackLoadingPhaseDelegate(
            () =>
            {
                loadingPhase();
                return (Unit.Value, Array.Empty<AnalyticsParameter>());
            },
            loadingPhaseName);

        public T TrackLoadingPhaseDelegate<T>(Func<T> loadingPhase, string loadingPhaseName) =>
            phases.TrackLoadingPhaseDelegate(() => (loadingPhase(), Array.Empty<AnalyticsParameter>()), loadingPhaseName);

        // The lambda returns a tuple, which selects the overload below. Returning the bare value
        // would make this method call itself.
        public Task<T> TrackLoadingPhaseTask<T>(Func<Task<T>> loadingPhase, string loadingPhaseName, bool forceRunOnMainThread = false) =>
            phases.TrackLoadingPhaseTask<T>(async () => (await loadingPhase(), []), loadingPhaseName, forceRunOnMainThread);

        public async Task<T> TrackLoadingPhaseTask<T>(
            Func<Task<(T Value, AnalyticsParameter[] Parameters)>> loadingPhase, string loadingPhaseName, bool forceRunOnMainThread = false)
        {
            // Set by RunAndKeepValue, so read it only after the await. It stays default if the
            // manager doesn't run the step.
            var value = default(T);
            await phases.TrackLoadingPhaseTask(RunAndKeepValue, loadingPhaseName, forceRunOnMainThread);
            return value!;

            async Task<AnalyticsParameter[]> RunAndKeepValue()
            {
                (value, var parameters) = await loadingPhase();
                return parameters;
            }
        }
    }
}
