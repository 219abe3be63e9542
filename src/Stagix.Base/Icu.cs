using System.Runtime.InteropServices;

namespace Stagix;

/// <summary>
/// Looks for the library with the formats of languages and countries. Without it, the runtime would end the program at its
/// first text, unless <see cref="IsAvailable"/> has been read before.
/// </summary>
public static class Icu
{
    private const int Oldest = 50, Newest = 120;

    public static bool IsAvailable { get; } = Find();

    private static bool Find()
    {
        if (!OperatingSystem.IsLinux()) return true;
        for (var version = Newest; version >= Oldest; version--)
            if (NativeLibrary.TryLoad("libicuuc.so." + version, out _)) return true;
        AppContext.SetSwitch("System.Globalization.Invariant", true);
        AppContext.SetSwitch("System.Globalization.PredefinedCulturesOnly", false);
        return false;
    }
}
