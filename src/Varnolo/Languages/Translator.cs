using System.Globalization;
using Stagix;

namespace Varnolo.Languages;

/// <summary>Returns phrases in the language that the player has chosen, or in English if that language lacks them.</summary>
public static class Translator
{
    private static readonly string Folder = Path.Combine(AppContext.BaseDirectory, "Resources", "Languages");

    private static readonly Lazy<Language> English = new(static () => Language.Read(Locale.English, Folder));

    private const string NarrowSpace = "\u202F";

    private static Language? _language;

    /// <summary>Values that any text can use, in named groups.</summary>
    public static IDictionary<string, IReadOnlyDictionary<string, CombinedText>> Variables { get; } =
        new Dictionary<string, IReadOnlyDictionary<string, CombinedText>>();

    /// <summary>The current language of the game.</summary>
    public static Locale Locale { get; private set; } = Locale.English;

    /// <summary>
    /// Returns the phrase in the player's language, or in English if it isn't translated. A text that isn't the id of a phrase is returned unchanged.
    /// </summary>
    public static string Translate(string phraseId) => Find(phraseId).Text;

    /// <summary>Whether this is the id of a phrase.</summary>
    internal static bool IsPhraseId(string phraseId) => English.Value.GetTranslationText(phraseId) != null;

    /// <summary>Returns the phrase in English. A text that isn't the id of a phrase is returned unchanged.</summary>
    public static string GetDefaultTranslation(string phraseId) => English.Value.GetTranslationText(phraseId) ?? phraseId;

    /// <summary>Whether there are translations for a language.</summary>
    internal static bool HasTranslations(Locale locale) => File.Exists(Path.Combine(Folder, Language.GetFileName(locale)));

    /// <summary>Loads the phrases in advance, so that the first label doesn't have to wait for them.</summary>
    internal static void Prepare() => _ = English.Value.GetTranslationText("");

    /// <summary>Sets the language of everything that is shown from now on.</summary>
    public static void SetLanguage(Locale locale)
    {
        // English needs no translations besides the default ones.
        var language = locale == Locale.English ? null : Language.Read(locale, Folder);
        SetLanguage(locale, language);
    }

    internal static void SetLanguage(Locale locale, Language? language)
    {
        Locale = locale;
        _language = language;
        PlayerCulture.Current = FindCulture(locale);
    }

    /// <summary>
    /// Returns the culture for numbers and dates: the system's own variant of the language if it has one, otherwise the default one.
    /// </summary>
    private static CultureInfo FindCulture(Locale locale)
    {
        var isSystemLanguage = Locale.GetCodeOfTag(PlayerCulture.OfSystem.Name) == locale.Code;
        // Some variants of Arabic have separators that don't suit the digits 0 to 9, so Arabic always uses the default one.
        var culture = isSystemLanguage && locale != Locale.Arabic ? PlayerCulture.OfSystem : CultureInfo.GetCultureInfo(locale.Culture);
        if (culture.NumberFormat.NumberGroupSeparator != NarrowSpace) return culture;
        // Separate groups of digits with a normal non-breaking space, because the game's typeface has no narrow one.
        culture = (CultureInfo)culture.Clone();
        culture.NumberFormat.NumberGroupSeparator = "\u00A0";
        culture.NumberFormat.CurrencyGroupSeparator = "\u00A0";
        culture.NumberFormat.PercentGroupSeparator = "\u00A0";
        return culture;
    }

    /// <summary>Returns the text together with its language, whose rules determine the wordings.</summary>
    internal static (string Text, Locale Locale) Find(string phraseId)
    {
        var translation = _language?.GetTranslationText(phraseId);
        return translation == null ? (GetDefaultTranslation(phraseId), Locale.English) : (translation, Locale);
    }
}
