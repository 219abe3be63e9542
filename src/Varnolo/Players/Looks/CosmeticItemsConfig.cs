using Newtonsoft.Json;
using Varnolo.Config;
using Varnolo.Players.Prizes;

namespace Varnolo.Players.Looks;

/// <summary>A cosmetic ware that players get from chests or at the start.</summary>
public sealed class CosmeticItem : IDiffableRemoteConfigDataItem
{
    [JsonProperty("id")] public object? Id { get; set; }

    /// <summary>The ID of the ware.</summary>
    [JsonProperty("itemId")] public string? ItemId { get; set; }
    [JsonProperty("name")] public string? Name { get; set; }
    [JsonProperty("rarityLabel")] public string? RarityLabel { get; set; }

    /// <summary>How often chests contain the item, relative to other items.</summary>
    [JsonProperty("chanceWeight")] public int? ChanceWeight { get; set; }
    [JsonProperty("coinValue")] public int? CoinValue { get; set; }

    /// <summary>How many gems players get instead if they already own the item.</summary>
    [JsonProperty("gemConversion")] public int? GemConversion { get; set; }

    public Rarity GetRarity() => Rarities.FromString(RarityLabel);
}

public sealed class CosmeticItemGroup : IDiffableRemoteConfigDataItem
{
    [JsonProperty("id")] public object? Id { get; set; }
    [JsonProperty("name")] public string? Name { get; set; }

    /// <summary>The items in the group, by <see cref="CosmeticItem.ItemId"/>.</summary>
    [JsonProperty("itemNames")] public List<string>? ItemNames { get; set; }

    public CosmeticItem[] Items(IEnumerable<CosmeticItem> items) => [.. items.Where(item => item.ItemId != null && ItemNames?.Contains(item.ItemId) == true)];
}

public sealed class CosmeticItemsData : IDiffableRemoteConfigData
{
    [JsonProperty("groups")] public List<CosmeticItemGroup> Groups { get; set; } = [];
    [JsonProperty("cosmetics")] public List<CosmeticItem> Cosmetics { get; set; } = [];
    [JsonProperty("baseline")] public string? Baseline { get; set; }
    [JsonProperty("baselineDownloadPath")] public string? BaselineDownloadPath { get; set; }

    /// <summary>Returns how many gems a player gets for an item that they already own.</summary>
    public int GetGemConversion(string itemId) => Cosmetics.Find(item => item.ItemId == itemId)?.GemConversion ?? 0;

    /// <summary>Returns the items of these groups without duplicates, in the order of the tables.</summary>
    public List<CosmeticItem> GetItemsFromGroups(IEnumerable<string> groupNames) =>
        [.. Groups.Where(group => groupNames.Contains(group.Name)).SelectMany(group => group.Items(Cosmetics)).Distinct()];
}

public interface ICosmeticItemsConfigProvider : IRemoteConfigDataProvider<CosmeticItemsData>
{
    List<CosmeticItem> GetCosmeticsByGroups(IEnumerable<string> groupNames);
}

/// <summary>The cosmetics that players can win, and the groups in which they are awarded.</summary>
internal sealed class CosmeticItemsConfig : RemoteConfig<CosmeticItemsConfig, CosmeticItemsData>, ICosmeticItemsConfigProvider
{
    private CosmeticItemsConfig() { }

    protected override string DataPath => "Data/Cosmetics";
    protected override string RemoteConfigPath => "cosmetics";

    public List<CosmeticItem> GetCosmeticsByGroups(IEnumerable<string> groupNames) => Data.GetItemsFromGroups(groupNames);
}
