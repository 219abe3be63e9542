using Stagix;
using Varnolo.Config;

namespace Varnolo.Economy.Offers;

/// <summary>One of the options to get gems, boosts or lives in a popup.</summary>
public sealed record InventoryPurchase : IValidatedConfigData
{
    public const string ForAd = "ad", ForMoney = "currency", ForGems = "gems";

    public string InventoryType { get; init; } = "";

    /// <summary>How the player pays: <see cref="ForAd"/>, <see cref="ForMoney"/> or <see cref="ForGems"/>.</summary>
    public string PurchaseType { get; init; } = "";
    public string BoostId { get; init; } = "";
    public int InventoryAmount { get; init; }
    public string ImageKey { get; init; } = "";

    /// <summary>The size of the card: "short" for a small one.</summary>
    public string Height { get; init; } = "";
    public bool BestValue { get; init; }
    public bool MostPopular { get; init; }

    /// <summary>The discount in percent.</summary>
    public float DiscountValue { get; init; }

    /// <summary>The price and the higher, struck-out one. Their ratio determines the struck-out price in the player's currency.</summary>
    public float CurrencyValue { get; init; }
    public float CurrencyStrikeoutValue { get; init; }
    public int GemsValue { get; init; }

    /// <summary>The store's ID of the product, for options that cost money.</summary>
    public string PurchaseSKU { get; init; } = "";

    public bool ValidateData() => InventoryAmount > 0 && (PurchaseType != ForGems || GemsValue > 0);

    /// <param name="fallback">The picture to use if the table doesn't specify one or this version doesn't contain it.</param>
    public Sprite GetPicture(SpriteRepository? sprites, Sprite fallback) =>
        ImageKey != "" && sprites?.TryGetSprite(ImageKey, out var picture) == true ? picture : fallback;
}

public sealed class InventoryPurchaseConfigState
{
    public List<InventoryPurchase> Boosts { get; init; } = [];
    public List<InventoryPurchase> Gems { get; init; } = [];
    public List<InventoryPurchase> Lives { get; init; } = [];

    /// <summary>The chest that the gems popup offers alongside the gem packs, if any.</summary>
    public BundleConfig? Bundle { get; init; } = new();
}

public interface IInventoryPurchaseConfigProvider : IRemoteConfigDataProvider<InventoryPurchaseConfigState>;

internal sealed class InventoryPurchaseConfig : RemoteConfig<InventoryPurchaseConfig, InventoryPurchaseConfigState>, IInventoryPurchaseConfigProvider
{
    private InventoryPurchaseConfig() { }

    protected override string DataPath => "Data/InventoryPurchases";
    protected override string RemoteConfigPath => "inventoryPurchases";
}
