using Varnolo.Core.Services;

namespace Varnolo.Settings;

/// <summary>For what the settings screen has to tell.</summary>
internal sealed class SettingsSignal : Signal;
