/*
 * Plays the game without a display and checks the guiding hand, the name and avatar popups and the
 * steps that lock other buttons. A test sets the player's progress with GoToMap, advances the host
 * until the menu has reacted, taps or types, and then reads the scene or the player's completed
 * registers. Services come from the static Get, while scenes are looked up through Host. How far
 * the host is advanced matters, since an assertion that nothing appears means little before it had
 * time to.
 */
using Stagix;
using Varnolo.Match.Session.Flow;
using Varnolo.Onboarding;
using Varnolo.Players;
using Varnolo.Players.Profiles;
using Varnolo.Players.SaveGame;
using Varnolo.Tests.Debug;
using Varnolo.Tracking;
using Varnolo.Tracking.Events;
using Varnolo.Tutorial;
using Varnolo.Ui.Map;
using Varnolo.Ui.Navigation;
using Varnolo.Ui.Popups;
using Varnolo.Ui.Widgets;
using static Varnolo.Tests.Debug.TesterGame;

namespace Varnolo.Tests.Onboarding;

/// <summary>Tests the hand that guides players through the menus.</summary>
public sealed class IntroductionTests : IDisposable
{
    private static readonly OnboardRegister MapRegister = new("Main", 1);

    private readonly TesterGame _game = new();

    public IntroductionTests()
    {
        // Both initialisers have to finish before a test body starts, because the tests use the
        // player and the game event straight away.
        Host.Run(() => Task.WhenAll(Get<PlayerProfileLoader>().Initialize(), Get<GameEvent>().Initialize()));
        Host.Step(2);
    }

    private HeadlessHost Host => _game.Host;

    /// <summary>
    /// Inactive nodes are searched too, so a hidden hand is still found and its Target can be
    /// checked for null.
    /// </summary>
    private GuidingHand Hand => Host.Stage.Scenes.FindFirst<OnboardingDisplay>()!.Node.GetBelow<GuidingHand>(onlyActive: false)!;
    private OnboardingManager Manager => Host.Stage.Scenes.FindFirst<OnboardingManager>()!;
    private List<OnboardRegister> CompletedRegisters => Get<CharacterManager>().Player.OnboardRegisters;

    public void Dispose() => _game.Dispose();

    [Fact]
    public void The_guiding_hand_on_the_play_button_disappears_on_a_tap_and_returns_once()
    {
        GoToMap(7);
        // The first tap only hides the hand, which then comes back. After the second it stays
        // away, even over a longer run, and the step counts as completed.
        for (var times = 0; times < 2; times++)
        {
            Host.RunUntil(() => Hand.Target != null);
            Assert.Same(Host.Stage.Scenes.FindFirst<NextGoalMarker>()!.ButtonNode, Hand.Target);
            Host.Tap(0, 820);
            Assert.Null(Hand.Target);
        }
        Host.Run(6);
        Assert.Null(Hand.Target);
        Assert.True(MapRegister.IsRegistered(CompletedRegisters));
    }

    [Fact]
    public void Following_the_guiding_hand_completes_the_onboarding_step()
    {
        GoToMap(7);
        Host.RunUntil(() => Hand.Target != null);
        // Tapping the target itself completes the step on its first showing, unlike the taps at
        // fixed coordinates in the test above.
        Host.Tap(Hand.Target!);
        Assert.True(MapRegister.IsRegistered(CompletedRegisters));
        Assert.False(Manager.IsShowingOnboard);
    }

    /// <summary>
    /// Level 7 still shows the hand in the tests above, so 8 checks the nearest level beyond it and
    /// 120 a distant one.
    /// </summary>
    [Theory]
    [InlineData(8)]
    [InlineData(120)]
    public void Advanced_players_never_see_the_guiding_hand(int level)
    {
        GoToMap(level);
        Host.Run(8);
        Assert.Null(Hand.Target);
    }

