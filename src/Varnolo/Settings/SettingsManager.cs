using Varnolo.Core.Services;
using Varnolo.Sound;

namespace Varnolo.Settings;

/// <summary>Stores the player's settings between runs and applies them.</summary>
public sealed partial class SettingsManager : Manager<SettingsManager>
{
    private const string SettingsKey = "GAME_SETTINGS";

    [Injected] public partial GameSettings GameSettings { get; }

    public override void Initialize() => Instance = this;

    public void SerializeSettings() => Stage.Prefs.Set(SettingsKey, GameSettings.ToJson());

    public void DeserializeSettings()
    {
        if (Stage.Prefs.GetString(SettingsKey) is { Length: > 0 } json) GameSettings.Overwrite(json);
    }

    /// <summary>Saves and applies the settings. Must be called after every change.</summary>
    public void ApplySettings()
    {
        SerializeSettings();
        ApplySoundSettings();
        GameSettings.Haptics.IsEnabled = GameSettings.Vibration;
    }

    /// <summary>Switches the sets of effects and of music on or off.</summary>
    public void ApplySoundSettings()
    {
        foreach (var set in NoiseManager.GetNoiseSets())
        {
            // There are several sets of effects: "Sfx" and "AfarSfx".
            if (HasSuffix(set, NoiseManager.EffectsName)) set.ChangeActive(GameSettings.Sfx);
            else if (HasSuffix(set, NoiseManager.MusicName)) set.ChangeActive(GameSettings.Music);
        }

        static bool HasSuffix(NoiseSet set, string suffix) => set.Node.Name.EndsWith(suffix, StringComparison.OrdinalIgnoreCase);
    }

    protected override void Start()
    {
        GameSettings.Initialize();
        DeserializeSettings();
        ApplySettings();
    }
}
