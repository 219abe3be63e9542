using Newtonsoft.Json;

namespace Varnolo.Players.Wallets;

/// <summary>Where the pictures and the table of each kind of collectible are found.</summary>
public sealed class CollectiblesConfigData
{
    public CollectibleBaseData? Gem { get; set; }
    public CollectibleBaseData? Coin { get; set; }
    public CollectibleBaseData? Boost { get; set; }
    public CollectibleBaseData? AvatarCosmetic { get; set; }
    public CollectibleBaseData? BoardCosmetic { get; set; }
    public CollectibleBaseData? StoneCosmetic { get; set; }
}

public sealed class CollectibleBaseData
{
    [JsonProperty("assetRegistryID")] public string? AssetRegistryID { get; set; }
    [JsonProperty("configDataId")] public string? ConfigDataId { get; set; }
}
