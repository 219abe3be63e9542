namespace Varnolo.Ui.Match.Boosts;

/// <summary>How a boost button looks.</summary>
/// <param name="IsActive">In full colours.</param>
/// <param name="IsChosen">It glows and shows how to put it down again.</param>
/// <param name="IsForSale">It offers more of its kind.</param>
internal sealed record BoostTouchableState(bool IsActive = false, bool IsChosen = false, bool IsForSale = false)
{
    public static readonly BoostTouchableState AvailableState = new(IsActive: true);
    public static readonly BoostTouchableState UnavailableState = new();
    public static readonly BoostTouchableState SelectedState = new(IsActive: true, IsChosen: true);
    public static readonly BoostTouchableState OtherBoostSelectedState = new();
    public static readonly BoostTouchableState OutOfStockState = new(IsForSale: true);
    public static readonly BoostTouchableState DepletedState = new();

    /// <summary>The first that fits, from the player's own boost.</summary>
    public static BoostTouchableState Of(BoostStateData boost) =>
        boost.IsSelected ? SelectedState
        : boost.IsOtherBoostSelected ? OtherBoostSelectedState
        : boost.IsAvailable ? AvailableState
        : boost.InventoryCount > 0 ? UnavailableState
        : boost.IsOnePerGameBoost ? DepletedState
        : OutOfStockState;
}
