/*
 * Checks the engine's rules for sowing, captures, extra moves, draws, boosts and board layouts.
 * Most tests write a board as text, start a match on a MatchTable, submit moves and compare the
 * resulting board or the moves shown. Settle has to run after the start and after a move, so that
 * the consequences are played out before the next move or assertion. The layout and stone id tests
 * call the board builder or the sowing code directly, without a match.
 */
using Varnolo.Match.Engine;
using static Varnolo.Tests.Match.MatchTable;

namespace Varnolo.Tests.Match;

public class RulesTests
{
    /// <summary>
    /// The instances are shared by several tests, so a test that changes a modifier must create its
    /// own, as the test for boost costs does.
    /// </summary>
    private static readonly IMatchModifier[] AllRules = [new CaptureModifier(), new ExtraMoveModifier(), BoostsForAStone()];

    // Slots 0-5 and store 6 belong to the player, 7-12 and store 13 to the opponent. The owner of the pit makes the move.
    [Theory]
    [InlineData("passes the player's store", 3, "1 1 1 4 1 1 0  1 1 1 1 1 1 0", "1 1 1 0 2 2 1  2 1 1 1 1 1 0", "EndTurn")]
    [InlineData("skips the opponent's store", 5, "1 0 0 0 0 8 0  1 1 1 1 1 1 0", "2 0 0 0 0 0 1  2 2 2 2 2 2 0", "EndTurn")]
    [InlineData("ends in the player's store", 2, "1 0 4 0 0 0 0  1 1 1 1 1 1 0", "1 0 0 1 1 1 1  1 1 1 1 1 1 0", "ExtraMove")]
    [InlineData("the opponent skips store 6", 12, "1 1 1 1 1 1 0  1 1 1 1 1 8 0", "2 2 2 2 2 2 0  2 1 1 1 1 0 1", "EndTurn")]
    [InlineData("the opponent captures", 7, "1 1 1 1 5 1 0  1 0 1 1 1 1 0", "1 1 1 1 0 1 0  0 0 1 1 1 1 6", "Capture EndTurn")]
    [InlineData("captures the opposite stones", 0, "2 1 0 0 0 1 0  1 1 1 5 1 1 0", "0 2 0 0 0 1 6  1 1 1 0 1 1 0", "Capture EndTurn")]
    [InlineData("no capture if the opposite pit is empty", 0, "2 1 0 0 0 1 0  1 1 1 0 5 1 0", "0 2 1 0 0 1 0  1 1 1 0 5 1 0", "EndTurn")]
    [InlineData("13 stones end where they started", 0, "13 0 0 0 0 0 0  0 0 0 0 0 1 0", "0 1 1 1 1 1 4  1 1 1 1 1 0 0", "Capture EndTurn")]
    [InlineData("empties the player's side", 5, "0 0 0 0 0 1 3  1 1 1 1 1 1 9", "0 0 0 0 0 0 4  1 1 1 1 1 1 9", "EmptyBoardSide EndTurn EndRound EndMatch")]
    [InlineData("reaches the target", 5, "1 0 0 0 0 1 19  1 1 1 1 1 1 9", "1 0 0 0 0 0 20  1 1 1 1 1 1 9", "ScoreVictory EndTurn EndRound EndMatch")]
    [InlineData("continues after a draw", 5, "0 0 0 0 0 1 3  1 1 1 1 1 1 4", "1 1 1 1 1 1 4  2 2 2 2 2 2 4", "EmptyBoardSide ScoreDraw ExtraMove")]
    public void Sowing_follows_the_rules_for_captures_and_extra_moves(string description, int slot, string before, string after, string expectedConsequences)
    {
        // Example for a capture: pit 0 sows 2 stones, and the last lands in the empty pit 2. The
        // opposite pit is 12 - 2 = 10 with 5 stones, so 5 + 1 = 6 go to the store. With 13 stones,
        // the last returns to the emptied pit 0 and captures the 2 stones in pit 12, which gives 1
        // + 2 + 1 = 4.
        var table = new MatchTable();
        var parameters = On(Counts(before), target: 20, AllRules);
        // The slot decides who starts, because a move by the player who isn't on turn would be
        // refused.
        parameters.StartingPlayerId = slot < BoardStateData.PlayerStore ? Me : Other;
        table.Core.StartMatch(parameters);
        table.Settle();
        Assert.True(table.TrySubmitMove(SowMove(parameters.StartingPlayerId, slot)), description);
        table.Settle();

        // Keeps just what the sowing caused: the moves after Sow, up to the start of the next
        // turn. If the match ends, no StartTurn follows and the list runs to the end.
        var consequences = table.ShownTypes.SkipWhile(type => type != MoveType.Sow).Skip(1).TakeWhile(type => type != MoveType.StartTurn);
        Assert.Equal(expectedConsequences, string.Join(' ', consequences));
        Assert.Equal(Counts(after), table.Board);
    }

