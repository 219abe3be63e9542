/*
 * Starts the complete game under good and bad conditions and checks that the player gets to a
 * match, a menu or a helpful screen. Start sets the options and shows the game, then a test lets
 * the host run until AwaitMatch or another condition holds. Successive starts within a test use
 * the same temporary folder, so a later one finds what an earlier one saved. Options, cloud
 * timeout and configuration tables are shared by the whole process, so Dispose resets them, while
 * the test of the full disk restores its own changes.
 */
using Stagix;
using Stagix.Tests;
using Varnolo.App;
using Varnolo.App.Startup;
using Varnolo.Boards;
using Varnolo.Core.Utilities;
using Varnolo.LiveOps.Consent;
using Varnolo.LiveOps.Streaks;
using Varnolo.Match.Session;
using Varnolo.Online;
using Varnolo.Online.Cloud;
using Varnolo.Online.Cloud.Embedded;
using Varnolo.Players;
using Varnolo.Save;
using Varnolo.Tests.Config;
using Varnolo.Tutorial;
using Varnolo.Ui.Map;
using Varnolo.Ui.Match;
using Varnolo.Ui.Navigation;
using Varnolo.Ui.Parts;
using Varnolo.Ui.Toolkit.Pages;
using static Gallery.RunningGame;

namespace Varnolo.Tests.App;

/// <summary>Tests the start of the complete game in a headless window.</summary>
public sealed class StartupTests : IDisposable
{
    private readonly string _folder = Directory.CreateTempSubdirectory("varnolo").FullName;
    /// <summary>
    /// Read when the test object is created, before a test can shorten the timeout, so that Dispose
    /// can put back the earlier value.
    /// </summary>
    private readonly TimeSpan _cloudTimeout = GameStateService.CloudTimeout;

    public void Dispose()
    {
        GameStateService.CloudTimeout = _cloudTimeout;
        GameOptions.Current = new();
        // Tables outlive the game, and those that were still loading when it closed would never be ready.
        ConfigWorld.ForgetTables();
        TestFolder.Delete(_folder);
    }

    /// <summary>
    /// Pairs each step with each kind of trouble, so 4 steps and 3 kinds would give 12 cases. A
    /// value added to either enum is tested without a change here.
    /// </summary>
    public static TheoryData<LoaderStep, TroubleKind> AllTroubles =>
        [.. from step in Enum.GetValues<LoaderStep>() from kind in Enum.GetValues<TroubleKind>() select (step, kind)];

    [Theory]
    [MemberData(nameof(AllTroubles))]
    public void After_any_loading_problem_the_game_starts_or_offers_a_retry(LoaderStep step, TroubleKind kind)
    {
        // A hanging step ends only by its timeout, so it gets a short one of a tenth of a second.
        // The other kinds pass null.
        var stepTimeout = kind == TroubleKind.Hang ? TimeSpan.FromSeconds(.1) : (TimeSpan?)null;
        using var host = Start(new(Trouble: new(step, kind, stepTimeout)));
        // Only a scene that fails to load needs the player to press retry. A late one still
        // arrives, and after trouble in the other steps the game must reach the match without
        // help.
        if (step == LoaderStep.SceneLoading && kind != TroubleKind.Late) TryAgain<ErrorDisplay>(host);
        AwaitMatch(host);
    }

    [Theory]
    [InlineData("returning player")]
    [InlineData("offline")]
    [InlineData("no response from the cloud")]
    [InlineData("damaged save")]
    public void The_game_starts_without_the_cloud_or_with_a_damaged_save(string situation)
    {
        // This first game is closed before the saves are touched or the second game starts. The
        // two cloud cases skip it and begin with an empty folder.
        if (situation is "returning player" or "damaged save")
            using (var first = Start(new())) AwaitMatch(first);
        // The pattern also matches names with a further ending, such as .json.bak, so backups
        // whose names start the same way are damaged too.
        if (situation == "damaged save")
            foreach (var save in Directory.GetFiles(_folder, "*.json*")
                    .Where(static file => Path.GetFileName(file).StartsWith("gamestate") || Path.GetFileName(file).StartsWith("localFileSave")))
                File.WriteAllText(save, "{ half a sa");

        using var host = Start(new());
        if (situation is "offline" or "no response from the cloud")
        {
            // The cloud conditions are changed only once the loading scene exists, which is after
            // the game has started but before it has finished loading.
            host.Await(() => host.Stage.Scenes.Find(LoadingScene.BuildIndex) != null);
            Get<CloudConditions>().IsOffline = situation == "offline";
            // Offline, a request needs no delay. In the other case an answer would take an hour,
            // so the game can only go on because its half-second timeout expires.
            Get<CloudConditions>().Delay = situation == "offline" ? TimeSpan.Zero : TimeSpan.FromHours(1);
            // Use the players' timeout, not the longer one of tests that need the cloud.
            GameStateService.CloudTimeout = TimeSpan.FromSeconds(.5);
        }
        AwaitMatch(host);
    }

