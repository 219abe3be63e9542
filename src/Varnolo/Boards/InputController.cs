using Stagix;
using Varnolo.Core;
using Varnolo.Core.Services;
using Varnolo.Match.Engine;
using Varnolo.Tutorial;

namespace Varnolo.Boards;

/// <summary>What the next tap on a pit means.</summary>
internal enum InputMode { SowMode, BoostMode, InventoryMode }

/// <summary>
/// Turns the players' input into moves. Bots and remote opponents submit their moves through this class, too. Taps and buttons only have an effect while a
/// match runs.
/// </summary>
internal sealed partial class InputController(bool autoInitialize) : BaseService(autoInitialize), IInputController, IMoveListener
{
    [Injected] private partial IVarnoloCoreService VarnoloCoreService { get; }
    [Injected] private partial ISignalService SignalService { get; }

    private InputMode _currentMode;

    /// <summary>The player who has to move according to the board, or null while it's showing a move. The match itself may already be ahead.</summary>
    private string? _playerIdToMove;

    /// <summary>The boost that a lesson is waiting for, if the player selected it before their turn began.</summary>
    private string? _earlyBoost;
    private TutorialStepManager? _tutorialStepManager;
    private IDisposable[] _subscriptions = [];

    public event Action<string?>? SelectedBoostChanged;

    public string? SelectedBoost { get; private set; }

    public string MoveListenerType => MoveType.All;

    public bool IsBusy => false;

    private MatchData? CurrentMatch => VarnoloCoreService.LastGameMatchData;

    private MatchParameters? Parameters => CurrentMatch?.MatchParameters;

    /// <summary>The player who is tapping: the local player or, if two players share the machine, the one whose turn it is.</summary>
    private string? TappingPlayerId
    {
        get
        {
            if (!CurrentMatch.IsLocalMode()) return Parameters?.PlayerId;
            return CurrentMatch.TryGetLastTurn(out var turn) ? turn.TurnPlayerId : null;
        }
    }

    /// <summary>Whether the board shows that the tapping player has to move.</summary>
    private bool CanPlayerMove => _playerIdToMove != null && _playerIdToMove == TappingPlayerId;

    protected override async Task OnInitialize()
    {
        await VarnoloCoreService.Initialize();
        await SignalService.Initialize();
        VarnoloCoreService.RegisterMoveSubmitter(this);
        VarnoloCoreService.RegisterMoveListener(this);
        Own(
            new Subscription(StopListening),
            new Subscription(() => VarnoloCoreService.UnregisterMoveSubmitter(this)),
            new Subscription(() => VarnoloCoreService.UnregisterMoveListener(this)));
    }

    public bool CanSubmitMove(Move move) => VarnoloCoreService.CanSubmitMove(move, this);

    public bool TrySubmitMove(Move move, bool forceMove = false) => VarnoloCoreService.TrySubmitMove(move, this, forceMove);

    public bool TrySubmitRemoteMove(Move move, bool forceMove = false)
    {
        var isSowOrBoost = move.MoveType is MoveType.Sow or MoveType.Boost;
        var isByOpponent = move.MoveData?.PlayerId is { } playerId && playerId == Parameters?.OpponentId;
        if (isSowOrBoost && isByOpponent) return TrySubmitMove(move, forceMove);
        Log.Warning($"[InputController] Rejected a remote move of type {move.MoveType}");
        return false;
    }

    public void OnMove(ProcessedMove processedMove)
    {
        ResetToDefaultMode();
        _tutorialStepManager?.OnBoostDeselected();
        _playerIdToMove = processedMove.MovePlayed.MoveData switch
        {
            IPlayerToMove next => next.TurnPlayerId,
            // Items can change at any time, which doesn't affect the turn.
            InventoryChangeMoveData => _playerIdToMove,
            _ => null,
        };
        switch (processedMove.MoveType)
        {
            case MoveType.StartMatch: StartListening(); break;
            case MoveType.EndMatch: StopListening(); break;
        }
        if (CanPlayerMove) BeginLessonTurn();
    }

    private void BeginLessonTurn()
    {
        if (_tutorialStepManager == null) return;
        _tutorialStepManager.BeginTurn(CurrentMatch!);
        var earlyBoost = _earlyBoost;
        _earlyBoost = null;
        if (earlyBoost == null) return;
        // If the lesson is still waiting for this boost, select it again and let the lesson go on.
        var isExpected = _tutorialStepManager.ShouldBlockInput && _tutorialStepManager.ValidateBoostInput(earlyBoost);
        if (!isExpected) return;
        SetMode(InputMode.BoostMode, earlyBoost);
        _tutorialStepManager.ManualAdvanceStep();
    }

