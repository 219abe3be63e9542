namespace Varnolo.Tracking;

/// <summary>An offer that was shown to the player, as it appears in reports.</summary>
public sealed record OfferReport
{
    public required string? Name { get; init; }

    /// <summary>Where in the game it was shown.</summary>
    public required string? AccessPoint { get; init; }

    /// <summary>Why it was shown, or the level from which the player can buy it.</summary>
    public required string? UnlockCondition { get; init; }

    /// <summary>How the player can pay: with money ("IAP"), an advert ("ads"), or the id of a currency.</summary>
    public required string? Currency { get; init; }

    /// <summary>The price, or the id of the product that has this price.</summary>
    public required string? PricePoint { get; init; }

    public required string? Rewards { get; init; }

    /// <summary>The product's id in the store. Empty if the offer isn't sold for money.</summary>
    public required string? ProductId { get; init; }

    public bool IsForced { get; init; }
}
