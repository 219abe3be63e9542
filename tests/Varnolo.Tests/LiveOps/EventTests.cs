/*
 * Tests streaks, star tournaments and their invitations in a complete game whose clock is shifted
 * to a chosen day. Each test starts on a Thursday with the event services initialized, joins
 * events through Join, and moves on with GoTo. Restart quits the game and opens a new one on the
 * same folder, so whatever is still there afterwards came from the saved data. A second class
 * checks the stars of tournament bots at fixed times, without a running game.
 */
using Varnolo.Config;
using Varnolo.Core.Services;
using Varnolo.Core.Utilities;
using Varnolo.Economy.Offers;
using Varnolo.LiveOps.Schedule;
using Varnolo.LiveOps.Streaks;
using Varnolo.LiveOps.Tournaments;
using Varnolo.Match.Session;
using Varnolo.Match.Session.Flow;
using Varnolo.Match.Session.Games;
using Varnolo.Match.Session.Sagas;
using Varnolo.Players.Profiles;
using Varnolo.Players.SaveGame;
using Varnolo.Save;
using Varnolo.Save.Data;
using Varnolo.Ui.Navigation;

namespace Varnolo.Tests.LiveOps;

/// <summary>Tests live events in the complete game, on the days that each test chooses.</summary>
public sealed class EventTests : IDisposable
{
    /// <summary>
    /// Day 0 for GoTo. Day 3.1 is therefore Thursday at 02:24 UTC, and 8.1 is Tuesday of the
    /// following week.
    /// </summary>
    private static readonly DateTime Monday = new(2026, 12, 21, 0, 0, 0, DateTimeKind.Utc);

    /// <summary>
    /// Shared by all runs of one test, which is how progress gets past a restart.
    /// </summary>
    private readonly string _folder = Directory.CreateTempSubdirectory("varnolo").FullName;
    private GameRun _run;

    public EventTests()
    {
        // The clock is set before the game is created, so the game and its services start on the
        // chosen day.
        GoTo(days: 3.1);
        _run = new(_folder);
        _run.Save.MainSagaProgression.NextLevel = 20;
        Await<ILiveOpsService>();
        Await<IStreakFusionService>();
        Await<IStarTournamentService>();
    }

    /// <summary>
    /// Looked up at each use, because Restart replaces the game and an older reference would still
    /// point into the one that has quit.
    /// </summary>
    private IStreakFusionSaveDataProvider Streak => _run.Get<IStreakFusionSaveDataProvider>();
    private IStarTournamentSaveDataProvider Race => _run.Get<IStarTournamentSaveDataProvider>();

    public void Dispose()
    {
        _run.Dispose();
        // The shift is static and would otherwise move the clock of later tests.
        GameClock.Shift = TimeSpan.Zero;
        TestFolder.Delete(_folder);
    }

    [Fact]
    public void The_map_invites_players_to_one_running_event_at_a_time()
    {
        Assert.Equal("streakFusionOffer4", FindInvitation());
        // A display that was just recorded puts the streak on cool-down, so the tournament gets
        // its turn.
        _run.Get<ICoolDownTimerProvider>().UpdateCoolDown(LiveEventType.StreakFusion, "streakFusionOffer4");
        Assert.Equal("starTournamentOffer1", FindInvitation());

        // Players aren't invited again to an event that they have joined.
        Join(LiveEventType.StarTournament);
        GoTo(days: 3.5);
        Assert.Equal("streakFusionOffer4", FindInvitation());
        Join(LiveEventType.StreakFusion);
        // Both events have now been joined, so the streak is no longer suggested.
        Assert.NotEqual(LiveEventType.StreakFusion, FindEvent().LiveEventType);

        // This week's streak event ends on Saturday at 23:00.
        Streak.DebugResetAllStreakData();
        // The reset above undoes the joining, so the player can be invited to the same event
        // again.
        GoTo(days: 5.4);
        Assert.Equal("streakFusionOffer4", FindInvitation());
        // Day 5.5 is Saturday at 12:00 UTC, and 5.4 was 09:36. The invitation disappears between
        // the two.
        GoTo(days: 5.5);
        Assert.NotEqual("streakFusionOffer4", FindInvitation());

        // Players who return after the end of their event are invited to the next one.
        Join(LiveEventType.StreakFusion);
        GoTo(days: 6.1);
        var popUps = _run.Get<ILiveEventPopUpManager>();
        // On Sunday the menu opens for the next variant, although the player had joined the one
        // before.
        Assert.Equal([PopupMenu.StreakFusionMain], popUps.ChooseEvent());
        Assert.Equal("streakFusionOffer1", popUps.CurrentLiveEvent.VariantID);
    }

