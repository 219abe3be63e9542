using Varnolo.Config;

namespace Varnolo.Economy.Offers;

/// <summary>What is offered to players between two levels.</summary>
public record StoreOfferState
{
    /// <summary>The last level that does not see it yet.</summary>
    public int MinimalLevel { get; init; }
    public int MaximalLevel { get; init; } = 1000;
    public bool Enabled { get; init; } = true;

    public bool IsEnabledForLevel(int level) => Enabled && MinimalLevel < level && level <= MaximalLevel;
}

/// <summary>Gems for money.</summary>
public sealed record StoreJewelOfferConfig : StoreOfferState
{
    public int JewelReward { get; init; }

    /// <summary>Which of the growing heaps stands on the card.</summary>
    public int ImageIndex { get; init; }
    public string StoreCode { get; init; } = "";
}

/// <summary>The chest that an advert opens.</summary>
public sealed record AdBoxOfferState : StoreOfferState
{
    /// <summary>How long it stays closed afterwards.</summary>
    public int RegenerateTimeInSeconds { get; init; } = 180;
}

public sealed record PowerupOfferState : StoreOfferState
{
    public string Currency { get; init; } = "jewel";
    public int Price { get; init; } = 10;
}

/// <summary>Things that are sold together for some time.</summary>
public sealed record StoreBundleOffering : StoreOfferState
{
    public List<StoreBundleItem> Items { get; init; } = [];

    /// <summary>In ticks, both ends belong to it.</summary>
    public long OfferStartTime { get; init; }
    public long OfferEndTime { get; init; } = long.MaxValue;
    public string StoreCode { get; init; } = "";
    public bool IncludeSaleBanner { get; init; }
    public string OfferMessage { get; init; } = "";

    public bool IsEnabledAtTicks(long ticks) => OfferStartTime <= ticks && ticks <= OfferEndTime;

    /// <summary>Of those that are on sale now the one that ends first.</summary>
    public static StoreBundleOffering? GetBundleToShow(IEnumerable<StoreBundleOffering> bundles, int level, long ticks) =>
        bundles.Where(bundle => bundle.IsEnabledForLevel(level) && bundle.IsEnabledAtTicks(ticks))
            .OrderBy(static bundle => bundle.OfferEndTime)
            .FirstOrDefault();
}

/// <summary>A chest for money.</summary>
public sealed record BundleConfig
{
    public string StoreCode { get; init; } = "";
    public bool IncludeSaleBanner { get; init; }
    public string OfferMessage { get; init; } = "";

    /// <summary>Which chests it may be.</summary>
    public string ChestType { get; init; } = "";

    /// <summary>Days of the week, from Sunday as 0. None means every day but Saturday.</summary>
    public int[]? DaysAvailable { get; init; }

    public IEnumerable<DayOfWeek> AvailableDays => (DaysAvailable is { Length: > 0 } days ? days : [0, 1, 2, 3, 4, 5]).Select(static day => (DayOfWeek)day);
}

/// <summary>A chest of cosmetics for coins.</summary>
public sealed record CosmeticChestState
{
    public string ChestName { get; init; } = "";

    /// <summary>The first and the last level that see it.</summary>
    public int MinimumLevel { get; init; }
    public int MaximumLevel { get; init; }
    public bool Enabled { get; init; }
    public int CoinPrice { get; init; }

    public bool IsEnabledForLevel(int level) => Enabled && MinimumLevel <= level && level <= MaximumLevel;
}

/// <summary>What the store has, and what of it stands on its shelves.</summary>
public sealed class StoreConfigState
{
    private const int MostGemOffers = 4, MostCosmeticChests = 2;

    public List<StoreJewelOfferConfig> Jewels { get; init; } = [];
    public List<BundleConfig> ChestBundles { get; init; } = [];
    public AdBoxOfferState AdBox { get; init; } = new();
    public PowerupOfferState PowerupBox { get; init; } = new();
    public List<CosmeticChestState> CosmeticChests { get; init; } = [];

    public StoreJewelOfferConfig[] GetGemOffers(int level) =>
        [.. Jewels.Where(offer => offer.IsEnabledForLevel(level)).OrderBy(static offer => offer.JewelReward).Take(MostGemOffers)];

    /// <param name="now">UTC.</param>
    public BundleConfig? GetBundleOfTheDay(DateTime now) => ChestBundles.Find(bundle => bundle.AvailableDays.Contains(now.DayOfWeek));

    public CosmeticChestState[] GetCosmeticChests(int level) => [.. CosmeticChests.Where(chest => chest.IsEnabledForLevel(level)).Take(MostCosmeticChests)];
}

public interface IStoreConfigProvider : IRemoteConfigDataProvider<StoreConfigState>
{
    StoreConfigState GetStoreData() => Data;
}

internal sealed class StoreConfig : RemoteConfig<StoreConfig, StoreConfigState>, IStoreConfigProvider
{
    private StoreConfig() { }

    protected override string DataPath => "Data/Store";
    protected override string RemoteConfigPath => "store";
}
