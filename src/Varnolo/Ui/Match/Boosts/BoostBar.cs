using Stagix;
using Varnolo.Core.Services;
using Varnolo.Economy.Offers;
using Varnolo.Match.Engine;
using Varnolo.Match.Session;
using Varnolo.Tutorial;
using Varnolo.Ui.Navigation;
using Varnolo.Ui.Parts;
using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Match.Boosts;

/// <summary>
/// The boosts of one side of the match. It shows which of them can be used and which one is selected. The board owns the selection and makes all moves.
/// </summary>
/// <param name="isLocalPlayer">
/// Whether these are the player's own boosts. The opponent's boosts are only animated when they are used, and say whose they are when they are tapped.
/// </param>
internal sealed partial class BoostBar(IReadOnlyList<BoostTouchable> boostTouchables, bool isLocalPlayer)
    : StageletServiceReceiver, IMoveListener, IMoveSubmitter, IRoundPhaseChangeListener
{
    private readonly BoostInventoryHandler _inventoryHandler = new(boostTouchables);

    [Injected] private partial IBoardGameService BoardGameService { get; }
    [Injected] private partial ISignalService SignalService { get; }
    [Injected] private partial UIService UIService { get; }
    [Injected] private partial BoosterPurchaseService BoosterPurchaseService { get; }
    [Injected] private partial ITutorialUIElementRegistry TutorialUIRegistry { get; }

    private BoostTouchHandler? _touchHandler;

    /// <summary>The rules engine that plays the current match. Null before the first one.</summary>
    private IVarnoloCoreService? _coreService;

    /// <summary>The player whose boosts these are. Null before the first match.</summary>
    private string? _representedPlayerId;

    public string MoveListenerType => MoveType.All;

    public bool IsBusy => false;

    private MatchParameters? Parameters => _coreService?.LastGameMatchData?.MatchParameters;

    /// <summary>The boost that the player has selected. Opponents use theirs at once, without selecting them.</summary>
    private string? SelectedBoost => isLocalPlayer ? BoardGameService.SelectedBoost : null;

    /// <summary>Subscribes to the events of all matches. <see cref="RegisterWithMatch"/> adds those of the current one.</summary>
    public void Init()
    {
        RegisterServiceReceiver();
        BoardGameService.RegisterMoveListener(this);
        BoardGameService.SelectedBoostChanged += OnSelectedBoostChanged;
        BoardGameService.OnBoostAboutToBeUsed += OnAIBoostAboutToBeUsed;
        Own(new Subscription(Unsubscribe));
        if (!isLocalPlayer)
        {
            foreach (var button in boostTouchables) button.ButtonAction += _ => Explain(button, Phrases.BoostTheirs);
            return;
        }
        _touchHandler = new(SignalService);
        _touchHandler.BoostPurchaseRequested += OfferBoost;
        foreach (var button in boostTouchables) button.ButtonAction += OnBoostTouched;
    }

    private void Unsubscribe()
    {
        BoardGameService.UnregisterMoveListener(this);
        BoardGameService.SelectedBoostChanged -= OnSelectedBoostChanged;
        BoardGameService.OnBoostAboutToBeUsed -= OnAIBoostAboutToBeUsed;
        UnregisterFromMatch();
    }

    public void OnMove(ProcessedMove processedMove)
    {
        if (processedMove.MovePlayed.MoveData is StartMatchMoveData { MatchParameters: var parameters }) BeginMatch(parameters);
        if (_representedPlayerId == null) return;
        _inventoryHandler.HandleMove(processedMove, Parameters?.GetInventory(_representedPlayerId)?.Items);
        RefreshBoostStates();
    }

    public void OnRoundPhaseChange(RoundPhase oldPhase, RoundPhase newPhase)
    {
        if (newPhase == RoundPhase.InTurn) RefreshBoostStates();
    }

    /// <summary>Asks the match whether a move is possible. It only answers registered move submitters, so the bar has to be one.</summary>
    public bool CanSubmitMove(Move move) => _coreService?.CanSubmitMove(move, this) == true;

    public bool TrySubmitMove(Move move, bool forceMove = false) => _coreService?.TrySubmitMove(move, this, forceMove) == true;

    /// <summary>Asks the match which boosts can be used now.</summary>
    public void RefreshBoostStates()
    {
        if (_representedPlayerId == null) return;
        _inventoryHandler.UpdateBoostPlayability(CanPlayBoost);
        _inventoryHandler.UpdateTouchables(SelectedBoost);
    }

    private void BeginMatch(MatchParameters parameters)
    {
        if (_coreService != BoardGameService.VarnoloCoreService) RegisterWithMatch();
        _representedPlayerId = isLocalPlayer ? parameters.PlayerId : parameters.OpponentId;
        _inventoryHandler.UpdatePlayerId(_representedPlayerId);
        _inventoryHandler.InitializeInventory(parameters);
        Node.Active = BoostModifier.Find(parameters)?.IsEnabledFor(_representedPlayerId, parameters) == true;
        if (!isLocalPlayer) return;
        TutorialUIRegistry.ClearBoosts();
        foreach (var button in boostTouchables) TutorialUIRegistry.RegisterBoost(button.Kind.Id, button.Surroundings);
    }

    /// <summary>Registers the bar with the current match instead of the previous one.</summary>
    private void RegisterWithMatch()
    {
        UnregisterFromMatch();
        _coreService = BoardGameService.VarnoloCoreService;
        _coreService?.RegisterMoveSubmitter(this);
        _coreService?.RegisterRoundPhaseChangeListener(this);
    }

    private void UnregisterFromMatch()
    {
        _coreService?.UnregisterMoveSubmitter(this);
        _coreService?.UnregisterRoundPhaseChangeListener(this);
    }

    private bool CanPlayBoost(string boostId)
    {
        if (Parameters is not { } parameters) return false;
        for (var slot = 0; slot < BoardStateData.SlotCount; slot++)
        {
            if (!BoardStateOperations.IsPlayableSlot(slot)) continue;
            var boost = BoostMoves.Create(boostId, _representedPlayerId, slot, parameters);
            if (CanSubmitMove(new Move(MoveType.Boost, boost))) return true;
        }
        return false;
    }

    private void OnSelectedBoostChanged(string? boost) => _inventoryHandler.UpdateTouchables(SelectedBoost);

    private void OnBoostTouched(BoostStateData boost)
    {
        // The board is covered during a pause, so the player couldn't see the effect. Treat the tap like one on the cover: end the pause.
        if (BoardGameService.IsPaused && Parameters?.IsLevel == true)
        {
            BoardGameService.IsPaused = false;
            return;
        }
        var lesson = TutorialStepManager.For(Parameters);
        // Newcomers often tap twice by mistake. While a lesson points at the pit for the boost, a second tap therefore doesn't deselect the boost.
        if (boost.IsSelected && lesson?.ValidateBoostInput(boost.BoostId) == false) return;
        var expectedBoostId = lesson?.CurrentStep?.Highlight?.Data?.BoostId;
        if (!_touchHandler!.HandleBoostTouched(boost, _representedPlayerId, expectedBoostId)) Refuse(boost);
    }

    /// <summary>Shows that a boost can't be used now. If it's the player's turn, explains why.</summary>
    private void Refuse(BoostStateData boost)
    {
        var button = _inventoryHandler.GetBoostTouchable(boost.BoostId)!;
        if (!boost.IsPlayerTurn)
        {
            button.PlayRefusal();
            return;
        }
        if (boost.InventoryCount <= 0)
        {
            button.PlayRefusal();
            Explain(button, Phrases.BoostUsed);
            return;
        }
        var match = _coreService!.LastGameMatchData!;
        var isTooExpensive = MatchOperations.TryGetStoreStoneCount(_representedPlayerId, match) < button.BoostCost;
        button.PlayRefusal(isTooExpensive);
        var isUsedInThisTurn = match.TryGetLastTurn(out var turn) && turn.TurnContainsBoost(boost.BoostId);
        if (isTooExpensive) Explain(button, Phrases.BoostCost(button.BoostCost));
        else if (isUsedInThisTurn) Explain(button, Phrases.BoostOnce);
    }

    private void Explain(BoostTouchable button, CombinedText text) =>
        Notice.Show(Node.Parent!, text, button.Kind.Icon, top: BoardPose.Current.NoticeTop);

    private void OfferBoost(BoostStateData boost)
    {
        // A lesson waits for one particular tap and must not be interrupted by a purchase.
        if (TutorialStepManager.For(Parameters)?.ShouldBlockInput == true) return;
        BoosterPurchaseService.SetBoosterPurchaseSource(boost.BoostId, "GamePlay");
        UIService.ShowPopup(PopupMenu.BoosterPurchasePopup);
    }

    private void OnAIBoostAboutToBeUsed(string? boost, string? playerId)
    {
        if (isLocalPlayer || boost == null || playerId != _representedPlayerId) return;
        if (_inventoryHandler.GetBoostTouchable(boost) is { } button) button.PlayActivatedAnimation();
        else Log.Warning($"[BoostBar] Could not find BoostTouchable for {boost}");
    }
}
