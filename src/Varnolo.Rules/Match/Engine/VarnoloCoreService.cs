using System.Diagnostics.CodeAnalysis;
using Varnolo.Core.Services;

namespace Varnolo.Match.Engine;

/// <summary>The one door to a match: starts it, takes moves, and tells everybody what happens at a pace that can be shown.</summary>
public interface IVarnoloCoreService : IService
{
    /// <summary>The running match, or the last one.</summary>
    MatchData? LastGameMatchData { get; }

    void RegisterMoveListener(IMoveListener listener);
    void UnregisterMoveListener(IMoveListener listener);
    void RegisterBoardStateChangeListener(IBoardStateChangeListener listener);
    void UnregisterBoardStateChangeListener(IBoardStateChangeListener listener);
    void RegisterRoundPhaseChangeListener(IRoundPhaseChangeListener listener);
    void UnregisterRoundPhaseChangeListener(IRoundPhaseChangeListener listener);
    void RegisterMoveSubmitter(IMoveSubmitter submitter);
    void UnregisterMoveSubmitter(IMoveSubmitter submitter);

    bool CanSubmitMove(Move move, IMoveSubmitter submitter);

    /// <param name="forceMove">Also while listeners are still busy showing what was.</param>
    bool TrySubmitMove(Move move, IMoveSubmitter submitter, bool forceMove = false);

    /// <summary>Whether something that has happened is still being shown, or waits to be.</summary>
    bool AreListenersBusy();
    void StartMatch(MatchParameters matchParameters);

    /// <summary>Nobody will see what still moves. If the match ends without another move, everybody hears of that now.</summary>
    void SkipToEnd();

    /// <summary>
    /// Plays the running match anew, since it has gone another way than was shown. Nobody hears of its moves; they hear
    /// whose turn it is now, or of the end.
    /// </summary>
    void Correct(Action<IMatchStateService> play);

    bool TryGetMatchParameters([NotNullWhen(true)] out MatchParameters? matchParameters);
    bool TryGetCurrentMatchData([NotNullWhen(true)] out MatchData? matchData);
    bool TryGetGameMode([NotNullWhen(true)] out string? gameMode);
    bool TryGetMatchModifier<T>(string handlerType, [NotNullWhen(true)] out T? modifier) where T : class, IMatchModifier;
    IReadOnlyList<IRuleHandler> GetRules();

    /// <summary>The seconds left in this turn; 0 in a match without time limit.</summary>
    float GetTurnTimerRemainingTime();

    /// <summary>Gives the running turn so many seconds; one that has more keeps them.</summary>
    void ProlongTurn(float secondsLeft);

    /// <summary>The running turn has so many seconds, be that more than it had or less.</summary>
    void CorrectTurn(float secondsLeft);

    /// <summary>Nobody's time passes while a player cannot see the board: the turn's clock stands still, and a bot waits. No match starts so.</summary>
    bool IsHeld { get; set; }
}

/// <summary>
/// The match runs ahead by itself; its moves wait here in a queue and reach the listeners one in a frame, and only
/// when none of them is still busy with the last one.
/// </summary>
internal sealed partial class VarnoloCoreService : BaseService, IVarnoloCoreService
{
    private const int MostStepsOfATurn = 100;

    private readonly ListenerList<IMoveListener> _moveListeners = new(nameof(VarnoloCoreService));
    private readonly ListenerList<IBoardStateChangeListener> _boardListeners = new(nameof(VarnoloCoreService));
    private readonly ListenerList<IRoundPhaseChangeListener> _phaseListeners = new(nameof(VarnoloCoreService));
    private readonly HashSet<IMoveSubmitter> _registeredSubmitters = [];
    private readonly Queue<ProcessedMove> _pendingMoves = new();
    private readonly BusyWatch _busyWatch;

    [Injected] private partial IMatchStateService MatchStateService { get; }
    [Injected] private partial IStagixHooksProvider Hooks { get; }

    private TurnTimer? _turnTimer; // only while a match runs
    private bool _isCorrecting;

    public VarnoloCoreService() : base(autoInitialize: false) => _busyWatch = new(_moveListeners);

    public MatchData? LastGameMatchData => MatchStateService.CurrentMatchData;

    protected override async Task OnInitialize()
    {
        await MatchStateService.Initialize();
        await Hooks.Initialize();
        MatchStateService.OnMove += move =>
        {
            if (!_isCorrecting) _pendingMoves.Enqueue(move);
        };
        MatchStateService.OnRoundPhaseChanged += (previous, current) =>
        {
            if (!_isCorrecting)
                _phaseListeners.Tell((previous, current), static (listener, phases) => listener.OnRoundPhaseChange(phases.previous, phases.current));
        };
    }

