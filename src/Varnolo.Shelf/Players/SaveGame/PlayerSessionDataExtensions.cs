/*
 * Forwards to the session data's own methods under other names and stores nothing itself.
 */
using Varnolo.Settings;
using Varnolo.Tracking;

namespace Varnolo.Players.SaveGame;

/// <summary>Members of <see cref="PlayerSessionData"/> that the game doesn't use, mostly other names.</summary>
internal static class PlayerSessionDataExtensions
{
    extension(PlayerSessionData data)
    {
        // Tries the load on a new object that is then dropped, so the result tells whether the
        // data loads without touching session data in use.
        public static bool ValidateData(SerializablePlayerSessionData? stored) => new PlayerSessionData().TryLoad(stored);

        public void UpdateTotalTimePlayed(ITrackingManager? tracking = null) => data.EndCurrentSession(tracking);

        public void SetSessionCompleted(int minutes, ITrackingManager? tracking = null) => data.AddSession(minutes, tracking);

        public void UpdateDayOfLastSession(ITrackingManager? tracking = null, NotificationFrequencyData? notifications = null) =>
            data.StartNewDayIfNeeded(tracking, notifications);
    }
}
