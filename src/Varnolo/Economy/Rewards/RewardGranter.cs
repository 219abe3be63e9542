using System.Text.RegularExpressions;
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

/// <summary>Grants rewards and purchases. A reward with a key is granted only once, even if the game crashes.</summary>
internal sealed partial class RewardGranter() : BaseService(autoInitialize: true)
{
    /// <summary>
    /// How many of the latest one-time keys to keep in any case. If another machine crashed right after granting a reward, it asks for that reward again.
    /// </summary>
    private const int KeptOneTimeKeys = 500;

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

    /// <summary>
    /// Grants the rewards that haven't been granted for the key yet. Completes after saving, and returns whether that succeeded.
    /// </summary>
    /// <param name="key">Permanently identifies the occasion, for example "star_chest_12" or the id of a purchase.</param>
    public async Task<bool> GrantOnce(string key, IReadOnlyList<RewardItem> rewards)
    {
        await Initialize();
        GrantOnceDeferred(key, rewards);
        return (await Saves.SaveImmediate()).IsSuccess;
    }

    /// <summary>Grants an item, every time it's called. Unknown types are ignored.</summary>
    public void AssignReward(RewardItem reward)
    {
        var isDuplicate = Assign(reward);
        if (isDuplicate) PayForDuplicate(reward);
    }

    /// <summary>
    /// Like <see cref="GrantOnce"/>, but synchronous, for callers that save the grant together with other changes. If some items can't be
    /// granted, it grants the others and throws. The next call retries the missing ones.
    /// </summary>
    internal void GrantOnceDeferred(string key, IReadOnlyList<RewardItem> rewards)
    {
        var items = rewards.Select((reward, index) => new KeyedItem($"{key}/{index}", reward)).ToList();
        var failures = new List<Exception>();
        foreach (var itemsInRecord in items.GroupBy(item => GetRecord(item.Reward)))
        {
            var record = itemsInRecord.Key;
            var areAllGranted = record.IsClaimed(key);
            if (!areAllGranted) failures.AddRange(GrantMissing(itemsInRecord, key, record));
        }
        foreach (var item in items) PayForDuplicateOnce(item);
        SaveGameManager.ScheduleSave();
        if (failures.Count > 0) throw failures[0];
    }

    /// <summary>Records that everything for the key has been granted, without granting it.</summary>
    internal void MarkGranted(string key)
    {
        Payments.Claim(key);
        _player.Claim(key);
    }

    /// <summary>
    /// Forgets the keys of old rewards that can't be granted again. Otherwise, the save would grow until a shared cloud rejects it. Keeps those of the
    /// purchases in the log, because every launch grants what is missing from them.
    /// </summary>
    /// <param name="pendingKeys">The keys of the rewards that are still going to be granted.</param>
    internal void ForgetOldKeys(IReadOnlyCollection<string> pendingKeys)
    {
        foreach (var record in new Prize.UniquePrizeClaimer[] { Payments, _player })
        {
            // In saves from earlier versions of the game, a key can be null.
            var forgotten = record.ClaimedPrizes.OfType<string>()
                .Where(static key => OneTimeKey().IsMatch(key))
                .SkipLast(KeptOneTimeKeys)
                .Where(key => !IsNeeded(key.Split('/')[0]))
                .ToHashSet();
            if (forgotten.Count > 0) record.Forget(forgotten);
        }

        bool IsNeeded(string rewardKey) => pendingKeys.Contains(rewardKey) || Payments.HasTransactionWithUid(rewardKey);
    }

    protected override async Task OnInitialize()
    {
        await Task.WhenAll(Payments.Initialize(), Cosmetics.Initialize(), AdsBlocker.Initialize());
        _player = await PlayerProfileLoader.Initialize();
        // Load the saved loadout first. Otherwise, a new boost would be missing from it.
        await InventoryManager.Initialize();
    }

    /// <summary>
    /// Returns where to record that the player has the item: in the payments for gems and coins, and in the profile for everything else. Each is saved together
    /// with its items. If one of them is loaded from an older save, only the items that are missing there are granted again.
    /// </summary>
    private Prize.UniquePrizeClaimer GetRecord(RewardItem reward) => reward.RewardItemType is RewardItemType.Gem or RewardItemType.Coin ? Payments : _player;