    [Fact]
    public void A_streak_survives_restarts_and_pays_its_reward_only_once()
    {
        Join(LiveEventType.StreakFusion);
        Streak.TryIncreaseStreak();
        Streak.ClearStreak(20);
        Assert.True(Streak.HasActiveStreak(out var active));
        Assert.Equal(0, active.CurrentStreak);
        // Clearing resets the current streak but keeps the highest one.
        Assert.Equal(1, active.HighestStreak);
        Assert.Equal(1, active.NumberOfStreakResets);
        Assert.Equal(5, active.StreakGoal);

        // An unfinished level breaks the streak at the next start, and the player is notified.
        Streak.TryIncreaseStreak();
        // Marks a level as being played and then quits without a result. The next start takes this
        // as a loss: the streak returns to 0, the resets go from 1 to 2 and the mark is removed.
        Streak.SetAtStake(true);
        Restart();
        Assert.True(_run.Get<IStreakFusionService>().HasLostByLeaving);
        Assert.True(Streak.HasActiveStreak(out active));
        Assert.Equal(0, active.CurrentStreak);
        Assert.Equal(2, active.NumberOfStreakResets);
        Assert.False(active.IsAtStake);

        // The fifth win reaches the goal. The streak then stops being active and becomes a reward
        // to collect, so a sixth win is refused.
        for (var win = 0; win < 5; win++) Assert.True(Streak.TryIncreaseStreak());
        Assert.False(Streak.HasActiveStreak(out _));
        Assert.True(Streak.HasOutstandingReward(out _));
        Assert.False(Streak.TryIncreaseStreak());
        Restart();
        var gems = _run.Gems;
        Assert.Single(Streak.GrantReward());
        // The second call finds nothing left to grant, so the gems grow by 60 once. The restart
        // below makes sure that the payment was saved too.
        Assert.Empty(Streak.GrantReward());
        Assert.Equal(gems + 60, _run.Gems);
        Restart();
        Assert.Equal(gems + 60, _run.Gems);
        Assert.False(Streak.HasOutstandingReward(out _));
    }

    [Fact]
    public void A_streak_reward_is_kept_while_its_event_is_switched_off()
    {
        Join(LiveEventType.StreakFusion);
        for (var win = 0; win < 5; win++) Streak.TryIncreaseStreak();
        var cloud = (ICloudSave)Streak;
        var feature = _run.Get<IFeaturesConfigProvider>().Data.FeaturesFlags.Find(static flag => flag.Id == "streakFusion")!;
        feature.Enabled = false;
        try
        {
            Assert.False(Streak.HasOutstandingReward(out _));
            // Saves to the cloud format and loads it back while the event is off. The reward is
            // hidden at this time, but must not be lost from the data.
            cloud.ConvertFromCloudFirestore(new GameState { StreakFusionData = (FirestoreStreakFusionData)cloud.ConvertToCloudFirestore()! });
        }
        finally
        {
            // The configuration is static, so the flag is restored even if the test fails.
            feature.Enabled = true;
        }
        Assert.True(Streak.HasOutstandingReward(out var reward) && reward.ChestIds.Count > 0);
    }

    [Fact]
    public void Streaks_are_unchanged_after_loading_them_from_the_cloud()
    {
        Join(LiveEventType.StreakFusion);
        // Kept from before the wins, because the fifth win completes the streak and leaves no
        // active one to copy.
        Assert.True(Streak.HasActiveStreak(out var active));
        for (var win = 0; win < 5; win++) Streak.TryIncreaseStreak();
        // Puts an active streak next to the completed one. Its numbers 2, 3 and 4 all differ, so
        // values that were swapped while loading would change the text.
        Streak.SetActiveStreakFusion(active with { CurrentStreak = 2, HighestStreak = 3, NumberOfStreakResets = 4, IsAtStake = true });
        var save = (BaseCloudSaveDataProvider<StreakFusionSaveData>)Streak;
        var text = save.SerializeToString();
        var record = (FirestoreStreakFusionData)save.ConvertToCloudFirestore()!;
        // Emptied first, so the matching text below can come from nowhere but the cloud record.
        Streak.DebugResetAllStreakData();
        save.ConvertFromCloudFirestore(new GameState { StreakFusionData = record });
        Assert.Equal(text, save.SerializeToString());

        // Damages the record. An active streak without an end date is dropped on loading, while a
        // past one without a variant still leaves its reward to collect.
        record.ActiveEvent!.EndDateTime = default;
        record.HistoricEvents[0].VariantID = "";
        save.ConvertFromCloudFirestore(new GameState { StreakFusionData = record });
        Assert.False(Streak.HasActiveStreak(out _));
        Assert.True(Streak.HasOutstandingReward(out _));
        Assert.Equal(0, Streak.CompletedCount);
    }

