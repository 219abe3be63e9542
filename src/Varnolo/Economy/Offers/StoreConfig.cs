using Newtonsoft.Json;
using Varnolo.Config;

namespace Varnolo.Economy.Offers;

/// <summary>An offer for a range of levels.</summary>
public record StoreOfferState
{
    /// <summary>The level after which the offer starts.</summary>
    public int MinimalLevel { get; init; }
    public int MaximalLevel { get; init; } = 1000;
    public bool Enabled { get; init; } = true;

    public bool IsEnabledForLevel(int level) => Enabled && MinimalLevel < level && level <= MaximalLevel;
}

/// <summary>A pack of gems that is sold for money.</summary>
public sealed record StoreJewelOfferConfig : StoreOfferState, IValidatedConfigData
{
    public int JewelReward { get; init; }

    /// <summary>The picture on the card. Higher numbers show larger piles.</summary>
    public int ImageIndex { get; init; }
    public string StoreCode { get; init; } = "";

    public bool ValidateData() => !Enabled || JewelReward > 0;
}

/// <summary>The chest that can be opened with an advert.</summary>
public sealed record AdBoxOfferState : StoreOfferState
{
    /// <summary>How long players have to wait before they can open the next chest.</summary>
    public int RegenerateTimeInSeconds { get; init; } = 180;
}

public sealed record PowerupOfferState : StoreOfferState, IValidatedConfigData
{
    public string Currency { get; init; } = "jewel";
    public int Price { get; init; }

    public bool ValidateData() => !Enabled || Price > 0;
}

/// <summary>A chest that is sold for money.</summary>
public sealed record BundleConfig
{
    private static readonly int[] AllExceptSaturday = [0, 1, 2, 3, 4, 5];

    public string StoreCode { get; init; } = "";
    public bool IncludeSaleBanner { get; init; }
    public string OfferMessage { get; init; } = "";

    /// <summary>The type of chest that is sold. The game selects a chest of this type for the player's level.</summary>
    public string ChestType { get; init; } = "";

    /// <summary>Days of the week, with Sunday as 0. If empty, every day except Saturday.</summary>
    public int[]? DaysAvailable { get; init; }

    public IEnumerable<DayOfWeek> AvailableDays => (DaysAvailable is { Length: > 0 } ? DaysAvailable : AllExceptSaturday).Select(static day => (DayOfWeek)day);
}

/// <summary>A chest of cosmetics that is sold for coins.</summary>
public sealed record CosmeticChestState : IValidatedConfigData
{
    public string ChestName { get; init; } = "";

    /// <summary>The first and the last level at which the chest is sold. Other offers start one level after their minimum.</summary>
    public int MinimumLevel { get; init; }
    public int MaximumLevel { get; init; }
    public bool Enabled { get; init; }
    public int CoinPrice { get; init; }

    public bool IsEnabledForLevel(int level) => Enabled && MinimumLevel <= level && level <= MaximumLevel;

    public bool ValidateData() => !Enabled || CoinPrice > 0;
}

/// <summary>Everything that the store can sell, and the selection that it shows.</summary>
public sealed class StoreConfigState
{
    private const int MaxGemOffers = 4, MaxCosmeticChests = 2;

    public List<StoreJewelOfferConfig> Jewels { get; init; } = [];
    public List<BundleConfig> ChestBundles { get; init; } = [];
    public AdBoxOfferState AdBox { get; init; } = new();

    /// <summary>The chest of boosts. It's only sold if the table lists it, because it has no default price.</summary>
    [JsonProperty(ObjectCreationHandling = ObjectCreationHandling.Replace)]
    public PowerupOfferState PowerupBox { get; init; } = new() { Enabled = false };

    public List<CosmeticChestState> CosmeticChests { get; init; } = [];

    public StoreJewelOfferConfig[] GetGemOffers(int level) =>
        [.. Jewels.Where(offer => offer.IsEnabledForLevel(level)).OrderBy(static offer => offer.JewelReward).Take(MaxGemOffers)];

    /// <param name="now">In UTC.</param>
    public BundleConfig? GetBundleOfTheDay(DateTime now) => ChestBundles.Find(bundle => bundle.AvailableDays.Contains(now.DayOfWeek));

    public CosmeticChestState[] GetCosmeticChests(int level) => [.. CosmeticChests.Where(chest => chest.IsEnabledForLevel(level)).Take(MaxCosmeticChests)];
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