    private void StartListening()
    {
        StopListening();
        ResetToDefaultMode();
        _tutorialStepManager = TutorialStepManager.For(Parameters);
        _tutorialStepManager?.Reset();
        _subscriptions =
        [
            SignalService.Listen<SlotIndexSignal>(OnSlotIndexSelected),
            SignalService.Listen<BoostSignal>(OnBoostTypeSelected),
            SignalService.Listen<CancelBoostSignal>(OnCancelSignal),
            SignalService.Listen<InventorySignal>(OnInventorySignal),
            SignalService.Listen<CancelInventorySignal>(OnCancelSignal),
            SignalService.Listen<AddInventorySignal>(OnAddInventorySignal),
            SignalService.Listen<KeepPlayingSignal>(OnKeepPlayingSignal),
            SignalService.Listen<AbortMatchSignal>(OnAbortMatchSignal),
            .. TesterBuild.IsOn ? [SignalService.Listen<VictorySignal>(OnVictorySignal)] : Array.Empty<IDisposable>(),
        ];
    }

    private void StopListening()
    {
        foreach (var subscription in _subscriptions) subscription.Dispose();
        _subscriptions = [];
        _tutorialStepManager = null;
        _earlyBoost = null;
    }

    private void ResetToDefaultMode() => SetMode(InputMode.SowMode);

    private void SetMode(InputMode mode, string? boostType = null)
    {
        if ((_currentMode, SelectedBoost) == (mode, boostType)) return;
        var hasBoostChanged = SelectedBoost != boostType;
        _currentMode = mode;
        SelectedBoost = boostType;
        Log.Info($"[InputController]: Set InputMode to {mode}");
        if (hasBoostChanged) SelectedBoostChanged?.Invoke(boostType);
    }

    private void OnSlotIndexSelected(SlotIndexSignal signal)
    {
        Log.Info($"[InputController] Received slot index signal: {signal.SlotIndex}");
        var playerId = GetPlayerIdFromSignal(signal);
        // Only the move simulator sets the inventory mode, in which a tap has no meaning.
        var move = _currentMode switch
        {
            InputMode.SowMode => CreateSowMove(signal.SlotIndex, playerId),
            InputMode.BoostMode => CreateBoostMove(signal.SlotIndex, playerId),
            _ => throw new InvalidOperationException($"[InputController] Unexpected tap in {_currentMode}"),
        };
        if (_tutorialStepManager?.ValidateSlotInput(signal.SlotIndex) == false)
        {
            Log.Info($"[InputController] Slot selection blocked by tutorial: {signal.SlotIndex}");
            return;
        }
        signal.IsHandled = SubmitInput(move);
        if (signal.IsHandled) _tutorialStepManager?.ManualAdvanceStep();
    }

    private void OnBoostTypeSelected(BoostSignal signal)
    {
        if (_tutorialStepManager?.ValidateBoostInput(signal.BoostType) == false)
        {
            Log.Info($"[InputController] Boost selection blocked by tutorial: {signal.BoostType}");
            return;
        }
        SetMode(InputMode.BoostMode, signal.BoostType);
        if (_tutorialStepManager?.ExpectedInputType != HighlightType.Boost) return;
        // The lesson goes on now or, if the player has selected the boost too early, when their turn begins.
        var canMoveNow = CanPlayerMove && !VarnoloCoreService.AreListenersBusy();
        if (canMoveNow) _tutorialStepManager.ManualAdvanceStep();
        else _earlyBoost = signal.BoostType;
    }

    private void OnCancelSignal(Signal signal)
    {
        ResetToDefaultMode();
        _tutorialStepManager?.OnBoostDeselected();
    }

    private void OnInventorySignal(InventorySignal signal) => SetMode(InputMode.InventoryMode);

    private void OnAddInventorySignal(AddInventorySignal signal)
    {
        Log.Info($"[InputController] Received add inventory signal: {signal.InventoryItem} - {signal.Amount}");
        var change = new InventoryChangeMoveData
        {
            PlayerId = signal.PlayerId,
            InventoryType = signal.InventoryItem,
            InventoryChangeAmount = signal.Amount,
        };
        SubmitInput(new Move(MoveType.Inventory, change), forceMove: true);
    }

