/*
 * Maps MatchResults to the records of three events: finished, quit and extended details. The first
 * two are filled from the results alone, apart from the stars and infinite lives that the caller
 * supplies. The details also need the MatchData, because board contents and continued play are
 * read from the match history. MatchTracking sends either the finished or the quit event, and the
 * details after both.
 */
using Varnolo.Match.Engine;
using Varnolo.Match.Session;
using Varnolo.Tracking.Events;
using Parameter = Varnolo.Tracking.Constants.Parameters;

namespace Varnolo.Tracking.Game;

/// <summary>Converts the results of a match on the newer board to the data of its events. They report every mode as "Saga".</summary>
internal static class MatchResultsTrackingFactory
{
    /// <param name="starsGained">0 for a match that was not won.</param>
    public static GameFinishedEventData CreateGameFinishedEvent(MatchResults results, int starsGained, bool isInfiniteLives) => new(
        GameMode: nameof(GameType.Saga),
        FirstMove: results.PlayerHadFirstMove,
        MapLevel: results.Level,
        PerkEquipped: results.PlayerStats.PerkEquipped,
        GameOutcome: results.IsPlayerWinner(results.PlayerId) ? "win" : "loss",
        PlayerScore: results.PlayerScore,
        OpponentScore: results.OpponentScore,
        PerkActivatedCount: results.PlayerStats.PerkActivatedCount,
        BoostsActivated: results.PlayerStats.GetBoostsActivatedString(),
        Target: results.TargetScore,
        GameId: results.MatchId,
        OpponentId: results.OpponentId,
        OpponentPerkEquipped: results.OpponentStats.PerkEquipped,
        OpponentPerkActivatedCount: results.OpponentStats.PerkActivatedCount,
        OpponentBoostsActivated: results.OpponentStats.GetBoostsActivatedString(),
        StarsGained: starsGained,
        CoinsGained: 0,
        IsInfiniteLives: isInfiniteLives,
        // Not measured, but part of every report.
        StreakNumber: 0,
        GameLoadingTime: 0,
        GameCount: 0);

    /// <summary>
    /// Has no separate score fields, so both scores go into one string: 25 against 30 becomes
    /// "user:25,opp:30". There is no outcome either.
    /// </summary>
    public static GameQuitEventData CreateGameQuitEvent(MatchResults results, bool isInfiniteLives) => new(
        GameMode: nameof(GameType.Saga),
        FirstMove: results.PlayerHadFirstMove,
        MapLevel: results.Level,
        PerkEquiped: results.PlayerStats.PerkEquipped,
        GameScore: $"user:{results.PlayerScore},opp:{results.OpponentScore}",
        PerkActivatedCount: results.PlayerStats.PerkActivatedCount,
        BoostsActivated: results.PlayerStats.GetBoostsActivatedString(),
        GameId: results.MatchId,
        OpponentId: results.OpponentId,
        OpponentPerkEquipped: results.OpponentStats.PerkEquipped,
        OpponentPerkActivatedCount: results.OpponentStats.PerkActivatedCount,
        OpponentBoostsActivated: results.OpponentStats.GetBoostsActivatedString(),
        IsInfiniteLives: isInfiniteLives,
        // Not measured, but part of every report.
        StreakNumber: 0,
        GameDurationTime: 0,
        GameCount: 0);

    /// <summary>
    /// Combines counts from the results with boards from the history, so both arguments must belong
    /// to the same match, and localPlayerId must equal results.PlayerId. Otherwise the user and
    /// opponent values would describe different players.
    /// </summary>
    public static GameFinishExtendedEventData CreateGameFinishExtendedEvent(MatchResults results, MatchData matchData, string? localPlayerId)
    {
        var analyzer = new MatchDataAnalyzer(matchData, localPlayerId);
        // Null if no turn was played. ExtractPlayerBoardSlots turns a missing board into an empty
        // list, so the record can still be built.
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

        // Pairs one statistic of both sides under the user and opponent keys. With 12 moves by the
        // player and 9 by the opponent, Moves holds 12 under Parameter.User and 9 under
        // Parameter.Opp.
        Dictionary<string, int> Both(Func<PlayerMatchStatistics, int> count) =>
            new() { [Parameter.User] = count(results.PlayerStats), [Parameter.Opp] = count(results.OpponentStats) };
    }
}
