using Varnolo.Core.Services;
using Varnolo.Economy.Chests;
using Varnolo.Economy.Rewards;
using Varnolo.Players.Wallets;

namespace Varnolo.Economy.Offers;

/// <summary>Converts the bundles from the config tables to rewards.</summary>
public sealed partial class BundleController() : BaseService(autoInitialize: true)
{
    [Injected] private partial IPendingRewards PendingRewards { get; }
    [Injected] private partial ChestUnpacker Unpacker { get; }

    /// <summary>Returns the rewards for buying the bundle. Bundles don't say which cosmetic they contain, so this method draws one.</summary>
    public RewardData GetBundleRewardData(IEnumerable<StoreBundleItem> items)
    {
        var finalItems = items.Select(item => item.Type == StoreBundleItemType.Customization ? DrawCosmetic(item.Amount) : item);
        return new([.. finalItems.Select(static item => item.ToRewardItem()).OfType<RewardItem>()]);
    }

    /// <summary>Draws one cosmetic, if possible one that the player doesn't own. If there are no cosmetics for sale, the item's ID is empty.</summary>
    /// <param name="amount">The amount that the returned item has.</param>
    public StoreBundleItem DrawCosmetic(int amount)
    {
        var candidates = Unpacker.GetCosmeticsToGive([ChestUnpacker.SoldCosmetics]);
        var id = candidates.Count == 0 ? "" : candidates[Random.Range(0, candidates.Count)].ItemId!;
        return new StoreBundleItem(StoreBundleItemType.Customization, id, amount);
    }

    /// <summary>Grants the item immediately and for free.</summary>
    public void AwardItem(RewardItem reward) => PendingRewards.Give(key: null, reward);

    protected override Task OnInitialize() => Task.WhenAll(Unpacker.Initialize(), PendingRewards.Initialize());
}