    private void OnKeepPlayingSignal(KeepPlayingSignal signal)
    {
        var decision = new KeepPlayingMoveData
        {
            PlayerId = GetPlayerIdFromSignal(signal),
            KeepPlaying = signal.KeepPlaying,
            NewTargetScore = signal.NewTargetScore,
            // The player pays with a token, and receives the boost of the offer.
            KeepPlayingTokenData = new() { InventoryType = BoostType.KeepPlayingToken, InventoryChangeAmount = -1 },
            BoostChangeData = new() { InventoryType = signal.KeepPlayingBoostType, InventoryChangeAmount = signal.KeepPlayingBoostAmount },
        };
        SubmitInput(new Move(MoveType.KeepPlaying, decision), forceMove: true);
    }

    private void OnAbortMatchSignal(AbortMatchSignal signal)
    {
        Log.Info($"[InputController] Received abort match signal from player: {signal.PlayerId} - Reason: {signal.AbortReason}");
        if (string.IsNullOrEmpty(signal.PlayerId))
        {
            Log.Error("[InputController] AbortMatchSignal missing PlayerId - cannot process abort");
            return;
        }
        // A player who has already won can't abort any more. The match is about to end by itself.
        if (CurrentMatch.IsWonBy(signal.PlayerId)) return;
        var move = new Move(MoveType.AbortMatch, new AbortMatchMoveData
        {
            PlayerId = MoveOwner.SystemId,
            AbortingPlayerId = signal.PlayerId,
            AbortReason = signal.AbortReason ?? "User aborted match",
            AbortTimestamp = GameClock.UtcNow,
        });
        if (TrySubmitMove(move, forceMove: true)) ResetToDefaultMode();
    }

    private void OnVictorySignal(VictorySignal signal)
    {
        Log.Info($"[InputController] Received victory signal - IsWin: {signal.IsWin}");
        var move = new Move(MoveType.VictoryCheat, new VictoryCheatMoveData { PlayerId = Parameters?.PlayerId, IsWin = signal.IsWin });
        if (TrySubmitMove(move, forceMove: true)) ResetToDefaultMode();
        else Log.Error("[InputController] Failed to submit victory cheat move");
    }

    /// <summary>Submits a move that a player made with taps or buttons, and then deselects the boost.</summary>
    /// <param name="forceMove">Submits the move even while the board is still showing earlier ones.</param>
    private bool SubmitInput(Move move, bool forceMove = false)
    {
        if (!CanSubmitMove(move))
        {
            Log.Info($"[InputController]: Invalid move: {move.MoveType}");
            return false;
        }
        var isSubmitted = TrySubmitMove(move, forceMove);
        if (isSubmitted) ResetToDefaultMode();
        Log.Info($"[InputController]: {(isSubmitted ? "Move submitted successfully" : "Failed to submit move")}");
        return isSubmitted;
    }

    private Move CreateSowMove(int slotIndex, string? playerId)
    {
        var stoneCount = 0;
        if (CurrentMatch.TryGetLastBoardState(out var board) && BoardStateOperations.IsSlot(slotIndex))
            stoneCount = board.Slots[slotIndex].StoneCount;
        return new Move(MoveType.Sow, new SowMoveData { PlayerId = playerId, SlotIndex = slotIndex, StoneCount = stoneCount });
    }

    private Move CreateBoostMove(int targetSlot, string? playerId)
    {
        var type = SelectedBoost ?? "";
        var data = BoostMoves.Create(type, playerId, targetSlot, Parameters!) ?? throw new ArgumentException($"Unsupported boost type: {type}");
        return new(MoveType.Boost, data);
    }

    /// <summary>Returns the player for whom a view acts.</summary>
    private string? GetPlayerIdFromSignal(Signal signal)
    {
        // No player has this id, so the moves of unknown views are refused.
        const string Nobody = "";
        return signal.SourceView switch
        {
            nameof(SlotAgent) => TappingPlayerId,
            "KeepPlaying" => Parameters?.PlayerId,
            // The tools for testers can tap for both players.
            "Debug" => signal is SlotIndexSignal tap ? tap.PlayerId : Parameters?.PlayerId,
            _ => Nobody,
        };
    }
}
