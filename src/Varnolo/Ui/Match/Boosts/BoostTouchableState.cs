namespace Varnolo.Ui.Match.Boosts;

/// <summary>How a boost button looks.</summary>
/// <param name="IsActive">Whether it has its full colours.</param>
/// <param name="IsChosen">Whether it glows and has an icon to deselect it.</param>
/// <param name="IsForSale">Whether it has an icon to buy more.</param>
internal sealed record BoostTouchableState(bool IsActive = false, bool IsChosen = false, bool IsForSale = false)
{
    public static readonly BoostTouchableState AvailableState = new(IsActive: true);
    public static readonly BoostTouchableState SelectedState = new(IsActive: true, IsChosen: true);
    public static readonly BoostTouchableState OutOfStockState = new(IsForSale: true);

    // These boosts can't be used for different reasons, but all look the same.
    public static readonly BoostTouchableState UnavailableState = new(), OtherBoostSelectedState = new(), DepletedState = new();

    /// <summary>Returns the first state that applies to one of the player's own boosts.</summary>
    public static BoostTouchableState Of(BoostStateData boost)
    {
        if (boost.IsSelected) return SelectedState;
        if (boost.IsOtherBoostSelected) return OtherBoostSelectedState;
        if (boost.IsAvailable) return AvailableState;
        if (boost.InventoryCount > 0) return UnavailableState;
        return boost.IsOnePerGameBoost ? DepletedState : OutOfStockState;
    }

    /// <summary>Returns the state of one of the opponent's boosts, which the player can neither select nor buy.</summary>
    public static BoostTouchableState OfOpponent(BoostStateData boost) =>
        boost is { InventoryCount: > 0, IsPlayerTurn: true } ? AvailableState : UnavailableState;
}
