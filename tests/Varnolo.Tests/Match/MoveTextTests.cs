/*
 * Checks that moves keep their data and its concrete type when written to JSON and read back. One
 * test plays a short match on a MatchTable to collect many kinds of moves, the other reads a
 * handwritten text.
 */
using Newtonsoft.Json;
using Varnolo.Match.Engine;
using static Varnolo.Tests.Match.MatchTable;

namespace Varnolo.Tests.Match;

public class MoveTextTests
{
    [Fact]
    public void Every_move_and_its_board_can_be_serialised_and_read_back()
    {
        var table = new MatchTable();
        // Sowing slot 0 ends in the empty slot 1 and sowing slot 12 ends in the store 13, so that
        // a capture and an extra move can follow the boost.
        var parameters = On(
            [1, 0, 0, 0, 0, 1, 3, 1, 4, 1, 1, 1, 1, 4], 9, new BoostModifier(), new CaptureModifier(), new ExtraMoveModifier(), new KeepPlayingModifier(),
            new StoneSpeedMatchModifier(), new TimedModeModifier(60, 1));
        parameters.Metadata = new PvEMatchMetadata { SagaLevel = 7 };
        table.Core.StartMatch(parameters);
        table.Settle();
        foreach (var move in new[] { table.BoostMove(Me, BoostType.Swap, 4), SowMove(Me, 0), SowMove(Other, 12) })
        {
            Assert.True(table.TrySubmitMove(move), move.ToString());
            table.Settle();
        }
        Assert.True(table.TrySubmitMove(new(MoveType.VictoryCheat, new VictoryCheatMoveData { PlayerId = Me, IsWin = false })));
        table.Settle();
        // Declining the offer made after the lost round lets the match end.
        Assert.True(table.TrySubmitMove(KeepPlayingMove(keepPlaying: false)));
        table.Settle();

        Assert.All(table.Shown, move =>
        {
            var text = JsonConvert.SerializeObject(move);
            var read = JsonConvert.DeserializeObject<ProcessedMove>(text)!;
            // The type is compared separately, because equal text alone wouldn't prove that the
            // same class was created.
            Assert.Equal(move.MovePlayed.MoveData?.GetType(), read.MovePlayed.MoveData?.GetType());
            Assert.Equal(text, JsonConvert.SerializeObject(read));
        });
        Assert.Contains(MoveType.EndMatch, table.ShownTypes);
    }

    [Fact]
    public void Type_names_in_a_serialised_move_are_ignored()
    {
        const string text = """{"MoveType":"Sow","MoveData":{"$type":"Varnolo.Match.Engine.AbortMatchMoveData, Varnolo","SlotIndex":3}}""";
        var move = JsonConvert.DeserializeObject<Move>(text)!;
        // MoveType decides which class is created, although the text names another one.
        Assert.Equal(3, Assert.IsType<SowMoveData>(move.MoveData).SlotIndex);
    }
}
