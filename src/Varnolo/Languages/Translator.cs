using System.Globalization;
using Stagix;

namespace Varnolo.Languages;

/// <summary>Says phrases in the language that the player has chosen, and in English what that language lacks.</summary>
public static class Translator
{
    private static readonly string Folder = Path.Combine(AppContext.BaseDirectory, "Resources", "Languages");

    private static readonly Lazy<Language> English = new(static () => Language.Read(Locale.English, Folder));

    private static Language? _language;

    /// <summary>The language that the game speaks now.</summary>
    public static Locale Locale { get; private set; } = Locale.English;

    /// <summary>The phrase in the player's language, else in English. What is no phrase's id comes back as it is.</summary>
    public static string Translate(string phraseId) => Find(phraseId).Text;

    /// <summary>The phrase in English.</summary>
    public static string GetDefaultTranslation(string phraseId) => English.Value.GetTranslationText(phraseId) ?? phraseId;

    /// <summary>Whether there are words of a language.</summary>
    internal static bool Speaks(Locale locale) => File.Exists(Path.Combine(Folder, Language.GetFileName(locale)));

    /// <summary>Reads the phrases, so that the first label need not wait for them.</summary>
    internal static void Prepare() => _ = English.Value.GetTranslationText("");

    internal static void Speak(Locale locale, CultureInfo culture)
    {
        (Locale, _language) = (locale, locale.Code == Locale.English.Code ? null : Language.Read(locale, Folder));
        PlayerCulture.Current = culture;
    }

    /// <summary>The text with the language that it is in, whose rules decide about its wordings.</summary>
    internal static (string Text, Locale Locale) Find(string phraseId) =>
        _language?.GetTranslationText(phraseId) is { } text ? (text, Locale) : (GetDefaultTranslation(phraseId), Locale.English);
}
