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

    public static StarScoringBreakdown GetScoringBreakdown(ScoringPoints points, MatchData match, string? playerId, IReadOnlyList<StarThreshold>? thresholds)
    {
        var victory = GetVictoryScoring(points, match, playerId);
        var stones = CalculateStonesCollected(match, playerId);
        var extraTurns = CountExtraTurns(match, playerId);
        var captures = CountCaptures(match, playerId);
        var boosts = CountBoostUsages(match, playerId);
        var cheats = CountCheatUsages(match, playerId);
        var stonePoints = stones * points.StoneCollectedPoints;
        var extraTurnPoints = extraTurns * points.ExtraTurnPoints;
        var capturePoints = captures * points.CapturePoints;
        var boostPoints = boosts * points.BoosterUsagePoints;
        var cheatPoints = cheats * points.CheatPoints;
        var total = victory.TotalPoints + stonePoints + extraTurnPoints + capturePoints + boostPoints + cheatPoints;
        return new StarScoringBreakdown(
            TotalPoints: total,
            VictoryScoring: victory,
            StonesCollected: stones,
            StonePoints: stonePoints,
            ExtraTurns: extraTurns,
            ExtraTurnPoints: extraTurnPoints,
            Captures: captures,
            CapturePoints: capturePoints,
            BoostUsages: boosts,
            BoostPoints: boostPoints,
            CheatUsages: cheats,
            CheatPoints: cheatPoints,
            StarLevel: GetStarLevel(total, thresholds));
    }

    public static VictoryScoring GetVictoryScoring(ScoringPoints points, MatchData match, string? playerId)
    {
        if (!GetFinalScores(match, playerId, out var playerScore, out var opponentScore)) return default;
        var target = GetTargetScore(match);
        var difference = playerScore - opponentScore;
        var aboveTarget = Math.Max(0, playerScore - target);
        return new VictoryScoring(
            HasVictory: true,
            VictoryPoints: points.VictoryPoints,
            FinalPlayerScore: playerScore,
            FinalOpponentScore: opponentScore,
            ScoreDifference: difference,
            ScoreDifferencePoints: difference * points.FinalDiffPoints,
            TargetScore: target,
            ScoreAboveTarget: aboveTarget,
            ScoreAboveTargetPoints: aboveTarget * points.ScoreAboveTargetPoints);
    }

    /// <summary>Returns whether the player has won any round, and the margins of the first round that they won.</summary>
    public static bool GetVictoryData(MatchData match, string? playerId, out int scoreDifference, out int scoreAboveTarget)
    {
        var victory = GetVictoryScoring(points: default, match, playerId);
        scoreDifference = victory.ScoreDifference;
        scoreAboveTarget = victory.ScoreAboveTarget;
        return victory.HasVictory;
    }

    /// <summary>Gets both players' scores at the end of the first round that the player has won. Returns false if they haven't won any.</summary>
    public static bool GetFinalScores(MatchData match, string? playerId, out int playerScore, out int opponentScore)
    {
        playerScore = 0;
        opponentScore = 0;
        var end = Moves(match).FirstOrDefault(move => move.MovePlayed.MoveData is VictoryMoveData victory && victory.WinningPlayerId == playerId);
        if (end == null) return false;
        if (end.MovePlayed.MoveData is ScoreVictoryMoveData scores)
        {
            // The player reached the target, or the opponent left. The move contains both scores.
            var isFirstPlayer = IsFirstPlayer(match, playerId);
            playerScore = isFirstPlayer ? scores.PlayerScore : scores.OpponentScore;
            opponentScore = isFirstPlayer ? scores.OpponentScore : scores.PlayerScore;
            return true;
        }
        // A side of the board was empty. The scores are the stones in the stores.
        var store = GetPlayerStoreIndex(match, playerId);
        var otherStore = store == BoardStateData.PlayerStore ? BoardStateData.OpponentStore : BoardStateData.PlayerStore;
        playerScore = GetStoreCount(end.ResultingBoardState, store);
        opponentScore = GetStoreCount(end.ResultingBoardState, otherStore);
        return true;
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

    /// <summary>Whether this is the player whose score a <see cref="ScoreVictoryMoveData"/> contains as "PlayerScore", not as "OpponentScore".</summary>
    public static bool IsPlayerInVictoryData(MatchData match, string? playerId) => IsFirstPlayer(match, playerId);

    /// <summary>Returns the target of the last round played.</summary>
    public static int GetTargetScore(MatchData match)
    {
        var rounds = match.MatchParameters.RoundParameters;
        if (rounds.Length == 0) return 0;
        var lastPlayed = Math.Clamp(match.PlayedRounds.Count - 1, 0, rounds.Length - 1);
        return rounds[lastPlayed].TargetScore;
    }

    private static bool IsFirstPlayer(MatchData match, string? playerId) => playerId == match.MatchParameters.PlayerId;

    private static IEnumerable<ProcessedMove> Moves(MatchData match) =>
        match.PlayedRounds.SelectMany(static round => round.Turns).SelectMany(static turn => turn.Moves);
}

/// <summary>The points for winning. All 0 if the player has not won.</summary>
public readonly record struct VictoryScoring(
    bool HasVictory, int VictoryPoints, int FinalPlayerScore, int FinalOpponentScore, int ScoreDifference, int ScoreDifferencePoints,
    int TargetScore, int ScoreAboveTarget, int ScoreAboveTargetPoints)
{
    public int TotalPoints => VictoryPoints + ScoreDifferencePoints + ScoreAboveTargetPoints;
}

/// <summary>The points of a match, broken down by what they were awarded for.</summary>
public readonly record struct StarScoringBreakdown(
    int TotalPoints, VictoryScoring VictoryScoring, int StonesCollected, int StonePoints, int ExtraTurns, int ExtraTurnPoints,
    int Captures, int CapturePoints, int BoostUsages, int BoostPoints, int CheatUsages, int CheatPoints, int StarLevel);
