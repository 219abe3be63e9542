/*
 * Plays whole random matches on the real board and compares the stones on display with the
 * engine's state after each step. Parameters builds a fast match, BoardTable runs it, and
 * PlayToTheEnd alternates between sending input and waiting for the board to settle. The moves
 * shown over all seeds are collected in one set, which must finally contain each wanted kind of
 * move.
 */
using Varnolo.Art;
using Varnolo.Match.Engine.Board;
using Varnolo.Match.Engine.Flow;
using Varnolo.Match.Engine.Modifiers;
using Varnolo.Match.Engine.Moves;
using Varnolo.Match.Engine.Parameters;
using Varnolo.Match.Engine.Signals;
using Varnolo.Tests.Match;

namespace Varnolo.Tests.Board;

public sealed class BoardTests
{
    private static readonly string[] Boosts = [BoostType.TakeOne, BoostType.Swap, BoostType.BackOne, BoostType.Incinerate];

    /// <summary>
    /// Puts the capture, extra move and speed modifiers before those of the test. The speed
    /// settings shorten the animations, as a match is played out in full.
    /// </summary>
    private static MatchParameters Parameters(int rounds, int target, params IMatchModifier[] modifiers)
    {
        var parameters = MatchTable.Parameters(rounds, target,
            [new CaptureModifier { EnableHints = true }, new ExtraMoveModifier { EnableHints = true }, new StoneSpeedMatchModifier(new() { GlobalSpeedMultiplier = 3, GlobalDurationMultiplier = .3f }), .. modifiers]);
        (parameters.BoardSkin, parameters.PlayerStoneSkin, parameters.OpponentStoneSkin) = (BoardLook.Wood.Id, StoneSet.Glass.Id, StoneSet.Glass.Id);
        return parameters;
    }

    [Fact]
    public void Whole_matches_are_shown_stone_by_stone_without_repair()
    {
        using var log = new ErrorLog();
        HashSet<string> seen = [];
        // Fixed seeds make a failing match repeatable. No single match needs to contain all kinds
        // of moves, since the set is filled across the three.
        for (var seed = 1; seed <= 3; seed++)
        {
            var parameters = Parameters(3, 12, new BoostModifier(), new KeepPlayingModifier { AddStonesLayout = new ClassicBoardLayout(1), TargetIncrements = [4] });
            using var table = new BoardTable(parameters);
            PlayToTheEnd(table, new(seed));
            // A boost is recorded under its boost type, because the wanted list names the boosts
            // one by one.
            seen.UnionWith(table.Shown.Select(move => move.MovePlayed.MoveData is BoostMoveData boost ? boost.BoostType! : move.MoveType));
        }
        Assert.Empty(log.Errors);
        string[] wanted = [.. Boosts, MoveType.Sow, MoveType.Capture, MoveType.ExtraMove, MoveType.KeepPlaying, MoveType.EndRound, MoveType.EndMatch];
        // Taking the seen kinds away from the wanted ones means that a failure lists exactly what
        // never appeared.
        Assert.Empty(wanted.Except(seen));
    }

    /// <summary>
    /// Sends one input per round of the loop and settles after it, until the engine reports the
    /// match as completed.
    /// </summary>
    private static void PlayToTheEnd(BoardTable table, Random random)
    {
        table.Settle();
        for (var moves = 0; !table.Core.LastGameMatchData.IsMatchCompleted(); moves++)
        {
            // Taps may hit pits that cannot be played, and these rounds count too. The limit turns
            // an endless match into a failure.
            Assert.True(moves < 500, "The match does not end");
            // Here the match waits for an answer, which is yes or no at random. The new target of
            // 16 is the target of 12 plus the increment of 4 set up by the test.
            if (table.Core.LastGameMatchData!.CanKeepPlayingBeUsed())
                table.Emit(new KeepPlayingSignal { SourceView = "KeepPlaying", KeepPlaying = random.Next(2) == 0, NewTargetScore = 16, KeepPlayingBoostType = BoostType.Swap, KeepPlayingBoostAmount = 1 });
            else
            {
                // One time in three a random boost is selected. Otherwise any boost still selected
                // is cancelled, so that the tap is an ordinary one.
                if (random.Next(3) == 0) table.Emit(new BoostSignal { BoostType = Boosts[random.Next(Boosts.Length)] });
                else table.Emit(new CancelBoostSignal());
                table.Tap(random.Next(BoardStateData.SlotCount));
            }
            table.Settle();
            Assert.Equal(table.Board.Slots.Select(slot => slot.StoneCount), table.ShownStones);
        }
    }
}
