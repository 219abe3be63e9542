/*
 * Lets a tester compose a move for either side and sends it as signals, so that it takes the same
 * route as input from the board. Once the services are resolved, the panel listens to the match,
 * and the callbacks refresh the board text and the status. DrawPanel edits the fields of the
 * selected move type, ChooseMoveType moves the board in and out of the matching input mode, and
 * Submit emits the signal for the fields as they stand. The coloured pit lists only ask the input
 * controller whether a move would be accepted and submit nothing.
 */
using System.Numerics;
using ImGuiNET;
using Stagix;
using Varnolo.Boards;
using Varnolo.Core.Services;
using Varnolo.Debug.Overlay;
using Varnolo.Match.Engine;

namespace Varnolo.Debug.Match;

/// <summary>Plays either side of the current match, with the same signals as the board's own views.</summary>
internal sealed partial class MoveSimulatorUI : FloatingPanel, IMoveListener, IRoundPhaseChangeListener, IBoardStateChangeListener
{
    private const string Source = "Debug", OwnSide = "Player", OtherSide = "Opponent";

    /// <summary>
    /// The order matters: static initializers run from top to bottom, and InventoryTypes copies
    /// BoostTypes. The instance fields take the first boost as their default, so there must be at
    /// least one boost rule.
    /// </summary>
    private static readonly string[]
        MoveTypes = [MoveType.Sow, MoveType.Boost, MoveType.KeepPlaying, MoveType.Inventory],
        BoostTypes = [.. BoostRule.All.Select(static rule => rule.Type)],
        InventoryTypes = [.. BoostTypes, BoostType.KeepPlayingToken];

    /// <summary>
    /// The service that already has this panel as a listener. OnResolved compares against it to
    /// avoid registering twice.
    /// </summary>
    private IVarnoloCoreService? _observedService;

    // What the tester has chosen and entered.
    private string _side = OwnSide, _moveType = MoveType.Sow, _boost = BoostTypes[0], _item = InventoryTypes[0], _tokenBoost = BoostTypes[0];
    /// <summary>
    /// Sow reads _slot and Boost reads _targetSlot, so typing one leaves the other alone. The
    /// buttons on the board set both.
    /// </summary>
    private int _slot, _targetSlot, _itemChange = 1, _tokenAmount = 1, _newTarget = 15;
    private bool _keepsPlaying = true;
    private string _status = "Ready", _board = "";

    [Injected] private partial IVarnoloCoreService VarnoloCoreService { get; }
    [Injected] private partial ISignalService SignalService { get; }
    [Injected] private partial IInputController InputController { get; }

    public string MoveListenerType => MoveType.All;
    public bool IsBusy => false;

    protected override string Title => "Move simulator";
    protected override Key ToggleKey => Key.N;
    protected override Key HideKey => Key.M;

    /// <summary>
    /// Looked up again on each access, so a new match is picked up without a refresh. Null while
    /// there are no match parameters, in which case CurrentPlayer falls back to fixed IDs.
    /// </summary>
    private MatchParameters? Parameters => VarnoloCoreService.TryGetMatchParameters(out var parameters) ? parameters : null;

    /// <summary>The ID of the side that the tester plays.</summary>
    private string CurrentPlayer => _side == OwnSide ? Parameters?.PlayerId ?? "Player1" : Parameters?.OpponentId ?? "Player2";

    public void OnMove(ProcessedMove processedMove) { }

    public void OnBoardStateChange(BoardStateData boardState) => _board = Describe(boardState);

    public void OnRoundPhaseChange(RoundPhase oldPhase, RoundPhase newPhase)
    {
        // A new turn starts with a normal move. Going through ChooseMoveType also cancels an open
        // boost or inventory mode, and emits nothing if Sow is already selected.
        if (newPhase == RoundPhase.InTurn) ChooseMoveType(MoveType.Sow);
        if (VarnoloCoreService.TryGetCurrentMatchData(out var match) && match.TryGetLastTurn(out var turn))
            _status = $"Awaiting player input for: {turn.TurnPlayerId}";
    }

    /// <summary>Formats the board as three lines: the opponent's pits from right to left, the stores, and the player's pits.</summary>
    internal static string Describe(BoardStateData board)
    {
        string[] lines =
        [
            $"          {Pits(BoardRows.OpponentPits)}",
            $"    [{Count(BoardStateData.OpponentStore)}]                           [{Count(BoardStateData.PlayerStore)}]",
            $"          {Pits(BoardRows.PlayerPits)}",
        ];
        return string.Join('\n', lines);

        string Pits(int[] slots) => string.Concat(slots.Select(slot => $"{Count(slot)} "));

        // Two digits keep the columns aligned: 4 stones print as 04 and 12 as 12.
        string Count(int slot) => $"{board.Slots[slot].StoneCount:D2}";
    }

