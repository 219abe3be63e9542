using Varnolo.Core.Services;

namespace Varnolo.Settings;

/// <summary>A signal from the settings screen.</summary>
internal sealed class SettingsSignal : Signal;
