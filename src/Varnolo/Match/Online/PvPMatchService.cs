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

    /// <summary>The clock of the current match, or null while there is none.</summary>
    private TurnTimekeeper? _timekeeper;

    private bool _hasReceivedAbort;

    public string MoveListenerType { get; set; } = MoveType.All;

    /// <summary>Blocks further moves while the referee is about to confirm that the player's time is up.</summary>
    public bool IsBusy => IsOwnTimeUp;

    public bool IsReconnecting => IsFollowingMatch && NetworkAdaptor.IsReconnecting;

    public float? SecondsUntilOpponentIsGone
    {
        get
        {
            if (_timekeeper is not { SecondsOverdue: > 0 } timekeeper || TurnPlayerId != _opponentPlayerId) return null;
            return Math.Max(0, DuelReferee.DisconnectBufferSeconds - timekeeper.SecondsOverdue);
        }
    }

    public bool IsLastChance => IsFollowingMatch && TurnPlayerId == _currentPlayerId && VarnoloCoreService.LastGameMatchData!.IsLastChance(_currentPlayerId);

    public UnsentMoves? Unsent => NetworkAdaptor.Unsent;

    public bool HasWon => NetworkAdaptor.HasWon;

    public string? AbandonedMatchId => NetworkAdaptor.AbandonedMatchId;

    private bool IsFollowingMatch => _timekeeper != null;

    private bool IsOwnTimeUp => IsFollowingMatch && NetworkAdaptor.IsTimingOut && !HasPlayerLeft();

    private string? TurnPlayerId => VarnoloCoreService.LastGameMatchData.TryGetLastTurn(out var turn) ? turn.TurnPlayerId : null;

    public void StartMatch()
    {
        StopFollowing();
        if (!VarnoloCoreService.TryGetMatchParameters(out var parameters)) return;
        _currentPlayerId = parameters.PlayerId;
        _opponentPlayerId = parameters.OpponentId;
        if (parameters.GameMode != GameModeType.PvP || NetworkAdaptor.Terms?.MatchId != parameters.MatchId) return;
        Log.Info("[PvPService] Registering PvP Service as IMoveListener");
        VarnoloCoreService.RegisterMoveListener(this);
        Hooks.OnUpdate += Update;
        _timekeeper = new(VarnoloCoreService, MatchStateService, NetworkAdaptor, _clock);
        _hasReceivedAbort = false;
        WaitForOpponentMoveAsync().LogFailure("[PvPService] Failed while waiting for the opponent's moves");
    }

    public void OnMove(ProcessedMove processedMove)
    {
        if (!IsFollowingMatch) return;
        if (processedMove.MoveType == MoveType.EndMatch)
        {
            // The opponent's game notices a regular end itself. Only leaving the match has to be reported.
            if (!_hasReceivedAbort && HasPlayerLeft()) NetworkAdaptor.ReportLeaving();
            StopFollowing();
        }
        else NetworkAdaptor.SendMove(processedMove.MovePlayed);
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
                if (!isInSync) CorrectBoard();
                isInSync = await ShowNext(cancellation);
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
        StopFollowing();
        base.Dispose();
    }

    protected override async Task OnInitialize()
    {
        await VarnoloCoreService.Initialize();
        await Task.WhenAll(InputController.Initialize(), NetworkAdaptor.Initialize());
        NetworkAdaptor.OnCorrected += OnCorrected;
        NetworkAdaptor.OnResumed += ProlongTurn;
        Cloud.OnConnected += ScheduleTimeRequest;
        Own(
            new Subscription(() => NetworkAdaptor.OnCorrected -= OnCorrected),
            new Subscription(() => NetworkAdaptor.OnResumed -= ProlongTurn),
            new Subscription(() => Cloud.OnConnected -= ScheduleTimeRequest));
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

    private void ProlongTurn(float secondsLeft) => _timekeeper?.Prolong(secondsLeft);

    private void ScheduleTimeRequest() => _timekeeper?.ScheduleTimeRequest();

    private void OnCorrected()
    {
        if (!IsFollowingMatch) return;
        CorrectBoard();
        // Start waiting again. This cancels the previous wait, whose action the corrected board may already show.
        WaitForOpponentMoveAsync().LogFailure("[PvPService] Failed while waiting for the opponent's moves");
    }

    /// <summary>Replaces all moves on the board by those that the referee has accepted.</summary>
    private void CorrectBoard()
    {
        if (!IsFollowingMatch || NetworkAdaptor.Terms is not { } terms || VarnoloCoreService.LastGameMatchData is not { MatchParameters: var shownParameters })
            return;
        Log.Info("[PvPService] Rebuilding the board");
        var parameters = CreateParameters(terms, shownParameters);
        ScheduleTimeRequest();
        VarnoloCoreService.CorrectMatch(match => NetworkAdaptor.Replay(new DuelBoard(parameters, match)));
    }

    /// <summary>Returns the parameters of a match with these terms that looks like the one on the board.</summary>
    private static MatchParameters CreateParameters(DuelTerms terms, MatchParameters shownParameters)
    {
        var parameters = terms.CreateParameters(shownParameters.PlayerId!);
        parameters.BoardSkin = shownParameters.BoardSkin;
        parameters.PlayerStoneSkin = shownParameters.PlayerStoneSkin;
        parameters.OpponentStoneSkin = shownParameters.OpponentStoneSkin;
        parameters.Metadata = shownParameters.Metadata;
        return parameters;
    }

    /// <summary>Whether the player has left the match.</summary>
    private bool HasPlayerLeft()
    {
        if (!VarnoloCoreService.LastGameMatchData.TryGetLastTurn(out var turn)) return false;
        return turn.Moves.Exists(move => move.MovePlayed.MoveData is AbortMatchMoveData abort && abort.AbortingPlayerId == _currentPlayerId);
    }

    private void Update(float seconds) => _timekeeper?.Update(seconds, isOwnTurn: TurnPlayerId == _currentPlayerId, isTimingOut: IsOwnTimeUp);

    /// <summary>Stops following the match. Doesn't report anything to the opponent.</summary>
    private void StopFollowing()
    {
        _waitCancellation?.Cancel();
        if (_timekeeper == null) return;
        Log.Info("[PvPService] Unegistering PvP Service as IMoveListener");
        _timekeeper.Stop();
        _timekeeper = null;
        VarnoloCoreService.UnregisterMoveListener(this);
        Hooks.OnUpdate -= Update;
    }
}
