using Varnolo.Match.Engine;

namespace Varnolo.Match.Session.Stars;

/// <summary>Calculates how many points a player has earned in a match, and how many stars they are worth.</summary>
public static class StarScoringOperations
{
    private static readonly string[] ScoringMoves = [MoveType.Sow, MoveType.Capture, MoveType.Boost, MoveType.Cheat];

    public static int GetStarPoints(ScoringPoints points, MatchData match, string? playerId) =>
        GetScoringBreakdown(points, match, playerId, thresholds: null).TotalPoints;

    public static int GetStarLevel(LevelBasedScoringConfig config, MatchData match, string? playerId) =>
        GetStarLevel(GetStarPoints(config.ScoringPoints, match, playerId), config.StarThresholds);

    /// <summary>Returns how many stars the points are worth. This can be 0, even though every win earns at least one star.</summary>
    public static int GetStarLevel(int totalPoints, IReadOnlyList<StarThreshold>? thresholds) =>
        (thresholds ?? []).OrderBy(static threshold => threshold.PointsRequired)
            .TakeWhile(threshold => threshold.PointsRequired <= totalPoints)
            .LastOrDefault().StarLevel;

    public static StarScoringBreakdown GetScoringBreakdown(ScoringPoints points, MatchData match, string? playerId, IReadOnlyList<StarThreshold>? thresholds) =>
        new(
            points,
            GetVictoryScoring(points, match, playerId),
            StonesCollected: CalculateStonesCollected(match, playerId),
            ExtraTurns: CountExtraTurns(match, playerId),
            Captures: CountCaptures(match, playerId),
            BoostUsages: CountBoostUsages(match, playerId),
            CheatUsages: CountCheatUsages(match, playerId),
            thresholds);

    /// <summary>Scores the first round that the player has won. The result is empty if they haven't won any.</summary>
    public static VictoryScoring GetVictoryScoring(ScoringPoints points, MatchData match, string? playerId) =>
        FindFinalScores(match, playerId) is var (playerScore, opponentScore)
            ? new VictoryScoring(HasVictory: true, points, playerScore, opponentScore, GetTargetScore(match))
            : default;

    /// <summary>Returns both players' scores at the end of the first round that the player has won, or null if they haven't won any.</summary>
    internal static (int Player, int Opponent)? FindFinalScores(MatchData match, string? playerId)
    {
        var end = Moves(match).FirstOrDefault(move => move.MovePlayed.MoveData is VictoryMoveData victory && victory.WinningPlayerId == playerId);
        if (end == null) return null;
        // The player reached the target, or the opponent left. The move contains both scores.
        if (end.MovePlayed.MoveData is ScoreVictoryMoveData scores)
            return playerId == match.MatchParameters.PlayerId ? (scores.PlayerScore, scores.OpponentScore) : (scores.OpponentScore, scores.PlayerScore);
        // A side of the board was empty. The scores are the stones in the stores.
        var store = GetPlayerStoreIndex(match, playerId);
        var otherStore = store == BoardStateData.PlayerStore ? BoardStateData.OpponentStore : BoardStateData.PlayerStore;
        return (GetStoreCount(end.ResultingBoardState, store), GetStoreCount(end.ResultingBoardState, otherStore));
    }

    /// <summary>Returns how many stones the player's own moves brought to their store before the first round was decided.</summary>
    public static int CalculateStonesCollected(MatchData match, string? playerId)
    {
        var store = GetPlayerStoreIndex(match, playerId);
        var previousCount = 0;
        var total = 0;
        foreach (var move in Moves(match))
        {
            if (IsEndGameMove(move)) break;
            var count = GetStoreCount(move.ResultingBoardState, store);
            if (ShouldCountStonesForMove(move, playerId)) total += Math.Max(0, count - previousCount);
            previousCount = count;
        }
        return total;
    }

    public static int CountExtraTurns(MatchData match, string? playerId) => CountMovesOfType(match, MoveType.ExtraMove, playerId);
    public static int CountCaptures(MatchData match, string? playerId) => CountMovesOfType(match, MoveType.Capture, playerId);
    public static int CountBoostUsages(MatchData match, string? playerId) => CountMovesOfType(match, MoveType.Boost, playerId);
    public static int CountCheatUsages(MatchData match, string? playerId) => CountMovesOfType(match, MoveType.Cheat, playerId);

