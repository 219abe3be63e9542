using Varnolo.Core.Services;
using Varnolo.Economy.Ads;
using Varnolo.Economy.Rewards;
using Varnolo.Online;
using Varnolo.Players.Wallets;
using Varnolo.Ui.Navigation;

namespace Varnolo.Economy.Minigames;

/// <summary>
/// The gems for winning a level for the first time. They belong to the player as soon as they're shown, and are paid once: the usual number, or more
/// if the player watches an advert.
/// </summary>
public sealed partial class LevelGems() : BaseService(autoInitialize: false)
{
    [Injected] private partial ISwingMeterMiniGameDataConfigProvider Config { get; }
    [Injected] private partial IPendingRewards PendingRewards { get; }
    [Injected] private partial AdManager Ads { get; }
    [Injected] private partial IGatewayService GatewayService { get; }
    [Injected] private partial UIService UIService { get; }

    private string? _rewardKey;

    /// <summary>The gems that the level pays without an advert, or 0 if it pays none.</summary>
    public int Amount { get; private set; }

    /// <summary>Whether the player is watching an advert to multiply the gems.</summary>
    public bool IsShowingAdvert { get; private set; }

    /// <summary>Whether an advert is available to multiply the gems.</summary>
    public bool CanMultiply => _rewardKey != null && !IsShowingAdvert && Ads.CanShow(AdManager.PlacementIDs.RewardedMultiplyGems);

    /// <summary>Reserves a level's gems for the player. Levels that were won before give none.</summary>
    public void Offer(int level, bool hasPreviouslyCompleted)
    {
        _rewardKey = null;
        Amount = 0;
        var gems = Config.Data.RvMiniGameConfig.DefaultGemValue;
        if (hasPreviouslyCompleted || level < 1 || gems <= 0) return;
        _rewardKey = $"level_gems_{level}";
        Amount = gems;
        PendingRewards.Hold(_rewardKey, Gems(gems));
    }

    /// <summary>Pays the outstanding gems. Does nothing while the player is watching an advert to multiply them.</summary>
    public void Take()
    {
        if (IsShowingAdvert || _rewardKey is not { } key) return;
        _rewardKey = null;
        PendingRewards.Settle(key);
    }

    /// <summary>Pays the given number of gems if the player watches an advert to the end, otherwise the usual number. Returns the number paid.</summary>
    public async Task<int> Multiply(int gems)
    {
        if (IsShowingAdvert || _rewardKey is not { } key) return 0;
        var isMultiplied = false;
        IsShowingAdvert = true;
        try
        {
            // Don't show an advert that gains the player nothing.
            isMultiplied = gems > Amount && await ShowAdvert(gems);
            if (isMultiplied) PendingRewards.Hold(key, Gems(gems));
        }
        finally
        {
            IsShowingAdvert = false;
        }
        var paidGems = isMultiplied ? gems : Amount;
        Take();
        return paidGems;
    }

    protected override Task OnInitialize() => Config.Initialize();

    private async Task<bool> ShowAdvert(int gems)
    {
        if (!await GatewayService.IsOnlineAsync())
        {
            UIService.ShowPopup(PopupMenu.Offline);
            return false;
        }
        return await Ads.Show(AdManager.PlacementIDs.RewardedMultiplyGems, gems) == AdOutcome.Completed;
    }

    private static RewardItem Gems(int amount) => new(RewardItemType.Gem, WalletConst.GemID, amount, "common");
}
