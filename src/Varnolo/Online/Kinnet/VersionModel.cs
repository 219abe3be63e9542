using Newtonsoft.Json;
using Varnolo.Core.Utilities;

namespace Varnolo.Online.Kinnet;

/// <summary>The versions of the game that the community supports. Only <see cref="All"/> is used.</summary>
internal sealed record VersionModel
{
    [JsonProperty("all")] public MinMaxVersion? All { get; init; }
    [JsonProperty("houses")] public MinMaxVersion? Houses { get; init; }
    [JsonProperty("mailbox")] public MinMaxVersion? Mailbox { get; init; }

    /// <summary>A range of versions. A missing or empty bound sets no limit.</summary>
    public sealed record MinMaxVersion
    {
        [JsonProperty("min")] public string? Min { get; init; }
        [JsonProperty("max")] public string? Max { get; init; }

        public bool IsValid(string version) =>
            (string.IsNullOrEmpty(Min) || CoreU.IsVersionAboveMinVersion(version, Min))
            && (string.IsNullOrEmpty(Max) || CoreU.IsVersionBelowMaxVersion(version, Max));
    }
}
