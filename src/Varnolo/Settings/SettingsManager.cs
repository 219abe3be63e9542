using Varnolo.Core.Services;
using Varnolo.Sound;

namespace Varnolo.Settings;

/// <summary>Stores the player's settings between runs and applies them. Call <see cref="ApplySettings"/> after every change.</summary>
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

    public void ApplySettings()
    {
        SerializeSettings();
        ApplySoundSettings();
        GameSettings.Haptics.IsEnabled = GameSettings.Vibration;
    }

    /// <summary>Switches each sound set on or off. The suffix of its name determines which setting applies.</summary>
    public void ApplySoundSettings()
    {
        foreach (var set in NoiseManager.GetNoiseSets())
            if (set.Node.Name.EndsWith(NoiseManager.EffectsName, StringComparison.OrdinalIgnoreCase)) set.ChangeActive(GameSettings.Sfx);
            else if (set.Node.Name.EndsWith(NoiseManager.MusicName, StringComparison.OrdinalIgnoreCase)) set.ChangeActive(GameSettings.Music);
    }

    protected override void Start()
    {
        GameSettings.Initialize();
        DeserializeSettings();
        ApplySettings();
    }
}
