using System.Runtime.InteropServices;

namespace Stagix;

/// <summary>
/// Looks for the ICU library, which contains the formats of languages and countries. Without it, the runtime would end the program at
/// its first text. Reading <see cref="IsAvailable"/> before that makes the runtime use the same formats for every language.
/// </summary>
public static class Icu
{
    private const int OldestVersion = 50, NewestVersion = 120;

    public static bool IsAvailable { get; } = Find();

    private static bool Find()
    {
        if (!OperatingSystem.IsLinux()) return true;
        for (var version = NewestVersion; version >= OldestVersion; version--)
            if (NativeLibrary.TryLoad("libicuuc.so." + version, out _)) return true;
        AppContext.SetSwitch("System.Globalization.Invariant", true);
        AppContext.SetSwitch("System.Globalization.PredefinedCulturesOnly", false);
        return false;
    }
}
