using Varnolo.Config;

namespace Varnolo.Economy.Offers;

/// <summary>Days without adverts between matches, and what comes with them.</summary>
public sealed record NoAdsOfferData
{
    /// <summary>Also the offer's name in reports.</summary>
    public string VariantID { get; init; } = "";

    /// <summary>Of several that could run the smallest does.</summary>
    public int Priority { get; init; }

    /// <summary>The next levels of the players who see it.</summary>
    public int MinLevel { get; init; }
    public int MaxLevel { get; init; }

    /// <summary>From 1 on it is only for who has seen an advert and has not bought himself free.</summary>
    public int FulfillLimit { get; init; }
    public int NoAdsDurationDays { get; init; }
    public List<StoreBundleItem> OfferItemsData { get; init; } = [];
    public PriceData PriceData { get; init; } = new();
    public NoAdsStoreData NoAdsStoreData { get; init; } = new();
}

/// <summary>What an offer costs.</summary>
public sealed record PriceData
{
    /// <summary>The price, and the higher one that is struck out, in US dollars.</summary>
    public float DisplayPrice { get; init; }
    public float StrikeOutPrice { get; init; }

    /// <summary>-1 to strike out a price instead.</summary>
    public int PercentageDiscount { get; init; }
    public string Sku { get; init; } = "";
}

public sealed record NoAdsStoreData
{
    /// <summary>An "&amp;" stands for the days.</summary>
    public string TooltipMessage { get; init; } = "";
}

public sealed class NoAdsCollectionConfigData
{
    public List<NoAdsOfferData> NoAdsOfferData { get; init; } = [];
}

public interface INoAdsConfigProvider : IRemoteConfigDataProvider<NoAdsCollectionConfigData>
{
    bool GetNoAdsOfferData(string id, out NoAdsOfferData offer);
}

public sealed class NoAdsConfigProvider : RemoteConfig<NoAdsConfigProvider, NoAdsCollectionConfigData>, INoAdsConfigProvider
{
    private static readonly NoAdsOfferData Nothing = new();

    private NoAdsConfigProvider() { }

    protected override string DataPath => "Data/NoAds";
    protected override string RemoteConfigPath => "noAds";

    public bool GetNoAdsOfferData(string id, out NoAdsOfferData offer) => (offer = Data.NoAdsOfferData.Find(other => other.VariantID == id) ?? Nothing) != Nothing;
}
