using Varnolo.Config;
using Varnolo.Core.Services;
using Varnolo.Economy.Ads;
using Varnolo.Economy.Payments;
using Varnolo.Players;
using Varnolo.Players.Loadouts;
using Varnolo.Players.Looks;
using Varnolo.Players.Mercantile;
using Varnolo.Players.Powerups;
using Varnolo.Players.Prizes;
using Varnolo.Players.Profiles;
using Varnolo.Players.SaveGame;
using Varnolo.Players.Wallets;
using Varnolo.Save;
using Varnolo.Tracking;

namespace Varnolo.Economy.Rewards;

/// <summary>
/// Grants rewards and purchases, and stores each item in the wallet or the profile. Rewards with a key are granted only once for that key, even
/// after a crash, because the key is saved together with the items.
/// </summary>
internal sealed partial class RewardGranter : BaseService
{
    private readonly Dictionary<string, Action<RewardItem>> _assignByType;

    [Injected] private partial IWalletDataProvider Wallet { get; }
    [Injected] private partial IPaymentsDataProvider Payments { get; }
    [Injected] private partial PlayerProfileLoader PlayerProfileLoader { get; }
    [Injected] private partial InventoryManager InventoryManager { get; }
    [Injected] private partial IResourceLoadTask<AssetRepository> Assets { get; }
    [Injected] private partial ICosmeticItemsConfigProvider Cosmetics { get; }
    [Injected] private partial ITrackingManager TrackingManager { get; }
    [Injected] private partial SaveGameManager SaveGameManager { get; }
    [Injected] private partial IGameStateService Saves { get; }
    [Injected] private partial ILives Lives { get; }
    [Injected] private partial InterstitialAdsBlockerControl AdsBlocker { get; }

    private PlayerProfile _player = null!;

    public RewardGranter() : base(autoInitialize: true) => _assignByType = new()
    {
        [RewardItemType.Gem] = AssignCurrencyReward,
        [RewardItemType.Coin] = AssignCurrencyReward,
        [RewardItemType.Lives] = reward => Lives.ForceAdd(reward.Amount),
        [RewardItemType.InfiniteLives] = reward => Lives.ActivateInfiniteFor(TimeSpan.FromMinutes(reward.Amount)),
        [RewardItemType.Boost] = AssignBoostReward,
        [RewardItemType.Cosmetic] = AssignCosmeticReward,
        [RewardItemType.NoAds] = reward => AdsBlocker.AddDays(reward.Amount),
    };

    /// <summary>
    /// Grants the rewards that haven't been granted for the key yet. Completes after saving, and returns whether that succeeded.
    /// </summary>
    /// <param name="key">Permanently identifies the occasion, for example "star_chest_12" or the id of a purchase.</param>
    public async Task<bool> GrantOnce(string key, IReadOnlyList<RewardItem> rewards)
    {
        await Initialize();
        Grant(key, rewards);
        return (await Saves.SaveImmediate()).IsSuccess;
    }

    /// <summary>Grants an item, every time it's called. Unknown types are ignored.</summary>
    public void AssignReward(RewardItem reward)
    {
        Assign(reward);
        if (IsDuplicate(reward)) PayForDuplicate(reward);
    }

    /// <summary>
    /// Like <see cref="GrantOnce"/>, but synchronous, for callers that save the grant together with other changes. If some items can't be
    /// granted, it grants the others and throws. The next call retries the missing ones.
    /// </summary>
    internal void Grant(string key, IReadOnlyList<RewardItem> rewards)
    {
        var failures = new List<Exception>();
        foreach (var group in rewards.Index().GroupBy(reward => GetClaims(reward.Item))) failures.AddRange(GrantMissing(group.Key, key, group));
        foreach (var (index, reward) in rewards.Index())
            if (reward.RewardItemType == RewardItemType.Cosmetic) PayForDuplicateOnce(GetDuplicateKey(key, index), reward);
        SaveGameManager.ScheduleSave();
        if (failures.Count > 0) throw failures[0];
    }

