/*
 * Wraps the four landing events of the service in subscribe and unsubscribe methods, so that
 * callers can pass handlers as plain arguments; the class keeps no state, and each call goes
 * straight to the event.
 */
namespace Varnolo.Match.Session;

/// <summary>The events of <see cref="IStoneLandingService"/> as pairs of methods.</summary>
public static class StoneLandingServiceExtensions
{
    extension(IStoneLandingService landings)
    {
        public void SubscribeToNormalLandings(Action<int> callback) => landings.NormalLanding += callback;
        public void SubscribeToExtraMoveLandings(Action callback) => landings.ExtraMoveLanding += callback;
        public void SubscribeToCaptureLandings(Action callback) => landings.CaptureLanding += callback;
        public void SubscribeToAllLandings(Action<RawStoneLandingData> callback) => landings.AnyLanding += callback;

        // Delegates compare by target and method, so pass the delegate that was subscribed: a
        // second lambda with the same text generally doesn't match.
        public void UnsubscribeFromNormalLandings(Action<int> callback) => landings.NormalLanding -= callback;
        public void UnsubscribeFromExtraMoveLandings(Action callback) => landings.ExtraMoveLanding -= callback;
        public void UnsubscribeFromCaptureLandings(Action callback) => landings.CaptureLanding -= callback;
        public void UnsubscribeFromAllLandings(Action<RawStoneLandingData> callback) => landings.AnyLanding -= callback;
    }
}
