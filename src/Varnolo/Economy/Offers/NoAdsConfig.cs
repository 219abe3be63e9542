using Varnolo.Config;

namespace Varnolo.Economy.Offers;

/// <summary>An offer that removes interstitial adverts for a number of days, and the items sold with it.</summary>
public sealed record NoAdsOfferData : ILiveEventVariantData
{
    public string VariantID { get; init; } = "";
    public int Priority { get; init; }
    public int MinLevel { get; init; }
    public int MaxLevel { get; init; }

    /// <summary>A condition, not a limit: if 1 or more, the offer is only for players who have seen adverts and haven't paid to remove them.</summary>
    public int FulfillLimit { get; init; }
    public int NoAdsDurationDays { get; init; }
    public NoAdsPopUpViewData NoAdsPopUpViewData { get; init; } = new();
    public List<StoreBundleItem> OfferItemsData { get; init; } = [];
    public PriceData PriceData { get; init; } = new();
    public NoAdsStoreData NoAdsStoreData { get; init; } = new();
}

/// <summary>The price of an offer.</summary>
public sealed record PriceData
{
    /// <summary>The price and the higher, struck-out one, in US dollars.</summary>
    public float DisplayPrice { get; init; }
    public float StrikeOutPrice { get; init; }

    /// <summary>The discount to show, or −1 to show a struck-out price instead.</summary>
    public int PercentageDiscount { get; init; }
    public bool HasStrikeOutPrice => PercentageDiscount == -1;
    public string Sku { get; init; } = "";
}

/// <summary>
/// The popup's texts. Each is the id of a translated phrase, which can include the number of days, or literal text in which "&amp;" stands for that number.
/// </summary>
public sealed record NoAdsPopUpViewData : ILiveEventTitleDisplayData
{
    public string Title { get; init; } = "";
    public string SubTitle { get; init; } = "";
    public string DurationText { get; init; } = "";
    public string PurchaseText { get; init; } = "";
    public string PopUpWarningMessage { get; init; } = "";
    public string OfferBackGroundColor { get; init; } = "";
}

public sealed record NoAdsStoreData
{
    public string Title { get; init; } = "";
    public bool IncludeSaleBanner { get; init; }
    public string OfferBackGroundColor { get; init; } = "";

    /// <summary>The tooltip's text, in which "&amp;" stands for the number of days.</summary>
    public string TooltipMessage { get; init; } = "";
}

public sealed class NoAdsCollectionConfigData
{
    public List<NoAdsOfferData> NoAdsOfferData { get; init; } = [];
}

public interface INoAdsConfigProvider : IRemoteConfigDataProvider<NoAdsCollectionConfigData>, ILiveEventConfigProvider
{
    bool GetNoAdsOfferData(string id, out NoAdsOfferData offer);
}

internal sealed class NoAdsConfigProvider : VariantConfig<NoAdsConfigProvider, NoAdsCollectionConfigData, NoAdsOfferData>, INoAdsConfigProvider
{
    private NoAdsConfigProvider() { }

    protected override string DataPath => "Data/NoAds";
    protected override string RemoteConfigPath => "noAds";
    protected override IReadOnlyList<NoAdsOfferData> Variants => Data.NoAdsOfferData;

    public bool GetNoAdsOfferData(string id, out NoAdsOfferData offer) => TryGetVariant(id, out offer);
}
