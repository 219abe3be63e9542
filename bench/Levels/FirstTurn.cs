using Varnolo.Match.Ai.Search;
using Varnolo.Match.Engine;

namespace Bench.Levels;

/// <summary>
/// Finds rounds that are over before they have begun: by a chain of second moves, mostly with a capture at its end. Model
/// players rarely see all of it, but people do.
/// </summary>
static class FirstTurn
{
    /// <summary>A long chain of second moves is a find, but what so few sows win is no match.</summary>
    private const int FewSows = 3;

    /// <summary>The fewest sows with which the opponent can win a round before the player has moved at all; none where nothing does.</summary>
    public static int? CountOpponentSows(LevelTrial trial)
    {
        var match = trial.Match.Clone();
        match.StartingPlayerId = trial.PlayerStarts < 1 ? LevelTrial.OpponentId : LevelTrial.PlayerId;
        var course = new MatchData(match);
        int? fewest = null;
        foreach (var round in match.RoundParameters)
        {
            var side = StartingPlayerModifier.FindStartingPlayer(course);
            course.PlayedRounds.Add(new(course.PlayedRounds.Count));
            if (side == LevelTrial.PlayerId) continue;
            var board = BoardStateBuilder.GetStartingSlotCounts(round.BoardLayout, BoardStateOperations.GetBoardSideForPlayer(side, match));
            var sows = CountSows(match, round.TargetScore, side, CountedBoard.Of(board));
            fewest = sows < fewest ? sows : fewest ?? sows;
        }
        return fewest;
    }

    /// <summary>
    /// How often a round is over before the player's second turn, or could be with a few sows of his, in percent: where that
    /// happens most, by the round and by who begins it.
    /// </summary>
    public static double GetEnds(LevelTrial trial, Opening[] openings)
    {
        var match = trial.Match.Clone();
        match.PlayerMatchInventory = trial.CreateKit();
        return openings.GroupBy(static opening => (opening.Round, opening.HasPlayerBegun)).Max(all =>
        {
            var target = match.RoundParameters[all.Key.Round].TargetScore;
            var ends = all.GroupBy(static opening => opening.Board).Sum(alike =>
                alike.Key is { } board && CountSows(match, target, LevelTrial.PlayerId, board, FewSows) != null
                    ? alike.Count()
                    : alike.Count(static opening => opening.IsOver));
            return 100.0 * ends / all.Count();
        });
    }

    private static int? CountSows(MatchParameters match, int target, string? player, CountedBoard start, int most = int.MaxValue)
    {
        var side = BoardStateOperations.GetBoardSideForPlayer(player, match);
        var rules = new CountedRules
        {
            Heuristics = default,
            OwnFirstPit = BoardStateOperations.GetFirstPit(side),
            TargetScore = target,
            HasCaptures = match.FindModifier(MatchModifierType.CaptureMode) is CaptureModifier,
            HasExtraMoves = match.FindModifier(MatchModifierType.ExtraMoveMode) is ExtraMoveModifier,
        };
        var moves = new CountedPosition[6];
        var isBot = player == LevelTrial.OpponentId;
        HashSet<CountedBoard> boards = [start];
        HashSet<CountedBoard> boosted = [];

        // Each second move leaves a stone in the store, so the chains come to an end.
        for (var sows = 1; sows <= most && boards.Count + boosted.Count > 0; sows++)
        {
            // People take a stone from any pit, and between two sows too. Bots don't.
            foreach (var boost in UsableBoost.Find(match, player, hasBoosted: false, hasSown: isBot && sows > 1))
            {
                var firstTarget = isBot ? boost.GetFirstTarget(rules.OwnFirstPit) : 0;
                foreach (var board in boards)
                    for (var pit = firstTarget; pit < firstTarget + (isBot ? 6 : BoardStateData.SlotCount); pit++)
                        if (BoardStateOperations.IsPlayableSlot(pit) && rules.TryUse(CountedPosition.Start(board), boost, pit, out var position))
                        {
                            if (position.Turn.Has(TurnEvents.Won)) return sows - 1;
                            boosted.Add(position.Board);
                        }
            }
            if (Sow(ref boards) || Sow(ref boosted)) return sows;
        }
        return null;

        bool Sow(ref HashSet<CountedBoard> from)
        {
            HashSet<CountedBoard> next = [];
            foreach (var board in from)
            {
                var count = rules.FindMoves(CountedPosition.Start(board), moves, includeBoostMoves: false);
                foreach (var move in moves.AsSpan(0, count))
                    if (move.Turn.Has(TurnEvents.Won)) return true;
                    else if (move.Turn.GoesOn) next.Add(move.Board);
            }
            from = next;
            return false;
        }
    }
}

/// <summary>How a round began.</summary>
/// <param name="Board">What the player found when he had his first turn, if he had one.</param>
/// <param name="IsOver">Whether he had no second one.</param>
readonly record struct Opening(int Round, bool HasPlayerBegun, CountedBoard? Board, bool IsOver);
