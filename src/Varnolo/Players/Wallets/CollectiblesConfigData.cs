using Newtonsoft.Json;

namespace Varnolo.Players.Wallets;

/// <summary>For each type of wallet item, the IDs of its images and of its config table.</summary>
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
