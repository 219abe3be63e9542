using System.Globalization;
using Varnolo.Core.Services;
using Varnolo.Economy;
using Varnolo.Economy.Offers;
using Varnolo.Economy.Store;
using Varnolo.LiveOps.Schedule;
using Varnolo.Match.Session;
using Varnolo.Players.Wallets;
using Varnolo.Tracking;
using Varnolo.Tracking.Events;

namespace Varnolo.LiveOps.Offers;

/// <summary>The price texts in an offer's popup. Next to the price, it shows a struck-out higher price, a discount or neither.</summary>
/// <param name="StrikeOutPrice">The price of the same items in the shop.</param>
/// <param name="DiscountPercentage">0 for none.</param>
public readonly record struct OfferViewPriceData(string Price, string StrikeOutPrice, int DiscountPercentage);

/// <summary>A single display of an offer.</summary>
/// <param name="IsFirst">Whether the player has never seen the variant before.</param>
/// <param name="End">The default value if the offer has no end.</param>
public sealed record OfferSession(LiveEventType Type, string VariantID, bool IsFirst, DateTime End)
{
    public bool HasEnd => End != default;
}

/// <summary>
/// Opens and closes the popups of all offers: records the first display, provides the end time and price texts, and sends reports.
/// </summary>
public sealed partial class OfferSessions() : BaseService(autoInitialize: false)
{
    [Injected] private partial ISchedulingService Scheduling { get; }
    [Injected] private partial ICoolDownTimerProvider CoolDownTimers { get; }
    [Injected] private partial ILiveEventDataProvider FirstDisplays { get; }
    [Injected] private partial ILiveEventPopUpManager PopUps { get; }
    [Injected] private partial IIAPService Store { get; }
    [Injected] private partial ITrackingManager TrackingManager { get; }
    [Injected] private partial EconomyReports Reports { get; }

    /// <summary>Starts displaying an offer. Returns null if another type of event is on screen.</summary>
    public OfferSession? Open(LiveEventType type)
    {
        var current = PopUps.CurrentLiveEvent;
        if (current.LiveEventType != type || current.VariantID == null) return null;
        return Open(current, current.VariantID);
    }

    internal OfferSession Open(LiveEventEndDate current, string variant)
    {
        var isFirst = !FirstDisplays.HasLiveEventEverDisplayed(variant);
        if (isFirst) FirstDisplays.SetLiveEventFirstDisplay(current);
        // Some offers only start running when first shown, so their end isn't known before this point.
        var end = current.HasEnd ? current.EndDateTime : Scheduling.GetEnd(variant);
        return new(current.LiveEventType, variant, isFirst, end);
    }

    /// <summary>Ends the display of an offer, even if another one has been shown since.</summary>
    public void Close(OfferSession session)
    {
        CoolDownTimers.UpdateCoolDown(session.Type, session.VariantID);
        if (session.IsFirst) PopUps.OnFirstTimeDisplayed?.Invoke(session.Type, session.VariantID, session.End);
    }

    public OfferViewPriceData GetPrices(PriceData price)
    {
        var localPrice = Store.GetLocalizedPriceString(price.Sku);
        if (!price.HasStrikeOutPrice) return new(localPrice, StrikeOutPrice: "", DiscountPercentage: Math.Max(0, price.PercentageDiscount));
        // The table's prices are in dollars. In the player's currency, the struck-out price is higher by the same factor.
        var strikeOutPrice = Store.GetIncreasedPriceFor(price.Sku, lower: (decimal)price.DisplayPrice, higher: (decimal)price.StrikeOutPrice);
        return new(localPrice, strikeOutPrice, DiscountPercentage: 0);
    }

    /// <summary>Reports that an offer for money is shown.</summary>
    public void ReportShown(OfferSession session, PriceData price, IEnumerable<StoreBundleItem> items)
    {
        var rewards = string.Join(", ", items.Select(static item => item.ToString()));
        ReportShown(session, currency: "IAP", pricePoint: price.Sku, rewards, productId: price.Sku);
    }

    /// <summary>Reports that an offer for watching an advert is shown.</summary>
    public void ReportShown(OfferSession session, InfiniteLivesOfferData offer)
    {
        // Analyses call the first display a click.
        if (session.IsFirst) TrackingManager.LogInfiniteLivesEventClick();
        var minutes = offer.InfiniteLivesDurationMinutes.ToString(CultureInfo.InvariantCulture);
        ReportShown(session, currency: "ads", pricePoint: "from watching ads", rewards: $"Infinite lives for {minutes}", productId: "");
    }

    /// <summary>Reports the items of a purchase: each currency separately, everything else by name.</summary>
    /// <param name="source">The popup's name in reports.</param>
    public void LogPurchasedItems(RewardData rewardData, string source, string rewardType)
    {
        var otherItemIds = new List<string>();
        foreach (var item in rewardData.RewardItems)
        {
            if (item.RewardItemType == RewardItemType.Gem) Reports.GemsEarned(EconomyTrackingConstants.IapPrefix + source, item.Amount);
            else if (item.RewardItemType == RewardItemType.Coin) Reports.CoinsEarned(EconomyTrackingConstants.IapPrefix + source, item.Amount);
            else otherItemIds.Add(item.Id);
        }
        TrackingManager.LogEarnings(source, rewardClass: "iap", classAdditional: string.Join(", ", otherItemIds), rewardType);
    }

    protected override Task OnInitialize() => Task.CompletedTask;

    private void ReportShown(OfferSession session, string currency, string pricePoint, string rewards, string productId) =>
        TrackingManager.LogOfferShown(new()
        {
            Name = session.VariantID,
            AccessPoint = "saga_map",
            // The two names are swapped, and must stay so because analyses rely on them.
            UnlockCondition = session.IsFirst ? "PlayerPressedAccessPoint" : "FirstTimeUnlocked",
            Currency = currency,
            PricePoint = pricePoint,
            Rewards = rewards,
            ProductId = productId,
            IsForced = session.IsFirst,
        });
}
