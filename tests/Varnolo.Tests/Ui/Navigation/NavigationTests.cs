/*
 * Checks how UIService handles requests for menus and popups, above all those that arrive while
 * another one is moving. The constructor wires the service to controllers full of empty views,
 * records its events as short texts in _events, and clears that list once the start has settled.
 * Tests then send requests, separated by Run for a moment within a transition or Settle for its
 * end, and compare the list with the expected order. Time moves only in Run, which steps both the
 * stage and the hooks.
 */
using Stagix;
using Varnolo.Config;
using Varnolo.Core.Services;
using Varnolo.Sound;
using Varnolo.Tests.Config;
using Varnolo.Tests.Match;
using Varnolo.Tests.Tracking;
using Varnolo.Tracking;
using Varnolo.Ui.Navigation;

namespace Varnolo.Tests.Ui.Navigation;

/// <summary>Tests navigation between a few empty menus and popups, including requests that arrive during an animation.</summary>
public sealed class NavigationTests : IDisposable
{
    private readonly HeadlessHost _host = new();
    private readonly ConfigWorld _world = new(ownResources: false);
    /// <summary>
    /// Registered as the provider of hooks and advanced by Run, one tick for each frame of the
    /// stage.
    /// </summary>
    private readonly FakeHooks _hooks = new();
    private readonly RecordedTracking _tracking;
    private readonly UIService _ui = new();
    private readonly List<string> _events = [];

    public NavigationTests()
    {
        // The services are registered before Load and Initialize run, so that both can find them
        // in the registry.
        var registry = _world.Registry;
        _tracking = (RecordedTracking)registry.GetService<ITrackingManager>()!;
        registry.RegisterService<IStagixHooksProvider>(_hooks);
        registry.RegisterService<IFeaturesConfigProvider>(FeaturesConfig.Instance);
        registry.RegisterService<ICrashReporter>(new SilentCrashReporter());
        registry.RegisterService<INextLevelProvider>(new FirstLevelProvider());
        registry.RegisterService(_ui);
        _world.Load();
        // Blocks until the service is ready, since a constructor can't await. The controllers are
        // registered only after that.
        _ui.Initialize().Wait();

        var menus = new MenuController(new SilentCrashReporter());
        // Each Create call lists the kinds that exist, with the empty one first. A menu that isn't
        // listed here, such as Pvp, counts as missing.
        menus.Setup(
            Create(GameMenu.None, GameMenu.Saga, GameMenu.Store, GameMenu.Board), Create(MenuBackground.None, MenuBackground.Wood), ViewTransitions.Default);
        _ui.RegisterMenuController(menus);
        var popups = new PopupViewController();
        popups.Setup(
            Create(PopupMenu.None, PopupMenu.NoAds, PopupMenu.RateUs, PopupMenu.PiggyBank, PopupMenu.KeepPlaying),
            Create(PopupBackcast.None, PopupBackcast.Show),
            ViewTransitions.Default);
        _ui.RegisterPopupViewController(popups);
        // The three kinds of entries are told apart by their form: "Saga" is a menu, "+NoAds" is a
        // popup that was shown, and "closed" has no name because the event passes none.
        _ui.OnMenuChanged += menu => _events.Add($"{menu}");
        _ui.OnPopupShown += popup => _events.Add($"+{popup}");
        _ui.OnPopupClosed += () => _events.Add("closed");
        // Registering the controllers may start transitions of its own. They end here, and their
        // events are removed so that each test begins with an empty list.
        Settle();
        _events.Clear();
    }

    public void Dispose()
    {
        _world.Dispose();
        _host.Dispose();
    }

    [Fact]
    public void Of_several_menus_requested_during_a_transition_only_the_last_one_opens()
    {
        _ui.GoToMenu(GameMenu.Saga);
        Run(.05f);
        // The transition to Saga is still running, so these requests have to wait. Board replaces
        // Store, and asking for Board twice opens it once.
        _ui.GoToMenu(GameMenu.Store);
        _ui.GoToMenu(GameMenu.Board);
        _ui.GoToMenu(GameMenu.Board);
        Settle();
        // Request the same menu again while it's opening.
        _ui.GoToMenu(GameMenu.Store);
        Run(.05f);
        _ui.GoToMenu(GameMenu.Store);
        Settle();
        Assert.Equal(["Saga", "Board", "Store"], _events);
        // The startup sends other reports in the meantime.
        Assert.Contains("source=Board destination=Store", _tracking.Reports.Last(static report => report.StartsWith("gp_menu_open ")));
    }