    /// <summary>Grants the items that aren't in the record yet, and adds them to it. Returns why others couldn't be granted.</summary>
    /// <param name="key">The key of the whole reward.</param>
    private List<Exception> GrantMissing(IEnumerable<KeyedItem> items, string key, Prize.UniquePrizeClaimer record)
    {
        var failures = new List<Exception>();
        var grantedKeys = new List<string>();
        foreach (var item in items)
        {
            var isGranted = record.IsClaimed(item.Key);
            if (isGranted) continue;
            try
            {
                var isDuplicate = Assign(item.Reward);
                grantedKeys.Add(item.Key);
                if (isDuplicate) _player.Claim(item.DuplicateKey);
            }
            catch (Exception exception)
            {
                Log.Exception(exception, $"[RewardGranter] Could not grant {item.Reward}");
                failures.Add(exception);
            }
        }
        // If everything was granted, a single key for the whole reward is enough.
        if (failures.Count == 0) record.Claim(key);
        else grantedKeys.ForEach(record.Claim);
        return failures;
    }

    /// <summary>Grants an item. Returns whether it's a cosmetic that the player already had, so that they should get gems instead.</summary>
    private bool Assign(RewardItem reward)
    {
        switch (reward.RewardItemType)
        {
            case RewardItemType.Gem or RewardItemType.Coin:
                Wallet.AddAmountDeferred(reward.Id, reward.Amount);
                break;
            case RewardItemType.Lives:
                Lives.ForceAdd(reward.Amount);
                break;
            case RewardItemType.InfiniteLives:
                Lives.ActivateInfiniteFor(TimeSpan.FromMinutes(reward.Amount));
                break;
            case RewardItemType.Boost:
                AssignBoostReward(reward);
                break;
            case RewardItemType.Cosmetic:
                AssignCosmeticReward(reward);
                return reward.IsOwnedCosmetic;
            case RewardItemType.NoAds:
                AdsBlocker.AddDays(reward.Amount);
                break;
        }
        return false;
    }

    /// <summary>Grants the gems for a cosmetic if it was a duplicate and they haven't been granted yet, for example because the game crashed.</summary>
    private void PayForDuplicateOnce(KeyedItem item)
    {
        if (item.Reward.RewardItemType != RewardItemType.Cosmetic) return;
        // The profile gets this key when the cosmetic turns out to be a duplicate, and the payments get it when its gems are granted.
        var wasDuplicate = _player.IsClaimed(item.DuplicateKey);
        var isPaid = Payments.IsClaimed(item.DuplicateKey);
        if (!wasDuplicate || isPaid) return;
        PayForDuplicate(item.Reward);
        Payments.Claim(item.DuplicateKey);
    }

    private void PayForDuplicate(RewardItem reward) =>
        Wallet.AddAmountDeferred(WalletConst.GemID, Cosmetics.Data.GetGemConversion(reward.Id));

    private void AssignBoostReward(RewardItem reward)
    {
        var boosts = FindWare(reward.Id).OfAmount(reward.Amount);
        var isOwned = _player.MultiWareInventory.HasMultiWare(boosts);
        // The player may already have the perk, since the game grants it at startup to players who opened its chest but didn't get to see it.
        if (isOwned && BoostKind.Find(reward.Id) is { IsPerk: true }) return;
        reward.IsNewReward |= !isOwned;
        _player.AddMultiWare(boosts);
    }

    /// <summary>Adds the cosmetic if the player doesn't have it yet. Also stores in the reward whether they had it.</summary>
    private void AssignCosmeticReward(RewardItem reward)
    {
        var ware = FindWare(reward.Id);
        reward.IsOwnedCosmetic = _player.Inventory.HasWare(ware);
        reward.IsNewReward |= !reward.IsOwnedCosmetic;
        if (!reward.IsOwnedCosmetic) _player.AddWare(ware);
        TrackingManager.LogSkinRewardCollect();
    }

    private Ware FindWare(string id) => Assets.Resource?.GetStageasset<Ware>(id) ?? throw new InvalidOperationException($"Unknown item {id}");

    /// <summary>
    /// Matches the keys of rewards that players can get any number of times, each time with a new key. They end with 12 hexadecimal digits: a random number,
    /// the end of an event, a purchase's uid or the hash of a receipt. Other keys, such as "level_gems_12", are kept forever, but their number is limited.
    /// </summary>
    [GeneratedRegex("[_-][0-9A-Fa-f]{12}(/|$)")]
    private static partial Regex OneTimeKey();

    /// <summary>An item of a reward with a key.</summary>
    /// <param name="Key">The key of the reward, followed by the item's position in it. Stored if only some of the items could be granted.</param>
    private sealed record KeyedItem(string Key, RewardItem Reward)
    {
        public string DuplicateKey => $"{Key}/duplicate";
    }
}
