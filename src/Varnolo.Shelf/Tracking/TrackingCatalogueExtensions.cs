using E = Varnolo.Tracking.Constants.Events;
using P = Varnolo.Tracking.Constants.Parameters;

namespace Varnolo.Tracking;

/// <summary>Members of <see cref="TrackingCatalogue"/> that the game doesn't use.</summary>
internal static partial class TrackingCatalogueExtensions
{
    extension(ITrackingManager tracking)
    {
        /// <summary>Called when the main scene is ready.</summary>
        public void SceneInitialize() => tracking.LogSessionStart();

        /// <summary>Called when the player starts from scratch.</summary>
        public void CleanSetupUser() => tracking.ReportNonPayer();

        public void LogAppDisconnected(string? error) => tracking.Log(E.AppDisconnected, (P.ErrorType, error));

        // The same reports as LogPanelOpen sends, for callers that open a certain panel.
        public void LogMainShopOpen(string? source) => tracking.LogPanelEvent(source, Constants.MainShopOpen);
        public void LogPvpScreenOpen(string? source) => tracking.LogPanelEvent(source, Constants.PvPOpen);
        public void LogLooksOpen(string? source) => tracking.LogPanelEvent(source, Constants.AvatarOpen);
        public void LogLeaderboardOpen(string? source) => tracking.LogPanelEvent(source, Constants.LeaderboardOpen);
        public void LogHomeOpen(string? source) => tracking.LogPanelEvent(source, Constants.HomeOpen);
        public void LogTrophyRoadOpen(string? source) => tracking.LogPanelEvent(source, Constants.TrophyRoadOpen);
        public void LogInventoryOpen(string? source) => tracking.LogPanelEvent(source, Constants.ItemsOpen);
    }
}
