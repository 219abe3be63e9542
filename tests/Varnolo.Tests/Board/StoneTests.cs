/*
 * Tests how stones are displayed in two demanding cases: a very full pit, and a match that is
 * replaced during a capture. Both set up a fixed layout through Parameters, play it on a
 * BoardTable and compare the stones shown in the slots with the expected counts. An ErrorLog is
 * opened before the table, so that it also catches errors logged while the board is loading.
 */
using Varnolo.Art;
using Varnolo.Board.Stones;
using Varnolo.Core.Services;
using Varnolo.Match;
using Varnolo.Match.Engine.Modifiers;
using Varnolo.Match.Engine.Moves;
using Varnolo.Match.Engine.Parameters;
using Varnolo.Tests.Match;

namespace Varnolo.Tests.Board;

public sealed class StoneTests
{
    private static MatchParameters Parameters(StoneSpeedConfig speed, params int[] stones)
    {
        var parameters = MatchTable.On(stones, 70, new CaptureModifier { EnableHints = true }, new ExtraMoveModifier(), new StoneSpeedMatchModifier(speed));
        (parameters.BoardSkin, parameters.PlayerStoneSkin, parameters.OpponentStoneSkin) = (BoardLook.Wood.Id, StoneSet.Glass.Id, StoneSet.Glass.Id);
        return parameters;
    }

    /// <summary>
    /// The board has 14 slots, so 30 stones go round more than twice and 48 more than three times,
    /// passing the same slots repeatedly. A speed multiplier of 0 is included: the sow must still
    /// come to an end.
    /// </summary>
    [Theory]
    [InlineData(30, 3)]
    [InlineData(48, 9)]
    [InlineData(48, 0)]
    public void A_full_pit_is_sown_round_the_board_at_any_speed(int stones, float speed)
    {
        using var log = new ErrorLog();
        using var table = new BoardTable(Parameters(new() { GlobalSpeedMultiplier = speed }, 1, 1, stones, 0, 2, 3, 0, 4, 0, 1, 2, 3, 1, 0));
        table.Settle();
        table.Tap(2);
        table.Settle();
        // Without this check, an ignored tap would pass too, as the untouched board also matches
        // its display.
        Assert.Contains(table.Shown, move => move.MoveType == MoveType.Sow);
        Assert.Equal(table.Board.Slots.Select(slot => slot.StoneCount), table.ShownStones);
        Assert.Empty(log.Errors);
    }

    [Fact]
    public void A_new_match_takes_over_while_captured_stones_hover()
    {
        using var log = new ErrorLog();
        // The one stone of pit 0 lands in the empty pit 1 and captures the four in pit 11
        // opposite.
        int[] stones = [1, 0, 4, 4, 4, 4, 0, 4, 4, 4, 4, 4, 4, 0];
        // The long wait keeps the captured stones in the air, so that the new match starts while
        // they are there.
        using var table = new BoardTable(Parameters(new() { CaptureWaitDuration = 1000 }, stones));
        table.Settle();
        table.Tap(0);
        // Waits for the capture to be the latest move shown. Settle would not do, as it runs until
        // no listener is busy and so might outlast the hover.
        table.Host.RunUntil(() => table.Shown[^1].MoveType == MoveType.Capture);
        table.Host.Run(2);

        // The new match has the same layout but an ordinary wait and a stone skin id that does not
        // exist. Its stones must still get a skin.
        var unknownSkin = Parameters(new(), stones);
        unknownSkin.PlayerStoneSkin = "Unknown";
        table.Services.GetService<IMatchController>()!.StartMatch(unknownSkin);
        table.Settle();
        // The display must equal the fresh layout, with nothing left over from the captured
        // stones.
        Assert.Equal(stones, table.ShownStones);
        Assert.All(table.Host.Stage.Scenes.FindFirst<StoneEntityAgentPool>()!.ActiveAgents, stone => Assert.NotNull(stone.StoneSkin));
        Assert.Empty(log.Errors);
    }
}
