/*
 * Plays random matches in parallel to find states in which the engine gets stuck, loses stones or
 * logs an error. A match has its own table and its own random generator, seeded with its number,
 * so matches share no random state and a failing number can be played again. Play drives the table
 * to the end and, on each step, may submit a move from ChooseMove.
 */
using Varnolo.Match.Engine;
using static Varnolo.Tests.Match.MatchTable;

namespace Varnolo.Tests.Match;

/// <summary>Plays more than a thousand whole matches between players who move at random.</summary>
public class SoakTests
{
    private const int Matches = 1500;

    private static readonly string[] Boosts = [BoostType.Incinerate, BoostType.BackOne, BoostType.Swap, BoostType.TakeOne];

    [Fact]
    public void Every_match_ends_and_no_stone_is_lost()
    {
        // Must exist before the matches start, so that errors logged by any of them are collected.
        using var log = new ErrorLog();

        // Other test projects may be running at the same time and need threads too.
        Parallel.For(0, Matches, new() { MaxDegreeOfParallelism = Math.Max(1, Environment.ProcessorCount / 4) }, Play);
        Assert.Empty(log.Errors);
    }

    /// <summary>
    /// The number serves as the seed and is part of the description passed to PlayToTheEnd, so a
    /// failure names the match to repeat.
    /// </summary>
    private static void Play(int seed)
    {
        var random = new Random(seed);
        var table = new MatchTable();
        table.Core.StartMatch(Parameters(random));
        table.PlayToTheEnd($"Match {seed}", () =>
        {
            // Now and then the table becomes busy or free again at random, so moves also arrive
            // while it is busy.
            if (random.Next(12) == 0) table.IsBusy = random.Next(2) == 0;
            table.Hooks.Tick(.05f);
            // The result is ignored on purpose, since many random moves are illegal and their
            // refusal is part of the test. One move in eight is forced.
            if (random.Next(3) == 0 && ChooseMove(table, random) is { } move) table.TrySubmitMove(move, forceMove: random.Next(8) == 0);
        });
    }

    private static MatchParameters Parameters(Random random)
    {
        // Each modifier is left out in one of three cases, so matches run with many combinations
        // of rules. Extra boards hold 0 to 2 stones per pit, and 0 comes up in three of five
        // draws.
        var parameters = MatchTable.Parameters(random.Next(1, 4), random.Next(12, 30), [.. new IMatchModifier[]
        {
            new CaptureModifier(), new ExtraMoveModifier(), new BoostModifier(), new AlternatingStartingPlayerModifier(), new TimedModeModifier(2, 1),
            new KeepPlayingModifier { AddStonesLayout = new CustomBoardLayout(FewStones(random)) },
        }.Where(_ => random.Next(3) != 0)]);
        if (random.Next(4) == 0) parameters.RoundParameters[0].BoardLayout = new CustomBoardLayout(FewStones(random));
        parameters.DrawAddStonesLayout = new CustomBoardLayout(FewStones(random));
        parameters.StartingPlayerId = random.Next(2) == 0 ? Me : Other;
        return parameters;
    }

    /// <summary>Returns a board with so few stones that a side is often empty.</summary>
    private static int[] FewStones(Random random) =>
        [.. Enumerable.Range(0, BoardStateData.SlotCount).Select(slot => BoardStateOperations.IsPlayableSlot(slot) ? Math.Max(0, random.Next(-2, 3)) : 0)];

    /// <summary>
    /// Returns a random move for the current phase, or null if nobody is asked for one.
    /// </summary>
    private static Move? ChooseMove(MatchTable table, Random random)
    {
        var match = table.State.CurrentMatchData!;

        // These moves may come at any time.
        switch (random.Next(1000))
        {
            // Of 1000 numbers, 0 to 14 add a boost, 15 to 17 cheat and 18 aborts the match. The
            // rarer ones end a match early, so they must stay rare for most matches to be played
            // out.
            case < 15: return new(MoveType.Inventory, new InventoryChangeMoveData { PlayerId = Me, InventoryType = BoostType.Swap, InventoryChangeAmount = 1 });
            case < 18: return new(MoveType.VictoryCheat, new VictoryCheatMoveData { PlayerId = Me, IsWin = random.Next(2) == 0 });
            case 18: return new(MoveType.AbortMatch, new AbortMatchMoveData { AbortingPlayerId = Other });
        }
        // At the end of a round, the only sensible answer is whether to play on, with the target
        // raised by 5.
        if (table.State.GetCurrentPhase() == RoundPhase.EndRound) return KeepPlayingMove(random.Next(2) == 0, match.CurrentRoundParameters.TargetScore + 5);
        if (!table.State.IsWaitingForMove || !match.TryGetLastTurn(out var turn) || !match.TryGetLastBoardState(out var board)) return null;

        var player = turn.TurnPlayerId!;
        var side = BoardStateOperations.GetBoardSideForPlayer(player, match.MatchParameters);
        // A player without stones could never move, and the match would not end.
        Assert.False(BoardStateOperations.IsSideEmpty(board, side), "The player to move has no stones");
        // The target slot may be a store and the pit may be empty, so illegal moves are tried as
        // well.
        return random.Next(6) == 0
            ? table.BoostMove(player, Boosts[random.Next(Boosts.Length)], random.Next(BoardStateData.SlotCount))
            : SowMove(player, SideSlots.Of(side).FirstPit + random.Next(6));
    }
}