    public static int CountMovesOfType(MatchData match, string moveType, string? playerId) =>
        Moves(match).Count(move => move.MoveType == moveType && IsPlayerMove(move, playerId));

    /// <summary>Whether the move was made by the player, or by the rules on the player's behalf.</summary>
    public static bool IsPlayerMove(ProcessedMove move, string? playerId)
    {
        var data = move.MovePlayed.MoveData;
        if (data == null) return false;
        if (data.PlayerId == playerId) return true;
        if (data.PlayerId != MoveOwner.SystemId) return false;
        return data switch
        {
            ExtraMoveData extra => extra.TurnPlayerId == playerId,
            ContinueMoveData continuation => continuation.TurnPlayerId == playerId,
            CaptureMoveData capture => capture.CapturingPlayerId == playerId,
            VictoryMoveData victory => victory.WinningPlayerId == playerId,
            _ => false,
        };
    }

    public static bool IsEndGameMove(ProcessedMove move) => move.MoveType is MoveType.ScoreVictory or MoveType.EmptyBoardSide or MoveType.EndRound;

    public static bool ShouldCountStonesForMove(ProcessedMove move, string? playerId) => ScoringMoves.Contains(move.MoveType) && IsPlayerMove(move, playerId);

    public static int GetPlayerStoreIndex(MatchData match, string? playerId) =>
        BoardStateOperations.GetStoreSlotIndex(BoardStateOperations.GetBoardSideForPlayer(playerId, match.MatchParameters));

    public static int GetStoreCount(BoardStateData board, int storeIndex) =>
        !board.Slots.IsDefault && storeIndex >= 0 && storeIndex < board.Slots.Length ? board.Slots[storeIndex].StoneCount : 0;

    /// <summary>Returns the target of the last round played.</summary>
    public static int GetTargetScore(MatchData match)
    {
        var rounds = match.MatchParameters.RoundParameters;
        if (rounds.Length == 0) return 0;
        var lastPlayed = Math.Clamp(match.PlayedRounds.Count - 1, 0, rounds.Length - 1);
        return rounds[lastPlayed].TargetScore;
    }

    private static IEnumerable<ProcessedMove> Moves(MatchData match) =>
        match.PlayedRounds.SelectMany(static round => round.Turns).SelectMany(static turn => turn.Moves);
}

/// <summary>The points for winning a round. Everything is 0 if the player has not won.</summary>
public readonly record struct VictoryScoring(bool HasVictory, ScoringPoints Points, int FinalPlayerScore, int FinalOpponentScore, int TargetScore)
{
    public int ScoreDifference => FinalPlayerScore - FinalOpponentScore;
    public int ScoreAboveTarget => Math.Max(0, FinalPlayerScore - TargetScore);

    public int VictoryPoints => Points.VictoryPoints;
    public int ScoreDifferencePoints => ScoreDifference * Points.FinalDiffPoints;
    public int ScoreAboveTargetPoints => ScoreAboveTarget * Points.ScoreAboveTargetPoints;
    public int TotalPoints => VictoryPoints + ScoreDifferencePoints + ScoreAboveTargetPoints;
}

/// <summary>What a player has done in a match, and the points and stars that it's worth.</summary>
public readonly record struct StarScoringBreakdown(
    ScoringPoints Points, VictoryScoring VictoryScoring, int StonesCollected, int ExtraTurns, int Captures, int BoostUsages, int CheatUsages,
    IReadOnlyList<StarThreshold>? Thresholds)
{
    public int StonePoints => StonesCollected * Points.StoneCollectedPoints;
    public int ExtraTurnPoints => ExtraTurns * Points.ExtraTurnPoints;
    public int CapturePoints => Captures * Points.CapturePoints;
    public int BoostPoints => BoostUsages * Points.BoosterUsagePoints;
    public int CheatPoints => CheatUsages * Points.CheatPoints;

    public int TotalPoints => VictoryScoring.TotalPoints + StonePoints + ExtraTurnPoints + CapturePoints + BoostPoints + CheatPoints;
    public int StarLevel => StarScoringOperations.GetStarLevel(TotalPoints, Thresholds);
}
