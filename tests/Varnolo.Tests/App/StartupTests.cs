using Stagix;
using Stagix.Tests;
using Varnolo.App;
using Varnolo.App.Startup;
using Varnolo.Boards;
using Varnolo.Core.Utilities;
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

/// <summary>The whole game in a window that isn't there, from its first picture on.</summary>
public sealed class StartupTests : IDisposable
{
    private readonly string _folder = Directory.CreateTempSubdirectory("varnolo").FullName;
    private readonly TimeSpan _cloudPatience = GameStateService.CloudPatience;

    public void Dispose()
    {
        GameStateService.CloudPatience = _cloudPatience;
        GameOptions.Current = new();
        TestFolder.Delete(_folder);
    }

    public static TheoryData<LoaderStep, TroubleKind> AllTroubles =>
        [.. from step in Enum.GetValues<LoaderStep>() from kind in Enum.GetValues<TroubleKind>() select (step, kind)];

    [Theory]
    [MemberData(nameof(AllTroubles))]
    public void Whatever_goes_wrong_the_game_follows_or_a_way_to_try_again(LoaderStep step, TroubleKind kind)
    {
        var patience = kind == TroubleKind.Hang ? TimeSpan.FromSeconds(.1) : (TimeSpan?)null;
        using var host = Start(new(Trouble: new(step, kind, patience)));
        if (step == LoaderStep.SceneLoading && kind != TroubleKind.Late) TryAgain<ErrorDisplay>(host);
        AwaitMatch(host);
    }

    [Theory]
    [InlineData("returning")]
    [InlineData("offline")]
    [InlineData("whose cloud never answers")]
    [InlineData("damaged")]
    public void Everybody_reaches_something_to_play(string player)
    {
        if (player is "returning" or "damaged")
            using (var first = Start(new())) AwaitMatch(first);
        if (player == "damaged")
            foreach (var save in Directory.GetFiles(_folder, "*.json*")
                    .Where(static file => Path.GetFileName(file).StartsWith("gamestate") || Path.GetFileName(file).StartsWith("localFileSave")))
                File.WriteAllText(save, "{ half a sa");

        using var host = Start(new());
        if (player is "offline" or "whose cloud never answers")
        {
            host.Await(() => host.Stage.Scenes.Find(LoadingScene.BuildIndex) != null);
            Get<CloudConditions>().IsOffline = player == "offline";
            Get<CloudConditions>().Delay = player == "offline" ? TimeSpan.Zero : TimeSpan.FromHours(1);
            // As long as players wait, not as long as tests do that need the cloud.
            GameStateService.CloudPatience = TimeSpan.FromSeconds(.5);
        }
        AwaitMatch(host);
    }

    [Fact]
    public void Who_starts_on_a_full_disk_is_told_and_keeps_what_he_wins_once_there_is_room()
    {
        using var disk = new TestDisk { IsFull = true };
        var (usualDisk, usualPause) = (Disk.Local, EmbeddedAccount.PauseAfterFailure);
        Disk.Local = disk;
        EmbeddedAccount.PauseAfterFailure = TimeSpan.FromMilliseconds(50);
        try
        {
            string account;
            using (var host = Start(new(GameMenu.None)))
            {
                host.Await(() => Dialog.IsOpen);
                Get<PlayerState>().Progress.UnlockNextLevel();
                Get<IGameStateService>().ScheduleSave();
                disk.IsFull = false;
                host.Await(() => Get<IGameStateService>().IsSafe && File.Exists(Path.Combine(_folder, "account.json.bak")));
                account = Get<ICloud>().Account.CurrentUser!.Id;
            }
            using (var host = Start(new(GameMenu.None)))
            {
                host.Await(() => HasMenus(host) && Get<ICloud>().Account.CurrentUser != null);
                Assert.Equal((2, account, false), (Get<PlayerState>().NextLevel, Get<ICloud>().Account.CurrentUser!.Id, Dialog.IsOpen));
            }
        }
        finally
        {
            Disk.Local = usualDisk;
            EmbeddedAccount.PauseAfterFailure = usualPause;
        }
    }

    [Fact]
    public void Who_closes_the_game_while_it_starts_leaves_no_error_behind()
    {
        using var errors = new ErrorLog();
        for (var frames = 1; frames < 16; frames++)
        {
            using var host = Start(new());
            for (var frame = 0; frame < frames; frame++)
            {
                host.Step();
                Thread.Sleep(4);
            }
        }
        // Those that were being read when their game closed will never be ready.
        ConfigWorld.ForgetTables();
        // A step that takes too long on a busy machine says nothing of the end.
        Assert.DoesNotContain(errors.Errors, static error => !error.Contains(nameof(TimeoutException)));
    }

    [Fact]
    public void Nor_does_who_closes_it_while_it_begins_anew()
    {
        using var errors = new ErrorLog();
        using (var host = Start(new(GameMenu.None)))
        {
            host.Await(() => HasMenus(host));
            var hasEnded = false;
            host.Do(() => host.Stage.Scenes.FindFirst<Game>()!.Restart(() => hasEnded = true));
            host.Await(() => hasEnded);
        }
        Assert.Empty(errors.Errors);
    }

