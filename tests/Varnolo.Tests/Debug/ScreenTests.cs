/*
 * Runs the testers' tools inside the complete game: opening the debug screens, adding boosts,
 * ending rounds, playing a drafted match and wiping the save. A TesterGame is started with a text
 * of cheats that sets the initial state, and the tests then wait for conditions rather than for
 * fixed numbers of frames, because matches and menus take a varying time to appear. Where an
 * ErrorLog is used, it is created before the game, so that problems during the start are recorded
 * too.
 */
using Gallery;
using Stagix;
using Varnolo.App;
using Varnolo.Debug.Cheats;
using Varnolo.Debug.Match;
using Varnolo.Debug.Overlay;
using Varnolo.Debug.Qa;
using Varnolo.Debug.Visits;
using Varnolo.LegacyBoard;
using Varnolo.Match.Engine;
using Varnolo.Match.Session;
using Varnolo.Match.Session.Flow;
using Varnolo.Match.Session.Sagas;
using Varnolo.Players;
using Varnolo.Players.Wallets;
using Varnolo.Ui.Match.Boosts;

namespace Varnolo.Tests.Debug;

public class ScreenTests
{
    /// <summary>Every screen must draw without errors, whatever the game is doing.</summary>
    [Fact]
    public void Every_screen_opens_in_any_state_of_the_game()
    {
        using var log = new ErrorLog();
        using var game = new TesterGame("level 12, gems 50");
        // The screens are opened three times: in the menus, during a match, and in the menus again
        // after a cheat has left the match.
        OpenAll(game);

        TesterGame.Get<GameEvent>().StartNextLevel();
        game.Host.Await(() => TesterGame.Get<IBoardGameService>().IsMatchRunning);
        game.Host.Run(3);
        OpenAll(game);
        game.Host.Stage.Input.PressKey(Key.N);
        game.Host.Step(3);
        Assert.True(game.Host.Stage.Scenes.FindFirst<MoveSimulatorUI>()!.IsOpen);
        // The two windows exclude each other: opening the match parameters with M must close the
        // move simulator opened with N.
        game.Host.Stage.Input.PressKey(Key.M);
        game.Host.Step(3);
        Assert.False(game.Host.Stage.Scenes.FindFirst<MoveSimulatorUI>()!.IsOpen);
        Assert.True(game.Host.Stage.Scenes.FindFirst<DebugMatchParametersController>()!.IsOpen);

        game.Cheat("level 15");
        OpenAll(game);
        Assert.Empty(log.Errors);
        // A screen that can't be drawn is reported as a warning, so the check for errors alone
        // would miss it.
        Assert.DoesNotContain(log.Warnings, static line => line.Contains("could not be drawn"));
    }

    [Fact]
    public void Testers_can_add_boosts_during_a_match()
    {
        using var game = new TesterGame("level 25");
        TesterGame.Get<GameEvent>().StartNextLevel();
        game.Host.RunUntil(() => OwnMoves.IsPossible, withinSeconds: 60);
        // Opponents have boosts of the same kind, and Single fails unless exactly one swap boost
        // belongs to the player.
        var swap = game.Host.Stage.Scenes.Roots.SelectMany(static root => root.AllBelow<BoostTouchable>())
            .Single(static boost => boost.Kind.Id == BoostType.Swap && !boost.IsOpponentBoost);
        var count = swap.StateData.InventoryCount;

        var manager = ManualTestManager.Instance!;
        manager.IsOn = true;
        QAMethod? button = null;
        // The button list is filled some time after the mode is switched on, so it is searched
        // repeatedly until the method appears, and the match found is kept for the call below.
        game.Host.RunUntil(() => (button = manager.Buttons.Find(IsButton)) != null, withinSeconds: 5);
        manager.Call(button!);
        game.Host.Run(1);
        Assert.Equal(count + 1, swap.StateData.InventoryCount);

        // Comparing the node matters because other boosts can offer the same method; without it
        // the wrong inventory might grow.
        bool IsButton(QAMethod method) => method.Id == nameof(PowerupQAScript.IncreasePowerupAmount) && method.Script.Node == swap.Node;
    }

    /// <summary>The QA mode lists the older board's test methods, which can tie or win a round.</summary>
    [Fact]
    public void Testers_can_end_rounds_on_the_older_board()
    {
        using var game = new TesterGame("level 12, board older");
        game.Host.Run(TesterGame.Get<GameEvent>().Initialize);
        TesterGame.Get<GameEvent>().ChallengeCharacter(TesterGame.Get<ISagaService>().GetLevelCharacterProfile(12));
        Board? board = null;
        // The board doesn't exist at first. The comparison with true treats that null as "not
        // yet", so the wait simply goes on.
        game.Host.RunUntil(() => (board = game.Host.Stage.Scenes.FindFirst<Board>())?.Flow.IsOwnTurn == true, withinSeconds: 60);
        var flow = board!.Flow;
        var manager = ManualTestManager.Instance!;
        manager.List.IsOpen = true;
        // Counted before the tie, to show afterwards that the stones have changed.
        var stones = flow.State.ToCounts().Sum();

        Call("Add Points", 40);
        Assert.Equal(40, flow.Points.Total);
        Call("Tie Game");
        game.Host.RunUntil(() => flow.IsOwnTurn, withinSeconds: 60);
        Assert.True(flow.State.ToCounts().Sum() > stones);
        Call("Declare Victor");
        game.Host.RunUntil(() => !flow.IsPlaying, withinSeconds: 60);
        // One round, not two: the tie before it must not count as a win for the first player.
        Assert.Equal(1, flow.Standings.GetRoundsWon(flow.Players[0]));

        void Call(string name, params object[] inputs)
        {
            // Methods are found by the name shown to testers, and Single fails if a name is
            // missing or ambiguous. Without inputs, params passes an empty array, which suits a
            // method with no parameters.
            var method = manager.List.Methods.Single(method => method.Name == name);
            method.Method.Invoke(method.Component, inputs);
        }
    }