    protected override void DrawPanel()
    {
        Gui.Label(_status);
        if (_board != "") Gui.Monospace(_board);
        Gui.Choice("Side", ref _side, [OwnSide, OtherSide], 110);
        // Edits a copy, because ChooseMoveType compares the new type with _moveType. If the
        // control changed the field directly, both would be equal and no signal would be emitted.
        var type = _moveType;
        if (Gui.Choice("Move", ref type, MoveTypes, 110)) ChooseMoveType(type);
        switch (_moveType)
        {
            case MoveType.Sow:
                Gui.Number("Slot index", ref _slot, 50);
                DrawSlots(slot => new(MoveType.Sow, new SowMoveData { PlayerId = CurrentPlayer, SlotIndex = slot }));
                break;
            case MoveType.Boost:
                // Picking another boost while in boost mode announces it again, so that the board
                // learns of the change before a target is submitted.
                if (Gui.Choice("Boost", ref _boost, BoostTypes, 110)) PickBoost();
                Gui.Number("Target slot", ref _targetSlot, 50);
                DrawAvailable(_boost);
                DrawSlots(CreateBoostMove);
                break;
            case MoveType.Inventory:
                Gui.Choice("Item", ref _item, InventoryTypes, 160);
                Gui.Number("Change", ref _itemChange, 50);
                break;
            case MoveType.KeepPlaying:
                DrawKeepPlaying();
                break;
        }
        if (Gui.Button("Submit")) Submit();
    }

    /// <summary>Draws a button on every pit and store. Pressing it enters the slot's number into the slot fields.</summary>
    private protected override void DrawOutside()
    {
        // Without an active match on the board there are no slots to attach buttons to.
        if (GameServices.Find<BoardViewService>() is not { ActiveMatch: true } view) return;
        // Both style changes shrink the windows to the size of their buttons. They must be matched
        // by the PopStyleVar(2) after the loop, or they would leak into windows drawn later.
        ImGui.PushStyleVar(ImGuiStyleVar.WindowPadding, default(Vector2));
        ImGui.PushStyleVar(ImGuiStyleVar.WindowMinSize, Vector2.One);
        for (var slot = 0; slot < BoardStateData.SlotCount; slot++)
        {
            // Skips slots that aren't on show. This must stay ahead of ImGui.Begin, so that each
            // Begin still meets its End.
            if (view.FindSlot(slot) is not { ActiveInTree: true } node) continue;
            // The pivot of one half centres the window on the slot, instead of placing its top
            // left corner there.
            ImGui.SetNextWindowPos(Host.ToGui(node.ToWorld(node.Rect.Center)), ImGuiCond.Always, new(.5f));
            ImGui.Begin($"slot {slot}", Gui.FixedWindow | ImGuiWindowFlags.AlwaysAutoResize | ImGuiWindowFlags.NoFocusOnAppearing);
            // Reports the button's area to the host, as the base class does for the panel's own
            // window.
            Host.Cover(ImGui.GetWindowPos(), ImGui.GetWindowSize());
            if (Gui.Button($"{slot}"))
            {
                _slot = slot;
                _targetSlot = slot;
            }
            ImGui.End();
        }
        ImGui.PopStyleVar(2);
    }

    partial void OnResolved(ServiceDependencyResolver dependencyResolver)
    {
        if (_observedService == VarnoloCoreService) return;
        _observedService = VarnoloCoreService;
        _observedService.RegisterRoundPhaseChangeListener(this);
        _observedService.RegisterMoveListener(this);
        _observedService.RegisterBoardStateChangeListener(this);
        // Shows the present board at once instead of waiting for the next change.
        if (_observedService.TryGetCurrentMatchData(out var match) && match.TryGetLastBoardState(out var board)) _board = Describe(board);
    }

    /// <summary>Selects the type of the next move. If the board is in a special input mode for the previous type, ends that mode.</summary>
    private void ChooseMoveType(string type)
    {
        var previousType = _moveType;
        _moveType = type;
        // Choosing the same type again must not restart or cancel its input mode.
        if (type == previousType) return;
        // The old mode is cancelled before the new one begins. Going from Boost to Inventory emits
        // CancelBoostSignal and then InventorySignal, while going from Sow to KeepPlaying emits
        // nothing.
        if (previousType == MoveType.Boost) SignalService.Emit(new CancelBoostSignal { SourceView = Source, PlayerId = CurrentPlayer });
        else if (previousType == MoveType.Inventory) SignalService.Emit(new CancelInventorySignal { SourceView = Source, PlayerId = CurrentPlayer });
        if (type == MoveType.Boost) PickBoost();
        else if (type == MoveType.Inventory) SignalService.Emit(new InventorySignal { SourceView = Source });
    }

