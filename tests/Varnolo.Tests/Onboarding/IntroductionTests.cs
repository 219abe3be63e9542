using Stagix;
using Varnolo.Match.Session.Flow;
using Varnolo.Onboarding;
using Varnolo.Players;
using Varnolo.Players.Profiles;
using Varnolo.Players.SaveGame;
using Varnolo.Tests.Debug;
using Varnolo.Tutorial;
using Varnolo.Ui.Map;
using Varnolo.Ui.Navigation;
using Varnolo.Ui.Popups;
using Varnolo.Ui.Widgets;
using static Varnolo.Tests.Debug.TesterGame;

namespace Varnolo.Tests.Onboarding;

/// <summary>The hand in the menus.</summary>
public sealed class IntroductionTests : IDisposable
{
    private static readonly OnboardRegister OnMap = new("Main", 1);

    private readonly TesterGame _game = new();

    public IntroductionTests()
    {
        Host.Run(() => Task.WhenAll(Get<PlayerProfileLoader>().Initialize(), Get<GameEvent>().Initialize()));
        Host.Step(2);
    }

    private HeadlessHost Host => _game.Host;

    private GuidingHand Hand => Host.Stage.Scenes.FindFirst<OnboardingDisplay>()!.Node.GetBelow<GuidingHand>(onlyActive: false)!;
    private OnboardingManager Manager => Host.Stage.Scenes.FindFirst<OnboardingManager>()!;
    private List<OnboardRegister> Marks => Get<CharacterManager>().Player.OnboardRegisters;

    public void Dispose() => _game.Dispose();

    [Fact]
    public void It_points_at_play_goes_with_any_tap_and_returns_once()
    {
        GoHome(7);
        for (var times = 0; times < 2; times++)
        {
            Host.RunUntil(() => Hand.Target != null);
            Assert.Same(Host.Stage.Scenes.FindFirst<NextMark>()!.Action, Hand.Target);
            Host.Tap(0, 820);
            Assert.Null(Hand.Target);
        }
        Host.Run(6);
        Assert.Null(Hand.Target);
        Assert.True(OnMap.IsRegistered(Marks));
    }

    [Fact]
    public void Who_follows_it_needs_it_no_more()
    {
        GoHome(7);
        Host.RunUntil(() => Hand.Target != null);
        Host.Tap(Hand.Target!);
        Assert.Equal((true, false), (OnMap.IsRegistered(Marks), Manager.IsShowingOnboard));
    }

    [Theory]
    [InlineData(8)]
    [InlineData(120)]
    public void Nobody_who_has_come_far_meets_it(int level)
    {
        GoHome(level);
        Host.Run(8);
        Assert.Null(Hand.Target);
    }

    /// <summary>New stones call from the bar, which lies below other menus, too.</summary>
    [Fact]
    public void It_stays_on_the_map_and_comes_twice_in_all_visits_together()
    {
        OnMap.SetRegistered(Marks);
        GoHome(11);
        Get<GameEvent>().SagaNextGame();
        // The stones are won, and at this level no invitation lies over the map.
        GoHome(8);
        for (var visit = 0; visit < 3; visit++)
        {
            Get<UIService>().GoToMenu(GameMenu.Saga);
            Host.Run(8);
            Assert.Equal(visit < 2, Hand.Target != null);
            Get<UIService>().GoToMenu(GameMenu.Store);
            Host.Run(8);
            Assert.Equal((null, false), (Hand.Target, Manager.IsShowingOnboard));
        }
    }

    [Fact]
    public void A_name_can_be_typed_as_soon_as_somebody_asks_for_it()
    {
        GoHome(20);
        Host.Run(1);
        Get<UIService>().ShowPopup(PopupMenu.UserNameInput);
        Host.Run(1);
        Host.Stage.Input.Type("Mina");
        Host.Step();
        Assert.Equal("Mina", Host.Stage.Scenes.FindFirst<EditUsernameDisplay>()!.GetNewUsername());
    }