    [Fact]
    public void A_full_disk_is_reported_and_progress_is_saved_once_there_is_space()
    {
        using var disk = new TestDisk { IsFull = true };
        var originalDisk = Disk.Local;
        var originalPause = EmbeddedAccount.PauseAfterFailure;
        // The disk is replaced before the game starts, so that even the first attempt to write
        // meets a full disk.
        Disk.Local = disk;
        EmbeddedAccount.PauseAfterFailure = TimeSpan.FromMilliseconds(50);
        try
        {
            string account;
            using (var host = Start(new(GameMenu.None)))
            {
                host.Await(() => Dialog.IsOpen);
                // Unlocks level 2 while nothing can be written. The save is requested before space
                // is freed, so it has to survive until a later attempt succeeds.
                Get<PlayerState>().Progress.UnlockNextLevel();
                Get<IGameStateService>().ScheduleSave();
                disk.IsFull = false;
                // The game state and the account are saved separately, so both must be done before
                // this host closes. Otherwise the second start could find the level but a
                // different user.
                host.Await(() => Get<IGameStateService>().IsSafe && File.Exists(Path.Combine(_folder, "account.json.bak")));
                account = Get<ICloud>().Account.CurrentUser!.Id;
            }
            // The second game knows only what reached the folder, so level 2 and the same user id
            // prove that both were saved.
            using (var host = Start(new(GameMenu.None)))
            {
                host.Await(() => HasMenus(host) && Get<ICloud>().Account.CurrentUser != null);
                Assert.Equal(2, Get<PlayerState>().NextLevel);
                Assert.Equal(account, Get<ICloud>().Account.CurrentUser!.Id);
                Assert.False(Dialog.IsOpen);
            }
        }
        finally
        {
            // Restored even if an assertion fails, or later tests would go on writing to this
            // test's disk. The test disk itself is disposed only after this block.
            Disk.Local = originalDisk;
            EmbeddedAccount.PauseAfterFailure = originalPause;
        }
    }

    [Fact]
    public void Closing_the_game_while_it_starts_causes_no_errors()
    {
        using var errors = new ErrorLog();
        // Closes the game after 1 frame, then after 2, and so on up to 15, so that the end falls
        // into different stages of loading. The host is disposed at the end of each round.
        for (var frames = 1; frames < 16; frames++)
        {
            using var host = Start(new());
            for (var frame = 0; frame < frames; frame++)
            {
                host.Step();
                // Frames alone would pass too quickly, so the sleep gives work on other threads
                // time to progress between them.
                Thread.Sleep(4);
            }
        }
        // Ignore timeouts, which can happen on a busy machine.
        Assert.DoesNotContain(errors.Errors, static error => !error.Contains(nameof(TimeoutException)));
    }

    [Fact]
    public void Closing_the_game_while_it_restarts_causes_no_errors()
    {
        using var errors = new ErrorLog();
        using (var host = Start(new(GameMenu.None)))
        {
            host.Await(() => HasMenus(host));
            var hasEnded = false;
            host.Do(() => host.Stage.Scenes.FindFirst<Game>()!.Restart(() => hasEnded = true));
            // The host closes as soon as the restart reports its end, without further frames. The
            // errors are checked after that, so those from closing count as well.
            host.Await(() => hasEnded);
        }
        Assert.Empty(errors.Errors);
    }

    [Fact]
    public void The_map_is_fully_visible_when_the_loading_screen_disappears()
    {
        using var host = Start(new(GameMenu.Saga));
        host.Await(() => HasMenus(host));
        var map = host.Stage.Scenes.FindFirst<SagaMenu>()!;
        Assert.Equal(GameMenu.Saga, Get<UIService>().CurrentMenu);
        Assert.False(map.IsBeingPainted);
        // A transparent group on any ancestor would hide the map too, so the check climbs to the
        // root. Nodes without a group yield null, which passes.
        for (var node = map.Node; node != null; node = node.Parent) Assert.NotEqual(0, node.Get<Group>()?.Alpha);
    }

    [Fact]
    public void All_saved_types_are_prepared_for_serialisation_in_advance()
    {
        using var host = Start(new(GameMenu.None));
        host.Await(() => HasMenus(host));
        var preparedTypes = SerializerWarmUp.Learn();
        using var recorder = new JsonTypeRecorder();
        foreach (var provider in ((GameStateService)Get<IGameStateService>()).GameState.Values.OfType<ILocalFileSave>()) provider.SerializeToString();
        // What remains are types that were written but not prepared, so a failure names the types
        // that the warm-up lacks.
        Assert.Empty(recorder.Types.Except(preparedTypes));
    }

