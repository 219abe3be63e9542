using Stagix;

namespace Varnolo.Languages;

/// <summary>Converts between languages' English names and their codes.</summary>
internal static class LanguageCode
{
    private static readonly (string Name, string Code)[] Codes =
    [
        ("afrikaans", "af"), ("albanian", "sq"), ("amharic", "am"), ("arabic", "ar"), ("armenian", "hy"), ("azerbaijani", "az"),
        ("basque", "eu"), ("belarusian", "be"), ("bengali", "bn"), ("bosnian", "bs"), ("bulgarian", "bg"), ("catalan", "ca"),
        ("cebuano", "ceb"), ("chinese", "zh"), ("corsican", "co"), ("croatian", "hr"), ("czech", "cs"), ("danish", "da"), ("dutch", "nl"),
        ("english", "en"), ("esperanto", "eo"), ("estonian", "et"), ("finnish", "fi"), ("french", "fr"), ("frisian", "fy"),
        ("galician", "gl"), ("georgian", "ka"), ("german", "de"), ("greek", "el"), ("gujarati", "gu"), ("haitian", "ht"), ("hausa", "ha"),
        ("hawaiian", "haw"), ("hebrew", "he"), ("hindi", "hi"), ("hmong", "hmn"), ("hungarian", "hu"), ("icelandic", "is"), ("igbo", "ig"),
        ("indonesian", "id"), ("irish", "ga"), ("italian", "it"), ("japanese", "ja"), ("javanese", "jw"), ("kannada", "kn"),
        ("kazakh", "kk"), ("khmer", "km"), ("korean", "ko"), ("kurdish", "ku"), ("kyrgyz", "ky"), ("lao", "lo"), ("latin", "la"),
        ("latvian", "lv"), ("lithuanian", "lt"), ("luxembourgish", "lb"), ("macedonian", "mk"), ("malagasy", "mg"), ("malay", "ms"),
        ("malayalam", "ml"), ("maltese", "mt"), ("maori", "mi"), ("marathi", "mr"), ("mongolian", "mn"), ("myanmar", "my"),
        ("nepali", "ne"), ("norwegian", "no"), ("nyanja", "ny"), ("pashto", "ps"), ("persian", "fa"), ("polish", "pl"),
        ("portuguese", "pt"), ("punjabi", "pa"), ("romanian", "ro"), ("russian", "ru"), ("samoan", "sm"), ("gaelic", "gd"),
        ("serbian", "sr"), ("sesotho", "st"), ("shona", "sn"), ("sindhi", "sd"), ("sinhala", "si"), ("slovak", "sk"), ("slovenian", "sl"),
        ("somali", "so"), ("spanish", "es"), ("sundanese", "su"), ("swahili", "sw"), ("swedish", "sv"), ("tagalog", "tl"), ("tajik", "tg"),
        ("tamil", "ta"), ("telugu", "te"), ("thai", "th"), ("turkish", "tr"), ("ukrainian", "uk"), ("urdu", "ur"), ("uzbek", "uz"),
        ("vietnamese", "vi"), ("welsh", "cy"), ("xhosa", "xh"), ("yiddish", "yi"), ("yoruba", "yo"), ("zulu", "zu"),
    ];

    /// <summary>Returns the code for an English name, or an empty string if the name is unknown.</summary>
    public static string GetCode(string name) => Array.Find(Codes, entry => entry.Name == name.ToLowerInvariant()).Code ?? "";

    /// <summary>
    /// Returns the code of the player's preferred language in the system settings,
    /// or an empty string if it is unknown. All variants of Chinese share a code.
    /// </summary>
    public static string GetCode() => PlayerCulture.PreferredLanguages.Select(Locale.GetCodeOfTag).FirstOrDefault(IsValidCode) ?? "";

    /// <summary>Returns the language's English name, capitalised, or an empty string for an unknown code.</summary>
    public static string GetName(string code)
    {
        if (!IsValidCode(code)) return "";
        var name = Array.Find(Codes, entry => entry.Code == code).Name;
        return char.ToUpperInvariant(name[0]) + name[1..];
    }

    public static bool IsValidCode(string code) => Array.Exists(Codes, entry => entry.Code == code);

    public static List<string> GetAllCodes() => [.. Codes.Select(static entry => entry.Code)];
}
