using System.Globalization;
using Stagix;

namespace Varnolo.Languages;

/// <summary>A language that the game supports, with its rules.</summary>
/// <param name="Code">The code in the name of the file with its phrases.</param>
/// <param name="Name">In English.</param>
/// <param name="NativeName">In the language itself.</param>
/// <param name="Culture">The culture for numbers and dates, unless the system uses another variant of the language.</param>
/// <param name="PluralFormCount">The number of plural forms.</param>
/// <param name="GetPluralForm">Returns the index of the plural form for a number.</param>
public sealed record Locale(string Code, string Name, string NativeName, string Culture, int PluralFormCount, Func<decimal, int> GetPluralForm)
{
    // Invisible characters that control the writing direction.
    private const char FirstStrongIsolate = '\u2068', PopDirectionalIsolate = '\u2069', RightToLeftMark = '\u200F';

    public static readonly Locale English = new("en", "English", "English", "en-US", 2, SingularForOne);

    /// <summary>English with accents and longer words, for finding labels that are too small and texts that can't be translated.</summary>
    public static readonly Locale Test = new("test", "Test", "Ţéšţ", "en-US", 2, SingularForOne);

    public static readonly Locale Arabic = new("ar", "Arabic", "العربية", "ar-AE", 6, ArabicForm);

    /// <summary>In the order in which they are offered to players.</summary>
    public static IReadOnlyList<Locale> All { get; } =
    [
        English,
        new("de", "German", "Deutsch", "de-DE", 2, SingularForOne),
        new("es", "Spanish", "Español", "es-ES", 2, SingularForOne),
        new("fr", "French", "Français", "fr-FR", 2, SingularBelowTwo),
        new("pt", "Portuguese", "Português", "pt-BR", 2, SingularBelowTwo),
        new("pl", "Polish", "Polski", "pl-PL", 3, PolishForm),
        new("ru", "Russian", "Русский", "ru-RU", 3, RussianForm),
        new("tr", "Turkish", "Türkçe", "tr-TR", 1, SingleForm),
        Arabic,
        new("zh", "Chinese", "简体中文", "zh-CN", 1, SingleForm),
        new("ja", "Japanese", "日本語", "ja-JP", 1, SingleForm),
        new("ko", "Korean", "한국어", "ko-KR", 1, SingleForm),
    ];

    /// <summary>Returns null for an unknown code.</summary>
    public static Locale? Find(string code) => code == Test.Code ? Test : All.FirstOrDefault(locale => locale.Code == code);

    /// <summary>Returns the language code of a tag from the system settings: pl for pl-PL, zh for zh-Hant-TW.</summary>
    internal static string GetCodeOfTag(string tag) => tag.Split('-', '_')[0].ToLowerInvariant();

    /// <summary>
    /// Whether this machine can display the language. The game ships fonts with Latin, Greek and Cyrillic letters. Other scripts
    /// need a system font, which may be missing.
    /// </summary>
    public bool CanBeWritten => Fonts.CanWrite(NativeName, Code);

    public bool IsRightToLeft => Code == "ar";

    /// <summary>
    /// Converts text to upper case. Only Turkish needs its own culture for this. Loading a culture can take 100 ms, because it includes the sorting rules for
    /// Chinese and Japanese.
    /// </summary>
    internal string ToUpper(string text) => Code == "tr" ? text.ToUpper(CultureInfo.GetCultureInfo(Culture)) : text.ToUpperInvariant();

    /// <summary>Isolates a name with the opposite writing direction, so that it doesn't disturb the text around it.</summary>
    internal string IsolateDirection(string input)
    {
        var isInputRightToLeft = input.AsSpan().IndexOfAnyInRange('\u0590', '\u08FF') >= 0;
        var hasOppositeDirection = isInputRightToLeft != IsRightToLeft && input.Any(char.IsLetter);
        return hasOppositeDirection ? $"{FirstStrongIsolate}{input}{PopDirectionalIsolate}" : input;
    }

    /// <summary>Makes a sentence follow the writing direction of its language, even if it starts with a foreign word.</summary>
    internal string MarkDirection(string sentence)
    {
        var startsWithForeignWord = IsRightToLeft && sentence.Length > 0 && char.IsAsciiLetter(sentence[0]);
        return startsWithForeignWord ? $"{RightToLeftMark}{sentence}" : sentence;
    }

    public bool Equals(Locale? other) => other?.Code == Code;

    public override int GetHashCode() => Code.GetHashCode(StringComparison.Ordinal);

    /// <summary>The format stored in the preferences, for example "Polish (pl)".</summary>
    public override string ToString() => string.Create(CultureInfo.InvariantCulture, $"{Name} ({Code})");

    private static int SingleForm(decimal number) => 0;

    private static int SingularForOne(decimal number) => number == 1 ? 0 : 1;

    private static int SingularBelowTwo(decimal number) => number is >= 0 and < 2 ? 0 : 1;

    private static int PolishForm(decimal number)
    {
        if (number == 1) return 0;
        return EndsInTwoToFour(number) ? 1 : 2;
    }

    private static int RussianForm(decimal number)
    {
        // 21 and 31 have the same form as 1, and fractions the same as 2.
        if (number % 10 == 1 && number % 100 != 11) return 0;
        var isFraction = number % 1 != 0;
        return isFraction || EndsInTwoToFour(number) ? 1 : 2;
    }

    /// <summary>The forms are: zero, one, two, few, many and other.</summary>
    private static int ArabicForm(decimal number) => number switch
    {
        0 or 1 or 2 => (int)number,
        _ => (number % 100) switch
        {
            >= 3 and <= 10 => 3,
            >= 11 => 4,
            _ => 5,
        },
    };

    private static bool EndsInTwoToFour(decimal number) => number % 10 is 2 or 3 or 4 && number % 100 is not (12 or 13 or 14);
}