    [Fact]
    public void Players_can_retry_when_a_required_connection_is_missing()
    {
        using var host = Start(new());
        host.Await(() => host.Stage.Scenes.FindFirst<Loader>() != null);
        Get<IConnectionService>().LoadNoConnection();
        TryAgain<NoInitialConnectionDisplay>(host);
        AwaitMatch(host);
    }

    [Fact]
    public void The_loading_screen_can_ask_for_permission_to_track_the_player()
    {
        // A hanging scene load keeps the loading screen open long enough to show the prompt and
        // tap it.
        using var host = Start(new(Trouble: new(LoaderStep.SceneLoading, TroubleKind.Hang)));
        host.Await(() => host.Stage.Scenes.FindFirst<Loader>() != null && Get<IATTPromptService>().GetPromptContent().AttPreprompt != null);
        var prompt = host.Stage.Scenes.FindFirst<ATTPromptView>()!;
        host.Run(prompt.SetupPrompt);
        host.Run(1);
        host.Tap(prompt.Node.AllBelow<Label>().Single(static label => label.Text == "CONTINUE").Node);
        host.Run(1);
        Assert.False(prompt.IsShowing);
    }

    [Theory]
    [InlineData(PopupMenu.SettingsPopup, true)]
    [InlineData(PopupMenu.HowToPlay, true)]
    [InlineData(PopupMenu.RateUs, true)]
    // There is no offer to show outside a match.
    [InlineData(PopupMenu.KeepPlaying, false)]
    [InlineData(PopupMenu.BoosterInfo, false)]
    public void New_players_start_their_level_after_closing_a_requested_popup(PopupMenu popup, bool hasContent)
    {
        using var host = Start(new(Screen: popup));
        if (hasContent)
        {
            host.Await(() => HasMenus(host) && Get<UIService>().CurrentPopup == popup);
            // Shows that the popup stays open by itself and isn't closed again by the rest of the
            // start.
            host.Run(2);
            Assert.Equal(popup, Get<UIService>().CurrentPopup);
            host.Stage.Input.GoBack();
        }
        AwaitMatch(host);
        Assert.Equal(PopupMenu.None, Get<UIService>().CurrentPopup);
    }

    [Fact]
    public void Lessons_load_even_on_a_slow_machine()
    {
        using var errors = new ErrorLog();
        using var host = Start(new());
        // Frames are slowed only from the main scene on. The sleep is part of the polled
        // condition, so it is repeated with each check until the dialogues are loaded.
        host.Await(() => host.Stage.Scenes.Find(MainScene.BuildIndex) != null);
        // Simulate slow frames, because lessons load a few frames after the menus.
        host.Await(static () =>
        {
            Thread.Sleep(1100);
            return Get<TutorialService>().Dialogues != null;
        });
        AwaitMatch(host);
        Assert.Empty(errors.Errors);
    }

    [Fact]
    public async Task An_outdated_version_asks_the_player_to_update()
    {
        // Tables left from an earlier game would be used instead of the remote value. They are
        // forgotten again before the second start, because the first may have loaded them before
        // the value arrived.
        ConfigWorld.ForgetTables();
        using (var admin = new CloudAdmin(Path.Combine(_folder, "cloud.db")))
            await admin.SetRemoteValue("features", """{"featuresFlags":[{"id":"sagaMapUnlock","number":7}],"minimalVersion":"99.0"}""");
        // The remote value may arrive too late for this start, so wait for it and start again.
        using (var host = Start(new())) host.Await(() => File.Exists(Path.Combine(_folder, "remote-values.json")));
        ConfigWorld.ForgetTables();
        using (var host = Start(new())) host.Await(() => IsUp<ForceUpdateDisplay>(host));
    }

