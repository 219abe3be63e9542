namespace Varnolo.Tracking;

/// <summary>A purchase for money, as it appears in reports.</summary>
public sealed record PurchaseReport
{
    /// <summary>The ISO code of the currency in which the player pays.</summary>
    public required string? Currency { get; init; }

    /// <summary>In the player's currency.</summary>
    public required double Price { get; init; }

    /// <summary>The price in US dollars, or 0 if the purchase failed.</summary>
    public required double UsdPrice { get; init; }

    /// <summary>Where in the game the player bought it.</summary>
    public required string? Source { get; init; }

    public required string? ProductId { get; init; }
    public required string? ProductName { get; init; }
}
