using Stagix;
using Varnolo.Core.Services;
using Varnolo.Core.Timing;
using Varnolo.Match.Duels;
using Varnolo.Match.Engine;
using Varnolo.Online;
using Varnolo.Online.Cloud;
using Varnolo.Online.Referee;

namespace Varnolo.Match.Online;

/// <summary>
/// Keeps the board in sync with the opponent's. The player's moves are shown immediately and sent. The
/// opponent's actions wait until the board can show them. If the referee rejects a move, the board is rebuilt.
/// </summary>
internal sealed partial class PvPMatchService(TimeProvider? clock = null) : BaseService(autoInitialize: false), IPvPMatchService, IMoveListener
{
    private const float SecondsBetweenReports = 1;
    private const int MaxTimeRequests = 5;

    /// <summary>The longest wait before the first turn, whatever this machine's clock says.</summary>
    private static readonly TimeSpan MaxStartDelay = TimeSpan.FromSeconds(8);

    /// <summary>How long to wait before retrying after an error, so that a permanent error doesn't block the game.</summary>
    private static readonly TimeSpan PauseAfterFault = TimeSpan.FromSeconds(1);

    private readonly TimeProvider _clock = clock ?? GameClock.Instance;

    [Injected] private partial IVarnoloCoreService VarnoloCoreService { get; }
    [Injected] private partial IMatchStateService MatchStateService { get; }
    [Injected] private partial IInputController InputController { get; }
    [Injected] private partial INetworkAdaptor NetworkAdaptor { get; }
    [Injected] private partial IStagixHooksProvider Hooks { get; }
    [Injected] private partial ICloud Cloud { get; }

    private string? _currentPlayerId, _opponentPlayerId;
    private CancellationTokenSource? _waitCancellation;
    private MissedTime? _missedTime;
    private float _secondsOverdue, _secondsSinceReport;
    private TimeSpan _startDelay;
    private long _startTimestamp;
    private bool _isPlaying, _hasReceivedAbort;

    /// <summary>
    /// How many more times to ask the referee how much time is left in the player's next turn, which may have
    /// started before it was shown here. One request isn't enough: if the connection broke while the machine was
    /// asleep, the first request fails. The number is limited because older servers never answer.
    /// </summary>
    private int _timeRequestsLeft;

    private bool _isRequestingTime;

    public string MoveListenerType { get; set; } = MoveType.All;

    public bool IsBusy => _isPlaying && NetworkAdaptor.IsTimingOut && !HasLeft();

    public bool IsReconnecting => _isPlaying && NetworkAdaptor.IsReconnecting;

    public float? SecondsUntilOpponentIsGone =>
        _isPlaying && _secondsOverdue > 0 && TurnPlayerId == _opponentPlayerId ? Math.Max(0, DuelReferee.DisconnectBufferSeconds - _secondsOverdue) : null;

    public bool IsLastChance => _isPlaying && TurnPlayerId == _currentPlayerId && VarnoloCoreService.LastGameMatchData!.IsLastChance(_currentPlayerId);

    public UnsentMoves? Unsent => NetworkAdaptor.Unsent;

    public bool HasWon => NetworkAdaptor.HasWon;

    public string? AbandonedMatchId => NetworkAdaptor.GivenUpMatch;

    /// <summary>Whether the board is at rest and the turn player can move.</summary>
    private bool IsBoardWaiting => MatchStateService.IsWaitingForMove && !VarnoloCoreService.AreListenersBusy();

    private string? TurnPlayerId => VarnoloCoreService.LastGameMatchData.TryGetLastTurn(out var turn) ? turn.TurnPlayerId : null;

