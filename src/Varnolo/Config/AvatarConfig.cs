/*
 * Supplies the avatar settings from a table that can be changed remotely. AvatarConfig gets the
 * table from its base class and reads Data on each access, so callers see the values of whichever
 * table is current.
 */
using Newtonsoft.Json;

namespace Varnolo.Config;

public interface IAvatarConfigProvider : IRemoteConfigDataProvider<AvatarConfigData>
{
    int TutorialUnlockLevel { get; }
    string DefaultCosmeticsGroupName { get; }
    string DefaultAvatarGroupName { get; }

    /// <summary>Always true, because the game never uses an invalid table.</summary>
    bool IsValid { get; }
}

/// <summary>The initial look of new players, and the level at which they learn how to change it.</summary>
public sealed class AvatarConfigData : IValidatedConfigData
{
    private const int MinUnlockLevel = 4;

    /// <summary>
    /// The initial values here apply when the JSON omits a key, so a table without this one gives
    /// level 14.
    /// </summary>
    [JsonProperty("tutorialUnlockLevel")] public int TutorialUnlockLevel { get; set; } = 14;
    [JsonProperty("defaultCosmeticsGroupName")] public string DefaultCosmeticsGroupName { get; set; } = "initial_items";
    [JsonProperty("defaultAvatarGroupName")] public string DefaultAvatarGroupName { get; set; } = "default_avatar";

    /// <summary>
    /// Level 4 passes and level 3 fails. The names are checked despite their defaults, because an
    /// empty string in the JSON still replaces them.
    /// </summary>
    public bool ValidateData() =>
        TutorialUnlockLevel >= MinUnlockLevel && !string.IsNullOrEmpty(DefaultCosmeticsGroupName) && !string.IsNullOrEmpty(DefaultAvatarGroupName);
}

internal sealed class AvatarConfig : RemoteConfig<AvatarConfig, AvatarConfigData>, IAvatarConfigProvider
{
    private AvatarConfig() { }

    public int TutorialUnlockLevel => Data.TutorialUnlockLevel;
    public string DefaultCosmeticsGroupName => Data.DefaultCosmeticsGroupName;
    public string DefaultAvatarGroupName => Data.DefaultAvatarGroupName;
    public bool IsValid => Data.ValidateData();

    protected override string DataPath => "Data/Avatar";
    protected override string RemoteConfigPath => "avatar";
}
