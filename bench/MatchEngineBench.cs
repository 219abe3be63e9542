/*
 * Plays a continuous run of sows with capture and extra move rules, restarting from the opening
 * board whenever a round can't go on. Setup builds the rule handlers once, so their creation isn't
 * measured. Each pass wraps the current board in a new match with one turn, sows, lets the rules
 * add their moves, and hands the last resulting board to the next pass.
 */
using BenchmarkDotNet.Attributes;
using Varnolo.Match.Engine;

namespace Bench;

/// <summary>Measures how fast moves are played, including rules and board copies. One operation is one sow.</summary>
public class MatchEngineBench
{
    /// <summary>
    /// Also the divisor for the reported time, so the loop must run exactly this often.
    /// </summary>
    private const int Sows = 1000;
    private const string Me = "me", Other = "other";

    private readonly MatchParameters _parameters = new()
    {
        PlayerId = Me,
        OpponentId = Other,
        RoundParameters = [new() { BoardLayout = new ClassicBoardLayout(4), TargetScore = 25 }],
        MatchModifiers = [new CaptureModifier(), new ExtraMoveModifier()],
        DrawAddStonesLayout = new ClassicBoardLayout(1),
    };

    /// <summary>
    /// Every restart and every invocation begins with this same board, so playing must not change
    /// it in place.
    /// </summary>
    private readonly BoardStateData _start = BoardStateBuilder.BuildBoardState(new ClassicBoardLayout(4));
    private RuleHandlerRegistry _rules = null!;

    [GlobalSetup]
    public void Setup() => _rules = new(new(_parameters.MatchModifiers), _parameters);

    [Benchmark(OperationsPerInvoke = Sows)]
    public int SowsWithRules()
    {
        // Counts all moves, the sows included. Returning the sum keeps the work from being
        // optimised away.
        var captured = 0;
        var board = _start;
        var player = Me;
        for (var i = 0; i < Sows; i++)
        {
            var side = BoardStateOperations.GetBoardSideForPlayer(player, _parameters);
            var slot = FirstFullPit(board, side, i);
            // Starts over when the player has no stones to sow or has reached the target score of
            // 25. The player to move stays the same.
            if (slot < 0 || BoardStateOperations.GetStoreSlot(board, side).StoneCount >= 25)
            {
                board = _start;
                slot = SideSlots.Of(side).FirstPit;
            }

            var sow = new SowMoveData { PlayerId = player, SlotIndex = slot };
            var match = new MatchData(_parameters) { PlayedRounds = { new(0) { Turns = { new(player, 0, board) } } } };
            var turn = match.PlayedRounds[0].Turns[0];
            turn.Moves.Add(new(new(MoveType.Sow, sow), Sow.Execute(board, _parameters, sow)));
            // Rules run after the sow and in registry order, each seeing the moves that earlier
            // ones added.
            foreach (var rule in _rules.GetRuleHandlers())
                if (rule.CanPlay(match)) rule.Execute(match);

            board = turn.Moves[^1].ResultingBoardState;
            captured += turn.Moves.Count;
            // The turn passes to the other player unless the last move grants an extra one.
            if (turn.Moves[^1].MoveType != MoveType.ExtraMove) player = player == Me ? Other : Me;
        }
        return captured;
    }

    /// <summary>
    /// Searches all six pits from a rotating start, so that the sows vary: from 8 tries offsets 2,
    /// 3, 4, 5, 0, 1. Returns -1 if all are empty.
    /// </summary>
    private static int FirstFullPit(BoardStateData board, string side, int from)
    {
        var first = SideSlots.Of(side).FirstPit;
        for (var i = 0; i < 6; i++)
            if (board.Slots[first + (from + i) % 6].StoneCount > 0) return first + (from + i) % 6;
        return -1;
    }
}
