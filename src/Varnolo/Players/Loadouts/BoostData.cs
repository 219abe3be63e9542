using Newtonsoft.Json;

namespace Varnolo.Players.Loadouts;

/// <summary>A number of boosts of one kind, as used in tables and game parameters.</summary>
public sealed record BoostData([property: JsonProperty("id")] string Id, [property: JsonProperty("count")] int Count);

/// <summary>An opponent's boosts and perk, as written in tables.</summary>
public sealed record LoadoutData([property: JsonProperty("boosts")] List<BoostData>? Boosts, [property: JsonProperty("perk")] string? Perk);
