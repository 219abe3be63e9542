using Varnolo.Core.Services;
using Varnolo.Economy.Ads;
using Varnolo.Economy.Rewards;
using Varnolo.Online;
using Varnolo.Players.Wallets;
using Varnolo.Ui.Navigation;

namespace Varnolo.Economy.Minigames;

/// <summary>
/// The gems of a level that was won for the first time. They are the player's from the moment he sees them, and are
/// paid once: as they are, or multiplied for an advert.
/// </summary>
public sealed partial class LevelGems() : BaseService(autoInitialize: false)
{
    [Injected] private partial ISwingMeterMiniGameDataConfigProvider Config { get; }
    [Injected] private partial IPendingRewards PendingRewards { get; }
    [Injected] private partial AdManager Ads { get; }
    [Injected] private partial IGatewayService GatewayService { get; }
    [Injected] private partial UIService UIService { get; }

    private string? _key;

    /// <summary>What the level pays as it is; 0 when nothing is left to take.</summary>
    public int Amount { get; private set; }

    /// <summary>An advert runs that decides how much is paid.</summary>
    public bool IsAsking { get; private set; }

    /// <summary>An advert would be there now.</summary>
    public bool CanMultiply => _key != null && !IsAsking && Ads.CanShow(AdManager.PlacementIDs.RewardedMultiplyGems);

    /// <summary>Puts the gems of a level down for the player. A level that was won before has none.</summary>
    public void Offer(int level, bool hasPreviouslyCompleted)
    {
        _key = null;
        Amount = 0;
        var gems = Config.Data.RvMiniGameConfig.DefaultGemValue;
        if (hasPreviouslyCompleted || level < 1 || gems <= 0) return;
        _key = $"level_gems_{level}";
        Amount = gems;
        PendingRewards.Hold(_key, Gems(gems));
    }

    /// <summary>Pays what the player has not got yet. It does nothing while an advert decides how much that is.</summary>
    public void Take()
    {
        if (IsAsking || _key is not { } key) return;
        _key = null;
        PendingRewards.Settle(key);
    }

    /// <summary>Pays more for an advert that is watched to its end, else the gems as they are. Answers what was paid.</summary>
    public async Task<int> Multiply(int gems)
    {
        if (IsAsking || _key is not { } key) return 0;
        IsAsking = true;
        try
        {
            // Nobody watches an advert for nothing.
            if (gems > Amount && await ShowAdvert(gems)) PendingRewards.Hold(key, Gems(gems));
            else gems = Amount;
        }
        finally
        {
            IsAsking = false;
        }
        Take();
        return gems;
    }

    protected override Task OnInitialize() => Config.Initialize();

    private async Task<bool> ShowAdvert(int gems)
    {
        if (await GatewayService.IsOnlineAsync()) return await Ads.Show(AdManager.PlacementIDs.RewardedMultiplyGems, gems) == AdOutcome.Completed;
        UIService.ShowPopup(PopupMenu.Offline);
        return false;
    }

    private static RewardItem Gems(int amount) => new(RewardItemType.Gem, WalletConst.GemID, amount, "common");
}
