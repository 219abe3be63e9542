using Varnolo.Config;

namespace Varnolo.LiveOps.Offers;

/// <summary>An offer of infinite lives for a limited time, in return for an advert.</summary>
public sealed record InfiniteLivesOfferData : ILiveEventVariantData
{
    public string VariantID { get; init; } = "";
    public int Priority { get; init; }
    public int MinLevel { get; init; }
    public int MaxLevel { get; init; }

    /// <summary>If 1 or more, the offer is only for players who can lose lives, and only while an advert is available.</summary>
    public int FulfillLimit { get; init; }
    public int InfiniteLivesDurationMinutes { get; init; }
    public InfiniteLivesPopUpViewData InfiniteLivesPopUpViewData { get; init; } = new();

    public TimeSpan Duration => TimeSpan.FromMinutes(InfiniteLivesDurationMinutes);
}

/// <summary>
/// The popup's texts. Each is the id of a translated phrase, which can include the number of minutes, or literal text in which "&amp;" stands for it.
/// </summary>
public sealed record InfiniteLivesPopUpViewData : ILiveEventTitleDisplayData
{
    public string Title { get; init; } = "";
    public string SubTitle { get; init; } = "";
    public string TitleBannerText { get; init; } = "";
    public string DurationText { get; init; } = "";
    public string WatchAdText { get; init; } = "";
    public string BannerText { get; init; } = "";
    public string OfferBackGroundColor { get; init; } = "";
}

public sealed class InfiniteLivesCollectionConfigData
{
    public List<InfiniteLivesOfferData> InfiniteLivesOfferData { get; init; } = [];
}

public interface IInfiniteLivesConfigProvider : IRemoteConfigDataProvider<InfiniteLivesCollectionConfigData>, ILiveEventConfigProvider
{
    bool GetInfiniteLivesOfferData(string? id, out InfiniteLivesOfferData offer);
}

internal sealed class InfiniteLivesConfigProvider
    : VariantConfig<InfiniteLivesConfigProvider, InfiniteLivesCollectionConfigData, InfiniteLivesOfferData>, IInfiniteLivesConfigProvider
{
    private InfiniteLivesConfigProvider() { }

    protected override string DataPath => "Data/InfiniteLives";
    protected override string RemoteConfigPath => "infiniteLives";
    protected override IReadOnlyList<InfiniteLivesOfferData> Variants => Data.InfiniteLivesOfferData;

    public bool GetInfiniteLivesOfferData(string? id, out InfiniteLivesOfferData offer) => TryGetVariant(id, out offer);
}