    public void StartMatch()
    {
        Leave();
        if (!VarnoloCoreService.TryGetMatchParameters(out var parameters)) return;
        _currentPlayerId = parameters.PlayerId;
        _opponentPlayerId = parameters.OpponentId;
        if (parameters.GameMode != GameModeType.PvP || NetworkAdaptor.Terms?.MatchId != parameters.MatchId) return;
        Log.Info("[PvPService] Registering PvP Service as IMoveListener");
        VarnoloCoreService.RegisterMoveListener(this);
        Hooks.OnUpdate += Update;
        var wait = NetworkAdaptor.StartsAt - _clock.GetUtcNow().UtcDateTime;
        _startDelay = wait < MaxStartDelay ? wait : MaxStartDelay;
        _startTimestamp = _clock.GetTimestamp();
        _missedTime = new(_clock);
        _isPlaying = true;
        _hasReceivedAbort = false;
        ResetTimeRequests();
        WaitForOpponentMoveAsync().LogFailure("[PvPService] Failed while waiting for the opponent's moves");
    }

    public void OnMove(ProcessedMove processedMove)
    {
        if (!_isPlaying) return;
        if (processedMove.MoveType == MoveType.EndMatch)
        {
            // The opponent's game notices a regular end itself. Only leaving the match has to be reported.
            if (!_hasReceivedAbort && HasLeft()) NetworkAdaptor.SubmitAbortMatch();
            Leave();
        }
        else NetworkAdaptor.SubmitRemoteMove(processedMove.MovePlayed);
    }

    /// <summary>
    /// Plays incoming actions one after another until the match is over, regardless
    /// of whose turn it is. After an extra move, for example, no new turn starts.
    /// </summary>
    public async Task WaitForOpponentMoveAsync()
    {
        _waitCancellation?.Cancel();
        _waitCancellation = new();
        var cancellation = _waitCancellation.Token;
        var isInSync = true;
        while (!cancellation.IsCancellationRequested)
        {
            try
            {
                if (isInSync) isInSync = await ShowNext(cancellation);
                else
                {
                    // This calls WaitForOpponentMoveAsync again.
                    CorrectBoard();
                    return;
                }
            }
            catch (OperationCanceledException)
            {
                Log.Info("[PvPService] Cancelled waiting for opponent move.");
            }
            catch (Exception exception)
            {
                Log.Error($"[PvPService] Error waiting for opponent move: {exception.Message}");
                isInSync = false;
                await Task.Delay(PauseAfterFault, _clock);
            }
        }
    }

    public override void Dispose()
    {
        Leave();
        base.Dispose();
    }

    protected override async Task OnInitialize()
    {
        await VarnoloCoreService.Initialize();
        await Task.WhenAll(InputController.Initialize(), NetworkAdaptor.Initialize());
        NetworkAdaptor.OnCorrected += CorrectBoard;
        NetworkAdaptor.OnResumed += ProlongTurn;
        Cloud.OnConnected += ResetTimeRequests;
        Own(
            new Subscription(() => NetworkAdaptor.OnCorrected -= CorrectBoard),
            new Subscription(() => NetworkAdaptor.OnResumed -= ProlongTurn),
            new Subscription(() => Cloud.OnConnected -= ResetTimeRequests));
    }

    /// <returns>False if the board isn't in the state in which the opponent made the move.</returns>
    private async Task<bool> ShowNext(CancellationToken cancellation)
    {
        var move = await NetworkAdaptor.WaitForRemoteMoveAsync(cancellation);
        while (!CanShow(move))
        {
            await Task.Yield();
            cancellation.ThrowIfCancellationRequested();
        }
        return Show(move);
    }

    private bool CanShow(Move move) => !VarnoloCoreService.AreListenersBusy() && (move.MoveType == MoveType.AbortMatch || MatchStateService.IsWaitingForMove);

    private bool Show(Move move)
    {
        switch (move.MoveType)
        {
            case MoveType.TurnTimedOut when move.MoveData?.PlayerId == TurnPlayerId:
                MatchStateService.AddTurnTimedOutMove();
                return true;
            case MoveType.AbortMatch:
                _hasReceivedAbort = true;
                return InputController.TrySubmitMove(move, forceMove: true);
            default:
                return InputController.TrySubmitRemoteMove(move);
        }
    }

    private void ProlongTurn(float secondsLeft)
    {
        ResetTimeRequests();
        if (_isPlaying) VarnoloCoreService.ProlongTurn(secondsLeft);
    }

