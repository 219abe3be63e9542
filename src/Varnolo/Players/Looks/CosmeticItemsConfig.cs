using Newtonsoft.Json;
using Varnolo.Config;
using Varnolo.Players.Prizes;

namespace Varnolo.Players.Looks;

/// <summary>A cosmetic ware as chests and new players get it.</summary>
public sealed class CosmeticItem : IDiffableRemoteConfigDataItem
{
    [JsonProperty("id")] public object? Id { get; set; }

    /// <summary>The ware.</summary>
    [JsonProperty("itemId")] public string? ItemId { get; set; }
    [JsonProperty("name")] public string? Name { get; set; }
    [JsonProperty("rarityLabel")] public string? RarityLabel { get; set; }

    /// <summary>How often chests draw it, compared with the others.</summary>
    [JsonProperty("chanceWeight")] public int? ChanceWeight { get; set; }
    [JsonProperty("coinValue")] public int? CoinValue { get; set; }

    /// <summary>The gems for who has it already.</summary>
    [JsonProperty("gemConversion")] public int? GemConversion { get; set; }

    public Rarity GetRarity() => Rarities.FromString(RarityLabel);
}

public sealed class CosmeticItemGroup : IDiffableRemoteConfigDataItem
{
    [JsonProperty("id")] public object? Id { get; set; }
    [JsonProperty("name")] public string? Name { get; set; }

    /// <summary>The wares, by the items' <see cref="CosmeticItem.ItemId"/>.</summary>
    [JsonProperty("itemNames")] public List<string>? ItemNames { get; set; }

    public CosmeticItem[] Items(IEnumerable<CosmeticItem> items) => [.. items.Where(item => item.ItemId != null && ItemNames?.Contains(item.ItemId) == true)];
}

public sealed class CosmeticItemsData : IDiffableRemoteConfigData
{
    [JsonProperty("groups")] public List<CosmeticItemGroup> Groups { get; set; } = [];
    [JsonProperty("cosmetics")] public List<CosmeticItem> Cosmetics { get; set; } = [];
    [JsonProperty("baseline")] public string? Baseline { get; set; }
    [JsonProperty("baselineDownloadPath")] public string? BaselineDownloadPath { get; set; }

    /// <summary>What somebody gets for a piece that he has already.</summary>
    public int GetGemConversion(string itemId) => Cosmetics.Find(item => item.ItemId == itemId)?.GemConversion ?? 0;

    /// <summary>Each item once, in the order of the table.</summary>
    public List<CosmeticItem> GetItemsFromGroups(IEnumerable<string> groupNames) =>
        [.. Groups.Where(group => groupNames.Contains(group.Name)).SelectMany(group => group.Items(Cosmetics)).Distinct()];
}

public interface ICosmeticItemsConfigProvider : IRemoteConfigDataProvider<CosmeticItemsData>
{
    List<CosmeticItem> GetCosmeticsByGroups(IEnumerable<string> groupNames);
}

/// <summary>The cosmetics that can be won, and the groups in which they are handed out.</summary>
internal sealed class CosmeticItemsConfig : RemoteConfig<CosmeticItemsConfig, CosmeticItemsData>, ICosmeticItemsConfigProvider
{
    private CosmeticItemsConfig() { }

    protected override string DataPath => "Data/Cosmetics";
    protected override string RemoteConfigPath => "cosmetics";

    public List<CosmeticItem> GetCosmeticsByGroups(IEnumerable<string> groupNames) => Data.GetItemsFromGroups(groupNames);
}
