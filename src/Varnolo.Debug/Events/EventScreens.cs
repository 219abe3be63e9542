/*
 * Draws debug screens that explain the live-event schedule and let testers change the running
 * tournament and streak. The schedule and variant screens query their services in OnResolved and
 * then draw only the stored lists, so later changes don't appear in them. The tournament and
 * streak screens instead read the save data again in each draw. Their event buttons go through
 * EventButtons, which applies the change first and then updates the access points.
 */
using Varnolo.Config;
using Varnolo.Core.Services;
using Varnolo.Debug.Overlay;
using Varnolo.LiveOps.Events;
using Varnolo.LiveOps.Schedule;
using Varnolo.LiveOps.Streaks;
using Varnolo.LiveOps.Tournaments;
using Varnolo.Match.Session;
using Varnolo.Players;

namespace Varnolo.Debug.Events;

/// <summary>Shows why each live event is running or not, as of when the screen was opened.</summary>
internal sealed partial class DebugScreenScheduledLiveEvents : DebugScreen
{
    /// <summary>
    /// These lists are filled together in OnResolved and belong to the same moment. Until then they
    /// are empty, and DrawGUI shows its texts for empty lists.
    /// </summary>
    private IReadOnlyList<LiveEventsSchedulingData> _schedule = [];
    private List<LiveEventEndDate> _running = [];
    private List<LiveEventDebugData> _notScheduled = [], _onCoolDown = [];

    [Injected] private partial ISchedulingConfigProvider Schedule { get; }
    [Injected] private partial ISchedulingStrategySelector Selector { get; }

    public override string GetName() => "QA/Live Schedule";

    public override void DrawGUI(int width, int height)
    {
        Gui.Heading("All Scheduling data:");
        if (_schedule.Count == 0) Gui.Label("No Scheduling Data found");
        foreach (var entry in _schedule)
        {
            // Stays null without a weekly recurrence, so that LineUnlessNull leaves out the whole
            // line. With one, the days are joined into a single text, such as "Monday, Friday".
            var weekdays = entry.WeeklyRecurrence == null ? null : string.Join(", ", entry.WeeklyRecurrence.DaysOfWeek);
            Gui.Lines(
            [
                $"Scheduled Event Type: {entry.LiveEventType}",
                $"Scheduled Event Variant: {entry.VariantID}",
                .. LineUnlessNull("SpecificDate", entry.SpecificDate),
                .. LineUnlessNull("WeeklyRecurrence", weekdays),
                .. LineUnlessNull("YearlyRecurrence", entry.YearlyRecurrence),
                .. LineUnlessNull("CoolDownMinutes", entry.CoolDownMinutes),
                .. LineUnlessNull("DurationMinutes", entry.DurationMinutes),
            ]);
            Gui.Space(15);
        }
        Gui.Heading("Scheduled Events:");
        if (_running.Count == 0) Gui.Bold("No events are scheduled");
        foreach (var liveEvent in _running)
        {
            // EndDateTime is only printed if HasEnd is true; an event without an end shows "no
            // end" instead of a date.
            var end = liveEvent.HasEnd ? $"{liveEvent.EndDateTime:g}" : "no end";
            Gui.Lines($"Scheduled Event Type: {liveEvent.LiveEventType}", $"Scheduled Event Variant: {liveEvent.VariantID}", $"Until: {end}");
        }
        // Both lists come from separate queries over the same schedule, so nothing here prevents
        // an entry from appearing in both.
        DrawRefused("NON Scheduled Events:", _notScheduled, "No NON scheduled events");
        DrawRefused("On Cool down Scheduled Events:", _onCoolDown, "No events are on Cooldown");
    }

    /// <summary>
    /// The schedule must be read first, because the three reports filter exactly these entries. The
    /// reports are extension methods in ScheduleReports that ask the selector about each entry and
    /// return finished lists, so drawing doesn't evaluate the rules again.
    /// </summary>
    partial void OnResolved(ServiceDependencyResolver dependencyResolver)
    {
        _schedule = Schedule.GetSchedulingData();
        _running = Selector.GetAllScheduledLiveEvents(_schedule);
        _notScheduled = Selector.GetNonScheduledDebugData(_schedule);
        _onCoolDown = Selector.GetLiveEventsOnCoolDown(_schedule);
    }

