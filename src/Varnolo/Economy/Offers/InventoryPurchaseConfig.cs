using Stagix;
using Varnolo.Config;

namespace Varnolo.Economy.Offers;

/// <summary>One way to get gems, boosts or lives in a popup that sells them.</summary>
public sealed record InventoryPurchase
{
    public const string ForAd = "ad", ForMoney = "currency", ForGems = "gems";

    public string InventoryType { get; init; } = "";

    /// <summary>"ad", "currency" for money, or "gems".</summary>
    public string PurchaseType { get; init; } = "";
    public string BoostId { get; init; } = "";
    public int InventoryAmount { get; init; }
    public string ImageKey { get; init; } = "";

    /// <summary>"short" for the small card.</summary>
    public string Height { get; init; } = "";
    public bool BestValue { get; init; }
    public bool MostPopular { get; init; }

    /// <summary>In percent.</summary>
    public float DiscountValue { get; init; }

    /// <summary>The price, and the higher one that is struck out; their ratio makes that one in the player's currency.</summary>
    public float CurrencyValue { get; init; }
    public float CurrencyStrikeoutValue { get; init; }
    public int GemsValue { get; init; }
    public string PurchaseSKU { get; init; } = "";

    /// <param name="usual">For a table that names none, or one that this version lacks.</param>
    public Sprite GetPicture(SpriteRepository? sprites, Sprite usual) =>
        ImageKey != "" && sprites?.TryGetSprite(ImageKey, out var picture) == true ? picture : usual;
}

public sealed class InventoryPurchaseConfigState
{
    public List<InventoryPurchase> Boosts { get; init; } = [];
    public List<InventoryPurchase> Gems { get; init; } = [];
    public List<InventoryPurchase> Lives { get; init; } = [];

    /// <summary>The chest that the gems popup shows too.</summary>
    public BundleConfig Bundle { get; init; } = new();
}

public interface IInventoryPurchaseConfigProvider : IRemoteConfigDataProvider<InventoryPurchaseConfigState>;

internal sealed class InventoryPurchaseConfig : RemoteConfig<InventoryPurchaseConfig, InventoryPurchaseConfigState>, IInventoryPurchaseConfigProvider
{
    private InventoryPurchaseConfig() { }

    protected override string DataPath => "Data/InventoryPurchases";
    protected override string RemoteConfigPath => "inventoryPurchases";
}
