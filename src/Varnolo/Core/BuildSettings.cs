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
    public static string? Read(Resources resources, string key)
    {
        var text = resources.Text(Path);
        if (text == null) return null;
        var settings = JsonConvert.DeserializeObject<StringDataSet>(text);
        if (settings == null || !settings.TryGetValue(key, out var value)) return null;
        return string.IsNullOrWhiteSpace(value) ? null : value;
    }

    /// <summary>Returns the address of a web page, which needn't begin with "https://". Null if it's empty, missing or invalid.</summary>
    public static Uri? ReadPage(Resources resources, string key)
    {
        var address = Read(resources, key)?.Trim();
        if (address?.Contains("://") == false) address = $"https://{address}";
        return Uri.TryCreate(address, UriKind.Absolute, out var page) ? page : null;
    }
}
