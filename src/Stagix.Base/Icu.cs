using System.Runtime.InteropServices;

namespace Stagix;

/// <summary>
/// Looks for the ICU library, which contains the number and date formats of all languages. Without it, the runtime would crash as soon as it formats text. If
/// <see cref="IsAvailable"/> is read before that, the runtime uses the same formats for every language instead.
/// </summary>
public static class Icu
{
    // The runtime works with any of these versions.
    private const int OldestVersion = 50, NewestVersion = 120;

    public static bool IsAvailable { get; } = Find();

    private static bool Find()
    {
        // People set this variable for other programs that can't find ICU. The runtime would then know no languages, so that players couldn't choose one.
        Environment.SetEnvironmentVariable("DOTNET_SYSTEM_GLOBALIZATION_INVARIANT", null);
        if (!OperatingSystem.IsLinux()) return true;
        for (var version = NewestVersion; version >= OldestVersion; version--)
            if (NativeLibrary.TryLoad("libicuuc.so." + version, out _)) return true;
        // Without these switches, the runtime would look for the library itself and fail.
        AppContext.SetSwitch("System.Globalization.Invariant", true);
        AppContext.SetSwitch("System.Globalization.PredefinedCulturesOnly", false);
        return false;
    }
}
