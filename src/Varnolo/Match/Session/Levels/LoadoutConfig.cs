/*
 * Finds the boosts and perk of an opponent by loadout ID, and converts them to the LoadoutData
 * that player code uses. LevelTable indexes the loaded rows by LoadoutId; GetLoadoutConfig picks
 * the key, and CreateFallback covers keys without a row.
 */
using Newtonsoft.Json;
using Varnolo.Config;
using Varnolo.Players.Loadouts;

namespace Varnolo.Match.Session.Levels;

public interface ILoadoutConfigProvider : IRemoteConfigDataProvider<LoadoutConfigData>
{
    /// <summary>Returns the row with this ID. If there is no ID, returns the row "noLoadout".</summary>
    LoadoutConfigItem GetLoadoutConfig(string? loadoutId);
    IReadOnlyList<LoadoutConfigItem> GetAllLoadouts();
}

public sealed class LoadoutConfigData : IDiffableRemoteConfigData
{
    [JsonProperty("baseline")] public string? Baseline { get; init; }
    [JsonProperty("loadouts")] public List<LoadoutConfigItem>? Loadouts { get; init; }
}

/// <summary>The boosts and the perk that an opponent brings.</summary>
public sealed class LoadoutConfigItem : IDiffableRemoteConfigDataItem
{
    [JsonProperty("id")] public object? Id { get; init; }
    [JsonProperty("loadoutId")] public string? LoadoutId { get; init; }
    [JsonProperty("boosts")] public List<BoostData>? Boosts { get; init; }
    [JsonProperty("perk")] public string? Perk { get; init; }

    /// <summary>
    /// A missing perk becomes an empty string, but missing boosts are passed on as null.
    /// </summary>
    public LoadoutData ToLoadoutData() => new(Boosts, Perk ?? "");
}

internal sealed class LoadoutConfig : LevelTable<LoadoutConfig, LoadoutConfigData, LoadoutConfigItem>, ILoadoutConfigProvider
{
    private LoadoutConfig() : base("LoadoutConfig", remoteKey: "loadoutConfig", subject: "loadout") { }

    /// <summary>
    /// "noLoadout" is an ordinary key. If the table has no such row, the miss is logged and the
    /// result is a fallback with that ID, no boosts and no perk.
    /// </summary>
    public LoadoutConfigItem GetLoadoutConfig(string? loadoutId) => Get(string.IsNullOrEmpty(loadoutId) ? "noLoadout" : loadoutId);

    public IReadOnlyList<LoadoutConfigItem> GetAllLoadouts() => GetAll();

    protected override List<LoadoutConfigItem>? GetRows(LoadoutConfigData data) => data.Loadouts;

    protected override string? GetKey(LoadoutConfigItem row) => row.LoadoutId;

    protected override LoadoutConfigItem CreateFallback(string key) => new() { LoadoutId = key, Boosts = [], Perk = "" };
}
