using Varnolo.Core.Services;
using Varnolo.Players;
using Varnolo.Players.Profiles;
using Varnolo.Players.Wallets;

namespace Varnolo.Economy.Offers;

/// <summary>Turns what tables put into bundles into rewards.</summary>
public sealed partial class BundleController() : BaseService(autoInitialize: true)
{
    /// <summary>Tables name the boost, rewards the ware that it is counted as.</summary>
    private const string WareSuffix = "_item";

    [Injected] private partial IInventoryAllocatorService Allocator { get; }
    [Injected] private partial PlayerProfileLoader PlayerProfileLoader { get; }
    [Injected] private partial ISaveGame SaveGame { get; }

    private PlayerProfile _player = null!;

    public List<StoreBundleItem> GenerateItems(StoreBundleOffering offering, IReadOnlyList<string> customizationIds, IReadOnlyList<string> boosterIds) =>
        [.. offering.Items.Select(item => ConvertStoreBundleItem(item.Type, item.Subtype, item.Amount, customizationIds, boosterIds))];

    /// <summary>Draws the boost if it is a random one, and the cosmetic always.</summary>
    public StoreBundleItem ConvertStoreBundleItem(
        StoreBundleItemType type, string subtype, int amount, IReadOnlyList<string> customizationIds, IReadOnlyList<string> boosterIds) => new(
        type,
        type switch
        {
            StoreBundleItemType.PowerUp when subtype == "random" => GetRandomElementOfArray(boosterIds),
            StoreBundleItemType.Customization => GetRandomElementOfArray(customizationIds),
            _ => subtype,
        },
        amount);

    /// <summary>The same with a cosmetic that the player lacks.</summary>
    public StoreBundleItem GetRandomLookItem(StoreBundleItemType type, string subtype, int amount) =>
        new(type, GetRandomElementOfArray([.. _player.UndiscoveredInventory.Wares.Select(static ware => ware.ID)]), amount);

    /// <summary>Empty when there is none.</summary>
    public string GetRandomElementOfArray(IReadOnlyList<string> elements) => elements.Count == 0 ? "" : elements[Random.Range(0, elements.Count)];

    /// <summary>What a purchase of the bundle grants.</summary>
    public RewardData GetBundleRewardData(IEnumerable<StoreBundleItem> items) => new([.. items.Select(ToReward).OfType<RewardItem>()]);

    /// <summary>Grants at once and for nothing.</summary>
    public void AwardItem(StoreBundleItem item)
    {
        switch (item.Type)
        {
            case StoreBundleItemType.Life:
                Allocator.AwardLives(item.Amount);
                break;
            case StoreBundleItemType.Currency:
                Allocator.AwardCurrency(item.Subtype, item.Amount);
                break;
            case StoreBundleItemType.PowerUp:
                Allocator.AwardPowerup(item.Subtype, item.Amount);
                break;
            case StoreBundleItemType.Customization:
                Allocator.AwardCustomization(item.Subtype);
                break;
            case StoreBundleItemType.InfiniteLife:
                Allocator.AwardInfiniteLives(item.Amount);
                break;
        }
        SaveGame.ScheduleSave();
    }

    /// <inheritdoc cref="AwardItem(StoreBundleItem)"/>
    public void AwardItem(RewardItem reward)
    {
        (StoreBundleItemType Type, string Id)? item = reward.RewardItemType switch
        {
            RewardItemType.Coin or RewardItemType.Gem => (StoreBundleItemType.Currency, reward.RewardItemType),
            RewardItemType.Lives => (StoreBundleItemType.Life, reward.Id),
            RewardItemType.Boost => (StoreBundleItemType.PowerUp, reward.Id.EndsWith(WareSuffix, StringComparison.Ordinal) ? reward.Id[..^WareSuffix.Length] : reward.Id),
            RewardItemType.InfiniteLives => (StoreBundleItemType.InfiniteLife, reward.Id),
            RewardItemType.Cosmetic => (StoreBundleItemType.Customization, reward.Id),
            _ => null,
        };
        if (item is var (type, id)) AwardItem(new StoreBundleItem(type, id, reward.Amount));
        else SaveGame.ScheduleSave();
    }

    protected override async Task OnInitialize()
    {
        _player = await PlayerProfileLoader.Initialize();
        await Allocator.Initialize();
    }

    private RewardItem? ToReward(StoreBundleItem item) => item.Type switch
    {
        StoreBundleItemType.Life => new(RewardItemType.Lives, RewardItemType.Lives, item.Amount, "uncommon"),
        StoreBundleItemType.Currency when item.Subtype == "jewel" => new(RewardItemType.Gem, WalletConst.GemID, item.Amount, "common"),
        StoreBundleItemType.Currency => new(RewardItemType.Coin, WalletConst.CoinID, item.Amount, "common"),
        StoreBundleItemType.PowerUp => new(RewardItemType.Boost, item.Subtype + WareSuffix, item.Amount, "uncommon"),
        StoreBundleItemType.Customization => new(RewardItemType.Cosmetic, GetRandomLookItem(item.Type, item.Subtype, item.Amount).Subtype, item.Amount, "uncommon"),
        StoreBundleItemType.InfiniteLife => new(RewardItemType.InfiniteLives, RewardItemType.InfiniteLives, item.Amount, "epic"),
        _ => null,
    };
}
