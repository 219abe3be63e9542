/*
 * Tests the board from a player's side: taps, boosts, lessons, hiding, turning the window and
 * changing matches midway. Nearly all of the tests build parameters with Parameters, run them in a
 * BoardTable, and alternate Tap or Emit with Settle. They then compare the engine's stone counts
 * with those on display. Tests that interrupt an animation skip Settle on purpose and advance the
 * host by a set time or number of frames.
 */
using SkiaSharp;
using Stagix;
using Varnolo.Art;
using Varnolo.Boards;
using Varnolo.Boards.Announcements;
using Varnolo.Boards.Stones;
using Varnolo.Core.Services;
using Varnolo.Match.Engine;
using Varnolo.Match.Session;
using Varnolo.Tests.Match;
using Varnolo.Tutorial;

namespace Varnolo.Tests.Boards;

public sealed class BoardTests
{
    private static readonly string[] Boosts = [BoostType.TakeOne, BoostType.Swap, BoostType.BackOne, BoostType.Incinerate];

    /// <summary>
    /// Adds capture, extra move and a faster pace to whatever modifiers the test brings. The skins
    /// are set to known ids so that the board can be drawn.
    /// </summary>
    private static MatchParameters Parameters(int rounds, int target, params IMatchModifier[] modifiers)
    {
        var parameters = MatchTable.Parameters(rounds, target,
            [
                new CaptureModifier { EnableHints = true },
                new ExtraMoveModifier { EnableHints = true },
                new StoneSpeedMatchModifier(new() { GlobalSpeedMultiplier = 3, GlobalDurationMultiplier = .3f }),
                .. modifiers,
            ]);
        parameters.BoardSkin = BoardLook.Wood.Id;
        parameters.PlayerStoneSkin = StoneSet.Glass.Id;
        parameters.OpponentStoneSkin = StoneSet.Glass.Id;
        return parameters;
    }

    /// <summary>
    /// Plays three random matches with fixed seeds and gathers the types of the moves shown. The
    /// set is shared, so a rare type needs to appear in just one of them.
    /// </summary>
    [Fact]
    public void The_board_shows_every_type_of_move_without_errors()
    {
        using var log = new ErrorLog();
        HashSet<string> shownTypes = [];
        for (var seed = 1; seed <= 3; seed++)
        {
            var parameters = Parameters(
                3, 12, MatchTable.BoostsForAStone(), new KeepPlayingModifier { AddStonesLayout = new ClassicBoardLayout(1), TargetIncrements = [4] });
            using var table = new BoardTable(parameters);
            PlayToTheEnd(table, new(seed));
            // Boosts go in under their own boost type, since the expected list names each of them.
            shownTypes.UnionWith(table.Shown.Select(move => move.MovePlayed.MoveData is BoostMoveData boost ? boost.BoostType! : move.MoveType));
        }
        Assert.Empty(log.Errors);
        string[] expectedTypes = [.. Boosts, MoveType.Sow, MoveType.Capture, MoveType.ExtraMove, MoveType.KeepPlaying, MoveType.EndRound, MoveType.EndMatch];
        Assert.Empty(expectedTypes.Except(shownTypes));
    }

