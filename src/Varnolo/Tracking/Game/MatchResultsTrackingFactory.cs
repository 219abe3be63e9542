using Varnolo.Match.Engine;
using Varnolo.Match.Session;
using Varnolo.Tracking.Events;
using P = Varnolo.Tracking.Constants.Parameters;

namespace Varnolo.Tracking.Game;

/// <summary>Converts the results of a match on the newer board to the data of its events. They report every mode as "Saga".</summary>
internal static class MatchResultsTrackingFactory
{
    /// <param name="starsGained">0 for a match that was not won.</param>
    public static GameFinishedEventData CreateGameFinishedEvent(MatchResults results, int starsGained, bool isInfiniteLives) => new(
        gameMode: nameof(GameType.Saga),
        firstMove: results.PlayerHadFirstMove,
        mapLevel: results.Level,
        perkEquipped: results.PlayerStats.PerkEquipped,
        gameOutcome: results.IsPlayerWinner(results.PlayerId) ? "win" : "loss",
        playerScore: results.PlayerScore,
        opponentScore: results.OpponentScore,
        perkActivated: results.PlayerStats.PerkActivatedCount,
        boostsActivated: results.PlayerStats.GetBoostsActivatedString(),
        target: results.TargetScore,
        gameId: results.MatchId,
        opponentId: results.OpponentId,
        opponentPerkEquipped: results.OpponentStats.PerkEquipped,
        opponentPerkActivatedCount: results.OpponentStats.PerkActivatedCount,
        opponentBoostsActivated: results.OpponentStats.GetBoostsActivatedString(),
        starsGained: starsGained,
        coinsGained: 0,
        isInfiniteLives: isInfiniteLives,
        // Not measured, but part of every report.
        streakNumber: 0,
        gameLoadingTime: 0,
        gameCount: 0);

    public static GameQuitEventData CreateGameQuitEvent(MatchResults results, bool isInfiniteLives) => new(
        gameMode: nameof(GameType.Saga),
        firstMove: results.PlayerHadFirstMove,
        mapLevel: results.Level,
        perkEquipped: results.PlayerStats.PerkEquipped,
        gameScore: $"user:{results.PlayerScore},opp:{results.OpponentScore}",
        perkActivated: results.PlayerStats.PerkActivatedCount,
        boostsActivated: results.PlayerStats.GetBoostsActivatedString(),
        gameId: results.MatchId,
        opponentId: results.OpponentId,
        opponentPerkEquipped: results.OpponentStats.PerkEquipped,
        opponentPerkActivatedCount: results.OpponentStats.PerkActivatedCount,
        opponentBoostsActivated: results.OpponentStats.GetBoostsActivatedString(),
        isInfiniteLives: isInfiniteLives,
        // Not measured, but part of every report.
        streakNumber: 0,
        gameDurationTime: 0,
        gameCount: 0);

    public static GameFinishExtendedEventData CreateGameFinishExtendedEvent(MatchResults results, MatchData matchData, string? localPlayerId)
    {
        var analyzer = new MatchDataAnalyzer(matchData, localPlayerId);
        var firstBoard = analyzer.GetInitialBoardState();
        var lastBoard = analyzer.GetLatestBoardState();
        return new(
            Moves: Both(static side => side.MoveCount),
            Captures: Both(static side => side.CaptureCount),
            ExtraMove: Both(static side => side.ExtraMoveCount),
            MaxStreakMoves: Both(static side => side.MaxConsecutiveMoves),
            BoardstateUser: analyzer.ExtractPlayerBoardSlots(firstBoard, localPlayerId),
            BoardstateOpp: analyzer.ExtractPlayerBoardSlots(firstBoard, results.OpponentId),
            BoardstateEndUser: analyzer.ExtractPlayerBoardSlots(lastBoard, localPlayerId),
            BoardstateEndOpp: analyzer.ExtractPlayerBoardSlots(lastBoard, results.OpponentId),
            KeepPlaying: analyzer.ExtractKeepPlayingData(localPlayerId));

        Dictionary<string, int> Both(Func<PlayerMatchStatistics, int> count) =>
            new() { [P.User] = count(results.PlayerStats), [P.Opp] = count(results.OpponentStats) };
    }
}