    [Fact]
    public void Stones_are_sown_in_order_of_their_ids_and_keep_them()
    {
        var before = BoardStateBuilder.BuildBoardState(new ClassicBoardLayout(4));
        // The ids are sorted ordinally, as the sowing is expected to do. A culture-dependent sort
        // could give another order.
        var ids = before.Slots[4].SlotEntities.Select(stone => stone.Id).Order(StringComparer.Ordinal).ToArray();
        var after = Sow.Execute(before, Parameters(), new() { PlayerId = Me, SlotIndex = 4 });
        // The 4 stones of pit 4 go to slots 5 to 8. A sown stone is added at the end of its slot,
        // so the last entity there is the one that moved.
        Assert.Equal(ids, new[] { 5, 6, 7, 8 }.Select(slot => after.Slots[slot].SlotEntities[^1].Id));
        // Sowing must return a new board and leave the given one as it was, with 4 stones in each
        // pit and empty stores.
        Assert.All(before.Slots, slot => Assert.Equal(slot.IsStore ? 0 : 4, slot.StoneCount));
    }

    [Fact]
    public void Each_layout_places_the_specified_number_of_stones()
    {
        (BoardLayout Layout, int Min, int Max, int Total)[] layouts =
        [
            (new ClassicBoardLayout(4), 4, 4, 48),
            (new RandomBoardLayout(5, 5), 5, 5, 60),
            (new DistributedBoardLayout(20), 0, 20, 20),
            (new DistributedBoardLayout(-1), 0, 0, 0),
        ];
        foreach (var (layout, min, max, total) in layouts)
        {
            // Stores must start empty in these layouts, so their range is 0 to 0 whatever the pits
            // may hold.
            var slots = BoardStateBuilder.BuildBoardState(layout).Slots;
            Assert.All(slots, slot => Assert.InRange(slot.StoneCount, slot.IsStore ? 0 : min, slot.IsStore ? 0 : max));
            // Counts distinct ids rather than stones, so two stones with the same id would make
            // the total too low.
            Assert.Equal(total, slots.SelectMany(slot => slot.SlotEntities).DistinctBy(stone => stone.Id).Count());
        }
        // A custom layout without counts can't be built, and neither can a layout whose Type
        // contradicts its class.
        Assert.Throws<InvalidOperationException>(() => BoardStateBuilder.BuildBoardState(new CustomBoardLayout(null)));
        Assert.Throws<InvalidOperationException>(() => BoardStateBuilder.BuildBoardState(new ClassicBoardLayout(4) { Type = BoardLayoutType.Random }));
    }

