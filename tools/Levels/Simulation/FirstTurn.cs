using Varnolo.Match.Ai.Search;
using Varnolo.Match.Engine;

namespace Levels.Simulation;

/// <summary>
/// Looks for rounds that are as good as over before the other side has moved. Players see on the board which pits move again,
/// so they find long turns that no model player looks for.
/// </summary>
public static class FirstTurn
{
    /// <summary>Whoever has brought home so much of the target, in percent, needs but one more move.</summary>
    private const int Enough = 90;

    /// <summary>Whether whoever begins a round of the match could decide it at once, with the boosts that he brings.</summary>
    public static bool CanDecide(MatchParameters parameters)
    {
        var match = new MatchData(parameters);
        for (var round = 0; round < parameters.RoundParameters.Length; round++)
        {
            var starting = StartingPlayerModifier.FindStartingPlayer(match);
            match.PlayedRounds.Add(new(round));
            if (CanDecide(match, starting)) return true;
        }
        return false;
    }

    private static bool CanDecide(MatchData match, string? player)
    {
        var parameters = match.MatchParameters;
        var side = BoardStateOperations.GetBoardSideForPlayer(player, parameters);
        var rules = new CountedRules
        {
            Heuristics = new(default, boostLead: 0),
            OwnFirstPit = BoardStateOperations.GetFirstPit(side),
            TargetScore = (match.CurrentRoundParameters.TargetScore * Enough + 99) / 100,
            HasCaptures = parameters.FindModifier(MatchModifierType.CaptureMode) is CaptureModifier,
            HasExtraMoves = parameters.FindModifier(MatchModifierType.ExtraMoveMode) is ExtraMoveModifier,
            OwnBoosts = UsableBoost.Find(parameters, player, hasBoosted: false, hasSown: false),
        };
        var seen = new HashSet<(CountedBoard, TurnEvents)>();
        return Wins(CountedPosition.Start(CountedBoard.Of(BoardStateBuilder.GetStartingSlotCounts(match.CurrentRoundParameters.BoardLayout, side))));

        bool Wins(in CountedPosition position)
        {
            if (position.Turn.Has(TurnEvents.Won)) return true;
            if (!position.Turn.GoesOn || !seen.Add((position.Board, position.Turn.Events & TurnEvents.Boost))) return false;
            Span<CountedPosition> moves = stackalloc CountedPosition[MinimaxSearch<CountedRules, CountedPosition>.MostMoves];
            var count = rules.FindMoves(position, moves, includeBoostMoves: true);
            for (var i = 0; i < count; i++)
                if (Wins(moves[i])) return true;
            return false;
        }
    }
}
