using Varnolo.Config;
using Varnolo.Economy.Offers;

namespace Varnolo.LiveOps.Offers;

/// <summary>A limited-time bundle sold for real money.</summary>
public sealed record StarterPackOfferData : ILiveEventVariantData
{
    public string VariantID { get; init; } = "";
    public int Priority { get; init; }
    public int MinLevel { get; init; }
    public int MaxLevel { get; init; }

    /// <summary>How many times a player can buy the bundle. Unlimited if below 1.</summary>
    public int FulfillLimit { get; init; }
    public StarterPackData StarterPackData { get; init; } = new();
    public List<StoreBundleItem> OfferItemsData { get; init; } = [];
    public PriceData PriceData { get; init; } = new();
}

/// <summary>The texts of the popup: ids of phrases, or literal texts from a remote table.</summary>
public sealed record StarterPackData : ILiveEventTitleDisplayData
{
    public string Title { get; init; } = "";
    public string SubTitle { get; init; } = "";
    public string OfferBackGroundColor { get; init; } = "";
}

public sealed class StarterPackCollectionConfigData
{
    public List<StarterPackOfferData> StarterPackOffers { get; init; } = [];
}

public interface IStarterPackConfigProvider : IRemoteConfigDataProvider<StarterPackCollectionConfigData>, ILiveEventConfigProvider
{
    bool GetStarterPackOfferData(string? id, out StarterPackOfferData offer);
}

internal sealed class StarterPackConfig : VariantConfig<StarterPackConfig, StarterPackCollectionConfigData, StarterPackOfferData>, IStarterPackConfigProvider
{
    private StarterPackConfig() { }

    protected override string DataPath => "Data/StarterPack";
    protected override string RemoteConfigPath => "starterPack";
    protected override IReadOnlyList<StarterPackOfferData> Variants => Data.StarterPackOffers;

    public bool GetStarterPackOfferData(string? id, out StarterPackOfferData offer) => TryGetVariant(id, out offer);
}
