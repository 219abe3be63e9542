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

    /// <summary>Returns the rewards for buying the bundle. The bundle only has the number of its cosmetics, so this method draws them.</summary>
    public RewardData GetBundleRewardData(IEnumerable<StoreBundleItem> items)
    {
        var finalItems = items.Select(item => item.Type == StoreBundleItemType.Customization ? DrawCosmetic(item.Amount) : item);
        return new([.. finalItems.Select(static item => item.ToRewardItem()).OfType<RewardItem>()]);
    }

    /// <summary>Draws a cosmetic that the player doesn't own, if there is one.</summary>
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