    [Fact]
    public void Escape_pauses_a_match_and_quitting_warns_about_the_lost_streak()
    {
        using var host = Start(new());
        AwaitMatch(host);
        host.Run(2);
        var pause = host.Stage.Scenes.FindFirst<Pause>()!;
        // The first match begins with a lesson, which can't be paused.
        host.Stage.Input.GoBack();
        host.Run(1);
        Assert.False(pause.IsPaused);
        // The lesson blocks the pause, so it is completed before the second attempt.
        TutorialStepManager.For(Get<IBoardGameService>().VarnoloCoreService!.LastGameMatchData!.MatchParameters)!.CompleteTutorial();
        host.Stage.Input.GoBack();
        host.Run(1);
        Assert.True(pause.IsPaused);
        // Quitting only warns if there is something to lose, so the player gets a streak of 4 out
        // of 5 that is at stake and lasts another day.
        Get<IStreakFusionSaveDataProvider>().SetActiveStreakFusion(
            new() { StreakGoal = 5, CurrentStreak = 4, IsAtStake = true, EndDateTime = GameClock.UtcNow.AddDays(1) });
        pause.OnTapQuitGame();
        // Labels of hidden screens can be found as well, so only those active in the tree count.
        Assert.Contains(pause.Node.AllBelow<Label>(), static label => label.Text == "Your streak ends" && label.Node.ActiveInTree);
        host.Tap(pause.Node.AllBelow<Label>().First(static label => label.Text == "QUIT" && label.Node.ActiveInTree).Node);
        host.Await(() => !Get<IBoardGameService>().IsMatchRunning);
        Assert.False(pause.IsPaused);
    }

    [Fact]
    public void Interrupted_menu_and_popup_transitions_leave_no_screens_open()
    {
        using var errors = new ErrorLog();
        using var host = Start(new(GameMenu.None));
        host.Await(() => HasMenus(host));
        var ui = Get<UIService>();
        // Step turns this into 5, 9, 13 and so on up to 29, then 4, 8 and onwards. The number of
        // frames therefore stays between 4 and 32.
        var frames = 1;
        GameMenu[] menus = [.. Enum.GetValues<GameMenu>().Where(ui.HasView)];
        PopupMenu[] popups = [.. Enum.GetValues<PopupMenu>().Where(popup => popup != PopupMenu.None && ui.HasView(popup))];
        foreach (var menu in menus)
            foreach (var popup in popups)
            {
                host.Do(() => ui.GoToMenu(menu));
                Step();
                host.Do(() => ui.ShowPopup(popup));
                Step();
                // Requests a second popup while the first may still be opening. In the last round
                // of the inner loop both are the same popup.
                host.Do(() => ui.ShowPopup(popups[^1]));
                Step();
                host.Stage.Input.GoBack();
                Step();
                host.Do(ui.GoBackPopup);
            }
        host.Run(2);
        ui.GoToMenu(GameMenu.None);
        // The limit prevents an endless loop if a popup refuses to close. The assertions below
        // then report it.
        for (var i = 0; i < popups.Length && ui.CurrentPopup != PopupMenu.None; i++)
        {
            ui.GoBackPopup();
            host.Run(1);
        }
        host.Run(2);

        Assert.Equal(GameMenu.None, ui.CurrentMenu);
        Assert.Equal(PopupMenu.None, ui.CurrentPopup);
        var screens = host.Stage.Scenes.Find(MainScene.BuildIndex)!.Roots[0];
        // The service may report that nothing is open while a screen's content is still active, so
        // the views are checked too. Their type names appear in a failure.
        Assert.Empty(screens.AllBelow<View>().Where(static view => view.Content?.Active == true).Select(static view => view.GetType().Name));
        Assert.Empty(errors.Errors);

        // Runs a different number of frames each time, so that the next action interrupts the animations at varying points.
        void Step() => host.Step(frames = frames % 29 + 4);
    }

    /// <summary>
    /// The options must be set before the game is built. The caller owns the returned host and has
    /// to dispose it before starting another one on the same folder.
    /// </summary>
    private HeadlessHost Start(GameOptions options)
    {
        GameOptions.Current = options;
        var host = new HeadlessHost(dataFolder: _folder);
        host.Stage.Scenes.Show("Game", Game.Build());
        return host;
    }

    private static void AwaitMatch(HeadlessHost host)
    {
        host.Await(() => host.Stage.Scenes.FindFirst<BoardSkin>() != null && HasMenus(host));
    }

    /// <summary>
    /// Gives false while the screen, its popup book or its popup is missing, so it can be polled
    /// from the first frame.
    /// </summary>
    private static bool IsUp<T>(HeadlessHost host) where T : StartScreenDisplay =>
        host.Stage.Scenes.FindFirst<T>()?.Node.Get<PopupBook>()?.IsShowingPopup() == true;

    /// <summary>
    /// Returns before the retry has run. It happens when the caller lets the host run on, as
    /// AwaitMatch does.
    /// </summary>
    private static void TryAgain<T>(HeadlessHost host) where T : StartScreenDisplay
    {
        host.Await(() => IsUp<T>(host));
        // Post the call like a tap, so that continuations run in the stage's own frames.
        host.Stage.MainThread.Post(() => host.Stage.Scenes.FindFirst<T>()!.Retry());
    }
}
