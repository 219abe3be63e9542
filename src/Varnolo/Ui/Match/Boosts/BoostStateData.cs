namespace Varnolo.Ui.Match.Boosts;

/// <summary>What a boost button shows. Every change creates a new instance.</summary>
public sealed record BoostStateData(string BoostId)
{
    /// <summary>How many of these boosts the player has left.</summary>
    public int InventoryCount { get; init; }

    /// <summary>Whether there is a pit on which the boost can be used now.</summary>
    public bool IsPlayable { get; init; }

    /// <summary>Whether it is the turn of the player who owns the boost.</summary>
    public bool IsPlayerTurn { get; init; }
    public bool IsSelected { get; init; }
    public bool IsOtherBoostSelected { get; init; }

    /// <summary>Whether the boost comes with the match and can't be bought.</summary>
    public bool IsOnePerGameBoost { get; init; }

    public bool IsAvailable => InventoryCount > 0 && IsPlayable && IsPlayerTurn && !IsOtherBoostSelected;

    public bool IsOutOfStock => InventoryCount < 1 && !IsOnePerGameBoost;
}
