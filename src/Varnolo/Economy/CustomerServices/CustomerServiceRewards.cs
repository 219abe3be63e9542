using Newtonsoft.Json;
using Stagix;
using Varnolo.Config;
using Varnolo.Core.Services;

namespace Varnolo.Economy.CustomerServices;

internal enum RewardType { Currency = 0, InfiniteLives = 1, Lives = 2, CosmeticItem = 3 }

/// <summary>What customer service has given a player, as it lies in the cloud.</summary>
internal sealed record RewardsDocument
{
    public List<CustomerServiceReward>? Rewards { get; init; }
}

internal sealed record CustomerServiceReward
{
    /// <summary>The name of a <see cref="RewardType"/>.</summary>
    [JsonProperty("type")] public string? Type { get; init; }

    /// <summary>The currency, the boost or the cosmetic.</summary>
    [JsonProperty("id")] public string? Id { get; init; }

    /// <summary>A count, or minutes.</summary>
    [JsonProperty("amount")] public long Amount { get; init; }
}

internal sealed record CustomerServiceRewardType([property: JsonProperty("type")] RewardType Type, [property: JsonProperty("spriteKey")] string? SpriteKey);

internal sealed class CustomerServiceRewardsData
{
    [JsonProperty("rewardTypes")] public List<CustomerServiceRewardType> RewardTypes { get; init; } = [];
}

internal interface ICustomerServiceRewardsConfigProvider : IRemoteConfigDataProvider<CustomerServiceRewardsData>;

/// <summary>The pictures of what customer service gives.</summary>
internal sealed class CustomerServiceRewardsConfig : RemoteConfig<CustomerServiceRewardsConfig, CustomerServiceRewardsData>, ICustomerServiceRewardsConfigProvider
{
    private CustomerServiceRewardsConfig() { }

    protected override string DataPath => "Data/CustomerServiceRewards";
    protected override string RemoteConfigPath => "customerServiceRewards";
}

/// <summary>One thing as a list shows it.</summary>
public sealed record ItemDisplayData(Sprite Icon, CombinedText Amount);

/// <summary>Tells the player what he was given.</summary>
public interface IGiftDisplay : IService
{
    void Show(IReadOnlyList<ItemDisplayData> items);
}