    [Fact]
    public void The_first_display_of_an_offer_is_kept_in_every_save_format()
    {
        var displays = (LiveEventDataProvider)_run.Get<ILiveEventDataProvider>();
        var older = (IGameStateRecord)displays;
        displays.Reset();
        displays.SetLiveEventFirstDisplay(new(LiveEventType.StarterPack, "pack", Monday, default));
        // Read back from the provider, because both expected texts have to contain exactly this
        // time.
        var time = SaveDateTimeUtils.ToText(displays.FindFirstDisplay("pack")!.Value);
        // The same data in two formats, which differ in the names of their properties. The newer
        // reader has to accept both texts.
        var (text, olderText) = (displays.SerializeToString(), older.Serialize());
        var record = new GameState { LiveEventData = (FirestoreLiveEventData)displays.ConvertToCloudFirestore() };
        Assert.Equal(
            $$"""{"FirstDisplayTracking":[{"LiveEventType":"StarterPack","VariantID":"pack","FirstDisplayTime":"{{time}}","EndDateTime":"2026-12-21T00:00:00"}]}""",
            text);
        Assert.Equal(
            $$"""{"liveEventFirstDisplayTrackingData":[{"liveEventType":"StarterPack","variantID":"pack","firstDisplayTime":"{{time}}","eventEndDateTime":"2026-12-21T00:00:00"}]}""",
            olderText);

        Action[] loads =
        [
            () => displays.DeserializeFromString(text),
            () => displays.DeserializeFromString(olderText),
            () => older.Deserialize(olderText),
            () => displays.ConvertFromCloudFirestore(record),
        ];
        foreach (var load in loads)
        {
            // Without this reset, a load that does nothing would still find the display from the
            // one before.
            displays.Reset();
            load();
            Assert.Equal(time, SaveDateTimeUtils.ToText(displays.FindFirstDisplay("pack")!.Value));
        }
        // What is already known isn't added again.
        older.Deserialize(olderText);
        Assert.Equal(text, displays.SerializeToString());
    }

    [Fact]
    public void A_tournament_that_ends_while_the_game_is_closed_still_pays_its_reward()
    {
        Join(LiveEventType.StarTournament);
        Assert.True(Race.HasActiveTournament(out var active));
        Assert.Equal(19, active.ActiveBots.Select(static bot => bot.BotName).Distinct().Count());
        // Players who join halfway through aren't behind.
        Assert.All(_run.Get<IStarTournamentService>().GetStandings(), static row => Assert.InRange(row.StarCount, 0, 7));
        // Far more stars than the bots have, so the player wins the reward.
        Race.TryAddStars(500);
        // The end passes without the running game being updated, and the restarted game has to
        // notice it.
        GoTo(days: 10);
        Restart();
        var tournaments = _run.Get<IStarTournamentService>();
        var gems = _run.Gems;
        Assert.True(tournaments.HasOutstandingRewards());
        Assert.Single(tournaments.GrantReward());
        Assert.Empty(tournaments.GrantReward());
        Assert.Equal(gems + 150, _run.Gems);
        // With one tournament played, the average equals its 500 stars.
        Assert.Equal(500f, Race.AverageScore);
    }

