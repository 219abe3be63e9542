using Newtonsoft.Json;

namespace Varnolo.Online.Kordal;

/// <summary>A user's position in a list.</summary>
internal sealed class Entry
{
    [JsonProperty("userId")] public string? Id { get; set; }
    [JsonProperty("index")] public int Index { get; set; }
}