    /// <summary>The hand points at the button for new stones in the navigation bar, which other menus show too.</summary>
    [Fact]
    public void The_guiding_hand_appears_only_on_the_map_and_only_on_two_visits()
    {
        // The play button's step is marked as done first, so that it can't be the reason for a
        // hand seen below.
        MapRegister.SetRegistered(CompletedRegisters);
        GoToMap(11);
        Get<GameEvent>().OpenMapOrStartNextLevel();
        // The player has won the stones, and no invitation covers the map at this level.
        GoToMap(8);
        for (var visit = 0; visit < 3; visit++)
        {
            Get<UIService>().GoToMenu(GameMenu.Saga);
            Host.Run(8);
            // Visits 0 and 1 expect the hand and visit 2 doesn't. Every visit ends in the store,
            // where the hand must be gone again.
            Assert.Equal(visit < 2, Hand.Target != null);
            Get<UIService>().GoToMenu(GameMenu.Store);
            Host.Run(8);
            Assert.Null(Hand.Target);
            Assert.False(Manager.IsShowingOnboard);
        }
    }

    [Fact]
    public void The_name_can_be_typed_when_its_popup_opens_and_after_a_refusal()
    {
        OpenNamePopup();
        Host.Stage.Input.Type("Mi");
        Host.Stage.Input.PressKey(Key.Enter);
        // Nothing is tapped between the two inputs, so the field must keep the focus after the
        // refusal. If the refused text stayed in it, the name would read "MiMina".
        Host.Stage.Input.Type("Mina");
        Host.Step();
        Assert.Equal("Mina", Host.Stage.Scenes.FindFirst<EditUsernameDisplay>()!.GetNewUsername());
    }

    [Fact]
    public void A_korean_name_is_accepted_while_its_last_syllable_is_still_being_composed()
    {
        OpenNamePopup();
        Host.Stage.Input.Type("김민");
        // This syllable is never committed before the button is tapped. Reading only committed
        // text would give "김민".
        Host.Stage.Input.Compose("수");
        Host.Run(1);
        Host.Tap(Host.Stage.Scenes.FindFirst<UserNamePopup>()!.Node.GetBelow<MainButton>()!.Node);
        Assert.Equal("김민수", Get<CharacterManager>().Player.Username);
    }

