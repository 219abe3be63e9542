using System.Globalization;
using Stagix;

namespace Varnolo.Languages;

/// <summary>Says phrases in the language that the player has chosen, and in English what that language lacks.</summary>
public static class Translator
{
    private static readonly string Folder = Path.Combine(AppContext.BaseDirectory, "Resources", "Languages");

    private static readonly Lazy<Language> English = new(static () => Language.Read(Locale.English, Folder));

    private const string NarrowSpace = "\u202F";

    private static Language? _language;

    /// <summary>Values that texts share, in named groups.</summary>
    public static IDictionary<string, IReadOnlyDictionary<string, CombinedText>> Variables { get; } =
        new Dictionary<string, IReadOnlyDictionary<string, CombinedText>>();

    /// <summary>The language that the game speaks now.</summary>
    public static Locale Locale { get; private set; } = Locale.English;

    /// <summary>The phrase in the player's language, else in English. What is no phrase's id comes back as it is.</summary>
    public static string Translate(string phraseId) => Find(phraseId).Text;

    /// <summary>Whether it is a phrase's id.</summary>
    internal static bool Knows(string phraseId) => English.Value.GetTranslationText(phraseId) != null;

    /// <summary>The phrase in English.</summary>
    public static string GetDefaultTranslation(string phraseId) => English.Value.GetTranslationText(phraseId) ?? phraseId;

    /// <summary>Whether there are words of a language.</summary>
    internal static bool Speaks(Locale locale) => File.Exists(Path.Combine(Folder, Language.GetFileName(locale)));

    /// <summary>Reads the phrases, so that the first label need not wait for them.</summary>
    internal static void Prepare() => _ = English.Value.GetTranslationText("");

    /// <summary>From now on everything that shows says it in this language.</summary>
    public static void Speak(Locale locale) => Speak(locale, locale == Locale.English ? null : Language.Read(locale, Folder));

    internal static void Speak(Locale locale, Language? words)
    {
        Locale = locale;
        _language = words;
        PlayerCulture.Current = FindCulture(locale);
    }

    /// <summary>Numbers and dates follow the language, in the system's own variant where it has one.</summary>
    private static CultureInfo FindCulture(Locale locale)
    {
        var culture = Locale.GetCodeOfTag(PlayerCulture.OfSystem.Name) == locale.Code && locale != Locale.Arabic
            ? PlayerCulture.OfSystem
            : CultureInfo.GetCultureInfo(locale.Culture);
        if (culture.NumberFormat.NumberGroupSeparator != NarrowSpace) return culture;
        // The shipped typeface has no narrow space.
        culture = (CultureInfo)culture.Clone();
        culture.NumberFormat.NumberGroupSeparator = culture.NumberFormat.CurrencyGroupSeparator = culture.NumberFormat.PercentGroupSeparator = "\u00A0";
        return culture;
    }

    /// <summary>The text with the language that it is in, whose rules decide about its wordings.</summary>
    internal static (string Text, Locale Locale) Find(string phraseId) =>
        _language?.GetTranslationText(phraseId) is { } text ? (text, Locale) : (GetDefaultTranslation(phraseId), Locale.English);
}
