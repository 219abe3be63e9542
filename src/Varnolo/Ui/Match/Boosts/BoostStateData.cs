namespace Varnolo.Ui.Match.Boosts;

/// <summary>What a boost button shows: a new one after every change.</summary>
public sealed record BoostStateData(string BoostId)
{
    /// <summary>How many the player has left.</summary>
    public int InventoryCount { get; init; }

    /// <summary>There is a pit on which it could be used now.</summary>
    public bool IsPlayable { get; init; }

    /// <summary>It is the turn of the player whose boost it is.</summary>
    public bool IsPlayerTurn { get; init; }
    public bool IsSelected { get; init; }
    public bool IsOtherBoostSelected { get; init; }

    /// <summary>It comes with the match and cannot be bought.</summary>
    public bool IsOnePerGameBoost { get; init; }

    public bool IsAvailable => InventoryCount > 0 && IsPlayable && IsPlayerTurn && !IsOtherBoostSelected;

    public bool IsOutOfStock => InventoryCount < 1 && !IsOnePerGameBoost;
}