    [Fact]
    public void Choosing_a_face_applies_it_and_continues_the_introduction()
    {
        // The step has to be in place before the popup opens, as the test expects the choice of a
        // face to complete its register.
        Manager.Node.Add(new Stagenode("Avatar") { new AvatarMapNodeOnboard { Registers = [new("Avatar", 1)] }, new OnboardStep() });
        Host.Step(2);
        var popup = AwaitAvatarSetup();
        // The last face is the one with "hair_long", so the assertion below depends on the order
        // in which the faces are listed.
        Host.Tap(popup.SelfAndBelow().Last(static node => node.Name == "Starting face"));
        Host.Tap(popup.GetBelow<MainButton>()!.Node);
        Host.Run(1);
        Assert.Contains("hair_long", Get<CharacterManager>().Player.Outfit.Pieces);
        Assert.Contains(new("Avatar", 1), CompletedRegisters);
        Assert.NotEqual(PopupMenu.AvatarSetup, Get<UIService>().CurrentPopup);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void Players_who_skip_the_choice_of_a_face_keep_their_current_one_and_are_not_asked_again(bool confirms)
    {
        var player = Get<CharacterManager>().Player;
        var face = player.Outfit;
        var popup = AwaitAvatarSetup();
        Host.Tap(confirms ? popup.GetBelow<MainButton>()!.Node : popup.GetBelow<RoundButton>()!.Node);
        Host.Run(1);
        Assert.Equal(face, player.Outfit);
        // AwaitAvatarSetup opens the map without adding the face tag, so it's the closed popup
        // that makes this true, whichever button closed it.
        Assert.True(player.HasFace);
        Assert.NotEqual(PopupMenu.AvatarSetup, Get<UIService>().CurrentPopup);
    }

    [Fact]
    public void Players_who_have_changed_their_look_are_not_asked_to_choose_a_face()
    {
        // The look must change before the map opens. Level 9 without the face tag is otherwise the
        // very setup that brings up the popup in AwaitAvatarSetup.
        Get<CharacterManager>().Player.CurrentLook!.SetTraitValue(new() { Name = "Hair", Color = Color.White });
        GoToMap(9, hasFace: false);
        Host.Run(8);
        Assert.NotEqual(PopupMenu.AvatarSetup, Get<UIService>().CurrentPopup);
    }

    [Fact]
    public void An_introduction_step_ends_and_unlocks_the_buttons_when_its_target_disappears()
    {
        GoToMap(120);
        Host.Run(3);
        Stagenode highlighted = new("Highlighted") { new Button() }, other = new("Other") { new Button() };
        foreach (var node in (Stagenode[])[highlighted, other]) Manager.GameUI!.Add(node);
        var first = Add(new("Test", 2), highlighted);
        var second = Add(new("Test", 1), other);
        Host.Step(2);

        Assert.False(first.StartShowingOnboard());
        Assert.True(second.StartShowingOnboard());
        // The step of the first introduction stays in charge although the second was started after
        // it: its own target remains usable and the other button is locked.
        Assert.True(highlighted.Get<Button>()!.Enabled);
        Assert.False(other.Get<Button>()!.Enabled);
        // Losing the target ends the step without completing it. The register list stays empty,
        // which is why the same step can be started again below.
        highlighted.Active = false;
        Host.Run(4);
        Assert.False(Manager.IsShowingOnboard);
        Assert.True(other.Get<Button>()!.Enabled);
        Assert.Empty(CompletedRegisters);

        highlighted.Active = true;
        first.StartShowingOnboard();
        highlighted.Get<Button>()!.Click();
        Assert.Equal([new("Test", 2)], CompletedRegisters);

        // A completed step also counts for all earlier ones.
        second.StartShowingOnboard();
        Assert.False(Manager.IsShowingOnboard);
    }

    [Fact]
    public void Only_introduction_steps_that_could_be_shown_are_reported()
    {
        GoToMap(120);
        Host.Run(3);
        var reports = new StepReports();
        reports.Subscribe<TutorialEngagedEvent>();
        Get<VarnoloTrackingServiceManager>().AddTrackingService(reports);
        // Count only grows, so the picture without a button has to come first. After the button's
        // report, the expected 0 could no longer be seen.
        foreach (var target in (Stagenode[])[new("Picture"), new("Button") { new Button() }])
        {
            Manager.GameUI!.Add(target);
            var introduction = Add(new("Test", 1), target);
            Host.Step(2);
            introduction.StartShowingOnboard();
            Host.Step();
            Assert.Equal(target.Name == "Button" ? 1 : 0, reports.Count);
        }
    }

    /// <summary>
    /// Waits for the popup instead of opening it, so it only returns if the game itself asks for a
    /// face. The player must not have the face tag yet.
    /// </summary>
    private Stagenode AwaitAvatarSetup()
    {
        GoToMap(9, hasFace: false);
        Host.RunUntil(static () => Get<UIService>().CurrentPopup == PopupMenu.AvatarSetup);
        Host.Run(1);
        return Host.Stage.Scenes.FindFirst<AvatarSetupOnboardManager>()!.Node;
    }

    private static void GoToMap(int nextLevel, bool hasFace = true)
    {
        var progress = Get<SaveGameManager>().MainSagaProgression;
        progress.NextLevel = nextLevel;
        // Rounds up to a multiple of ten by integer division: 7 gives 10, 11 gives 20, and 120
        // stays 120.
        progress.NextBossChest = (nextLevel + 9) / 10 * 10;
        // The tag is only ever added here. Passing false has no effect on a player who got it from
        // an earlier call.
        if (hasFace) Get<CharacterManager>().Player.AddMigrationTag(PlayerProfile.HasFaceTag);
        Get<UIService>().GoToMenu(GameMenu.Saga);
    }

    private void OpenNamePopup()
    {
        GoToMap(20);
        Host.Run(1);
        Get<UIService>().ShowPopup(PopupMenu.UserNameInput);
        Host.Run(1);
    }

    /// <summary>
    /// The onboard and its step share one node, which is how they belong together. Callers step the
    /// host before they start the result, and IsTrackable is set for the test that counts reports.
    /// </summary>
    private LockingOnboard Add(OnboardRegister register, Stagenode target)
    {
        var onboard = new LockingOnboard { Registers = [register] };
        Manager.Node.Add(new Stagenode("Introduction") { onboard, new OnboardStep { HighlightTarget = target, IsTrackable = true } });
        return onboard;
    }

    private sealed class LockingOnboard : Onboard
    {
        public override bool DisableOtherButtons => true;

        protected override void OnInitializeOnboard() { }
    }

    private sealed class StepReports : BaseTrackingService
    {
        public int Count { get; private set; }

        /// <summary>
        /// Counts without looking at the event's type, so the expected numbers rely on the test
        /// subscribing to TutorialEngagedEvent alone.
        /// </summary>
        public override void SendEvent(AnalyticEvent analyticEvent) => Count++;
    }
}
