using Varnolo.Config;
using Varnolo.Core.Services;
using Varnolo.Core.Utilities;
using Varnolo.Economy.Ads;
using Varnolo.Economy.Payments;
using Varnolo.Economy.Rewards;
using Varnolo.Players;
using Varnolo.Players.Profiles;
using Varnolo.Players.Wallets;

namespace Varnolo.Economy.Spends;

/// <summary>Lets players pay for in-game actions: with currency, by watching adverts, or not at all.</summary>
public interface IInGameSpendService : IService
{
    /// <summary>Raised after each advert that was watched towards a spend.</summary>
    event Action<InGameSpend>? OnAdSpendUpdate;

    /// <summary>Returns the countdown until the spend's next advert is available.</summary>
    PersistentTimeCounter GetCounter(InGameSpend spend);

    int GetRemainingAdsToWatch(InGameSpend spend);

    /// <summary>Pays for an action. If it takes several adverts, each call shows one, and only the last returns success.</summary>
    /// <param name="source">The adverts' placement, one of <see cref="AdManager.PlacementIDs"/>.</param>
    /// <param name="rewards">The items to grant once the price is paid.</param>
    Task<InGameSpendResult> Spend(InGameSpend spend, string source, params IReadOnlyList<RewardItem> rewards);
}

/// <inheritdoc cref="IInGameSpendService"/>
internal sealed partial class InGameSpendService() : BaseService(autoInitialize: true), IInGameSpendService
{
    [Injected] private partial PersistentTimeCounterManager Counters { get; }
    [Injected] private partial PlayerProfileLoader PlayerProfileLoader { get; }
    [Injected] private partial ISaveGame SaveGame { get; }
    [Injected] private partial PrizeService PrizeService { get; }
    [Injected] private partial PurchaseFlow Purchases { get; }
    [Injected] private partial IPendingRewards PendingRewards { get; }
    [Injected] private partial AdManager Ads { get; }
    [Injected] private partial IFeaturesConfigProvider Features { get; }

    private PlayerProfile _player = null!;

    public event Action<InGameSpend>? OnAdSpendUpdate;

    public PersistentTimeCounter GetCounter(InGameSpend spend) => Counters.GetCounter($"Ad {spend.AdTracker}");

    public bool IsOnCooldown(InGameSpend spend) => GetCounter(spend).IsCounting;

    public int GetWatchedAds(InGameSpend spend) => GetAdWatchData(spend)?.WatchedAmount ?? 0;

    public int GetRemainingAdsToWatch(InGameSpend spend)
    {
        // Watched adverts are only counted if it takes several.
        if (spend.AdAmount < 2) return Math.Max(0, spend.AdAmount);
        return spend.AdAmount - GetWatchedAds(spend);
    }

    public async Task<InGameSpendResult> Spend(InGameSpend spend, string source, params IReadOnlyList<RewardItem> rewards)
    {
        await Initialize();
        if (spend.Method == InGameSpendMethod.Currency) return await Pay(spend, rewards);
        var result = spend.Method switch
        {
            InGameSpendMethod.Free => new(spend.Method, Success: true),
            InGameSpendMethod.Ad => await WatchAd(spend, source),
            _ => throw new ArgumentOutOfRangeException(nameof(spend), spend.Method, "Unsupported payment method"),
        };
        if (result.Success && rewards.Count > 0) PendingRewards.Give(key: null, rewards);
        return result;
    }

    protected override async Task OnInitialize() => _player = await PlayerProfileLoader.Initialize();

    private async Task<InGameSpendResult> Pay(InGameSpend spend, IReadOnlyList<RewardItem> rewards)
    {
        var price = new WalletPaymentData(WalletConst.ConvertToWalletConst(spend.CurrencyAmount.Currency!.ID), spend.CurrencyAmount.IntValue);
        var purchase = await Purchases.Buy(price, rewards);
        return purchase.IsComplete
            ? new(spend.Method, Success: true)
            : new(spend.Method, Success: false, InGameSpendFailedReason.InsufficientFund, purchase.FailureReason);
    }

    /// <summary>Lets the player watch one of the adverts that the action costs. Only the last one pays for it.</summary>
    private async Task<InGameSpendResult> WatchAd(InGameSpend spend, string source)
    {
        var outcome = await ShowAd(spend, source);
        if (outcome != AdOutcome.Completed)
        {
            var reason = outcome == AdOutcome.Skipped ? InGameSpendFailedReason.OnAdSkipped : InGameSpendFailedReason.OnAdFailed;
            return new InGameSpendResult(spend.Method, Success: false, reason, reason.ToString());
        }
        var isLast = GetRemainingAdsToWatch(spend) <= 1;
        GivePrizeForAd(spend);
        RegisterAdWatchedData(spend, isLast);
        OnAdSpendUpdate?.Invoke(spend);
        return new InGameSpendResult(spend.Method, Success: isLast);
    }

    /// <summary>Shows an advert, unless it's too soon after the last one. The next one has to wait as well, but only if the player saw this one.</summary>
    private async Task<AdOutcome> ShowAd(InGameSpend spend, string source)
    {
        var cooldown = GetCounter(spend);
        if (cooldown.IsCounting) return AdOutcome.NoneAvailable;
        if (spend.AdCooldownTime > 0) cooldown.StartCounter(spend.AdCooldownTime);
        var outcome = await Ads.Show(source);
        if (!outcome.WasSeen()) cooldown.Stop();
        return outcome;
    }

    /// <summary>Gives the player the extra prize for this advert, if there is one.</summary>
    private void GivePrizeForAd(InGameSpend spend)
    {
        if (spend.PerAdPrizes.Count == 0 || !Features.GetFeatureState("enableClaimAdWatchPrize")) return;
        // If there are more adverts than prizes, start again with the first prize.
        var prizeIndex = GetWatchedAds(spend).Cycle(spend.PerAdPrizes.Count);
        PrizeService.Claim(spend.PerAdPrizes[prizeIndex]);
    }

    /// <summary>Counts the advert. After the last one, the count starts again for the next time.</summary>
    private void RegisterAdWatchedData(InGameSpend spend, bool isLast)
    {
        if (spend.AdAmount < 2) return;
        var watched = GetAdWatchData(spend);
        if (watched == null)
        {
            watched = new AdWatchData { Id = spend.AdTracker };
            _player.AdWatchData.Add(watched);
        }
        if (isLast) _player.AdWatchData.Remove(watched);
        else watched.WatchedAmount++;
        SaveGame.ScheduleSave();
    }

    private AdWatchData? GetAdWatchData(InGameSpend spend) => _player.AdWatchData.Find(watched => watched.Id == spend.AdTracker);
}