    [Fact]
    public void Invalid_values_in_a_match_draft_are_corrected_so_it_can_be_played()
    {
        // Zero rounds must become one and the negative target score 25. The nine stones and the
        // empty boost inventory below are valid and must be kept as they are.
        var draft = new MatchDraft { Rounds = 0, TargetScore = -5, Mode = GameModeType.Bot, Layout = DraftLayout.Custom };
        draft.SlotStoneCounts[3] = 9;
        draft.Inventory[BoostType.Incinerate] = 0;
        var match = draft.Build();
        var round = Assert.Single(match.RoundParameters);
        Assert.Equal(25, round.TargetScore);
        Assert.Equal(9, ((CustomBoardLayout)round.BoardLayout).SlotStoneCounts![3]);
        // In bot mode both sides are played by the computer, hence a modifier for each.
        Assert.Equal([RoundModifierType.AIPlayerBot, RoundModifierType.AIOpponentBot], round.RoundModifiers!.Select(static modifier => modifier.Name));
        Assert.Equal(0, match.PlayerMatchInventory!.CountOf(BoostType.Incinerate));
        // Emptying the player's inventory of one boost leaves the opponent's inventory alone.
        Assert.Equal(2, match.OpponentMatchInventory!.CountOf(BoostType.Swap));

        using var log = new ErrorLog();
        using var game = new TesterGame("level 12");
        // The same draft is built again for a local match, now to prove that the corrected values
        // can really be played.
        draft.Mode = GameModeType.Local;
        TesterGame.Get<IMatchController>().StartMatch(draft.Build());
        game.Host.Run(4);
        Assert.True(TesterGame.Get<IVarnoloCoreService>().TryGetCurrentMatchData(out var running));
        Assert.Equal("Player1", running.MatchParameters.PlayerId);
        var boost = BoostMoves.Create(BoostType.TakeOne, "Player1", 9, running.MatchParameters);
        // Only asks whether the move would be accepted; it isn't submitted.
        Assert.True(TesterGame.Get<IInputController>().CanSubmitMove(new(MoveType.Boost, boost)));
        game.Cheat("win");
        game.Host.Await(() => !TesterGame.Get<IBoardGameService>().IsMatchRunning);
        Assert.Empty(log.Errors);
    }

    [Fact]
    public void Clearing_the_save_creates_a_new_player_and_leaves_other_folders_alone()
    {
        using var game = new TesterGame("level 12, gems 500");
        game.Host.Do(SaveWipe.Run);
        // The player's state isn't available before the menus.
        game.Host.Await(() => RunningGame.HasMenus(game.Host) && GameServices.Find<PlayerState>() is { NextLevel: 1 });
        Assert.Equal(0, TesterGame.Get<IWalletDataProvider>().GetAmount(WalletConst.GemID));

        var otherFolder = Directory.CreateTempSubdirectory("varnolo").FullName;
        File.WriteAllText(Path.Combine(otherFolder, "letter.txt"), "mine");
        // Without a preferences.json the folder isn't recognised as a data folder, so nothing in
        // it may be deleted.
        SaveWipe.Clear(otherFolder);
        Assert.True(File.Exists(Path.Combine(otherFolder, "letter.txt")));

        File.WriteAllText(Path.Combine(otherFolder, "preferences.json"), "{}");
        var linkedFolder = Directory.CreateTempSubdirectory("varnolo").FullName;
        File.WriteAllText(Path.Combine(linkedFolder, "letter.txt"), "theirs");
        // The link itself must go, but the deletion must not follow it into the other folder. On
        // Windows, creating a link needs developer mode or special rights.
        Directory.CreateSymbolicLink(Path.Combine(otherFolder, "link"), linkedFolder);
        SaveWipe.Clear(otherFolder);
        Assert.Empty(Directory.GetFileSystemEntries(otherFolder));
        Assert.True(File.Exists(Path.Combine(linkedFolder, "letter.txt")));
        TestFolder.Delete(otherFolder);
        TestFolder.Delete(linkedFolder);
    }

    /// <summary>
    /// Needs the overlay to be closed, because the same shortcut opens and closes it, and leaves it
    /// closed again. The list is copied first so that changes to it while screens open can't break
    /// the loop. A failure shows the screen's name.
    /// </summary>
    private static void OpenAll(TesterGame game)
    {
        game.PressShortcut();
        foreach (var screen in game.Overlay.Screens.ToArray())
        {
            game.Overlay.SetNewScreen(screen);
            game.Host.Step(3);
            Assert.True(screen.IsRunning, screen.GetName());
        }
        game.Overlay.SetNewScreen(null);
        game.PressShortcut();
    }
}
