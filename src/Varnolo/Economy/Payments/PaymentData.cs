using Varnolo.Players.Wallets;

namespace Varnolo.Economy.Payments;

/// <summary>The price of a purchase, either in a currency from the wallet or in real money.</summary>
public interface IPaymentData
{
    /// <summary>"Wallet" or "IAP". This value is saved.</summary>
    string Type { get; }

    /// <summary>The id of the currency, or of the store's product.</summary>
    string Id { get; }

    int Amount { get; }
}

/// <param name="Id">One of the currencies in <see cref="WalletConst"/>.</param>
public readonly record struct WalletPaymentData(string Id, int Amount) : IPaymentData
{
    public const string TypeName = "Wallet";

    public WalletPaymentData(WalletItem price) : this(price.Id, price.Amount) { }

    public string Type => TypeName;

    public static WalletPaymentData Gems(int amount) => new(WalletConst.GemID, amount);

    public static WalletPaymentData Coins(int amount) => new(WalletConst.CoinID, amount);
}

public sealed record StagixIAPPaymentData(string Id, IAPData? IAPData, int Amount = 0) : IPaymentData
{
    public const string TypeName = "IAP";

    public string Type => TypeName;

    /// <summary>The offer's name in the report that its purchase has started. Null if that report names the purchase's source instead.</summary>
    public string? OfferName { get; init; }
}

/// <summary>The details of a store purchase, as they were when it was started.</summary>
/// <param name="ProductType">One of <see cref="Payments.ProductType"/>.</param>
/// <param name="ProductSubType">The offer or its variant.</param>
/// <param name="ProductId">The store's id of the product.</param>
/// <param name="Source">Where in the game the player bought it.</param>
/// <param name="Sku">The same as <paramref name="ProductId"/>. Purchases are saved with both.</param>
/// <param name="Price">In the player's currency, <paramref name="CurrencyCode"/>.</param>
public sealed record IAPData(
    string ProductType, string ProductSubType, string ProductId, string Source, string Sku, decimal Price, decimal UsdPrice, string CurrencyCode);

/// <summary>The types of products that are sold for money.</summary>
public static class ProductType
{
    public const string StarterPackOffer = "StarterPackOffer";
    public const string InterstitialAdsBlocker = "InterstitialAdsBlocker";
    public const string GemBundle = "GemBundle";
    public const string BoosterPack = "BoosterPack";
    public const string PiggyBank = "PiggyBank";
    public const string OutOfLivesPack = "OutOfLivesPack";
    public const string BundleOffer = "BundleOffer";
    public const string None = "None";
}