    [Fact]
    public void Requesting_a_missing_or_refused_menu_changes_nothing()
    {
        using var errors = new ErrorLog();
        // Pvp has no view and Store is refused by the mutator below. Neither raises an event, and
        // together they log a single error.
        _ui.GoToMenu(GameMenu.Pvp);
        _ui.RegisterMenuTransitionMutator((GameMenu menu, ref MenuBackground _, ref ViewTransition _, GameMenu _) => menu != GameMenu.Store);
        _ui.GoToMenu(GameMenu.Store);
        Settle();
        Assert.Empty(_events);
        Assert.Equal(GameMenu.None, _ui.CurrentMenu);
        Assert.Single(errors.Errors);
    }

    [Fact]
    public void Only_popups_that_were_open_make_a_sound_when_closed()
    {
        List<Stagix.Sound> sounds = [];
        // The popup sounds are played by this node, so it must be on the stage before the first
        // popup opens.
        _host.Stage.Scenes.Show("Sounds", [NoiseManager.Build()]);
        _host.Stage.Sound.Played += sounds.Add;
        foreach (var popup in new[] { PopupMenu.NoAds, PopupMenu.RateUs })
        {
            _ui.ShowPopup(popup);
            Settle();
        }
        // Closes RateUs, and NoAds reappears from below. That makes one closing sound but no
        // second opening sound.
        _ui.GoBackPopup();
        Settle();
        Assert.Equal(PopupMenu.NoAds, _ui.CurrentPopup);
        Assert.Equal([UiSounds.PopupOpen.Sound, UiSounds.PopupOpen.Sound, UiSounds.PopupClose.Sound], sounds);

        _ui.GoBackPopup();
        Settle();
        // NoAds was the last popup. Its own sounds are dropped here, so the next step back, with
        // nothing open, must be silent.
        sounds.Clear();
        _ui.GoBackPopup();
        Settle();
        Assert.Empty(sounds);
    }

    [Fact]
    public void Popups_open_one_by_one_and_covered_ones_reappear()
    {
        _ui.ShowPopup(PopupMenu.NoAds);
        Run(.05f);
        _ui.ShowPopup(PopupMenu.RateUs);
        _ui.ShowPopup(PopupMenu.RateUs);
        Settle();
        // RateUs was requested while NoAds was opening, so it is queued, and it stays queued while
        // NoAds is open.
        Assert.Equal(["+NoAds"], _events);

        // A further request sets the queue moving: RateUs, which has waited longer, comes before
        // PiggyBank.
        _ui.ShowPopup(PopupMenu.PiggyBank);
        Settle();
        Assert.Equal(["+NoAds", "+RateUs"], _events);
        // The second request arrives while the first is still being carried out, with no frame
        // between them.
        _ui.GoBackPopup();
        _ui.GoBackPopup();
        Settle();
        _ui.GoBackPopup();
        Settle();
        _ui.GoBackPopup();
        Settle();
        Assert.Equal("closed", _events[^1]);
        // Several popups go away but there is one "closed": the event tells that no popup is left,
        // not that one of them has gone.
        Assert.Equal(1, _events.Count(static name => name == "closed"));
        Assert.Equal(PopupMenu.None, _ui.CurrentPopup);
    }

    [Theory]
    [InlineData(PopupMenu.None)]
    [InlineData(PopupMenu.RateUs)]
    public void A_covered_popup_that_closes_before_it_has_reappeared_stays_away(PopupMenu below)
    {
        // With None, NoAds is the lowest popup. With RateUs there is another one below it, which
        // has to reappear in its place.
        if (below != PopupMenu.None) _ui.ShowPopup(below);
        Settle();
        _ui.ShowPopup(PopupMenu.NoAds);
        Settle();
        _ui.ShowPopup(PopupMenu.PiggyBank);
        Settle();
        _ui.GoBackPopup();
        Run(.05f);
        // Only .05 seconds have passed since PiggyBank was told to close, so NoAds is closed by
        // name while it is on its way back.
        _ui.ClosePopup(PopupMenu.NoAds);
        Settle();
        // Passes if "+NoAds" occurs exactly once, whatever else is in the list, so the interrupted
        // return must not be reported as a new showing.
        Assert.Single(_events, "+NoAds");
        Assert.Equal(below, _ui.CurrentPopup);
    }

    [Fact]
    public void A_popup_returns_if_the_next_one_closes_before_it_has_appeared()
    {
        _ui.ShowPopup(PopupMenu.NoAds);
        Settle();
        _ui.ShowPopup(PopupMenu.PiggyBank);
        Run(.05f);
        // Closes PiggyBank while it is still opening, when NoAds is already giving way to it.
        _ui.ClosePopup(PopupMenu.PiggyBank);
        Settle();
        Assert.Equal(PopupMenu.NoAds, _ui.CurrentPopup);
        // Being the current popup isn't enough: the content under its node has to be active again
        // too.
        Assert.True(_host.Stage.Scenes.Roots.Single(static node => node.Name == "NoAds").Find("Content")!.Active);
    }

