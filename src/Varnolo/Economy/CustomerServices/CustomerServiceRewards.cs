using Newtonsoft.Json;
using Stagix;
using Varnolo.Config;
using Varnolo.Core.Services;

namespace Varnolo.Economy.CustomerServices;

internal enum RewardType { Currency = 0, InfiniteLives = 1, Lives = 2, CosmeticItem = 3 }

/// <summary>The gifts from customer service to a player, as stored in the cloud.</summary>
internal sealed record RewardsDocument
{
    public List<CustomerServiceReward>? Rewards { get; init; }
}

internal sealed record CustomerServiceReward
{
    /// <summary>The name of a <see cref="RewardType"/>.</summary>
    [JsonProperty("type")] public string? Type { get; init; }

    /// <summary>The id of the currency, boost or cosmetic.</summary>
    [JsonProperty("id")] public string? Id { get; init; }

    /// <summary>The number of items, or of minutes for infinite lives.</summary>
    [JsonProperty("amount")] public long Amount { get; init; }

    /// <summary>Distinguishes the gift from others with the same content. Earlier versions of the game and of the cloud's tool don't know it.</summary>
    [JsonProperty("key")] public string? Key { get; init; }
}

internal sealed record CustomerServiceRewardType([property: JsonProperty("type")] RewardType Type, [property: JsonProperty("spriteKey")] string? SpriteKey);

internal sealed class CustomerServiceRewardsData
{
    [JsonProperty("rewardTypes")] public List<CustomerServiceRewardType> RewardTypes { get; init; } = [];
}

internal interface ICustomerServiceRewardsConfigProvider : IRemoteConfigDataProvider<CustomerServiceRewardsData>;

/// <summary>The pictures of gifts from customer service.</summary>
internal sealed class CustomerServiceRewardsConfig : RemoteConfig<CustomerServiceRewardsConfig, CustomerServiceRewardsData>, ICustomerServiceRewardsConfigProvider
{
    private CustomerServiceRewardsConfig() { }

    protected override string DataPath => "Data/CustomerServiceRewards";
    protected override string RemoteConfigPath => "customerServiceRewards";
}

/// <summary>An item as shown in a list.</summary>
public sealed record ItemDisplayData(Sprite Icon, CombinedText Amount);

/// <summary>Shows the player which gifts they received.</summary>
public interface IGiftDisplay : IService
{
    void Show(IReadOnlyList<ItemDisplayData> items);
}
