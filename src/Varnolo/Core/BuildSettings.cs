using Newtonsoft.Json;
using Stagix;
using Varnolo.Core.Containers;

namespace Varnolo.Core;

/// <summary>
/// The settings of this build, such as its server and the support address. They're stored in
/// "ProjectSettings/Config.json".
/// </summary>
public static class BuildSettings
{
    private const string Path = "ProjectSettings/Config";

    /// <summary>Returns the value of a setting, or null if it's empty or missing.</summary>
    public static string? Read(Resources resources, string key) =>
        resources.Text(Path) is { } text
                && JsonConvert.DeserializeObject<StringDataSet>(text) is { } settings
                && settings.TryGetValue(key, out var value)
                && !string.IsNullOrWhiteSpace(value)
            ? value
            : null;
}
