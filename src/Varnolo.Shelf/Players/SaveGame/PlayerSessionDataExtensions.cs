using Varnolo.Settings;
using Varnolo.Tracking;

namespace Varnolo.Players.SaveGame;

/// <summary>Other names for members of <see cref="PlayerSessionData"/>.</summary>
internal static class PlayerSessionDataExtensions
{
    extension(PlayerSessionData data)
    {
        public void UpdateTotalTimePlayed(ITrackingManager? tracking = null) => data.EndCurrentSession(tracking);

        public void SetSessionCompleted(int minutes, ITrackingManager? tracking = null) => data.AddSession(minutes, tracking);

        public void UpdateDayOfLastSession(ITrackingManager? tracking = null, NotificationFrequencyData? notifications = null) =>
            data.StartNewDayIfNeeded(tracking, notifications);
    }
}
