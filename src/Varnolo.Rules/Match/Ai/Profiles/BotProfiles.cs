/*
 * Converts the provider's data when All is first read, and keeps the list until ReloadProfiles
 * replaces it. Lookups by name go through that list, so Choose can trigger the load, and it still
 * returns a profile if loading failed.
 */
namespace Varnolo.Match.Ai.Profiles;

/// <summary>The bots' styles of play, loaded once from their provider.</summary>
public sealed class BotProfiles(IBotProfileDataProvider provider)
{
    private static readonly BotProfile Default = new("Default", default, SearchDepth: 1, StandardMoveCullWeight: 0);

    /// <summary>
    /// Null means not loaded yet. A failed load stores an empty list, so All doesn't try again;
    /// only ReloadProfiles does.
    /// </summary>
    private List<BotProfile>? _cachedProfiles;

    public IReadOnlyList<BotProfile> All => _cachedProfiles ??= LoadProfilesFromConfig();

    public BotProfile? GetByName(string? name) => All.FirstOrDefault(profile => profile.Name == name);

    public void ReloadProfiles() => _cachedProfiles = LoadProfilesFromConfig();

    /// <summary>Returns the profile with this name. Falls back to the legacy bot, then to any profile, then to one without preferences.</summary>
    public BotProfile Choose(string? name)
    {
        if (GetByName(name) is { } profile) return profile;
        // A null or empty name falls back without a warning.
        if (!string.IsNullOrEmpty(name)) Log.Warning($"[AIService] Unknown bot profile '{name}'");
        if (GetByName(BotProfileNames.LegacyBot) is { } legacy) return legacy;
        Log.Error("[AIService] LegacyBot profile not found in config, using default values");
        return All.FirstOrDefault() ?? Default;
    }

    private List<BotProfile> LoadProfilesFromConfig()
    {
        try
        {
            // Building the list runs Convert inside the try block, so one entry that throws
            // discards the whole load.
            List<BotProfile> profiles = [.. provider.GetAllBotProfileData().Select(Convert)];
            Log.Info($"[BotProfiles] Loaded {profiles.Count} bot profiles from config");
            return profiles;
        }
        catch (Exception exception)
        {
            Log.Exception(exception, "[BotProfiles] Failed to load profiles from config");
            return [];
        }
    }

    private static BotProfile Convert(BotProfileData data)
    {
        var weights = data.Heuristics?.FirstOrDefault() ?? new();
        return new(
            data.ProfileId,
            new(weights.WinWeight, weights.ExtraMoveWeight, weights.CaptureWeight, weights.StoreValueWeight, weights.BoostWeight),
            data.SearchDepth,
            data.StandardMoveCullWeight);
    }
}