    // The player's last stone ends in the store, so the player moves again, but has no stones left.
    [Theory]
    [InlineData(null)]
    [InlineData("0 0 0 0 0 0 0  0 0 0 0 0 0 0")]
    [InlineData("0 0 0 0 0 0 0  1 1 1 1 1 1 0")]
    public void After_a_draw_the_player_always_has_stones_to_sow(string? added)
    {
        var table = new MatchTable();
        // Sowing pit 5 makes the score 3 + 1 = 4 against 4 and empties the player's side. Neither
        // score reaches 20, so the match goes on with added stones.
        var parameters = On(Counts("0 0 0 0 0 1 3  1 1 1 1 1 1 4"), target: 20, AllRules);
        parameters.DrawAddStonesLayout = added == null ? null : new CustomBoardLayout(Counts(added));
        table.Core.StartMatch(parameters);
        table.Settle();
        Assert.True(table.TrySubmitMove(SowMove(Me, 5)));
        table.Settle();
        Assert.Equal(MoveType.ExtraMove, table.ShownTypes.Last());
        // Pit 0 is empty at the draw, and none of the three layouts puts a stone there. The move
        // can only be accepted if the player was given stones regardless of the layout.
        Assert.True(table.TrySubmitMove(SowMove(Me, 0)));
    }

    [Theory]
    [InlineData(BoostType.Incinerate, 8, "1 1 3 1 1 1 5  1 4 1 1 1 1 0", "1 1 3 1 1 1 4  1 0 1 1 1 1 0")]
    [InlineData(BoostType.BackOne, 7, "1 1 3 1 1 1 5  1 4 1 1 1 1 0", "1 1 3 1 1 2 4  0 4 1 1 1 1 0")]
    [InlineData(BoostType.Swap, 4, "1 1 3 1 0 1 5  1 4 1 1 1 1 0", "1 1 3 1 4 1 4  1 0 1 1 1 1 0")]
    [InlineData(BoostType.TakeOne, 8, "1 1 3 1 1 1 0  1 4 1 1 1 1 0", "1 1 3 1 1 1 1  1 3 1 1 1 1 0")]
    public void A_boost_works_once_per_turn_and_does_not_end_it(string boost, int target, string before, string after)
    {
        // Incinerate, BackOne and Swap lower the store from 5 to 4. BackOne moves the stone from
        // pit 7 to pit 5 and skips store 6, and Swap exchanges pit 4 with the opposite pit 8.
        // TakeOne works with an empty store and raises it from 0 to 1.
        var table = new MatchTable();
        table.Core.StartMatch(On(Counts(before), target: 20, AllRules));
        table.Settle();
        Assert.True(table.TrySubmitMove(table.BoostMove(Me, boost, target)));
        table.Settle();
        Assert.Equal(Counts(after), table.Board);
        // One boost of this type is left, so an empty inventory can't be why the second use is
        // refused below.
        Assert.Equal(1, table.State.CurrentMatchData!.MatchParameters.PlayerMatchInventory!.CountOf(boost));

        Assert.False(table.TrySubmitMove(table.BoostMove(Me, boost, 0)));
        Assert.True(table.TrySubmitMove(SowMove(Me, 0)));
    }

    [Fact]
    public void A_boost_that_leads_to_a_draw_does_not_end_the_turn()
    {
        // The boost costs one stone, which brings the store from 5 to 4, level with the opponent.
        // It also removes the opponent's last 4 stones, so the side is empty at 4 to 4 and the
        // draw is reached without any sowing.
        var table = new MatchTable();
        table.Core.StartMatch(On(Counts("1 1 1 1 1 1 5  0 4 0 0 0 0 4"), target: 20, AllRules));
        table.Settle();
        Assert.True(table.TrySubmitMove(table.BoostMove(Me, BoostType.Incinerate, 8)));
        table.Settle();
        // The second ContinueMove comes after the draw has been handled and keeps the turn with
        // the same player, who can then sow.
        Assert.Equal([MoveType.Boost, MoveType.ContinueMove, MoveType.EmptyBoardSide, MoveType.ScoreDraw, MoveType.ContinueMove], table.ShownTypes.TakeLast(5));
        Assert.True(table.TrySubmitMove(SowMove(Me, 0)));
    }

