using Varnolo.Match.Engine;

namespace Varnolo.Ui.Match.Boosts;

/// <summary>Tracks how many boosts of each kind one player has left in the current match, and updates the buttons.</summary>
internal sealed class BoostInventoryHandler(IReadOnlyList<BoostTouchable> boostTouchables)
{
    private readonly Dictionary<string, BoostStateData> _boostStates = boostTouchables.ToDictionary(
        static button => button.Kind.Id, static button => button.StateData);
    private string? _representedPlayerId;
    private bool _isPlayerTurn;

    public event Action<string, int>? InventoryChanged;

    public void UpdatePlayerId(string? playerId) => _representedPlayerId = playerId;

    public int GetInventoryCount(string boostId) => GetBoostState(boostId).InventoryCount;

    public BoostStateData GetBoostState(string boostId) =>
        _boostStates.TryGetValue(boostId, out var state) ? state : throw new ArgumentException($"Unknown boost type: {boostId}");

    public BoostTouchable? GetBoostTouchable(string boostId) => boostTouchables.FirstOrDefault(button => button.Kind.Id == boostId);

    public IReadOnlyList<BoostTouchable> GetAllBoostTouchables() => boostTouchables;

    /// <summary>Updates whether it is the player's turn, and how many boosts they have left.</summary>
    /// <param name="items">The boost counts in the match data. As soon as a round is decided, these are already the counts for the next round.</param>
    public void HandleMove(ProcessedMove processedMove, IReadOnlyList<MatchInventoryItem>? items)
    {
        var move = processedMove.MovePlayed.MoveData;
        // While stones are moving, it's nobody's turn.
        _isPlayerTurn = move switch
        {
            StartTurnMoveData turn => turn.TurnPlayerId == _representedPlayerId,
            ContinueMoveData turn => turn.TurnPlayerId == _representedPlayerId,
            ExtraMoveData turn => turn.TurnPlayerId == _representedPlayerId,
            InventoryChangeMoveData => _isPlayerTurn,
            _ => false,
        };
        if (move is StartTurnMoveData or KeepPlayingMoveData or InventoryChangeMoveData) UpdateInventoryCounts(items);
        // If this boost has decided the round, the match data already has the counts for the next one. So subtract the boost here.
        else if (move is BoostMoveData { BoostType: { } boostId } && move.PlayerId == _representedPlayerId) CountUse(boostId);
    }

    private void CountUse(string boostId)
    {
        if (!_boostStates.TryGetValue(boostId, out var state)) return;
        var remaining = new MatchInventoryItem { Id = boostId, Count = Math.Max(0, state.InventoryCount - 1) };
        UpdateInventoryCounts([remaining]);
    }

    /// <summary>Hides boosts that the player hasn't brought to the match. Boosts that run out later stay visible.</summary>
    public void InitializeInventory(MatchParameters parameters)
    {
        var inventory = parameters.GetInventory(_representedPlayerId);
        foreach (var button in boostTouchables)
        {
            var state = GetBoostState(button.Kind.Id);
            _boostStates[button.Kind.Id] = state with { InventoryCount = 0, IsOnePerGameBoost = button.Kind.IsPerk || parameters.IsDuel };
            button.SetBoostCost(BoostMoves.GetCost(button.Kind.Id, parameters));
            button.Node.Active = inventory?.Find(button.Kind.Id) != null;
        }
        UpdateInventoryCounts(inventory?.Items);
    }

    /// <summary>Copies the counts from the match. Items without a button are ignored.</summary>
    public void UpdateInventoryCounts(IReadOnlyList<MatchInventoryItem>? items)
    {
        foreach (var item in items ?? [])
        {
            if (item.Id == null || !_boostStates.TryGetValue(item.Id, out var state) || state.InventoryCount == item.Count) continue;
            SetInventoryCount(item.Id, item.Count);
            InventoryChanged?.Invoke(item.Id, item.Count);
        }
    }

    /// <summary>Sets the count of one boost, without raising <see cref="InventoryChanged"/>.</summary>
    public void SetInventoryCount(string boostId, int count)
    {
        if (count < 0) throw new ArgumentException($"Inventory count cannot be negative: {boostId} = {count}");
        _boostStates[boostId] = GetBoostState(boostId) with { InventoryCount = count };
    }

    /// <summary>Updates which boosts can be used now.</summary>
    public void UpdateBoostPlayability(Func<string, bool> canPlay)
    {
        foreach (var button in boostTouchables)
        {
            var id = button.Kind.Id;
            var state = _boostStates[id];
            var isPlayable = _isPlayerTurn && state.InventoryCount > 0 && canPlay(id);
            _boostStates[id] = state with { IsPlayerTurn = _isPlayerTurn, IsPlayable = isPlayable };
        }
    }

    /// <summary>Updates what the buttons show.</summary>
    /// <param name="selectedBoost">The ID of the selected boost, or null.</param>
    public void UpdateTouchables(string? selectedBoost)
    {
        foreach (var button in boostTouchables)
        {
            var id = button.Kind.Id;
            var state = _boostStates[id] with
            {
                IsSelected = id == selectedBoost,
                IsOtherBoostSelected = selectedBoost != null && id != selectedBoost,
            };
            _boostStates[id] = state;
            button.SetState(state);
        }
    }
}