    /// <summary>Returns the board to normal moves, so that the player's taps work again.</summary>
    private protected override void OnClosed() => ChooseMoveType(MoveType.Sow);

    private void PickBoost() => SignalService.Emit(new BoostSignal { SourceView = Source, BoostType = _boost, PlayerId = CurrentPlayer });

    private void DrawKeepPlaying()
    {
        Gui.Toggle("Keep playing", ref _keepsPlaying);
        DrawAvailable(BoostType.KeepPlayingToken);
        Gui.Number("New target score", ref _newTarget, 50);
        Gui.Choice("Boost", ref _tokenBoost, BoostTypes, 110);
        Gui.Number("Amount", ref _tokenAmount, 50);
        // The colour reflects only whether a token can be used, not the target score, boost or
        // amount entered above.
        Gui.Label("● can be played now", CanUseToken() ? Gui.Green : Gui.Red);
    }

    /// <summary>Whether the player can continue the match with a token now.</summary>
    private bool CanUseToken()
    {
        // Built only for the check. The change of -1 stands for spending one token.
        var move = new Move(MoveType.KeepPlaying, new KeepPlayingMoveData
        {
            PlayerId = CurrentPlayer,
            KeepPlaying = true,
            KeepPlayingTokenData = new() { PlayerId = CurrentPlayer, InventoryType = BoostType.KeepPlayingToken, InventoryChangeAmount = -1 },
        });
        return InputController.CanSubmitMove(move);
    }

    private void DrawAvailable(string item)
    {
        // Missing parameters or a missing inventory count as 0, which is shown in red.
        var count = Parameters?.GetInventory(CurrentPlayer)?.CountOf(item) ?? 0;
        Gui.Label($"Available: {count}", count < 1 ? Gui.Red : Gui.Green);
    }

    /// <summary>Returns null if the selected boost can't be used on the slot.</summary>
    private Move? CreateBoostMove(int slot)
    {
        // Read once, so that the null check and the call below use the same object.
        var parameters = Parameters;
        if (parameters == null) return null;
        var data = BoostMoves.Create(_boost, CurrentPlayer, slot, parameters);
        return data == null ? null : new Move(MoveType.Boost, data);
    }

    /// <summary>Lists the pits, in green where the move is possible now and in red elsewhere.</summary>
    private void DrawSlots(Func<int, Move?> createMove)
    {
        DrawRow(BoardRows.OpponentPits);
        DrawRow(BoardRows.PlayerPits);

        void DrawRow(int[] pits)
        {
            foreach (var pit in pits)
            {
                // Keeps the row on one line. The first pit is left out, so that each row starts on
                // a new line.
                if (pit != pits[0]) ImGui.SameLine(0, 12);
                var move = createMove(pit);
                // A null move means that the boost can't be used on this pit, so the controller
                // isn't asked.
                var isPossible = move != null && InputController.CanSubmitMove(move);
                Gui.Label($"●{pit}", isPossible ? Gui.Green : Gui.Red);
            }
        }
    }

    private void Submit()
    {
        switch (_moveType)
        {
            // Both types send just a slot. The boost itself was announced earlier by PickBoost, so
            // only its target is still needed.
            case MoveType.Sow or MoveType.Boost:
                SignalService.Emit(new SlotIndexSignal
                {
                    SourceView = Source,
                    SlotIndex = _moveType == MoveType.Sow ? _slot : _targetSlot,
                    PlayerId = CurrentPlayer,
                });
                _status = "Slot index signal emitted";
                break;
            case MoveType.Inventory:
                SignalService.Emit(new AddInventorySignal
                {
                    SourceView = Source,
                    InventoryItem = _item,
                    Amount = _itemChange,
                    PlayerId = CurrentPlayer,
                });
                _status = "Add inventory signal emitted";
                break;
            case MoveType.KeepPlaying:
                // Carries no player ID, so the selected side affects only the token count and the
                // check shown in the panel.
                SignalService.Emit(new KeepPlayingSignal
                {
                    SourceView = Source, KeepPlaying = _keepsPlaying, NewTargetScore = _newTarget, KeepPlayingBoostType = _tokenBoost,
                    KeepPlayingBoostAmount = _tokenAmount,
                });
                _status = "Keep Playing signal emitted";
                break;
        }
        // The status says that a signal was emitted, not that the match accepted the move.
        Log.Info($"[MoveSimulatorUI] {_status} for {_moveType}");
    }
}
