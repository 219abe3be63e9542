using Varnolo.Match.Ai.Search;
using Varnolo.Match.Engine;

namespace Bench.Levels;

/// <summary>
/// Finds rounds that can be won in the very first turn, by a chain of extra moves that
/// usually ends with a capture. Model players rarely find the whole chain, but people do.
/// </summary>
static class FirstTurn
{
    /// <summary>A round that can be won with this many sows or fewer is too easy. Winning with a longer chain is an achievement.</summary>
    private const int MaxQuickSows = 3;

    /// <summary>
    /// Returns the fewest sows with which the opponent can win a round before the player's first move, or null if that's impossible.
    /// </summary>
    public static int? CountOpponentSows(LevelTrial trial)
    {
        var match = trial.Match.Clone();
        match.StartingPlayerId = trial.PlayerStarts < 1 ? LevelTrial.OpponentId : LevelTrial.PlayerId;
        var history = new MatchData(match);
        int? fewest = null;
        foreach (var round in match.RoundParameters)
        {
            var side = StartingPlayerModifier.FindStartingPlayer(history);
            history.PlayedRounds.Add(new(history.PlayedRounds.Count));
            if (side == LevelTrial.PlayerId) continue;
            var board = BoardStateBuilder.GetStartingSlotCounts(round.BoardLayout, BoardStateOperations.GetBoardSideForPlayer(side, match));
            var sows = CountSows(match, round.TargetScore, side, CountedBoard.Of(board));
            if (fewest == null || sows < fewest) fewest = sows;
        }
        return fewest;
    }

    /// <summary>
    /// Returns the percentage of rounds that end before the player's second turn, or that the player
    /// could win with a few sows. This is the maximum over all rounds and both starting players.
    /// </summary>
    public static double GetEarlyEnds(LevelTrial trial, Opening[] openings)
    {
        var match = trial.Match.Clone();
        match.PlayerMatchInventory = trial.CreateKit();
        return openings.GroupBy(static opening => (opening.Round, opening.HasPlayerBegun)).Max(group =>
        {
            var target = match.RoundParameters[group.Key.Round].TargetScore;
            var ends = group.GroupBy(static opening => opening.Board).Sum(sameBoard =>
                sameBoard.Key is { } board && CountSows(match, target, LevelTrial.PlayerId, board, MaxQuickSows) != null
                    ? sameBoard.Count()
                    : sameBoard.Count(static opening => opening.IsOver));
            return 100.0 * ends / group.Count();
        });
    }

    private static int? CountSows(MatchParameters match, int target, string? player, CountedBoard start, int maxSows = int.MaxValue)
    {
        var side = BoardStateOperations.GetBoardSideForPlayer(player, match);
        var rules = new CountedRules
        {
            Heuristics = default,
            OwnSide = SideSlots.Of(side),
            TargetScore = target,
            HasCaptures = match.FindModifier(MatchModifierType.CaptureMode) is CaptureModifier,
            HasExtraMoves = match.FindModifier(MatchModifierType.ExtraMoveMode) is ExtraMoveModifier,
        };
        var moves = new CountedPosition[6];
        var isBot = player == LevelTrial.OpponentId;
        HashSet<CountedBoard> boards = [start];
        HashSet<CountedBoard> boostedBoards = [];

        // Every extra move adds a stone to the store, so the chains are finite.
        for (var sows = 1; sows <= maxSows && boards.Count + boostedBoards.Count > 0; sows++)
        {
            // People use boosts on any pit, and also between two sows. Bots don't.
            foreach (var boost in UsableBoost.Find(match, player, hasBoosted: false, hasSown: isBot && sows > 1))
            {
                var botTargets = boost.GetTargetSide(rules.OwnSide);
                foreach (var board in boards)
                    for (var slot = 0; slot < BoardStateData.SlotCount; slot++)
                    {
                        var isTarget = isBot ? botTargets.HasPit(slot) : BoardStateOperations.IsPlayableSlot(slot);
                        if (!isTarget || !rules.TryUse(CountedPosition.Start(board), boost, slot, out var position)) continue;
                        if (position.Turn.Has(TurnEvents.OwnVictory)) return sows - 1;
                        boostedBoards.Add(position.Board);
                    }
            }
            if (Sow(ref boards) || Sow(ref boostedBoards)) return sows;
        }
        return null;

        bool Sow(ref HashSet<CountedBoard> from)
        {
            HashSet<CountedBoard> next = [];
            foreach (var board in from)
            {
                var count = rules.FindMoves(CountedPosition.Start(board), moves, includeBoostMoves: false);
                foreach (var move in moves.AsSpan(0, count))
                    if (move.Turn.Has(TurnEvents.OwnVictory)) return true;
                    else if (move.Turn.GoesOn) next.Add(move.Board);
            }
            from = next;
            return false;
        }
    }
}

/// <summary>How a round began.</summary>
/// <param name="Board">The board at the player's first turn, or null if they had none.</param>
/// <param name="IsOver">Whether the round ended before the player's second turn.</param>
readonly record struct Opening(int Round, bool HasPlayerBegun, CountedBoard? Board, bool IsOver);