    [Fact]
    public void A_lesson_waits_for_the_expected_move()
    {
        // Pit 0 is empty in the layout below and slot 14 lies beyond the last index, 13. Neither
        // step can be carried out, so the lesson must begin at index 2. The empty step at the end
        // gives the lesson somewhere to arrive after pit 8.
        var lesson = new TutorialMatchModifier { TutorialSteps = [Pit(0), Pit(14), Pit(2), Boost(BoostType.Swap), Pit(8), new()] };
        var parameters = Parameters(1, 20, lesson, MatchTable.BoostsForAStone());
        parameters.RoundParameters[0].BoardLayout = new CustomBoardLayout([0, 4, 4, 4, 4, 4, 0, 4, 4, 4, 4, 4, 4, 0]);
        using var table = new BoardTable(parameters);
        var steps = TutorialStepManager.For(lesson);
        table.Settle();
        Assert.Same(lesson.TutorialSteps[2], steps.CurrentStep);
        // Pit 3 could be played in an ordinary match, but the lesson expects pit 2. The stones of
        // pit 3 must stay where they are.
        table.Tap(3);
        table.Settle();
        Assert.Equal(4, table.Board.Slots[3].StoneCount);

        // The boost is tapped while stones are still moving, then deselected and selected again.
        table.Tap(2);
        table.Emit(new BoostSignal { BoostType = BoostType.Swap });
        table.Settle();
        Assert.Same(lesson.TutorialSteps[4], steps.CurrentStep);
        // Deselecting the boost takes the lesson back one step, as pit 8 makes sense only with the
        // boost selected.
        table.Emit(new CancelBoostSignal());
        Assert.Same(lesson.TutorialSteps[3], steps.CurrentStep);
        // Incinerate is not the boost the lesson asks for. Only the Swap that follows may lead to
        // the step for pit 8.
        table.Emit(new BoostSignal { BoostType = BoostType.Incinerate });
        table.Emit(new BoostSignal { BoostType = BoostType.Swap });
        Assert.Same(lesson.TutorialSteps[4], steps.CurrentStep);

        // Other pits are refused, however often the player taps them.
        for (var taps = 0; taps < 5; taps++) table.Tap(9);
        table.Settle();
        Assert.Same(lesson.TutorialSteps[4], steps.CurrentStep);
        table.Tap(8);
        table.Settle();
        Assert.Same(lesson.TutorialSteps[5], steps.CurrentStep);

        static TutorialStep Pit(int slot) => new() { Highlight = new() { Type = HighlightType.Slot, Data = new() { SlotIndex = slot } } };
        static TutorialStep Boost(string boost) => new() { Highlight = new() { Type = HighlightType.Boost, Data = new() { BoostId = boost } } };
    }

    /// <summary>
    /// The move begun before hiding must still be shown to its end. Pit 8 is then tapped twice,
    /// hidden and visible: the second tap empties it, so hiding alone explains why the first did
    /// nothing.
    /// </summary>
    [Fact]
    public void A_hidden_board_ignores_taps_but_finishes_its_moves()
    {
        using var log = new ErrorLog();
        using var table = new BoardTable(Parameters(1, 20));
        var view = table.Services.GetService<BoardViewService>()!;
        table.Settle();
        table.Tap(1);
        view.HideBoard();
        table.Settle();
        Assert.Equal(table.Board.Slots.Select(slot => slot.StoneCount), table.ShownStones);

        table.Tap(8);
        table.Settle();
        Assert.Equal(4, table.Board.Slots[8].StoneCount);

        view.ShowBoard();
        table.Settle();
        table.Tap(8);
        table.Settle();
        Assert.Equal(0, table.Board.Slots[8].StoneCount);
        Assert.Empty(log.Errors);
    }

    /// <summary>
    /// Player Me is refused even for a sow that is possible at that moment. A victory cheat is
    /// refused although it carries the opponent's id, so the type of the move counts as well as the
    /// player.
    /// </summary>
    [Fact]
    public void Remote_opponents_can_only_submit_their_own_moves()
    {
        using var table = new BoardTable(Parameters(1, 20));
        var input = table.Services.GetService<IInputController>()!;
        table.Settle();
        Assert.False(input.TrySubmitRemoteMove(MatchTable.SowMove(MatchTable.Me, 0)));
        Assert.False(input.TrySubmitRemoteMove(new(MoveType.VictoryCheat, new VictoryCheatMoveData { PlayerId = MatchTable.Other, IsWin = false })));

        // Passes the turn to the opponent, whose sow from pit 7 is then accepted.
        table.Tap(0);
        table.Settle();
        Assert.True(input.TrySubmitRemoteMove(MatchTable.SowMove(MatchTable.Other, 7)));
    }