    [Fact]
    public void A_popup_requested_again_while_it_opens_closes_only_once()
    {
        _ui.ShowPopup(PopupMenu.NoAds);
        // Covers both kinds of repeated request, one in the same frame and one .05 seconds into
        // the opening.
        _ui.ShowPopup(PopupMenu.NoAds);
        Run(.05f);
        _ui.ShowPopup(PopupMenu.NoAds);
        Settle();
        _ui.GoBackPopup();
        Settle();
        Assert.Equal(["+NoAds", "closed"], _events);
    }

    [Fact]
    public void A_popup_requested_again_right_after_closing_reopens_and_can_be_closed()
    {
        _ui.ShowPopup(PopupMenu.NoAds);
        Settle();
        _ui.GoBackPopup();
        // No frame runs between closing and asking again, so the popup is still open on the stage.
        // The close must be completed and reported before it is shown anew.
        _ui.ShowPopup(PopupMenu.NoAds);
        Settle();
        Assert.Equal(["+NoAds", "closed", "+NoAds"], _events);
        _ui.CloseAllPopups();
        Settle();
        Assert.Equal(PopupMenu.None, _ui.CurrentPopup);
    }

    [Fact]
    public void Going_to_another_menu_discards_queued_popups()
    {
        _ui.ShowPopup(PopupMenu.NoAds);
        Run(.05f);
        // RateUs is queued behind NoAds. Closing NoAds would normally make room for it, but the
        // change of menu follows in the same frame and has to empty the queue first.
        _ui.ShowPopup(PopupMenu.RateUs);
        Settle();
        _ui.GoBackPopup();
        _ui.GoToMenu(GameMenu.Store);
        Settle();
        Assert.Equal(GameMenu.Store, _ui.CurrentMenu);
        Assert.Equal(PopupMenu.None, _ui.CurrentPopup);
        Assert.DoesNotContain("+RateUs", _events);
    }

    /// <summary>
    /// Gives transitions 2 seconds to end, against the .05 seconds that tests use to stop in the
    /// middle of one.
    /// </summary>
    private void Settle() => Run(2);

    private void Run(float seconds)
    {
        // Rounds up to whole frames, so any positive time runs at least one, and zero runs none.
        // The stage is stepped before the hooks in each frame.
        for (var time = 0f; time < seconds; time += HeadlessHost.FrameTime)
        {
            _host.Step();
            _hooks.Tick();
        }
    }

    /// <summary>
    /// Builds one view for each kind and shows their nodes in a scene named after the enum. The
    /// first kind is handed to the controller separately, so the list must not be empty and its
    /// order matters.
    /// </summary>
    private ViewController<TEnum> Create<TEnum>(params TEnum[] kinds) where TEnum : struct, Enum
    {
        SilentView<TEnum>[] views = [.. kinds.Select(static kind => new SilentView<TEnum>(kind))];
        _host.Stage.Scenes.Show(typeof(TEnum).Name, [.. views.Select(static view => view.Node)]);
        return new(views, kinds[0]);
    }

    /// <summary>
    /// A view without any content of its own, for any of the four enums used here. It has just the
    /// nodes and components that a transition can work on.
    /// </summary>
    private sealed class SilentView<TEnum> : View, IView<TEnum> where TEnum : struct, Enum
    {
        public SilentView(TEnum kind)
        {
            ViewType = kind;
            Content = new Stagenode("Content");
            // The node isn't kept in a variable, since adding the view to it makes it available as
            // view.Node, which Create reads. The names matter: one test finds a popup by its kind
            // and then the child "Content".
            _ = new Stagenode($"{kind}") { this, new ClipPlayer(), new Group(), Content };
        }

        public TEnum ViewType { get; }

        // The base class would inject services, which this test doesn't have.
        protected override void Awake() { }
    }

    /// <summary>
    /// Supplies a fixed level without loading anything, so its initialization is complete at once.
    /// </summary>
    private sealed class FirstLevelProvider() : BaseService(autoInitialize: false), INextLevelProvider
    {
        public int NextLevel => 1;
        protected override Task OnInitialize() => Task.CompletedTask;
    }

    /// <summary>
    /// Accepts every report and drops it, so nothing is written to a folder during the tests.
    /// </summary>
    private sealed class SilentCrashReporter() : BaseService(autoInitialize: false), ICrashReporter
    {
        public string? Folder => null;
        public void SetCustomKey(string key, string value) { }
        public void SetUserId(string userId) { }
        public void Log(string message) { }
        public void LogException(Exception exception) { }
        protected override Task OnInitialize() => Task.CompletedTask;
    }
}
