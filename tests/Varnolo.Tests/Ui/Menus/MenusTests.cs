/*
 * Checks several parts of the menus that depend on events: targets for stars, the star
 * tournament's rank, event buttons and the texts of popups. The first two tests run the complete
 * game through MatchScreen. The others use a bare HeadlessHost, and the button test replaces the
 * event services and the button with the small classes at the end, which share no state between
 * tests.
 */
using Stagix;
using Varnolo.Core.Services;
using Varnolo.Core.Utilities;
using Varnolo.Economy.Chests;
using Varnolo.Economy.Offers;
using Varnolo.LiveOps.Events;
using Varnolo.LiveOps.Schedule;
using Varnolo.LiveOps.Streaks;
using Varnolo.LiveOps.Tournaments;
using Varnolo.Match.Session;
using Varnolo.Players.Profiles;
using Varnolo.Tests.Ui.Match;
using Varnolo.Ui.Menus;
using Varnolo.Ui.Menus.Events;
using Varnolo.Ui.Navigation;
using Varnolo.Ui.Results.Chests;
using Varnolo.Ui.Results.Stars;
using Varnolo.Ui.Widgets;

namespace Varnolo.Tests.Ui.Menus;

public class MenusTests
{
    [Fact]
    public void The_orb_bar_is_the_first_of_two_targets_for_flying_stars()
    {
        using var screen = new MatchScreen();
        // The position matters here, not just the presence: the orb bar has to be at index 0.
        Assert.IsType<OrbBarView>(UIManager.Instance!.StarReceivers[0]);
        Assert.Equal(2, UIManager.Instance.StarReceivers.Length);
    }

    [Fact]
    public void The_star_tournament_shows_a_higher_rank_when_the_stars_arrive()
    {
        using var screen = new MatchScreen();
        var races = screen.Get<IStarTournamentSaveDataProvider>();
        // The save data is initialized before the tournament is set, and the tournament is set
        // before the map opens, so the access point finds it running.
        screen.Host.Run(races.Initialize);
        races.SetActiveTournament(new()
        {
            StartTime = GameClock.UtcNow.AddHours(-1), EndTime = GameClock.UtcNow.AddDays(1), PlayerStarCount = 9, LastSeenPosition = 3,
        });
        screen.Get<UIService>().GoToMenu(GameMenu.Saga);
        screen.Host.Run(1);
        var accessPoint = screen.Host.Stage.Scenes.FindFirst<StarTournamentAccessPoint>()!;
        var star = new Star { Rank = Rank.One, Filled = new() };
        // The star is first announced and then delivered. The same object is passed both times, as
        // the arrival belongs to the star that was set up.
        accessPoint.SetUpStars([star]);
        accessPoint.AddStar(star);
        // No frame runs after AddStar, so the face of the new rank must be active as soon as the
        // star has arrived.
        Assert.True(accessPoint.Node.GetBelow<StarTournamentRankPosition>()!.Node.Find("Face")!.Active);
    }

    [Fact]
    public void An_event_button_appears_only_for_a_running_event_the_player_has_seen()
    {
        using var host = new HeadlessHost();
        var events = new Events();
        var manager = new AccessPointManager();
        var offer = new Offer();
        var registry = new ServiceRegistry();
        // One object serves both interfaces, so the test controls with two properties which event
        // runs and whether the player has seen it.
        registry.RegisterService<ILiveOpsService>(events);
        registry.RegisterService<ILiveEventDataProvider>(events);
        manager.ResolveDependencies(registry.Resolver);
        manager.Setup([offer], []);

        manager.UpdateAccessPoints();
        // End is null while the button is hidden, so each assertion on it reads the last call of
        // Display or Hide.
        Assert.Null(offer.End);
        events.Running = new(LiveEventType.NoAds, "weekend", DateTime.MaxValue, default);
        manager.UpdateAccessPoints();
        // The event is running but IsSeen is still false, and that keeps the button hidden.
        Assert.Null(offer.End);
        // The type differs from that of the offer, so the offer must not react even though the
        // variant and the end date match.
        manager.DisplayForFirstTime(LiveEventType.StarterPack, "weekend", DateTime.MaxValue);
        Assert.Null(offer.End);
        manager.DisplayForFirstTime(LiveEventType.NoAds, "weekend", DateTime.MaxValue);
        // Set by hand, so that the following update depends on the seen flag and not on what the
        // call before it has recorded.
        events.IsSeen = true;
        manager.UpdateAccessPoints();
        Assert.Equal(DateTime.MaxValue, offer.End);
        // Ending the event is enough to hide the button again, although it still counts as seen.
        events.Running = default;
        manager.UpdateAccessPoints();
        Assert.Null(offer.End);
    }

