/*
 * Plays matches on a headless table and checks that the stones on show agree with the board behind
 * them. A typical test builds parameters with the Parameters helper, opens a BoardTable, lets it
 * settle, taps a pit and settles again, then compares ShownStones with the counts in the board's
 * slots. Two tests stop partway with RunUntil, one to measure time and one to interrupt a capture.
 * The action test needs no table: it drives a bare StoneEntityAgent with Step and Steps, which
 * write to a shared list of events.
 */
using Stagix;
using Varnolo.Art;
using Varnolo.Boards.Stones;
using Varnolo.Boards.Stones.Actions;
using Varnolo.Core.Services;
using Varnolo.Match.Duels;
using Varnolo.Match.Engine;
using Varnolo.Match.Session;
using Varnolo.Tests.Match;

namespace Varnolo.Tests.Boards;

public sealed class StoneTests
{
    /// <summary>
    /// The stones are listed by slot: 0 to 5 are the player's pits, 6 is the player's store, 7 to
    /// 12 are the opponent's pits and 13 is the opponent's store.
    /// </summary>
    private static MatchParameters Parameters(StoneSpeedConfig speed, params int[] stones)
    {
        var parameters = MatchTable.On(stones, 70, new CaptureModifier { EnableHints = true }, new ExtraMoveModifier(), new StoneSpeedMatchModifier(speed));
        parameters.BoardSkin = BoardLook.Wood.Id;
        parameters.PlayerStoneSkin = StoneSet.Glass.Id;
        parameters.OpponentStoneSkin = StoneSet.Glass.Id;
        return parameters;
    }

    [Theory]
    [InlineData(30, 3)]
    [InlineData(48, 9)]
    [InlineData(48, 0)]
    public void A_pit_with_many_stones_is_sown_correctly_at_any_speed(int stones, float speed)
    {
        using var log = new ErrorLog();
        // Pit 2 gets the large number. Sowing 30 stones takes more than two laps of the 14 slots,
        // and 48 more than three, so slots receive several stones in one move.
        using var table = new BoardTable(Parameters(new() { GlobalSpeedMultiplier = speed }, 1, 1, stones, 0, 2, 3, 0, 4, 0, 1, 2, 3, 1, 0));
        table.Settle();
        table.Tap(2);
        table.Settle();
        // Without this check a tap that did nothing would pass, because the board and the display
        // would still agree on the starting stones.
        Assert.Contains(table.Shown, move => move.MoveType == MoveType.Sow);
        Assert.Equal(table.Board.Slots.Select(slot => slot.StoneCount), table.ShownStones);
        Assert.Empty(log.Errors);
    }

    [Theory]
    [InlineData(1)]
    [InlineData(5)]
    [InlineData(13)]
    public void Duel_moves_are_shown_within_the_time_the_clock_allows_for_them(int stones)
    {
        var parameters = Parameters(new(), stones, 4, 4, 4, 4, 4, 0, 4, 4, 4, 4, 4, 4, 0);
        // Parameters adds a speed modifier, but the time must be measured at the speed a match has
        // without one.
        parameters.MatchModifiers!.RemoveAll(static modifier => modifier is StoneSpeedMatchModifier);
        using var table = new BoardTable(parameters);
        table.Settle();
        table.Tap(0);
        var tapTime = table.Host.Stage.Clock.Time;
        // The move counts as shown once the next turn starts, so the measured time covers sowing
        // and whatever follows from it.
        table.Host.RunUntil(() => table.Shown[^1].MoveType == MoveType.StartTurn);

        var now = new DateTime(2026, 1, 1);
        // With zero seconds for the turn itself, the time from now to TurnEnd is what OnAction
        // grants for showing the move.
        var clock = new DuelClock(turnSeconds: 0, now, now, now);
        clock.OnAction(now, stones, goesOn: false);
        Assert.InRange(table.Host.Stage.Clock.Time - tapTime, 0, (clock.TurnEnd - now).TotalSeconds);
    }

