using Newtonsoft.Json;

namespace Varnolo.Players.Loadouts;

/// <summary>So many of a boost, as tables and games list them.</summary>
public sealed record BoostData([property: JsonProperty("id")] string Id, [property: JsonProperty("count")] int Count);

/// <summary>What an opponent brings, as tables write it.</summary>
public sealed record LoadoutData([property: JsonProperty("boosts")] List<BoostData>? Boosts, [property: JsonProperty("perk")] string? Perk);
