/*
 * Follows a match through two listeners and turns it into analytics events. OnMove remembers the
 * match at its start move and the closing move at its end; the next OnBoardStateChange reports the
 * end from these two fields and clears them. The start, boosts, tutorial steps and saga progress
 * go through GameTracking, while the end events are built here from MatchResults and
 * MatchResultsTrackingFactory. The code relies on the order start move, end move, board state
 * change.
 */
using Varnolo.Core.Services;
using Varnolo.Match.Engine;
using Varnolo.Match.Session;
using Varnolo.Match.Session.Stars;
using Varnolo.Tracking.Events;

namespace Varnolo.Tracking.Game;

/// <summary>Observes the match on the board, and reports its start, its end and the player's first boosts.</summary>
internal sealed partial class MatchTracking() : BaseService(autoInitialize: true), IMoveListener, IBoardStateChangeListener
{
    [Injected] private partial IVarnoloCoreService VarnoloCoreService { get; }
    [Injected] private partial VarnoloTrackingServiceManager Tracking { get; }
    [Injected] private partial GameTracking GameTracking { get; }
    [Injected] private partial IPlayerFacts Player { get; }
    [Injected] private partial IStarScoringConfigProvider StarScoring { get; }

    /// <summary>
    /// Set by the start move and null again once the end is handled. ReportEnd reads the match
    /// history from it.
    /// </summary>
    private MatchData? _match;
    /// <summary>
    /// Set only between the end move and the board state change that follows it, which makes it the
    /// signal that a report is due.
    /// </summary>
    private ProcessedMove? _endMove;

    public string MoveListenerType => MoveType.All;

    public bool IsBusy => false;

    public void OnMove(ProcessedMove processedMove)
    {
        switch (processedMove.MovePlayed.MoveData)
        {
            case StartMatchMoveData start:
                _match = VarnoloCoreService.LastGameMatchData;
                ReportStart(start.MatchParameters);
                break;
            // Skips the opponent's boosts. Before a start move has been seen, _match is null and a
            // boost with a player id matches nothing.
            case BoostMoveData boost when boost.PlayerId == _match?.MatchParameters.PlayerId:
                GameTracking.ReportBoost();
                break;
            case EndMatchMoveData:
                _endMove = processedMove;
                break;
        }
    }

    /// <summary>
    /// Reports the end of the match. <see cref="OnMove"/> would be too early: the services that settle the match handle the same move, and the
    /// report must include the player's new balances.
    /// </summary>
    public void OnBoardStateChange(BoardStateData boardState)
    {
        if (_endMove == null) return;
        // An end move without a known match is dropped without a report. ReportEnd catches its own
        // exceptions, so both fields are cleared even after a failure, and a later state change
        // can't report the same match twice.
        if (_match != null) ReportEnd(_match, _endMove);
        _match = null;
        _endMove = null;
    }

    /// <summary>
    /// Both registrations are needed: one delivers the moves to remember, the other triggers the
    /// end report.
    /// </summary>
    protected override Task OnInitialize()
    {
        VarnoloCoreService.RegisterMoveListener(this);
        VarnoloCoreService.RegisterBoardStateChangeListener(this);
        return Task.CompletedTask;
    }

    private void ReportStart(MatchParameters parameters)
    {
        // "Take one" is the only perk.
        var hasPerk = parameters.PlayerMatchInventory?.Find(BoostType.TakeOne) != null;
        // GameTracking also resets the activity tracker here. Target comes from the first round
        // alone, or is 0 without rounds; with three rounds, the game counts as round-based.
        GameTracking.OnGameModeStart(new GameBeginning(
            GameTypeOperations.ConvertGameModeToGameType(parameters.GameMode, parameters.Metadata),
            parameters.MatchId,
            IsFirstMove: parameters.StartingPlayerId == parameters.PlayerId,
            parameters.OpponentId,
            PerkEquipped: hasPerk ? BoostType.TakeOne : "",
            Target: parameters.RoundParameters is [var round, ..] ? round.TargetScore : 0,
            IsRoundBased: parameters.RoundParameters.Length > 1));
    }

    private void ReportEnd(MatchData match, ProcessedMove endMove)
    {
        // An exception is logged here instead of reaching the code that notifies the listeners.
        // The reports after the failing step are then skipped.
        try
        {
            var playerId = match.MatchParameters.PlayerId;
            var isSaga = match.MatchParameters.Metadata is PvEMatchMetadata;
            var results = MatchResults.CreateFromMatchData(match, endMove, playerId);
            Tracking.Track(() => CreateEndEvent(match, results));
            // The first levels are also reported as steps of the tutorial.
            if (isSaga && !results.IsForfeited) GameTracking.ReportLesson(results.Level);
            // Sent for forfeited matches as well, unlike the tutorial step above.
            Tracking.Track(() => CreateDetailsEvent(match, results));
            if (isSaga) GameTracking.ReportProgress();
        }
        catch (Exception exception)
        {
            Log.Exception(exception, $"[GameEvent] Failed to track game finish: {exception.Message}");
        }
    }

    /// <summary>
    /// Stars are computed only for a match that wasn't forfeited, since the quit event has no field
    /// for them.
    /// </summary>
    private AnalyticEvent CreateEndEvent(MatchData match, MatchResults results)
    {
        if (results.IsForfeited)
        {
            var quitData = MatchResultsTrackingFactory.CreateGameQuitEvent(results, Player.HasInfiniteLives);
            return new GameQuitEvent(quitData);
        }
        var finishData = MatchResultsTrackingFactory.CreateGameFinishedEvent(results, GetStars(match, results), Player.HasInfiniteLives);
        return new GameFinishedEvent(finishData);
    }

    private static GameFinishExtendedEvent CreateDetailsEvent(MatchData match, MatchResults results)
    {
        var details = MatchResultsTrackingFactory.CreateGameFinishExtendedEvent(results, match, match.MatchParameters.PlayerId);
        return new GameFinishExtendedEvent(details);
    }

    /// <summary>Returns the number of stars that the player has won. A won match has at least one.</summary>
    private int GetStars(MatchData match, MatchResults results)
    {
        if (!results.IsPlayerWinner(results.PlayerId)) return 0;
        var scoring = StarScoring.GetConfigForLevel(results.Level);
        // A win with star level 0 still gives 1, while level 3 stays 3. A loss has already
        // returned 0 above, so this minimum can't reach it.
        return Math.Max(1, StarScoringOperations.GetStarLevel(scoring, match, results.PlayerId));
    }
}