    /// <summary>
    /// In this layout the player can use pits 0, 2, 3, 4 and 5. Pit 8 belongs to the opponent and
    /// pit 1 is empty, so both are refused and the five are highlighted. Pit 2 is valid, so nothing
    /// lights up.
    /// </summary>
    [Theory]
    [InlineData(8, "0 2 3 4 5")]
    [InlineData(1, "0 2 3 4 5")]
    [InlineData(2, "")]
    public void Tapping_an_invalid_pit_highlights_the_valid_ones(int tappedPit, string highlightedPits)
    {
        var parameters = Parameters(1, 20);
        parameters.RoundParameters[0].BoardLayout = new CustomBoardLayout([4, 0, 4, 4, 4, 4, 0, 4, 4, 4, 4, 4, 4, 0]);
        using var table = new BoardTable(parameters);
        table.Settle();
        table.Tap(tappedPit);
        var slots = table.Skin.Slots;
        // An empty list of highlights stands for a valid tap, which must not play the refusal
        // animation either.
        Assert.Equal(highlightedPits != "", slots[tappedPit].RefusalAnimation!.IsPlaying);
        Assert.Equal(highlightedPits, string.Join(' ', slots.Where(slot => slot.InvitationAnimation!.IsPlaying).Select(slot => slot.SlotIndex)));
    }

    [Fact]
    public void A_new_match_can_start_in_the_middle_of_a_sow()
    {
        using var log = new ErrorLog();
        using var table = new BoardTable(Parameters(1, 20));
        table.Settle();
        table.Tap(1);
        // Just long enough for the sow to begin. The check below makes sure that the stones really
        // are still moving when the new match starts.
        table.Host.Run(.1f);
        Assert.True(table.Core.AreListenersBusy());
        var matches = table.Services.GetService<IMatchController>()!;
        // Two starts without a frame between them: the second match must also replace one that has
        // not been shown yet.
        matches.StartMatch(Parameters(1, 20));
        matches.StartMatch(Parameters(1, 20));
        table.Settle();
        // A tap that empties pit 0 shows that the board accepts input again and that the new match
        // has the first player on turn.
        table.Tap(0);
        table.Settle();
        Assert.Equal(0, table.Board.Slots[0].StoneCount);
        Assert.Equal(table.Board.Slots.Select(slot => slot.StoneCount), table.ShownStones);
        Assert.Empty(log.Errors);
    }

    /// <summary>Maximising the window turns the board, even while stones are flying.</summary>
    [Fact]
    public void When_the_board_turns_every_stone_is_in_its_slot_at_once()
    {
        using var log = new ErrorLog();
        using var table = new BoardTable(Parameters(1, 40));
        table.Settle();
        var stones = table.Host.Stage.Scenes.FindFirst<StoneEntityAgentPool>()!;
        for (var tap = 0; tap < 100; tap++)
        {
            // Steps of 5 over 14 slots give 0, 5, 10, 1, 6, 11 and so on, which reaches each slot
            // before any repeats. Taps that are not valid moves do no harm here.
            table.Tap(5 * tap % BoardStateData.SlotCount);
            // Between 0 and 39 frames pass before the turn, so it catches the stones at many
            // different points of their flight.
            table.Host.Step(tap % 40);
            // The table starts upright and tap 0 makes it wide, so the board turns on each round.
            var isUpright = tap % 2 == 1;
            table.Host.Stage.View.Resize(isUpright ? 540 : 1600, 960);
            // A single frame must be enough. The checks that follow run before Settle, so a stone
            // still on its way would lie outside its slot.
            table.Host.Step();
            foreach (var slot in table.Skin.Slots)
                foreach (var id in slot.GetAllStoneIds())
                    Assert.True(slot.Node.Rect.Contains(slot.Node.ToLocal(stones.GetAgent(id)!.Node.WorldPosition)));
            // Each active stone is counted in some slot, so none is left in the air or without a
            // place.
            Assert.Equal(stones.ActiveAgents.Count, table.ShownStones.Sum());
            table.Settle();
            Assert.Equal(table.Board.Slots.Select(slot => slot.StoneCount), table.ShownStones);
        }
        // Makes sure that the taps led to captures, and not just to plain sows.
        Assert.Contains(table.Shown, move => move.MoveType == MoveType.Capture);
        Assert.Empty(log.Errors);
    }