    [Fact]
    public void The_last_level_does_not_end_the_star_race()
    {
        Join(LiveEventType.StarTournament);
        WinWithThreeStars(level: 12);
        // Winning the same level again adds nothing while there are new levels to play, so the
        // count stays at 3.
        WinWithThreeStars(level: 12);
        Assert.True(Race.HasActiveTournament(out var race) && race.PlayerStarCount == 3);
        // Moves the player past the last level. Now that there is nothing new to play, a repeated
        // win does count, and 3 stars become 6.
        _run.Save.MainSagaProgression.NextLevel = SagaProgression.LastLevel + 1;
        WinWithThreeStars(level: 12);
        Assert.True(Race.HasActiveTournament(out race) && race.PlayerStarCount == 6);
    }

    [Fact]
    public void Events_resume_once_a_clock_that_was_ahead_is_corrected()
    {
        Join(LiveEventType.StreakFusion);
        Join(LiveEventType.StarTournament);
        for (var win = 0; win < 3; win++) Streak.TryIncreaseStreak();
        Race.TryAddStars(500);
        GoTo(days: 300);
        Restart();
        // Gives the game a chance to move on to newer events while the clock is ahead. The stored
        // progress must still be there when the clock returns.
        _run.Get<ILiveEventPopUpManager>().ChooseEvent();
        Assert.False(Streak.HasActiveStreak(out _));
        Assert.False(Race.HasActiveTournament(out _));
        // The reward is offered here but not granted. That matters below, where the same
        // tournament becomes active again.
        Assert.Equal([PopupMenu.StarTournamentReward], _run.Get<ILiveEventPopUpManager>().GetOutstandingRewards());

        GoTo(days: 3.2);
        Restart();
        Assert.Empty(_run.Get<ILiveEventPopUpManager>().GetOutstandingRewards());
        // Both events are back with the progress from before the jump, 3 wins and 500 stars.
        Assert.True(Streak.HasActiveStreak(out var streak) && Race.HasActiveTournament(out var race)
            && (streak.CurrentStreak, race.PlayerStarCount) == (3, 500));
    }

    [Fact]
    public void With_the_clock_ahead_an_event_pays_once_and_blocks_no_later_ones()
    {
        Join(LiveEventType.StreakFusion);
        Join(LiveEventType.StarTournament);
        Race.TryAddStars(500);
        // Exactly 43 weeks after the start of the test, so it is the same time of the week.
        GoTo(days: 7 * 43 + 3.1);
        var gems = _run.Gems;
        Assert.Single(_run.Get<IStarTournamentService>().GrantReward());
        Assert.Equal(gems + 150, _run.Gems);
        Join(LiveEventType.StreakFusion);
        // Records a display and a completed streak that lie far ahead of the real date. Neither
        // may block the streak once the clock is back.
        _run.Get<ICoolDownTimerProvider>().UpdateCoolDown(LiveEventType.StreakFusion, "streakFusionOffer4");
        for (var win = 0; win < 5; win++) Streak.TryIncreaseStreak();
        Streak.GrantReward();

        // This week's streak can start again. The race has paid out, so the next one is next week's.
        GoTo(days: 3.2);
        Assert.Equal("streakFusionOffer4", FindInvitation());
        Join(LiveEventType.StreakFusion);
        Assert.True(Streak.HasActiveStreak(out _));
        Assert.NotEqual(LiveEventType.StarTournament, FindEvent().LiveEventType);
        // The following week has a tournament of its own, which the early payment doesn't block.
        GoTo(days: 8.1);
        Assert.Equal(LiveEventType.StarTournament, FindEvent(LiveEventType.StarTournament).LiveEventType);
    }

    [Fact]
    public void Corrupt_event_data_is_logged_and_does_not_prevent_the_next_tournament()
    {
        // Collects the errors while broken data is read. The cut-off text has to log exactly one
        // and not throw.
        using (var log = new ErrorLog())
        {
            ((IGameStateRecord)Race).Deserialize("{ \"Active\": 7");
            Assert.Single(log.Errors);
            _run.Host.Stage.Prefs.Set("LIVE_EVENTS_COOLDOWN_SETTINGS", "[");
            // Unreadable cool-downs count as no display at all, so the result is null.
            Assert.Null(_run.Get<ICoolDownTimerProvider>().FindLastDisplay("any"));
        }
        Join(LiveEventType.StarTournament);
        Restart();
        // A tournament joined after the errors is saved and loaded as usual, with its 19 bots.
        Assert.True(Race.HasActiveTournament(out var active) && active.ActiveBots.Length == 19);
    }