    [Fact]
    public void Event_popups_show_all_the_texts_from_their_table()
    {
        using var host = new HeadlessHost(1080, 1920);
        var end = GameClock.UtcNow.AddDays(1);
        // The "&" marks where a popup inserts a number: "Win &" with a goal of 4 becomes "Win 4".
        // In the same way, "Get & stars" below becomes "Get 3 stars".
        var streak = new StreakFusionViewData
        {
            Title = "Row", SubTitle = "Under it", InstructionText1 = "Win &", InstructionText2 = "without a loss", InstructionText3 = "for a chest",
            ButtonText = "Go", TimerText = "Gone in",
        };
        var race = new StarTournamentViewData
        {
            Title = "Race", SubTitle = "Get & stars", StartPanelBody = "and be quick", StartPanelButtonText = "Run", LeaderBoardButtonText = "On",
            TimeLeftText = "Over in",
        };
        var offer = new StarTournamentOfferData { StarsToEnter = 3, StarTournamentViewData = race };
        // FindMissing returns the expected texts that have no label, so an empty result means that
        // the popup shows them all.
        Assert.Empty(FindMissing(
            StreakFusionPopUpView.Build(new() { StreakGoal = 4, StreakFusionViewData = streak }, [], null, null, end, Nothing, Nothing, Nothing),
            "Row", "Under it", "Win 4", "without a loss", "for a chest", "Go", "Gone in"));
        Assert.Empty(FindMissing(
            StarTournamentStartPopUpView.Build(offer, Chest.None, null, end, Nothing, Nothing, Nothing, Nothing),
            "Race", "Get 3 stars", "and be quick", "Run", "Over in"));
        Assert.Empty(FindMissing(
            StarTournamentLeaderboardPopUpView.Build(
                new() { Config = offer, EndTime = end }, [new(1, 5, "", IsPlayer: true)], static _ => Chest.None, null, Nothing, Nothing, Nothing),
            "On", "Over in"));

        static void Nothing() { }

        IEnumerable<string> FindMissing(PopupFrame popup, params string[] texts)
        {
            // A popup frame has to be placed in a rectangle before there is a node to show.
            var node = popup.In(Rect.Around(0, 0, PopupFrame.Width, 0));
            host.Stage.Scenes.Show("Popup", [node]);
            host.Step(3);
            // A text counts as found only if it is the whole text of a label. Case is ignored, and
            // further labels in the popup do no harm.
            return texts.Except(node.AllBelow<Label>().Select(static label => label.Text), StringComparer.OrdinalIgnoreCase);
        }
    }

    /// <summary>
    /// Stands in for an event button and turns Display and Hide into a date that the test can read.
    /// It reacts to one type of event, NoAds.
    /// </summary>
    private sealed class Offer : AccessPointViewBase
    {
        public DateTime? End { get; private set; }
        public override LiveEventType Type => LiveEventType.NoAds;
        public override void Display(string variantID, DateTime endDateTime) => End = endDateTime;
        public override void Hide() => End = null;
    }

    /// <summary>
    /// Holds at most one running event and a single seen flag for every variant. Both are set
    /// directly by the test, or by the manager through the interface.
    /// </summary>
    private sealed class Events : ILiveOpsService, ILiveEventDataProvider
    {
        public LiveEventEndDate Running { get; set; }
        public bool IsSeen { get; set; }
        public bool AutoInitialize => false;

        public LiveEventEndDate? FindEventToShow(SurfacingTriggerType trigger) => FindRunningEvent(Running.LiveEventType);

        /// <summary>
        /// A search for None finds nothing, even when Running has that very type because no event
        /// is set.
        /// </summary>
        public LiveEventEndDate? FindRunningEvent(LiveEventType type) => type != LiveEventType.None && Running.LiveEventType == type ? Running : null;

        /// <summary>
        /// The type is spelled out because a bare default would mean null here, and null says that
        /// the event has not been seen.
        /// </summary>
        public DateTime? FindFirstDisplay(string? variantID) => IsSeen ? default(DateTime) : null;

        public void SetLiveEventFirstDisplay(LiveEventEndDate liveEventEndDate) => IsSeen = true;
        public void Reset() => IsSeen = false;
        public Task Initialize() => Task.CompletedTask;
        public void ResolveDependencies(ServiceDependencyResolver dependencyResolver) { }
    }
}