    /// <summary>
    /// Returns no element or one, so that a caller can spread the result into its list of lines.
    /// Only null omits the line: a cooldown of 0 still gives "CoolDownMinutes: 0".
    /// </summary>
    private static string[] LineUnlessNull(string name, object? rule) => rule == null ? [] : [$"{name}: {rule}"];

    /// <summary>
    /// Draws either kind of refused entry. The reason was already put into words by
    /// ScheduleReports, for example "On cooldown", and is printed unchanged.
    /// </summary>
    private static void DrawRefused(string heading, List<LiveEventDebugData> refused, string emptyText)
    {
        Gui.Heading(heading);
        if (refused.Count == 0) Gui.Bold(emptyText);
        foreach (var entry in refused)
        {
            Gui.Lines(
                $"Scheduled Event Type: {entry.LiveEventType}",
                $"Scheduled Event Variant: {entry.VariantID}",
                $"Failed Schedule Method: {entry.FailedScheduleReason}");
        }
    }
}

/// <summary>Shows which live-event variants the player is eligible for, and the reasons for not being eligible for the others.</summary>
internal sealed partial class DebugScreenLiveEventVariants : DebugScreen
{
    private List<ILiveEventVariantData> _all = [], _eligible = [];
    private List<LiveEventDebugData> _nonEligible = [];

    [Injected] private partial ILiveEventVariantFilterService VariantFilter { get; }

    public override string GetName() => "QA/Live Event Variants";

    public override void DrawGUI(int width, int height)
    {
        // Without variants even this heading is omitted, whereas the two sections below keep their
        // headings and say that they are empty.
        if (_all.Count > 0) Gui.Heading("All Variant data:");
        foreach (var variant in _all)
        {
            Gui.Lines(
                $"Variant ID: {variant.VariantID}",
                $"Variant Level Range: Min - {variant.MinLevel} Max - {variant.MaxLevel}",
                $"Variant Fulfill Limit: {variant.FulfillLimit}",
                $"Variant Priority: {variant.Priority}");
        }
        Gui.Heading("Eligible Variants:");
        if (_eligible.Count == 0) Gui.Bold("There are no Eligible Variants");
        foreach (var variant in _eligible) Gui.Label($"Variant ID: {variant.VariantID}");
        Gui.Heading("NON Eligible Variants:");
        if (_nonEligible.Count == 0) Gui.Bold("There are no NON Eligible Variants");
        foreach (var variant in _nonEligible)
            Gui.Lines($"Live Event Type: {variant.LiveEventType}", $"Variant ID: {variant.VariantID}", $"Fail Reason: {variant.FailedScheduleReason}");
    }

    /// <summary>
    /// One call replaces all three lists, so the eligible and non-eligible variants come from the
    /// same evaluation as the full list.
    /// </summary>
    partial void OnResolved(ServiceDependencyResolver dependencyResolver) => VariantFilter.GetVariantDebugData(out _all, out _eligible, out _nonEligible);
}

/// <summary>Controls the running star tournament.</summary>
internal sealed partial class DebugScreenStarTournament : DebugScreen
{
    [Injected] private partial IStarTournamentSaveDataProvider SaveData { get; }
    [Injected] private partial IStarTournamentService Tournaments { get; }
    [Injected] private partial CharacterManager CharacterManager { get; }

    public override string GetName() => "QA/StarTournament";

    public override void DrawGUI(int width, int height)
    {
        // The second lookup only runs if the first finds nothing, and both fill the same variable.
        // After this check it holds the running tournament or, failing that, the ended one.
        if (!SaveData.HasActiveTournament(out var active) && !SaveData.HasEndedTournament(out active))
        {
            Gui.Bold("No Active Tournament:");
            return;
        }
        Gui.Bold("Star Tournament is active");
        Gui.Lines(
            $"Player's Star Count: {active.PlayerStarCount}, Stars needed to Enter: {active.Config.StarsToEnter}",
            $"Tournament Start: {active.StartTime:g}, End: {active.EndTime:g}");
        // The star count above was drawn before this button, so an added star appears there in the
        // next draw.
        EventButtons.Draw("Add a Star", () => SaveData.TryAddStars(1));
        EventButtons.Draw("Add 10 Star", () => SaveData.TryAddStars(10));
        // Time advances by moving the tournament back: both start and end become earlier by the
        // step, which keeps its length. After one "Hour" step, a tournament from 10:00 to 15:00
        // runs from 9:00 to 14:00.
        EventButtons.DrawTimeSteps(SaveData.CheatsOffsetTime);
        EventButtons.Draw("End Active Tournament", () => Tournaments.TryEndActiveTournament());
        // This changes the player and not the event, so it uses a plain button that doesn't update
        // the access points.
        if (Gui.Button("Clear User Name")) CharacterManager.Player.SetUsername("");
        EventButtons.Draw("Clear Info Popup View Count", SaveData.ClearInfoPopupViewCount);
    }
}