    [Fact]
    public void Whoever_says_who_he_is_gets_a_face_and_the_introduction_goes_on()
    {
        Manager.Node.Add(new Stagenode("Avatar") { new AvatarMapNodeOnboard { Registers = [new("Avatar", 1)] }, new OnboardStep() });
        Host.Step(2);
        var popup = AskWhoHeIs();
        Host.Tap(popup.SelfAndBelow().Last(static node => node.Name == "Starting face"));
        Host.Tap(popup.GetBelow<MainButton>()!.Node);
        Host.Run(1);
        Assert.Contains("hair_long", Get<CharacterManager>().Player.Outfit.Pieces);
        Assert.Contains(new("Avatar", 1), Marks);
        Assert.NotEqual(PopupMenu.AvatarSetup, Get<UIService>().CurrentPopup);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void Whoever_has_no_wish_keeps_his_face_and_is_not_asked_again(bool confirms)
    {
        var player = Get<CharacterManager>().Player;
        var face = player.Outfit;
        var popup = AskWhoHeIs();
        Host.Tap(confirms ? popup.GetBelow<MainButton>()!.Node : popup.GetBelow<RoundButton>()!.Node);
        Host.Run(1);
        Assert.Equal((face, true), (player.Outfit, player.HasFace));
        Assert.NotEqual(PopupMenu.AvatarSetup, Get<UIService>().CurrentPopup);
    }

    [Fact]
    public void Nobody_who_has_dressed_up_is_asked_who_he_is()
    {
        Get<CharacterManager>().Player.CurrentLook!.SetTraitValue(new() { Name = "Hair", Color = Color.White });
        GoHome(9, hasFace: false);
        Host.Run(8);
        Assert.NotEqual(PopupMenu.AvatarSetup, Get<UIService>().CurrentPopup);
    }

    [Fact]
    public void A_step_that_cannot_be_shown_makes_way_and_unlocks_what_it_has_locked()
    {
        GoHome(120);
        Host.Run(3);
        Stagenode wanted = new("Wanted") { new Button() }, other = new("Other") { new Button() };
        foreach (var node in (Stagenode[])[wanted, other]) Manager.GameUI!.Add(node);
        var first = Add(new("Test", 2), wanted);
        var second = Add(new("Test", 1), other);
        Host.Step(2);

        Assert.Equal((false, true), (first.StartShowingOnboard(), second.StartShowingOnboard()));
        Assert.Equal((true, false), (wanted.Get<Button>()!.Enabled, other.Get<Button>()!.Enabled));
        wanted.Active = false;
        Host.Run(4);
        Assert.Equal((false, true, 0), (Manager.IsShowingOnboard, other.Get<Button>()!.Enabled, Marks.Count));

        wanted.Active = true;
        first.StartShowingOnboard();
        wanted.Get<Button>()!.Click();
        Assert.Equal([new("Test", 2)], Marks);

        // A later mark counts for all before it.
        second.StartShowingOnboard();
        Assert.False(Manager.IsShowingOnboard);
    }

    private Stagenode AskWhoHeIs()
    {
        GoHome(9, hasFace: false);
        Host.RunUntil(static () => Get<UIService>().CurrentPopup == PopupMenu.AvatarSetup);
        Host.Run(1);
        return Host.Stage.Scenes.FindFirst<AvatarSetupOnboardManager>()!.Node;
    }

    private static void GoHome(int nextLevel, bool hasFace = true)
    {
        var progress = Get<SaveGameManager>().MainSagaProgression;
        progress.NextLevel = nextLevel;
        progress.NextBossChest = (nextLevel + 9) / 10 * 10;
        if (hasFace) Get<CharacterManager>().Player.AddMigrationTag(PlayerProfile.HasFaceTag);
        Get<UIService>().GoToMenu(GameMenu.Saga);
    }

    private LockingOnboard Add(OnboardRegister mark, Stagenode target)
    {
        var onboard = new LockingOnboard { Registers = [mark] };
        Manager.Node.Add(new Stagenode("Introduction") { onboard, new OnboardStep { HighlightTarget = target } });
        return onboard;
    }

    private sealed class LockingOnboard : Onboard
    {
        public override bool DisableOtherButtons => true;

        protected override void OnInitializeOnboard() { }
    }
}