    private void ResetTimeRequests() => _timeRequestsLeft = MaxTimeRequests;

    private async Task RequestTimeLeft()
    {
        _isRequestingTime = true;
        _timeRequestsLeft--;
        try
        {
            if (await NetworkAdaptor.FindTimeLeft() is { } secondsLeft)
            {
                _timeRequestsLeft = 0;
                if (_isPlaying) VarnoloCoreService.CorrectTurn(RefereeClock.GetSecondsToShow(secondsLeft));
            }
            else await Task.Delay(PauseAfterFault, _clock);
        }
        finally
        {
            _isRequestingTime = false;
        }
    }

    private void CorrectBoard()
    {
        if (!_isPlaying || NetworkAdaptor.Terms is not { } terms || VarnoloCoreService.LastGameMatchData is not { MatchParameters: var shownParameters })
            return;
        Log.Info("[PvPService] Rebuilding the board");
        var parameters = terms.CreateParameters(shownParameters.PlayerId!);
        parameters.BoardSkin = shownParameters.BoardSkin;
        parameters.PlayerStoneSkin = shownParameters.PlayerStoneSkin;
        parameters.OpponentStoneSkin = shownParameters.OpponentStoneSkin;
        parameters.Metadata = shownParameters.Metadata;
        ResetTimeRequests();
        VarnoloCoreService.Correct(match => NetworkAdaptor.Replay(new DuelBoard(parameters, match)));
        WaitForOpponentMoveAsync().LogFailure("[PvPService] Failed while waiting for the opponent's moves");
    }

    private bool HasLeft() => VarnoloCoreService.LastGameMatchData.TryGetLastTurn(out var turn)
        && turn.Moves.Exists(move => move.MovePlayed.MoveData is AbortMatchMoveData abort && abort.AbortingPlayerId == _currentPlayerId);

    private void Update(float seconds)
    {
        VarnoloCoreService.IsPaused = _clock.GetElapsedTime(_startTimestamp) < _startDelay;
        if (_missedTime?.HasPassed(seconds) == true) ResetTimeRequests();
        if (ShouldRequestTime()) RequestTimeLeft().LogFailure("[PvPService] Could not request the time left in the turn");
        if (!IsBusy) ReportExpiredTurn(seconds);
    }

    private bool ShouldRequestTime() =>
        _timeRequestsLeft > 0 && !_isRequestingTime && !VarnoloCoreService.IsPaused && TurnPlayerId == _currentPlayerId && IsBoardWaiting && Unsent == null;

    /// <summary>
    /// Reports expired turns to the referee, because the board's clock only displays the time.
    /// The player's own turns are reported immediately, the opponent's only if they stay silent.
    /// </summary>
    private void ReportExpiredTurn(float seconds)
    {
        if (VarnoloCoreService.GetTurnTimerRemainingTime() > 0 || !IsBoardWaiting)
        {
            _secondsOverdue = 0;
            _secondsSinceReport = SecondsBetweenReports;
            return;
        }
        _secondsOverdue += seconds;
        _secondsSinceReport += seconds;
        var isOwnTurn = TurnPlayerId == _currentPlayerId;
        if (_secondsSinceReport < SecondsBetweenReports || !isOwnTurn && _secondsOverdue < DuelReferee.DisconnectBufferSeconds) return;
        _secondsSinceReport = 0;
        if (isOwnTurn) NetworkAdaptor.ReportTimeOut();
        else NetworkAdaptor.StartDisconnectTimeout(_clock.GetUtcNow().UtcDateTime.AddSeconds(-_secondsOverdue));
    }

    private void Leave()
    {
        _waitCancellation?.Cancel();
        if (!_isPlaying) return;
        Log.Info("[PvPService] Unegistering PvP Service as IMoveListener");
        _isPlaying = false;
        _secondsOverdue = 0;
        _secondsSinceReport = 0;
        VarnoloCoreService.UnregisterMoveListener(this);
        Hooks.OnUpdate -= Update;
    }
}