    /// <summary>The board goes, and a match that still runs goes with it.</summary>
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

    public bool AreListenersBusy() => (_turnTimer != null && _pendingMoves.Count > 0) || _busyWatch.AreListenersBusy;

    public void StartMatch(MatchParameters matchParameters)
    {
        BoardStateBuilder.CheckLayouts(matchParameters);
        if (_turnTimer != null) CloseRunningMatch();
        _pendingMoves.Clear();
        MatchStateService.StartMatch(matchParameters);
        _turnTimer = new(MatchStateService);
        IsHeld = false;
        Hooks.OnUpdate += Update;
    }

    public void SkipToEnd()
    {
        if (_turnTimer == null) return;
        // A lost round may wait for an answer that nobody gives any more.
        for (var step = 0; step < MostStepsOfATurn && !LastGameMatchData.IsMatchCompleted() && !MatchStateService.IsWaitingForMove; step++)
            MatchStateService.Update();
        if (LastGameMatchData.TryGetLastScoringMove(out var end)) Deliver(end);
    }

    public void Correct(Action<IMatchStateService> play)
    {
        if (_turnTimer == null) return;
        _pendingMoves.Clear();
        _isCorrecting = true;
        try
        {
            play(MatchStateService);
        }
        finally
        {
            _isCorrecting = false;
        }
        var match = LastGameMatchData!;
        if (match.IsMatchCompleted() && match.TryGetLastScoringMove(out var end)) _pendingMoves.Enqueue(end);
        else if (match.TryGetLastTurn(out var turn) && match.TryGetLastBoardState(out var board))
            _pendingMoves.Enqueue(ProcessedMove.BySystem(
                MoveType.ContinueMove, new ContinueMoveData { TurnPlayerId = turn.TurnPlayerId, IsCorrection = true }, board));
    }

    public bool TryGetMatchParameters([NotNullWhen(true)] out MatchParameters? matchParameters) =>
        (matchParameters = LastGameMatchData?.MatchParameters) != null;

    public bool TryGetCurrentMatchData([NotNullWhen(true)] out MatchData? matchData) => (matchData = LastGameMatchData) != null;

    public bool TryGetGameMode([NotNullWhen(true)] out string? gameMode) =>
        !string.IsNullOrEmpty(gameMode = LastGameMatchData?.MatchParameters.GameMode);

    public bool TryGetMatchModifier<T>(string handlerType, [NotNullWhen(true)] out T? modifier) where T : class, IMatchModifier =>
        MatchStateService.MatchModifierHandlerRegistry.TryGetHandlerForMatch(handlerType, out modifier);

    public IReadOnlyList<IRuleHandler> GetRules() => MatchStateService.RuleHandlerRegistry.GetRuleHandlers();

    public bool IsHeld { get; set; }

    public float GetTurnTimerRemainingTime() => _turnTimer?.RemainingTurnTime ?? 0;

    public void ProlongTurn(float secondsLeft) => _turnTimer?.Prolong(secondsLeft);

    public void CorrectTurn(float secondsLeft) => _turnTimer?.Correct(secondsLeft);

    private void Update(float seconds)
    {
        if (_busyWatch.AreListenersBusy) _busyWatch.Update(seconds);
        else
        {
            _busyWatch.Restart();
            if (_pendingMoves.TryDequeue(out var move)) Deliver(move);
            MatchStateService.Update();
        }
        if (!IsHeld) _turnTimer?.Update(seconds, isAllShown: _pendingMoves.Count == 0);
    }

    private void Deliver(ProcessedMove move)
    {
        Log.Info($"[VarnoloCoreService] Processing Move {move.MoveType}");
        _turnTimer?.OnMoveShown(move);

        // It is over before the listeners hear of it, so that any of them may start the next match.
        if (move.MoveType == MoveType.EndMatch) Stop();
        _moveListeners.Tell(move, static (listener, move) =>
        {
            if (listener.MoveListenerType is MoveType.All || listener.MoveListenerType == move.MoveType) listener.OnMove(move);
        });
        _boardListeners.Tell(move, static (listener, move) => listener.OnBoardStateChange(move.ResultingBoardState));
    }

    private void Stop()
    {
        if (_turnTimer == null) return;
        _turnTimer = null;
        Hooks.OnUpdate -= Update;
    }

    // Whoever follows the old match must see it end, or they would follow two.
    private void CloseRunningMatch()
    {
        if (LastGameMatchData is { } match && !match.IsMatchCompleted())
            MatchStateService.TryAbortMatch(match.MatchParameters.PlayerId, "Another match started");
        if (LastGameMatchData.TryGetLastScoringMove(out var end)) Deliver(end);
        Stop();
    }
}
