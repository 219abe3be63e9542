using System.Globalization;
using System.Runtime.CompilerServices;

namespace Stagix;

/// <summary>
/// How the player writes numbers and dates. Only text that is shown asks for it: every thread works with the invariant
/// culture, so that files and peers never depend on where the game runs.
/// </summary>
public static class PlayerCulture
{
    // Before any culture is asked for.
    private static readonly bool KnowsCultures = Icu.IsThere;

    /// <summary>The region that the machine is set to.</summary>
    public static CultureInfo OfSystem { get; } = CultureInfo.CurrentCulture;

    /// <summary>Invariant until a window opens, so that tests see the same everywhere.</summary>
    public static CultureInfo Current
    {
        get;
        set
        {
            field = value;
            // By the name, which also stands without ICU.
            var language = value.Name.Split('-')[0];
            IsRightToLeft = language is "ar" or "fa" or "he" or "ur";
            Characters = language switch { "ja" => "ja", "ko" => "ko", "zh" => "zh-CN", _ => null };
            Changes++;
        }
    } = CultureInfo.InvariantCulture;

    /// <summary>Whose money the player pays with. It does not follow the language.</summary>
    public static CultureInfo Region { get; set; } = CultureInfo.InvariantCulture;

    /// <summary>Moves on each time that <see cref="Current"/> is set. What was written before that has to be written anew.</summary>
    public static int Changes { get; private set; }

    /// <summary>Whether lines are read from the right.</summary>
    public static bool IsRightToLeft { get; private set; }

    /// <summary>The languages that the player has told the system, the dearest first, as tags: pl-PL.</summary>
    public static IReadOnlyList<string> PreferredLanguages { get; private set; } = [];

    /// <summary>Chinese, Japanese and Korean share characters: whose forms they have, or null to let each text decide.</summary>
    internal static string? Characters { get; private set; }

    internal static void FollowSystem(IReadOnlyList<string> languages)
    {
        Current = OfSystem;
        Region = OfSystem;
        PreferredLanguages = languages;
        if (!KnowsCultures) Log.Warning("[PlayerCulture] ICU is not installed: numbers and dates look the same in every language");
    }

#pragma warning disable CA2255 // Nothing may be written in another culture before this.
    [ModuleInitializer]
    internal static void MakeThreadsInvariant()
    {
        RuntimeHelpers.RunClassConstructor(typeof(PlayerCulture).TypeHandle);
        CultureInfo.CurrentCulture = CultureInfo.DefaultThreadCurrentCulture = CultureInfo.InvariantCulture;
    }
#pragma warning restore CA2255
}