/// <summary>Controls the running win streak.</summary>
internal sealed partial class DebugScreenStreakFusion : DebugScreen
{
    [Injected] private partial IStreakFusionSaveDataProvider SaveData { get; }
    [Injected] private partial ICoolDownTimerProvider CoolDownTimers { get; }
    [Injected] private partial PlayerState PlayerState { get; }

    public override string GetName() => "QA/StreakFusion";

    public override void DrawGUI(int width, int height)
    {
        // Stands before the check for a streak, so that it can also be used without one, for
        // example to clear a remaining cooldown. The cooldown has its own provider and is reset
        // separately, for the one ID given here.
        EventButtons.Draw("Reset all Streak data", () =>
        {
            SaveData.DebugResetAllStreakData();
            CoolDownTimers.ResetCoolDown(LiveEventType.StreakFusion, "streakFusionOffer1");
        });
        if (!SaveData.HasActiveStreak(out var active))
        {
            Gui.Bold("No streak fusion active:");
            return;
        }
        Gui.Bold("Streak fusion is active");
        Gui.Lines(
            $"Player's current Streak: {active.CurrentStreak}, Streak goal: {active.StreakGoal}",
            $"Streak started on level: {active.StartingLevel}, Highest Streak: {active.HighestStreak}",
            $"Streak Started: {active.StartDateTime:g}, End: {active.EndDateTime:g}");
        // DebugIncreaseStreak moves the starting level back by one before it asks for the
        // increase, so "Streak started on level" drops too.
        EventButtons.Draw("Increase Streak", SaveData.DebugIncreaseStreak);
        EventButtons.Draw("Clear Streak", () => SaveData.ClearStreak(PlayerState.NextLevel));
        EventButtons.Draw("Kill Active Streak", SaveData.DebugResetActiveStreak);
        // Moves only the end, unlike the time steps below, which shift start and end together.
        // Clicked at 12:00:00, it makes the streak end at 12:00:15 with its start unchanged.
        EventButtons.Draw("Set to 15 seconds before Streak ends", () => SaveData.DebugSetTimeBeforeEnd(TimeSpan.FromSeconds(15)));
        EventButtons.DrawTimeSteps(SaveData.DebugTimeOffset);
    }
}

/// <summary>Buttons that change an event. Its button above the map, which otherwise waits for a change of the menu, shows the change immediately.</summary>
internal static class EventButtons
{
    /// <summary>
    /// The names become part of the button texts, so they must differ from each other to keep the
    /// buttons distinguishable.
    /// </summary>
    private static readonly (string Name, TimeSpan Time)[] Steps =
    [
        ("Minute", TimeSpan.FromMinutes(1)),
        ("Hour", TimeSpan.FromHours(1)),
        ("Day", TimeSpan.FromDays(1)),
    ];

    /// <summary>
    /// The change must run before the update, because the access points would otherwise be
    /// refreshed from the old state. If the change throws, the update is skipped. An
    /// IAccessPointManager must be registered by the time a button is clicked.
    /// </summary>
    public static void Draw(string text, Action change)
    {
        if (!Gui.Button(text)) return;
        change();
        GameServices.Find<IAccessPointManager>()!.UpdateAccessPoints();
    }

    /// <summary>Draws buttons that advance the event's time.</summary>
    public static void DrawTimeSteps(Action<TimeSpan> advance)
    {
        // Each pass has its own time variable, so each button's lambda keeps the step that belongs
        // to its label.
        foreach (var (name, time) in Steps) Draw($"Progress Time by 1 {name}", () => advance(time));
    }
}