    [Fact]
    public void The_map_stands_there_when_the_loading_picture_leaves()
    {
        using var host = Start(new(GameMenu.Saga));
        host.Await(() => HasMenus(host));
        var map = host.Stage.Scenes.FindFirst<SagaMenu>()!;
        Assert.Equal((GameMenu.Saga, false), (Get<UIService>().CurrentMenu, map.IsBeingPainted));
        for (var node = map.Node; node != null; node = node.Parent) Assert.NotEqual(0, node.Get<Group>()?.Alpha);
    }

    [Fact]
    public void Nothing_is_saved_whose_form_was_not_learned_before()
    {
        using var host = Start(new(GameMenu.None));
        host.Await(() => HasMenus(host));
        var learned = RecordsAhead.Learn();
        using var forms = new SavedForms();
        foreach (var provider in ((GameStateService)Get<IGameStateService>()).GameState.Values.OfType<ILocalFileSave>()) provider.SerializeToString();
        Assert.Empty(forms.Types.Except(learned));
    }

    [Fact]
    public void Without_a_connection_where_one_is_needed_the_player_can_try_again()
    {
        using var host = Start(new());
        host.Await(() => host.Stage.Scenes.FindFirst<Loader>() != null);
        Get<IConnectionService>().LoadNoConnection();
        TryAgain<NoInitialConnectionDisplay>(host);
        AwaitMatch(host);
    }

    [Fact]
    public void A_busy_machine_has_lessons_too()
    {
        using var errors = new ErrorLog();
        using var host = Start(new());
        host.Await(() => host.Stage.Scenes.Find(MainScene.BuildIndex) != null);
        // Lessons come some frames after the menus, and those take long here.
        host.Await(static () =>
        {
            Thread.Sleep(1100);
            return Get<TutorialService>().Dialogues != null;
        });
        AwaitMatch(host);
        Assert.Empty(errors.Errors);
    }

    [Fact]
    public async Task A_version_that_is_too_old_leads_to_the_new_one()
    {
        ConfigWorld.ForgetTables();
        using (var desk = new CloudDesk(Path.Combine(_folder, "cloud.db")))
            await desk.SetRemoteValue("features", """{"featuresFlags":[{"id":"boardRebuild","enabled":true}],"minimalVersion":"99.0"}""");
        // On a slow machine the value comes late, and counts from the next start.
        using (var host = Start(new())) host.Await(() => File.Exists(Path.Combine(_folder, "remote-values.json")));
        ConfigWorld.ForgetTables();
        using (var host = Start(new())) host.Await(() => IsUp<ForceUpdateDisplay>(host));
        ConfigWorld.ForgetTables();
    }

    [Fact]
    public void Escape_pauses_a_match_and_quitting_tells_what_it_costs_and_ends_it()
    {
        using var host = Start(new());
        AwaitMatch(host);
        host.Run(2);
        host.Stage.Input.GoBack();
        host.Run(1);
        var pause = host.Stage.Scenes.FindFirst<Pause>()!;
        Assert.True(pause.IsPaused);
        Get<IStreakFusionSaveDataProvider>().SetActiveStreakFusion(
            new() { StreakGoal = 5, CurrentStreak = 4, IsStreakOnReserve = true, EndDateTime = GameClock.UtcNow.AddDays(1) });
        pause.OnTapQuitGame();
        Assert.Contains(pause.Node.AllBelow<Label>(), static label => label.Text == "Your streak ends" && label.Node.ActiveInTree);
        host.Tap(pause.Node.AllBelow<Label>().First(static label => label.Text == "QUIT" && label.Node.ActiveInTree).Node);
        host.Await(() => !Get<IBoardGameService>().IsMatchRunning);
        Assert.False(pause.IsPaused);
    }

    [Fact]
    public void Menus_and_popups_come_and_go_in_the_middle_of_each_other_and_leave_nothing_behind()
    {
        using var errors = new ErrorLog();
        using var host = Start(new(GameMenu.None));
        host.Await(() => HasMenus(host));
        var ui = Get<UIService>();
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
                host.Do(() => ui.ShowPopup(popups[^1]));
                Step();
                host.Stage.Input.GoBack();
                Step();
                host.Do(ui.GoBackPopup);
            }
        host.Run(2);
        ui.GoToMenu(GameMenu.None);
        for (var i = 0; i < popups.Length && ui.CurrentPopup != PopupMenu.None; i++)
        {
            ui.GoBackPopup();
            host.Run(1);
        }
        host.Run(2);

        Assert.Equal((GameMenu.None, PopupMenu.None), (ui.CurrentMenu, ui.CurrentPopup));
        var screens = host.Stage.Scenes.Find(MainScene.BuildIndex)!.Roots[0];
        Assert.Empty(screens.AllBelow<View>().Where(static view => view.Content?.Active == true).Select(static view => view.GetType().Name));
        Assert.Empty(errors.Errors);

        // A different moment of the motions every time.
        void Step() => host.Step(frames = frames % 29 + 4);
    }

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

    private static bool IsUp<T>(HeadlessHost host) where T : StartScreenDisplay =>
        host.Stage.Scenes.FindFirst<T>()?.Node.Get<PopupBook>()?.IsShowingPopup() == true;

    private static void TryAgain<T>(HeadlessHost host) where T : StartScreenDisplay
    {
        host.Await(() => IsUp<T>(host));
        // As a tap would: whatever waits in it goes on in the stage's own frames.
        host.Stage.MainThread.Post(() => host.Stage.Scenes.FindFirst<T>()!.Retry());
    }
}