    [Fact]
    public void A_pit_emptied_by_a_boost_is_no_longer_lit_under_the_pointer()
    {
        using var table = new BoardTable(Parameters(new(), 4, 4, 4, 4, 4, 4, 0, 4, 4, 4, 4, 4, 4, 0));
        table.Settle();
        var pit = table.Skin.GetSlotAgent(0);
        pit.OnPointerEnter(new Pointer(0));
        Assert.True(pit.HoverLight!.Active);
        // The pointer never leaves the pit and no move is played, so the light has to go out
        // because the pit became empty.
        pit.UnassignStones(pit.GetAllStoneIds());
        Assert.False(pit.HoverLight.Active);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Misplaced_and_lost_stones_are_corrected_after_a_move(bool isLost)
    {
        using var table = new BoardTable(Parameters(new() { GlobalSpeedMultiplier = 3 }, 4, 4, 4, 4, 4, 4, 0, 4, 4, 4, 4, 4, 4, 0));
        table.Settle();
        var stone = table.Skin.GetSlotAgent(9).GetAllStoneIds()[0];
        table.Skin.GetSlotAgent(9).UnassignStone(stone);
        // A misplaced stone leaves slot 9 with 3 stones and slot 11 with 5. A lost one belongs to
        // no slot.
        if (!isLost) table.Skin.GetSlotAgent(11).ReservePositionForStone(stone);
        // The 4 stones from pit 0 go to slots 1 to 4, so sowing them doesn't touch slots 9 and 11.
        // The correction has to look beyond the slots of the move.
        table.Tap(0);
        table.Settle();
        Assert.Contains(stone, table.Skin.GetSlotAgent(9).GetAllStoneIds());
        Assert.Equal(table.Board.Slots.Select(slot => slot.StoneCount), table.ShownStones);
        // 12 pits of 4 stones make 48. A correction that added a new stone and left the old one
        // active would give 49.
        Assert.Equal(48, table.Host.Stage.Scenes.FindFirst<StoneEntityAgentPool>()!.ActiveAgents.Count);
    }

    [Fact]
    public void A_new_action_for_a_stone_ends_the_current_one_and_its_follow_ups()
    {
        List<string> events = [];
        var stone = new StoneEntityAgent();
        stone.SetAction(new Steps(
            new Step("Fly", events) { Next = new Step("Bounce", events) { Next = new Step("Blink", events) } },
            new Step("Never", events)));
        stone.UpdateAgent();
        // Ending Fly sets Bounce from within EndAction. That replaces the whole sequence, so its
        // second action, Never, doesn't begin here or later.
        Assert.Equal(["Fly begins", "Fly ends", "Bounce begins"], events);

        events.Clear();
        stone.SetAction(new Step("Rise", events));
        // Ending Bounce sets Blink, which must be ended as well before Rise may begin. Otherwise
        // Blink would take the place of the new action, or be left without an end.
        Assert.Equal(["Bounce ends", "Blink begins", "Blink ends", "Rise begins"], events);
    }

    [Fact]
    public void A_new_match_can_start_while_captured_stones_hover()
    {
        using var log = new ErrorLog();
        // The single stone of pit 0 lands in the empty pit 1, which captures the 4 stones
        // opposite, in slot 11.
        int[] stones = [1, 0, 4, 4, 4, 4, 0, 4, 4, 4, 4, 4, 4, 0];
        // The long wait keeps the captured stones hovering while the next match starts.
        using var table = new BoardTable(Parameters(new() { CaptureWaitDuration = 1000 }, stones));
        table.Settle();
        table.Tap(0);
        table.Host.RunUntil(() => table.Shown[^1].MoveType == MoveType.Capture);
        table.Host.Run(2);

        table.Services.GetService<IMatchController>()!.StartMatch(Parameters(new(), stones));
        table.Settle();
        Assert.Equal(stones, table.ShownStones);
        Assert.Empty(log.Errors);
    }

    [Fact]
    public void Each_side_gets_its_own_stone_skin_in_every_match()
    {
        int[] stones = [4, 4, 4, 4, 4, 4, 0, 4, 4, 4, 4, 4, 4, 0];
        var parameters = Parameters(new(), stones);
        parameters.PlayerStoneSkin = "Candy";
        // The name "default" is expected to end up as the glass set on the opponent's side.
        parameters.OpponentStoneSkin = "default";
        using var table = new BoardTable(parameters);
        // Repeating the match shows that a stone doesn't keep the skin of the side it served
        // before.
        for (var match = 0; match < 3; match++)
        {
            table.Services.GetService<IMatchController>()!.StartMatch(parameters);
            table.Settle();
            var pool = table.Host.Stage.Scenes.FindFirst<StoneEntityAgentPool>()!;
            for (var slot = 0; slot < stones.Length; slot++)
                Assert.All(
                    table.Skin.GetSlotAgent(slot).GetAllStoneIds(),
                    id => Assert.Equal(slot < 7 ? "Candy" : StoneSet.Glass.Id, pool.GetAgent(id)!.StoneSkin!.SkinId));
        }
    }

    private sealed class Steps(params StoneEntityAction[] actions) : StoneActionSequence
    {
        protected override IEnumerable<StoneEntityAction> BuildActions(StoneEntityAgent agent) => actions;
    }

    /// <summary>An action that completes immediately, and may be followed by another one.</summary>
    private sealed class Step(string name, List<string> events) : StoneEntityAction
    {
        public StoneEntityAction? Next { get; init; }

        public override void StartAction(StoneEntityAgent agent) => events.Add($"{name} begins");
        public override void Execute(StoneEntityAgent agent) { }
        public override bool IsComplete(StoneEntityAgent agent) => true;

        /// <summary>
        /// The end is recorded before Next is set, so that "ends" comes before the "begins" of the
        /// following step.
        /// </summary>
        public override void EndAction(StoneEntityAgent agent)
        {
            events.Add($"{name} ends");
            if (Next != null) agent.SetAction(Next);
        }
    }
}
