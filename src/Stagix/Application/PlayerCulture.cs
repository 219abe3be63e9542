using System.Globalization;
using System.Runtime.CompilerServices;

namespace Stagix;

/// <summary>
/// The player's formats for numbers and dates. Only displayed text uses them: every thread runs with the invariant culture,
/// so that files and network data don't depend on the machine's settings.
/// </summary>
public static class PlayerCulture
{
    // Must be initialised before any culture is used.
    private static readonly bool HasIcu = Icu.IsAvailable;

    /// <summary>The culture from the system settings.</summary>
    public static CultureInfo OfSystem { get; } = CultureInfo.CurrentCulture;

    /// <summary>The culture used for displayed text. Invariant until a window opens, so that tests get the same results on every machine.</summary>
    public static CultureInfo Current
    {
        get;
        set
        {
            field = value;
            // Use the language from the name, which is correct even without ICU.
            var language = value.Name.Split('-')[0];
            IsRightToLeft = language is "ar" or "fa" or "he" or "ur";
            GlyphLanguage = language switch { "ja" => "ja", "ko" => "ko", "zh" => "zh-CN", _ => null };
            Version++;
        }
    } = CultureInfo.InvariantCulture;

    /// <summary>The region whose currency the player pays in. It doesn't depend on the language.</summary>
    public static CultureInfo Region { get; set; } = CultureInfo.InvariantCulture;

    /// <summary>Incremented whenever <see cref="Current"/> is set. Text formatted before that must be formatted again.</summary>
    public static int Version { get; private set; }

    /// <summary>Whether text is read from right to left.</summary>
    public static bool IsRightToLeft { get; private set; }

    /// <summary>The player's preferred languages from the system settings, most preferred first, as tags such as "pl-PL".</summary>
    public static IReadOnlyList<string> PreferredLanguages { get; private set; } = [];

    /// <summary>
    /// The language whose character forms are used, or null to choose them for each text. Chinese, Japanese and Korean share characters but write them
    /// differently.
    /// </summary>
    internal static string? GlyphLanguage { get; private set; }

    internal static void FollowSystem(IReadOnlyList<string> languages)
    {
        Current = OfSystem;
        Region = OfSystem;
        PreferredLanguages = languages;
        if (!HasIcu) Log.Warning("[PlayerCulture] ICU is not installed: numbers and dates look the same in every language");
    }

#pragma warning disable CA2255 // Must run before any text is formatted in another culture.
    [ModuleInitializer]
    internal static void MakeThreadsInvariant()
    {
        // Remember the system's culture before replacing it.
        RuntimeHelpers.RunClassConstructor(typeof(PlayerCulture).TypeHandle);
        CultureInfo.DefaultThreadCurrentCulture = CultureInfo.InvariantCulture;
        CultureInfo.CurrentCulture = CultureInfo.InvariantCulture;
    }
#pragma warning restore CA2255
}
