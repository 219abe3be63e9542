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
/// Grants what the player has earned or bought, storing each item where it belongs. Rewards with a key are granted once for that key, even
/// after a crash: the wallet and the profile each save the key together with the items.
/// </summary>
internal sealed partial class RewardGranter : BaseService
{
    private readonly Dictionary<string, Action<RewardItem>> _kinds;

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

    public RewardGranter() : base(autoInitialize: true) => _kinds = new()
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
        if (reward is { RewardItemType: RewardItemType.Cosmetic, IsOwnedCosmetic: true }) PayForDuplicate(reward);
    }

    /// <summary>
    /// Does the same synchronously, for callers that save it together with other changes. Throws if an item can't be granted. The others
    /// are granted all the same, and the next call tries the missing ones.
    /// </summary>
    internal void Grant(string key, IReadOnlyList<RewardItem> rewards)
    {
        var failures = new List<Exception>();
        foreach (var side in rewards.Index().GroupBy(static reward => reward.Item.RewardItemType is RewardItemType.Gem or RewardItemType.Coin))
            GrantSide(side.Key ? Payments : _player, key, [.. side], failures);
        foreach (var (index, reward) in rewards.Index())
            if (reward.RewardItemType == RewardItemType.Cosmetic) PayForDuplicateOnce(NameDuplicate(key, index), reward);
        SaveGameManager.ScheduleSave();
        if (failures.Count > 0) throw failures[0];
    }

    protected override async Task OnInitialize()
    {
        await Task.WhenAll(Cosmetics.Initialize(), AdsBlocker.Initialize());
        _player = await PlayerProfileLoader.Initialize();
        // The saved loadout must be loaded first, or a new boost would be missing from it.
        await InventoryManager.Initialize();
    }

    private void GrantSide(Prize.UniquePrizeClaimer claims, string key, (int Index, RewardItem Item)[] rewards, List<Exception> failures)
    {
        if (claims.IsClaimed(key)) return;
        var granted = new List<string>();
        foreach (var (index, reward) in rewards)
        {
            var part = $"{key}/{index}";
            if (claims.IsClaimed(part)) continue;
            try
            {
                Assign(reward);
                granted.Add(part);
                if (reward is { RewardItemType: RewardItemType.Cosmetic, IsOwnedCosmetic: true }) claims.Claim(NameDuplicate(key, index));
            }
            catch (Exception exception)
            {
                Log.Exception(exception, $"[RewardGranter] Could not grant {reward}");
                failures.Add(exception);
            }
        }
        // Usually everything succeeds, and one key is enough.
        if (failures.Count == 0) claims.Claim(key);
        else granted.ForEach(claims.Claim);
    }

    private static string NameDuplicate(string key, int index) => $"{key}/{index}/duplicate";

    private void Assign(RewardItem reward)
    {
        if (_kinds.TryGetValue(reward.RewardItemType, out var assign)) assign(reward);
    }

    /// <summary>
    /// The profile records that the item was a duplicate, the payments that it was compensated. If one of
    /// them wasn't saved, the next start catches up.
    /// </summary>
    private void PayForDuplicateOnce(string name, RewardItem reward)
    {
        if (!_player.IsClaimed(name) || Payments.IsClaimed(name)) return;
        PayForDuplicate(reward);
        Payments.Claim(name);
    }

    private void PayForDuplicate(RewardItem reward) =>
        Wallet.AddCurrencyWalletDeferred(new(WalletConst.GemID, Cosmetics.Data.GetGemConversion(reward.Id)));

    private void AssignCurrencyReward(RewardItem reward) => Wallet.AddCurrencyWalletDeferred(new(reward.Id, reward.Amount));

    private void AssignBoostReward(RewardItem reward)
    {
        var boosts = FindWare(reward.Id).OfAmount(reward.Amount);
        var isOwned = _player.MultiWareInventory.HasMultiWare(boosts);
        // The player may already have the perk, since the game grants it at startup to players
        // who opened its chest but didn't get to see it.
        if (isOwned && BoostKind.Find(reward.Id) is { IsPerk: true }) return;
        reward.IsNewReward |= !isOwned;
        _player.AddMultiWare(boosts);
    }

    /// <summary>Only flags duplicates. The gems for them are granted with the wallet's rewards.</summary>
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
