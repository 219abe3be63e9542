/*
 * Condenses the history of an ended match into one record, seen from the local player's side.
 * CreateFromMatchData has a MatchDataAnalyzer collect the opponent, the statistics and whether
 * somebody forfeited, and then adds the winner and scores in a way that depends on how the match
 * ended. MatchResultsTrackingFactory turns the record into event data.
 */
using Varnolo.Match.Engine;

namespace Varnolo.Tracking.Game;

/// <summary>The data to report about a match that has ended.</summary>
internal sealed record MatchResults
{
    public string? MatchId { get; set; }
    public string? GameMode { get; set; }
    public string? PlayerId { get; set; }
    public string? OpponentId { get; set; }

    /// <summary>The winner's player id, or null if nobody has won.</summary>
    public string? WinnerId { get; set; }

    public bool IsForfeited { get; set; }
    public int PlayerScore { get; set; }
    public int OpponentScore { get; set; }
    public int TargetScore { get; set; }

    /// <summary>The saga level, or 0 if there is none.</summary>
    public int Level { get; set; }

    public bool PlayerHadFirstMove { get; set; }
    public PlayerMatchStatistics PlayerStats { get; set; } = new();
    public PlayerMatchStatistics OpponentStats { get; set; } = new();

    public bool IsPlayerWinner(string? id) => WinnerId == id;

    public static MatchResults CreateFromMatchData(MatchData matchData, ProcessedMove endMove, string? localPlayerId)
    {
        ArgumentNullException.ThrowIfNull(matchData);
        ArgumentNullException.ThrowIfNull(endMove);
        var parameters = matchData.MatchParameters;
        var analyzer = new MatchDataAnalyzer(matchData, localPlayerId);
        var opponentId = analyzer.GetOpponentId();
        var results = new MatchResults
        {
            MatchId = parameters.MatchId,
            GameMode = parameters.GameMode,
            PlayerId = localPlayerId,
            OpponentId = opponentId,
            TargetScore = parameters.RoundParameters is [{ } firstRound, ..] ? firstRound.TargetScore : 0,
            PlayerHadFirstMove = parameters.StartingPlayerId == localPlayerId,
            Level = (parameters.Metadata as PvEMatchMetadata)?.SagaLevel ?? 0,
            IsForfeited = analyzer.WasMatchForfeited(),
            PlayerStats = analyzer.ExtractPlayerStatistics(localPlayerId),
            OpponentStats = analyzer.ExtractPlayerStatistics(opponentId),
        };
        // An end move takes precedence over a forfeit: its winner is used, and IsForfeited keeps
        // its value. The scores are those from when the last round was decided.
        if (endMove.MovePlayed.MoveData is EndMatchMoveData end)
        {
            return results with
            {
                WinnerId = end.WinningPlayerId,
                PlayerScore = analyzer.GetFinalScore(localPlayerId),
                OpponentScore = analyzer.GetFinalScore(opponentId),
            };
        }
        // With neither an end move nor a forfeit, WinnerId stays null and both scores stay 0.
        if (!results.IsForfeited) return results;
        // Whoever forfeits loses. If A is local and B the opponent, a forfeit by A makes B the
        // winner, and any other forfeiting id makes A the winner. The scores are taken from the
        // latest board, since a forfeit can come before a round is decided.
        return results with
        {
            WinnerId = analyzer.GetForfeitingPlayerId() == localPlayerId ? opponentId : localPlayerId,
            PlayerScore = analyzer.GetCurrentScore(localPlayerId),
            OpponentScore = analyzer.GetCurrentScore(opponentId),
        };
    }
}
