using Event = Varnolo.Tracking.Constants.Events;
using Parameter = Varnolo.Tracking.Constants.Parameters;

namespace Varnolo.Tracking;

/// <summary>
/// A method for each analytics event that has no class of its own. The other files of this class contain the events about games, money, offers, streaks and
/// milestones.
/// </summary>
public static partial class TrackingCatalogue
{
    private const int MaxNotificationTextLength = 100;

    /// <summary>The event to report when a button opens a panel, by the panel's ID.</summary>
    private static readonly Dictionary<string, string> Panels = new()
    {
        ["main_shop"] = Constants.MainShopOpen,
        ["pvp_screen"] = Constants.PvPOpen,
        ["settings"] = Constants.SettingsOpen,
        ["looks"] = Constants.AvatarOpen,
        ["leaderboard"] = Constants.LeaderboardOpen,
        ["piggy_bank"] = Constants.PiggyBankOpen,
        ["event_streak"] = Constants.StreakModeOpen,
        ["home"] = Constants.HomeOpen,
        ["start_chest"] = Constants.StarChestOpen,
        ["trophy_road"] = Constants.TrophyRoadOpen,
        ["inventory"] = Constants.ItemsOpen,
    };

    extension(ITrackingManager tracking)
    {
        /// <summary>Reports that the player hasn't paid for anything yet.</summary>
        public void ReportNonPayer() => tracking.SetUserProperty("mon_payer_if", "non-payer");

        public void LogNotificationShown(string? notificationType, string? title, string? description) =>
            tracking.LogNotification(Event.AppNotificationSent, notificationType, title, description);

        public void LogNotificationOpen(string? notificationType, string? title, string? description) =>
            tracking.LogNotification(Event.AppNotificationOpen, notificationType, title, description);

        public void LogTutorialEngage(string? phase, string? name, int stepIndex) =>
            tracking.LogInteraction(Event.TutorialEngage, (Parameter.StepPhase, phase), (Parameter.StepName, name), (Parameter.TutorialStepNumber, stepIndex));

        /// <summary>Reports that a bot took too long to choose a move. This event has no parameters, not even the player's data.</summary>
        public void LogAiComputedTimedOut()
        {
            if (tracking.IsValid) tracking.LogName(Event.AiComputeTimedOut);
        }

        public void LogMenuChangeEvent(string? source, string? destination) =>
            tracking.LogInteraction(Constants.MenuOpen, (Parameter.Source, source), (Parameter.Destination, destination));

        public void LogPopupOpen(string? popupName, string? menuName) =>
            tracking.Log(Constants.PopupOpen, (Parameter.Popup, popupName), (Parameter.Menu, menuName));

        /// <summary>Reports that a panel was opened. Does nothing for panels that aren't reported.</summary>
        public void LogPanelOpen(string panelId, string? source)
        {
            if (Panels.TryGetValue(panelId, out var eventName)) tracking.LogPanelEvent(source, eventName);
        }

        public void LogPanelEvent(string? source, string eventName) => tracking.LogInteraction(eventName, (Parameter.Source, source));

        public void LogSettingsOpen(string? source) => tracking.LogPanelEvent(source, Constants.SettingsOpen);
        public void LogPiggyBankOpen(string? source) => tracking.LogPanelEvent(source, Constants.PiggyBankOpen);
        public void LogStreakEventEnter(string? source) => tracking.LogPanelEvent(source, Constants.StreakModeOpen);
        public void LogStarChestOpen(string? source) => tracking.LogPanelEvent(source, Constants.StarChestOpen);

        /// <summary>Reports something that the player has done. The first time, this also reports the start of the session.</summary>
        private void LogInteraction(string eventName, params ReadOnlySpan<AnalyticsParameter> parameters)
        {
            tracking.LogSessionStart();
            tracking.Log(eventName, parameters);
        }

        private void LogNotification(string eventName, string? notificationType, string? title, string? description) => tracking.Log(
            eventName, (Parameter.NotificationType, notificationType), (Parameter.Title, Shorten(title)), (Parameter.Description, Shorten(description)));
    }

    /// <summary>Formats counts as "A:2;B:1".</summary>
    internal static string Counts(IEnumerable<KeyValuePair<string, int>> counts) =>
        string.Join(';', counts.Select(static count => $"{count.Key}:{count.Value}"));

    private static string? Shorten(string? text) => text is { Length: > MaxNotificationTextLength } ? text[..MaxNotificationTextLength] : text;
}