    /// <summary>
    /// Stores the distance from the present, so the clock keeps running from the chosen moment. It
    /// doesn't update the game.
    /// </summary>
    private static void GoTo(double days) => GameClock.Shift = Monday.AddDays(days) - DateTime.UtcNow;

    private LiveEventEndDate FindEvent() => _run.Get<ILiveOpsService>().FindEventToShow(SurfacingTriggerType.MainMenuHome) ?? default;

    private LiveEventEndDate FindEvent(LiveEventType type) => _run.Get<ILiveOpsService>().FindRunningEvent(type) ?? default;

    private string? FindInvitation() => FindEvent().VariantID;

    /// <summary>
    /// The event has to be selected before it is activated. Any type other than a streak activates
    /// the star tournament.
    /// </summary>
    private void Join(LiveEventType type)
    {
        _run.Get<ILiveEventPopUpManager>().SelectEvent(type);
        if (type == LiveEventType.StreakFusion) _run.Get<IStreakFusionService>().ActivateStreakFusion();
        else _run.Get<IStarTournamentService>().ActivateStarTournament();
    }

    /// <summary>
    /// Settles a finished level without playing it. The level is recognized by the character who
    /// lost, so that profile has to match.
    /// </summary>
    private void WinWithThreeStars(int level)
    {
        var saga = _run.Get<ISagaService>();
        _run.Get<LevelSettlement>().SettleIfLevel(new GameResults
        {
            Parameters = new() { Launcher = saga.MainSaga },
            Winner = new() { Profile = _run.Player, Rank = Rank.Three },
            Losers = [new() { Profile = saga.GetLevelCharacterProfile(level) }],
        });
    }

    /// <summary>
    /// Quits before opening the new game, as both use the same folder, and then initializes the
    /// services in the same order as the constructor.
    /// </summary>
    private void Restart()
    {
        _run.Quit();
        _run = new(_folder);
        Await<ILiveOpsService>();
        Await<IStreakFusionService>();
        Await<IStarTournamentService>();
    }

    private void Await<T>() where T : class, IService => _run.Host.Run(_run.Get<T>().Initialize);
}

/// <summary>
/// Checks how many stars bots have at a given moment and how equal scores are ordered, using a
/// fixed hour and a single curve.
/// </summary>
public class StandingsTests
{
    private static readonly DateTime Noon = new(2026, 12, 24, 12, 0, 0, DateTimeKind.Utc);

    /// <summary>
    /// The curve has three points, which are reached after 0, 27.5 and 55 minutes with 15, 25 and
    /// 35 stars. After 55 minutes the count stays the same until the end.
    /// </summary>
    [Theory]
    [InlineData(0, 15)]
    [InlineData(27.5, 25)]
    [InlineData(55, 35)] // bots stop five minutes before the end
    [InlineData(60, 35)]
    public void Tournament_bots_gain_stars_as_defined_by_their_curve(double minutes, int stars)
    {
        // The first bot follows the curve "a". The second names a curve that isn't provided, so it
        // keeps the stars it is given here.
        var tournament = new ActiveStarTournament
        {
            StartTime = Noon,
            EndTime = Noon.AddHours(1),
            ActiveBots = [new(5, "a", 30, "Mia"), new(stars, "gone", 30, "Leo")],
            PlayerStarCount = stars,
        };
        var rows = StarTournamentBots.CalculatePositionsAtCheckTime(tournament, new Curves(), "", Noon.AddMinutes(minutes));
        // All three have the same number of stars. They still get separate positions, the bots in
        // their given order and the player last.
        Assert.Equal([("Mia", stars, 1), ("Leo", stars, 2), ("", stars, 3)], rows.Select(static row => (row.PlayerName, row.StarCount, row.Position)));
    }

    private sealed class Curves : IBotCurveProvider
    {
        /// <summary>
        /// Implemented explicitly because a C# class can't have a member with its own name.
        /// </summary>
        IReadOnlyList<BotCurve> IBotCurveProvider.Curves { get; } = [new("a", 10, [0, 5, 10])];
        public BotCurvesData Data => new();
        public string ConfigTypeName => "";
        public bool AutoInitialize => false;
        public bool IsBakedBaselineDataUpToDate => true;
        public Task Initialize() => Task.CompletedTask;
        public Task Initialize(bool force) => Task.CompletedTask;
        public void ResolveDependencies(ServiceDependencyResolver dependencyResolver) { }
    }
}
