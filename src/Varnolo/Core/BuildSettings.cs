using Newtonsoft.Json;
using Stagix;
using Varnolo.Core.Containers;

namespace Varnolo.Core;

/// <summary>What the game is built for: its server, and the addresses of those behind it. It stands in "ProjectSettings/Config.json".</summary>
public static class BuildSettings
{
    private const string Path = "ProjectSettings/Config";

    /// <summary>Null for what the build leaves empty, or does not have.</summary>
    public static string? Read(Resources resources, string key) =>
        resources.Text(Path) is { } text
                && JsonConvert.DeserializeObject<StringDataSet>(text) is { } settings
                && settings.TryGetValue(key, out var value)
                && !string.IsNullOrWhiteSpace(value)
            ? value
            : null;
}