    /// <summary>
    /// The banner's place depends on its owner and on the board's orientation. Setting the same
    /// owner again after the turn must not move it, which shows that the turn alone had already put
    /// it in the right place.
    /// </summary>
    [Fact]
    public void A_banner_turns_with_the_board()
    {
        using var table = new BoardTable(Parameters(1, 20));
        table.Settle();
        var banner = table.Host.Stage.Scenes.Find(BoardScene.BuildIndex)!.Roots.SelectMany(static root => root.AllBelow<AnnouncementView>())
            .First(static view => view.AnnouncementType == AnnouncementType.ExtraMove);
        banner.SetOwner(isOpponent: true);
        table.Host.Stage.View.Resize(1600, 960);
        table.Host.Step();
        var place = banner.Node.WorldPosition;
        banner.SetOwner(isOpponent: true);
        Assert.Equal(banner.Node.WorldPosition, place);
    }

    /// <summary>The results screen shows a landscape before its first layout if a duel came before the level.</summary>
    [Fact]
    public void A_landscape_without_a_size_paints_nothing()
    {
        using var surface = SKSurface.Create(new SKImageInfo(1, 1));
        Landscape.OfLevel(80).MatchBackground.PaintOn(surface.Canvas, SKRect.Empty);
        // The pixel must still be fully transparent after painting into an empty rectangle.
        Assert.Equal(SKColors.Empty, surface.PeekPixels().GetPixelColor(0, 0));
    }

    [Fact]
    public void Levels_have_a_landscape_behind_the_board_but_duels_do_not()
    {
        var level = Parameters(1, 20);
        level.Metadata = new PvEMatchMetadata { SagaLevel = 80 };
        using var table = new BoardTable(level);
        table.Settle();
        // Fetched once and kept, so that the duel below is checked on the same picture that showed
        // the level's landscape.
        var backdrop = table.Host.Stage.Scenes.FindFirst<BoardBackdrop>()!.Node.Get<Picture>()!;
        Assert.Same(Landscape.OfLevel(80).MatchBackground, backdrop.Sprite);

        var duel = Parameters(1, 20);
        duel.Metadata = new PvPMatchMetadata();
        table.Services.GetService<IMatchController>()!.StartMatch(duel);
        table.Settle();
        // The level's landscape must be cleared when a duel follows on the same board.
        Assert.Null(backdrop.Sprite);
    }

    /// <summary>
    /// Plays random input until the match is completed, and compares display and engine after each
    /// one. It stops with a failure after 500 rounds.
    /// </summary>
    private static void PlayToTheEnd(BoardTable table, Random random)
    {
        table.Settle();
        for (var moves = 0; !table.Core.LastGameMatchData.IsMatchCompleted(); moves++)
        {
            Assert.True(moves < 500, "The match does not end");
            // A pending offer to keep playing is answered before anything else. The target of 16
            // is the test's 12 plus its increment of 4.
            if (table.Core.LastGameMatchData!.CanKeepPlayingBeUsed())
                table.Emit(new KeepPlayingSignal
                {
                    SourceView = "KeepPlaying",
                    KeepPlaying = random.Next(2) == 0,
                    NewTargetScore = 16,
                    KeepPlayingBoostType = BoostType.Swap,
                    KeepPlayingBoostAmount = 1,
                });
            else
            {
                // Selects a random boost one time in three. Otherwise it clears the selection, so
                // that a boost from an earlier round does not affect this tap.
                if (random.Next(3) == 0) table.Emit(new BoostSignal { BoostType = Boosts[random.Next(Boosts.Length)] });
                else table.Emit(new CancelBoostSignal());
                table.Tap(random.Next(BoardStateData.SlotCount));
            }
            table.Settle();
            Assert.Equal(table.Board.Slots.Select(slot => slot.StoneCount), table.ShownStones);
            // Slots could show the right counts while surplus stones lie elsewhere, so the active
            // stones are counted too.
            Assert.Equal(table.ShownStones.Sum(), table.Host.Stage.Scenes.FindFirst<StoneEntityAgentPool>()!.ActiveAgents.Count);
        }
    }
}
