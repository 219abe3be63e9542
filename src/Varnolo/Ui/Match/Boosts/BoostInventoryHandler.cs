using Varnolo.Match.Engine;

namespace Varnolo.Ui.Match.Boosts;

/// <summary>Tracks how many boosts of each kind one player has left in the current match, and updates the buttons.</summary>
internal sealed class BoostInventoryHandler(IReadOnlyList<BoostTouchable> boostTouchables)
{
    private readonly Dictionary<string, BoostStateData> _boostStates = boostTouchables.ToDictionary(
        static button => button.Kind.Id, static button => button.StateData);
    private string? _representedPlayerId;
    private bool _isPlayerTurn;

    /// <summary>Raised with the ID and the new count of a boost.</summary>
    public event Action<string, int>? InventoryChanged;

    internal IReadOnlyList<BoostTouchable> Buttons => boostTouchables;

    public void UpdatePlayerId(string? playerId) => _representedPlayerId = playerId;

    public BoostStateData GetBoostState(string boostId) =>
        _boostStates.TryGetValue(boostId, out var state) ? state : throw new ArgumentException($"Unknown boost type: {boostId}");

    public BoostTouchable? GetBoostTouchable(string boostId) => boostTouchables.FirstOrDefault(button => button.Kind.Id == boostId);

    /// <summary>Updates whether it is the player's turn, and how many boosts they have left.</summary>
    /// <param name="items">The boost counts in the match data.</param>
    public void HandleMove(ProcessedMove processedMove, IReadOnlyList<MatchInventoryItem>? items)
    {
        var move = processedMove.MovePlayed.MoveData;
        // While stones are moving, neither player has the turn.
        _isPlayerTurn = move switch
        {
            IPlayerToMove next => next.TurnPlayerId == _representedPlayerId,
            InventoryChangeMoveData => _isPlayerTurn,
            _ => false,
        };
        if (move is StartTurnMoveData or KeepPlayingMoveData or InventoryChangeMoveData) UpdateInventoryCounts(items);
        else if (move is BoostMoveData { BoostType: { } boostId } && move.PlayerId == _representedPlayerId) CountUse(boostId);
    }

    /// <summary>Subtracts a used boost. Doesn't take the new count from the match data, which may already have those for the next round.</summary>
    private void CountUse(string boostId)
    {
        if (_boostStates.TryGetValue(boostId, out var state)) SetInventoryCount(boostId, Math.Max(0, state.InventoryCount - 1));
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
            if (item.Id != null && _boostStates.ContainsKey(item.Id)) SetInventoryCount(item.Id, item.Count);
    }

    public void SetInventoryCount(string boostId, int count)
    {
        if (count < 0) throw new ArgumentException($"Inventory count cannot be negative: {boostId} = {count}");
        var state = GetBoostState(boostId);
        if (state.InventoryCount == count) return;
        _boostStates[boostId] = state with { InventoryCount = count };
        InventoryChanged?.Invoke(boostId, count);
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
