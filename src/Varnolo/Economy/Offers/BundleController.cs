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

    /// <summary>Chooses a bundle's random items, to show them.</summary>
    public List<StoreBundleItem> GenerateItems(StoreBundleOffering offering, IReadOnlyList<string> customizationIds, IReadOnlyList<string> boosterIds) =>
        [.. offering.Items.Select(item => ConvertStoreBundleItem(item.Type, item.Subtype, item.Amount, customizationIds, boosterIds))];

    /// <summary>Creates an item for a bundle. "Random" boosts and all cosmetics are drawn from the lists.</summary>
    public StoreBundleItem ConvertStoreBundleItem(
        StoreBundleItemType type, string subtype, int amount, IReadOnlyList<string> customizationIds, IReadOnlyList<string> boosterIds)
    {
        var id = type switch
        {
            StoreBundleItemType.PowerUp when subtype == "random" => GetRandomElementOfArray(boosterIds),
            StoreBundleItemType.Customization => GetRandomElementOfArray(customizationIds),
            _ => subtype,
        };
        return new StoreBundleItem(type, id, amount);
    }

    /// <summary>Draws a cosmetic that the player doesn't own, if there is one.</summary>
    /// <param name="subtype">Ignored, because any cosmetic can be drawn.</param>
    public StoreBundleItem GetRandomLookItem(StoreBundleItemType type, string subtype, int amount)
    {
        var candidates = Unpacker.GetCosmeticsToGive([ChestUnpacker.SoldCosmetics]).ConvertAll(static item => item.ItemId!);
        return new StoreBundleItem(type, GetRandomElementOfArray(candidates), amount);
    }

    /// <summary>Returns a random element, or an empty string if the list is empty.</summary>
    public string GetRandomElementOfArray(IReadOnlyList<string> elements) => elements.Count == 0 ? "" : elements[Random.Range(0, elements.Count)];

    /// <summary>
    /// Returns the rewards for buying the bundle. Draws a cosmetic for each that the bundle contains, so that players don't get one they already own.
    /// </summary>
    public RewardData GetBundleRewardData(IEnumerable<StoreBundleItem> items) => new([.. items.Select(ToReward).OfType<RewardItem>()]);

    /// <summary>Grants the item immediately and for free.</summary>
    public void AwardItem(StoreBundleItem item)
    {
        if (item.ToReward() is { } reward) AwardItem(reward);
    }

    /// <inheritdoc cref="AwardItem(StoreBundleItem)"/>
    public void AwardItem(RewardItem reward) => PendingRewards.Give(key: null, reward);

    protected override Task OnInitialize() => Task.WhenAll(Unpacker.Initialize(), PendingRewards.Initialize());

    private RewardItem? ToReward(StoreBundleItem item) => item.Type == StoreBundleItemType.Customization
        ? GetRandomLookItem(item.Type, item.Subtype, item.Amount).ToReward()
        : item.ToReward();
}