    protected override async Task OnInitialize()
    {
        await Task.WhenAll(Cosmetics.Initialize(), AdsBlocker.Initialize());
        _player = await PlayerProfileLoader.Initialize();
        // Load the saved loadout first. Otherwise, a new boost would be missing from it.
        await InventoryManager.Initialize();
    }

    /// <summary>
    /// Returns the record that contains the item's key once it's granted. The wallet and the profile each have their own, because either may be loaded from an
    /// older save than the other.
    /// </summary>
    private Prize.UniquePrizeClaimer GetClaims(RewardItem reward) => reward.RewardItemType is RewardItemType.Gem or RewardItemType.Coin ? Payments : _player;

    /// <summary>Grants the rewards that aren't in the record yet, and adds them to it. Returns why others couldn't be granted.</summary>
    private List<Exception> GrantMissing(Prize.UniquePrizeClaimer claims, string key, IEnumerable<(int Index, RewardItem Item)> rewards)
    {
        var failures = new List<Exception>();
        if (claims.IsClaimed(key)) return failures;
        var grantedKeys = new List<string>();
        foreach (var (index, reward) in rewards)
        {
            var itemKey = $"{key}/{index}";
            if (claims.IsClaimed(itemKey)) continue;
            try
            {
                Assign(reward);
                grantedKeys.Add(itemKey);
                if (IsDuplicate(reward)) claims.Claim(GetDuplicateKey(key, index));
            }
            catch (Exception exception)
            {
                Log.Exception(exception, $"[RewardGranter] Could not grant {reward}");
                failures.Add(exception);
            }
        }
        // If everything was granted, a single key for the whole reward is enough.
        if (failures.Count == 0) claims.Claim(key);
        else grantedKeys.ForEach(claims.Claim);
        return failures;
    }

    private static bool IsDuplicate(RewardItem reward) => reward is { RewardItemType: RewardItemType.Cosmetic, IsOwnedCosmetic: true };

    private static string GetDuplicateKey(string key, int index) => $"{key}/{index}/duplicate";

    private void Assign(RewardItem reward)
    {
        if (_assignByType.TryGetValue(reward.RewardItemType, out var assign)) assign(reward);
    }

    /// <summary>Grants the gems for a duplicate cosmetic once. If only the duplicate was saved, the next launch grants them.</summary>
    private void PayForDuplicateOnce(string duplicateKey, RewardItem reward)
    {
        if (!_player.IsClaimed(duplicateKey) || Payments.IsClaimed(duplicateKey)) return;
        PayForDuplicate(reward);
        Payments.Claim(duplicateKey);
    }

    private void PayForDuplicate(RewardItem reward) =>
        Wallet.AddCurrencyWalletDeferred(new(WalletConst.GemID, Cosmetics.Data.GetGemConversion(reward.Id)));

    private void AssignCurrencyReward(RewardItem reward) => Wallet.AddCurrencyWalletDeferred(new(reward.Id, reward.Amount));

    private void AssignBoostReward(RewardItem reward)
    {
        var boosts = FindWare(reward.Id).OfAmount(reward.Amount);
        var isOwned = _player.MultiWareInventory.HasMultiWare(boosts);
        // The player may already have the perk, since the game grants it at startup to players who opened its chest but didn't get to see it.
        if (isOwned && BoostKind.Find(reward.Id) is { IsPerk: true }) return;
        reward.IsNewReward |= !isOwned;
        _player.AddMultiWare(boosts);
    }

    /// <summary>Adds the cosmetic, or flags it as a duplicate. The gems for duplicates are granted with the wallet's rewards.</summary>
    private void AssignCosmeticReward(RewardItem reward)
    {
        var ware = FindWare(reward.Id);
        reward.IsOwnedCosmetic = _player.Inventory.HasWare(ware);
        reward.IsNewReward |= !reward.IsOwnedCosmetic;
        if (!reward.IsOwnedCosmetic) _player.AddWare(ware);
        TrackingManager.LogSkinRewardCollect();
    }

    private Ware FindWare(string id) => Assets.Resource?.GetStageasset<Ware>(id) ?? throw new InvalidOperationException($"Unknown item {id}");
}