    [Fact]
    public void Boosts_enabled_during_a_match_have_their_configured_cost()
    {
        var table = new MatchTable();
        // The match starts without modifiers. The boost modifier joins the list only after
        // StartMatch, so anything the engine read from the list at the start doesn't include it.
        var parameters = On(Counts("1 1 1 1 1 1 5  1 4 1 1 1 1 0"), target: 20);
        table.Core.StartMatch(parameters);
        table.Settle();
        parameters.MatchModifiers!.Add(new BoostModifier { BoostCosts = { [BoostType.Swap] = 3 } });
        Assert.True(table.Core.TryGetMatchModifier<BoostModifier>(MatchModifierType.BoostMode, out _));
        Assert.True(table.TrySubmitMove(table.BoostMove(Me, BoostType.Swap, 0)));
        // The store pays the configured cost: 5 - 3 = 2. Swapping pit 0 with its opposite doesn't
        // touch the store.
        Assert.Equal(2, table.Board[BoardStateData.PlayerStore]);
    }

    [Fact]
    public void Moves_that_break_the_rules_are_refused()
    {
        var table = new MatchTable();
        table.Core.StartMatch(On(Counts("1 0 3 1 1 1 5  1 4 1 1 1 1 5"), target: 20, AllRules));
        table.Settle();
        // A legal boost serves as the template. The illegal boosts below are copies with one thing
        // changed, so a refusal can be traced to that change.
        var boost = (IncinerateMoveData)table.BoostMove(Me, BoostType.Incinerate, 8).MoveData!;
        // The sowing moves try an empty pit, the own store, an opponent's pit, slots beyond both
        // ends of the board, the player who isn't on turn and an unknown player. The last move
        // answers a question about playing on that wasn't asked, since the round is still running.
        Move[] illegalMoves =
        [
            SowMove(Me, 1), SowMove(Me, 6), SowMove(Me, 8), SowMove(Me, 14), SowMove(Me, -1), SowMove(Other, 8), SowMove("nobody", 8),
            new(MoveType.Sow),
            new(MoveType.Boost, boost with { TargetSlot = 13 }),
            new(MoveType.Boost, boost with { TargetSlot = 99 }),
            new(MoveType.Boost, boost with { PlayerStoreSlot = 13 }),
            new(MoveType.Boost, boost with { PlayerStoreSlot = -3 }),
            new(MoveType.Boost, boost with { Cost = -5 }),
            new(MoveType.Boost, boost with { Cost = 0 }),
            new(MoveType.Boost, boost with { InventoryChangeData = null }),
            new(MoveType.Boost, boost with { InventoryChangeData = boost.InventoryChangeData! with { InventoryChangeAmount = 5 } }),
            new(MoveType.Boost, boost with { InventoryChangeData = boost.InventoryChangeData! with { InventoryType = BoostType.Swap } }),
            new(MoveType.KeepPlaying, new KeepPlayingMoveData { PlayerId = Me, KeepPlaying = true }),
        ];
        Assert.All(illegalMoves, move => Assert.False(table.TrySubmitMove(move), move.ToString()));
        // The unchanged template is accepted on the same table. So the refusals came from the
        // changes, and the refused moves didn't use up the one boost of this turn.
        Assert.True(table.TrySubmitMove(new(MoveType.Boost, boost)));
    }

    [Fact]
    public void Boosts_work_only_for_players_allowed_to_use_them()
    {
        foreach (var modifier in new IMatchModifier[]
        {
            new CaptureModifier(),
            new BoostModifier { PlayerBoostsEnabled = false },
            new BoostModifier { OpponentBoostsEnabled = false },
        })
        {
            var table = new MatchTable();
            table.Core.StartMatch(On(Counts("1 1 1 1 1 1 5  1 1 1 1 1 1 5"), target: 20, modifier));
            table.Settle();
            // Me needs a BoostModifier that enables the player's own boosts. Disabling the
            // opponent's boosts must not affect Me, so the move is accepted in that case.
            Assert.Equal(modifier is BoostModifier { PlayerBoostsEnabled: true }, table.TrySubmitMove(table.BoostMove(Me, BoostType.Swap, 2)));
        }
    }

    /// <summary>
    /// Empty entries have to be removed, because the two spaces between the sides would otherwise
    /// yield an empty string that int.Parse rejects.
    /// </summary>
    private static int[] Counts(string text) => [.. text.Split(' ', StringSplitOptions.RemoveEmptyEntries).Select(int.Parse)];
}
