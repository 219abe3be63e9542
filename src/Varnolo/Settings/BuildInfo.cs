/*
 * Joins the assembly's version to the bundle version parsed from the "BuildInfo" text resource; if
 * that resource is absent or malformed, GetBuildInfo returns null and GetVersion still produces a
 * text.
 */
using Newtonsoft.Json;
using Stagix;

namespace Varnolo.Settings;

/// <summary>The information about the build that is stored in the resources.</summary>
public sealed record BuildInfo([property: JsonProperty("bundleVersion")] string BundleVersion)
{
    public static string ApplicationVersion { get; } = typeof(BuildInfo).Assembly.GetName().Version!.ToString(3);

    /// <summary>Returns the version for display and support emails, for example "1.4.0 (27)".</summary>
    public static string GetVersion(Resources resources)
    {
        if (GetBuildInfo(resources) is { } build)
        {
            var version = $"{ApplicationVersion} ({build.BundleVersion})";
            Log.Info($"Loaded version: {version}");
            return version;
        }
        Log.Warning("BuildInfo.json not found or couldn't be loaded.");
        return $"{ApplicationVersion} (Unknown)";
    }

    public static BuildInfo? GetBuildInfo(Resources resources)
    {
        if (resources.Text("BuildInfo") is not { } text) return null;
        try
        {
            // JSON that consists only of "null" gives null here without an exception, so callers
            // see it as a missing resource.
            return JsonConvert.DeserializeObject<BuildInfo>(text);
        }
        catch (JsonException exception)
        {
            Log.Error($"Error parsing BuildInfo.json: {exception.Message}");
            return null;
        }
    }
}
