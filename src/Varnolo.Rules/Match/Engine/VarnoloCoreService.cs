using System.Diagnostics.CodeAnalysis;
using Varnolo.Core.Services;

namespace Varnolo.Match.Engine;

/// <summary>The interface to a match: starts it, accepts moves, and passes them to listeners one at a time, so that each can be shown.</summary>
public interface IVarnoloCoreService : IService
{
    /// <summary>The current match, or the last one.</summary>
    MatchData? LastGameMatchData { get; }

    /// <summary>Whether a match is running, from its start until its end has been shown.</summary>
    bool IsMatchRunning { get; }

    void RegisterMoveListener(IMoveListener listener);
    void UnregisterMoveListener(IMoveListener listener);
    void RegisterBoardStateChangeListener(IBoardStateChangeListener listener);
    void UnregisterBoardStateChangeListener(IBoardStateChangeListener listener);
    void RegisterRoundPhaseChangeListener(IRoundPhaseChangeListener listener);
    void UnregisterRoundPhaseChangeListener(IRoundPhaseChangeListener listener);
    void RegisterMoveSubmitter(IMoveSubmitter submitter);
    void UnregisterMoveSubmitter(IMoveSubmitter submitter);

    bool CanSubmitMove(Move move, IMoveSubmitter submitter);

    /// <param name="forceMove">Submits the move even while listeners are still showing earlier ones.</param>
    bool TrySubmitMove(Move move, IMoveSubmitter submitter, bool forceMove = false);

    /// <summary>Whether moves are still being shown or waiting to be shown.</summary>
    bool AreListenersBusy();
    void StartMatch(MatchParameters matchParameters);

    /// <summary>
    /// Runs the match until a player has to move. Called when the remaining moves won't be seen. If the match ends before that, listeners are notified of the
    /// end immediately.
    /// </summary>
    void SkipToEnd();

    /// <summary>
    /// Replays the current match after it turned out differently from what was shown. Listeners aren't notified of the replayed moves, only of whose turn it is
    /// now, or of the end.
    /// </summary>
    void CorrectMatch(Action<IMatchStateService> replay);

    bool TryGetMatchModifier<T>(string handlerType, [NotNullWhen(true)] out T? modifier) where T : class, IMatchModifier;
    IReadOnlyList<IRuleHandler> GetRules();

    /// <summary>The seconds left in this turn, or 0 in a match without a time limit.</summary>
    float GetTurnTimerRemainingTime();

    /// <summary>Gives the current turn at least this many seconds.</summary>
    void ProlongTurn(float secondsLeft);

    /// <summary>Sets the time left in the current turn, whether that is more or less than before.</summary>
    void CorrectTurn(float secondsLeft);

    /// <summary>Whether the turn timer and the bots are paused because a player can't see the board. Reset to false when a match starts.</summary>
    bool IsPaused { get; set; }
}

/// <summary>
/// The match runs ahead of the display. Its moves are queued here and passed to the listeners, at most one per frame and
/// only when no listener is busy with the previous one.
/// </summary>
internal sealed partial class VarnoloCoreService : BaseService, IVarnoloCoreService
{
    private const int MaxStepsPerTurn = 100;

    private readonly ListenerList<IMoveListener> _moveListeners = new(nameof(VarnoloCoreService));
    private readonly ListenerList<IBoardStateChangeListener> _boardListeners = new(nameof(VarnoloCoreService));
    private readonly ListenerList<IRoundPhaseChangeListener> _phaseListeners = new(nameof(VarnoloCoreService));
    private readonly HashSet<IMoveSubmitter> _registeredSubmitters = [];
    private readonly Queue<ProcessedMove> _pendingMoves = new();
    private readonly BusyWatch _busyWatch;

    [Injected] private partial IMatchStateService MatchStateService { get; }
    [Injected] private partial IStagixHooksProvider Hooks { get; }

    private TurnTimer? _turnTimer; // Null unless a match is running.

    public VarnoloCoreService() : base(autoInitialize: false) => _busyWatch = new(_moveListeners);

    public MatchData? LastGameMatchData => MatchStateService.CurrentMatchData;

    public bool IsMatchRunning => _turnTimer != null;

    protected override async Task OnInitialize()
    {
        await MatchStateService.Initialize();
        await Hooks.Initialize();
        FollowMatch();
    }

    /// <summary>Called when the board is removed. Stops a match that is still running.</summary>
    public override void Dispose()
    {
        Stop();
        base.Dispose();
    }

    public void RegisterMoveListener(IMoveListener listener) => _moveListeners.Add(listener);
    public void UnregisterMoveListener(IMoveListener listener) => _moveListeners.Remove(listener);
    public void RegisterBoardStateChangeListener(IBoardStateChangeListener listener) => _boardListeners.Add(listener);
    public void UnregisterBoardStateChangeListener(IBoardStateChangeListener listener) => _boardListeners.Remove(listener);
    public void RegisterRoundPhaseChangeListener(IRoundPhaseChangeListener listener) => _phaseListeners.Add(listener);
    public void UnregisterRoundPhaseChangeListener(IRoundPhaseChangeListener listener) => _phaseListeners.Remove(listener);
    public void RegisterMoveSubmitter(IMoveSubmitter submitter) => _registeredSubmitters.Add(submitter);
    public void UnregisterMoveSubmitter(IMoveSubmitter submitter) => _registeredSubmitters.Remove(submitter);

    public bool CanSubmitMove(Move move, IMoveSubmitter submitter)
    {
        if (_registeredSubmitters.Contains(submitter)) return MatchStateService.CanSubmitMove(move);
        Log.Warning($"[VarnoloCoreService] Unauthorized move check attempt from {submitter.GetType().Name}");
        return false;
    }

