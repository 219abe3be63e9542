using Varnolo.Tracking.Events;

namespace Varnolo.Tracking;

/// <summary>Members of reports that the game doesn't use, or calls differently.</summary>
internal static class TrackingNames
{
    extension(TrackingData data)
    {
        public void IncrementBoosterUsed(ITrackingManager tracking) => data.ReportFirstBoost(tracking);

        public void SetUsedBoosterFirstSession(ITrackingManager tracking) => data.ReportFirstBoostOfFirstDay(tracking);
    }

    extension(TutorialEngagedEvent)
    {
        /// <summary>Converts "Your First Capture" to "your_first_capture_rules".</summary>
        public static string FormatStepPhase(string text) => $"{text.ToLowerInvariant().Replace(' ', '_')}_rules";
    }

    extension(ICrashReporter reporter)
    {
        /// <param name="pagePath">The page's name, preceded by the names of its parents, for example "Popups/Settings".</param>
        public void RegisterActivePage(string pagePath) => reporter.SetMetadata("ActivePage", $"(ActivePage - {pagePath})");
    }
}
