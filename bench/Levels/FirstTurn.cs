using Varnolo.Match.Ai.Search;
using Varnolo.Match.Engine;

namespace Bench.Levels;

/// <summary>
/// Finds rounds that one side can win before the other has moved at all: by a chain of second moves, mostly with a capture
/// at its end. Model players rarely see it, but people do.
/// </summary>
static class FirstTurn
{
    /// <summary>The fewest sows that do it in any round, for each side; none where nothing does.</summary>
    public static (int? Player, int? Opponent) FindWins(LevelTrial trial)
    {
        var match = trial.Match.Clone();
        match.PlayerMatchInventory = trial.CreateKit();
        (int? Player, int? Opponent) fewest = default;
        if (trial.PlayerStarts > 0) Look(LevelTrial.PlayerId);
        if (trial.PlayerStarts < 1) Look(LevelTrial.OpponentId);
        return fewest;

        void Look(string begins)
        {
            match.StartingPlayerId = begins;
            var course = new MatchData(match);
            for (var round = 0; round < match.RoundParameters.Length; round++)
            {
                var side = StartingPlayerModifier.FindStartingPlayer(course);
                course.PlayedRounds.Add(new(round));
                var sows = CountSows(match, match.RoundParameters[round], side);
                if (side == LevelTrial.PlayerId) fewest.Player = Least(fewest.Player, sows);
                else fewest.Opponent = Least(fewest.Opponent, sows);
            }
        }

        static int? Least(int? one, int? other) => one < other ? one : other ?? one;
    }

    private static int? CountSows(MatchParameters match, RoundParameters round, string? player)
    {
        var side = BoardStateOperations.GetBoardSideForPlayer(player, match);
        var rules = new CountedRules
        {
            Heuristics = default,
            OwnFirstPit = BoardStateOperations.GetFirstPit(side),
            TargetScore = round.TargetScore,
            HasCaptures = match.FindModifier(MatchModifierType.CaptureMode) is CaptureModifier,
            HasExtraMoves = match.FindModifier(MatchModifierType.ExtraMoveMode) is ExtraMoveModifier,
        };
        var moves = new CountedPosition[6];
        var isBot = player == LevelTrial.OpponentId;
        HashSet<CountedBoard> boards = [CountedBoard.Of(BoardStateBuilder.GetStartingSlotCounts(round.BoardLayout, side))];
        HashSet<CountedBoard> boosted = [];

        // Each second move leaves a stone in the store, so the chains come to an end.
        for (var sows = 1; boards.Count + boosted.Count > 0; sows++)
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