    public bool TrySubmitMove(Move move, IMoveSubmitter submitter, bool forceMove = false)
    {
        if (!forceMove && AreListenersBusy())
        {
            Log.Warning($"[VarnoloCoreService] {submitter.GetType().Name} cannot submit move, listeners are busy");
            return false;
        }
        if (!_registeredSubmitters.Contains(submitter))
        {
            Log.Warning($"[VarnoloCoreService] Unauthorized move submission attempt from {submitter.GetType().Name}");
            return false;
        }
        if (!MatchStateService.TrySubmitMove(move)) return false;
        _busyWatch.Restart();
        return true;
    }

    public bool AreListenersBusy()
    {
        var hasMovesToShow = IsMatchRunning && _pendingMoves.Count > 0;
        return hasMovesToShow || _busyWatch.AreListenersBusy;
    }

    public void StartMatch(MatchParameters matchParameters)
    {
        BoardStateBuilder.CheckLayouts(matchParameters);
        if (IsMatchRunning) CloseRunningMatch();
        _pendingMoves.Clear();
        MatchStateService.StartMatch(matchParameters);
        _turnTimer = new(MatchStateService);
        IsPaused = false;
        Hooks.OnUpdate += Update;
    }

    public void SkipToEnd()
    {
        if (!IsMatchRunning) return;
        // Run the remaining rules. Limit the steps, because a lost round may be waiting for a decision that the player won't make any more.
        for (var step = 0; step < MaxStepsPerTurn; step++)
        {
            if (LastGameMatchData.IsMatchCompleted() || MatchStateService.IsWaitingForMove) break;
            MatchStateService.Update();
        }
        DeliverEnd();
    }

    public void CorrectMatch(Action<IMatchStateService> replay)
    {
        if (!IsMatchRunning) return;
        _pendingMoves.Clear();
        UnfollowMatch();
        try
        {
            replay(MatchStateService);
        }
        finally
        {
            FollowMatch();
        }

        // Show only how the match stands now: its end or, if it goes on, whose turn it is.
        var match = LastGameMatchData!;
        if (match.TryGetEnd(out var endMove))
        {
            _pendingMoves.Enqueue(endMove);
            return;
        }
        if (!match.TryGetLastTurn(out var turn) || !match.TryGetLastBoardState(out var board)) return;
        var correction = new ContinueMoveData { TurnPlayerId = turn.TurnPlayerId, IsCorrection = true };
        _pendingMoves.Enqueue(ProcessedMove.BySystem(MoveType.ContinueMove, correction, board));
    }

    public bool TryGetMatchModifier<T>(string handlerType, [NotNullWhen(true)] out T? modifier) where T : class, IMatchModifier =>
        MatchStateService.MatchModifierHandlerRegistry.TryGetHandlerForMatch(handlerType, out modifier);

    public IReadOnlyList<IRuleHandler> GetRules() => MatchStateService.RuleHandlerRegistry.GetRuleHandlers();

    public bool IsPaused { get; set; }

    public float GetTurnTimerRemainingTime() => _turnTimer?.RemainingTurnTime ?? 0;

    public void ProlongTurn(float secondsLeft) => _turnTimer?.Prolong(secondsLeft);

    public void CorrectTurn(float secondsLeft) => _turnTimer?.Correct(secondsLeft);

    private void FollowMatch()
    {
        MatchStateService.OnMove += _pendingMoves.Enqueue;
        MatchStateService.OnRoundPhaseChanged += NotifyOfPhase;
    }

    private void UnfollowMatch()
    {
        MatchStateService.OnMove -= _pendingMoves.Enqueue;
        MatchStateService.OnRoundPhaseChanged -= NotifyOfPhase;
    }

    private void NotifyOfPhase(RoundPhase previous, RoundPhase current) =>
        _phaseListeners.Notify(listener => listener.OnRoundPhaseChange(previous, current));

    private void Update(float seconds)
    {
        if (_busyWatch.AreListenersBusy)
        {
            _busyWatch.Update(seconds);
        }
        else
        {
            _busyWatch.Restart();
            if (_pendingMoves.TryDequeue(out var move)) Deliver(move);
            MatchStateService.Update();
        }
        if (!IsPaused) _turnTimer?.Update(seconds, isAllShown: _pendingMoves.Count == 0);
    }

    private void Deliver(ProcessedMove move)
    {
        Log.Info($"[VarnoloCoreService] Processing Move {move.MoveType}");
        _turnTimer?.OnMoveShown(move);

        // Stop the match before notifying the listeners, so that any of them can start the next one.
        if (move.MoveType == MoveType.EndMatch) Stop();
        _moveListeners.Notify(listener =>
        {
            var isInterested = listener.MoveListenerType == MoveType.All || listener.MoveListenerType == move.MoveType;
            if (isInterested) listener.OnMove(move);
        });
        _boardListeners.Notify(listener => listener.OnBoardStateChange(move.ResultingBoardState));
    }

    /// <summary>Notifies the listeners of the match's end, if it has ended. Skips all moves that are still queued.</summary>
    private void DeliverEnd()
    {
        if (LastGameMatchData.TryGetEnd(out var endMove)) Deliver(endMove);
    }

    private void Stop()
    {
        if (!IsMatchRunning) return;
        _turnTimer = null;
        Hooks.OnUpdate -= Update;
    }

    /// <summary>Ends the running match before another one starts. Listeners haven't been notified of its end yet, because that also stops a match.</summary>
    private void CloseRunningMatch()
    {
        if (LastGameMatchData is { } match && !match.IsMatchCompleted())
            MatchStateService.TryAbortMatch(match.MatchParameters.PlayerId, "Another match started");
        DeliverEnd();
        Stop();
    }
}
