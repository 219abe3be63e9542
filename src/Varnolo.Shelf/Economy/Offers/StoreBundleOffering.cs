namespace Varnolo.Economy.Offers;

/// <summary>Items that are sold together for a limited time.</summary>
public sealed record StoreBundleOffering : StoreOfferState
{
    public List<StoreBundleItem> Items { get; init; } = [];

    /// <summary>When the offer starts, in ticks. Start and end are both inclusive.</summary>
    public long OfferStartTime { get; init; }
    public long OfferEndTime { get; init; } = long.MaxValue;
    public string StoreCode { get; init; } = "";
    public bool IncludeSaleBanner { get; init; }
    public string OfferMessage { get; init; } = "";

    public bool IsEnabledAtTicks(long ticks) => OfferStartTime <= ticks && ticks <= OfferEndTime;

    /// <summary>Returns the bundle on sale that ends first, or null if there is none.</summary>
    public static StoreBundleOffering? GetBundleToShow(IEnumerable<StoreBundleOffering> bundles, int level, long ticks) =>
        bundles.Where(bundle => bundle.IsEnabledForLevel(level) && bundle.IsEnabledAtTicks(ticks))
            .OrderBy(static bundle => bundle.OfferEndTime)
            .FirstOrDefault();
}
