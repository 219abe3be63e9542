using Varnolo.Core.Services;
using Varnolo.Match.Engine;
using Varnolo.Match.Session;
using Varnolo.Match.Session.Stars;
using Varnolo.Tracking.Events;

namespace Varnolo.Tracking.Game;

/// <summary>Follows the match on the board and tells of its start, its end and what the player does for the first time.</summary>
public sealed class MatchTracking() : BaseService(autoInitialize: true), IMoveListener, IBoardStateChangeListener
{
    private IVarnoloCoreService _core = null!;
    private VarnoloTrackingServiceManager _tracking = null!;
    private ITrackingManager _trackingManager = null!;
    private GameTracking _gameTracking = null!;
    private IPlayerFacts _player = null!;
    private IStarScoringConfigProvider _starScoring = null!;
    private MatchData? _match;
    private ProcessedMove? _endMove;

    public string MoveListenerType => MoveType.All;

    public bool IsBusy => false;

    public void OnMove(ProcessedMove processedMove)
    {
        switch (processedMove.MovePlayed.MoveData)
        {
            case StartMatchMoveData start:
                _match = _core.LastGameMatchData;
                TellStart(start.MatchParameters);
                break;
            case BoostMoveData boost when boost.PlayerId == _match?.MatchParameters.PlayerId:
                TellBoost();
                break;
            case EndMatchMoveData:
                _endMove = processedMove;
                break;
        }
    }

    /// <summary>Who settles a match hears of its end as a move; only then is known what the player has, which belongs to the report.</summary>
    public void OnBoardStateChange(BoardStateData boardState)
    {
        if (_endMove == null) return;
        if (_match != null) TellEnd(_match, _endMove);
        (_match, _endMove) = (null, null);
    }

    public override void ResolveDependencies(ServiceDependencyResolver dependencyResolver)
    {
        dependencyResolver.Inject(out _core);
        dependencyResolver.Inject(out _tracking);
        dependencyResolver.Inject(out _trackingManager);
        dependencyResolver.Inject(out _gameTracking);
        dependencyResolver.Inject(out _player);
        dependencyResolver.Inject(out _starScoring);
    }

    protected override Task OnInitialize()
    {
        _core.RegisterMoveListener(this);
        _core.RegisterBoardStateChangeListener(this);
        return Task.CompletedTask;
    }

    private void TellStart(MatchParameters parameters) => _gameTracking.OnGameModeStart(new(
        GameTypeOperations.ConvertGameModeToGameType(parameters.GameMode, parameters.Metadata),
        parameters.MatchId,
        IsFirstMove: parameters.StartingPlayerId == parameters.PlayerId,
        parameters.OpponentId,
        PerkEquipped: parameters.PlayerMatchInventory?.Find(BoostType.TakeOne) == null ? "" : BoostType.TakeOne,
        Target: parameters.RoundParameters is [var round, ..] ? round.TargetScore : 0,
        IsRoundBased: parameters.RoundParameters.Length > 1));

    private void TellBoost()
    {
        if (_player.TrackingData is not { } reported) return;
        reported.IncrementBoosterUsed(_trackingManager);
        if (_player.DaysSinceFirstJoining == 0) reported.SetUsedBoosterFirstSession(_trackingManager);
    }

    private void TellEnd(MatchData match, ProcessedMove endMove)
    {
        try
        {
            var playerId = match.MatchParameters.PlayerId;
            var isSaga = match.MatchParameters.Metadata is PvEMatchMetadata;
            var results = MatchResults.CreateFromMatchData(match, endMove, playerId);
            _tracking.Track(() => results.IsForfeited
                ? new GameQuitEvent(MatchResultsTrackingFactory.CreateGameQuitEvent(results, _player.HasInfiniteLives))
                : new GameFinishedEvent(MatchResultsTrackingFactory.CreateGameFinishedEvent(results, GetStars(match, results), _player.HasInfiniteLives)));
            if (isSaga && !results.IsForfeited) _gameTracking.TellLesson(results.Level);
            _tracking.Track(() => new GameFinishExtendedEvent(MatchResultsTrackingFactory.CreateGameFinishExtendedEvent(results, match, playerId)));
            if (isSaga) _gameTracking.TellProgress();
        }
        catch (Exception exception)
        {
            Log.Exception(exception, $"[GameEvent] Failed to track game finish: {exception.Message}");
        }
    }

    private int GetStars(MatchData match, MatchResults results) =>
        results.IsPlayerWinner(results.PlayerId) ? Math.Max(1, StarScoringOperations.GetStarLevel(_starScoring.GetConfigForLevel(results.Level), match, results.PlayerId)) : 0;
}
