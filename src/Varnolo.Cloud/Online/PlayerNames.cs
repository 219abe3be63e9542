using System.Globalization;
using System.Text;

namespace Varnolo.Online;

/// <summary>Checks and cleans the names that players show to others. No allowed character takes up more space than a letter.</summary>
public static class PlayerNames
{
    public const int MaxLength = 12;

    // Excludes characters that could format text or mark placeholders. The last ones are Hebrew, Arabic and Japanese.
    private const string Punctuation = " !#%&'()*+,-./:;=?@^_`|~¡¿·’\u05BE\u05F3\u05F4\u060C\u30FB";

    // These count as letters but are invisible.
    private const string InvisibleLetters = "\u115F\u1160\u3164\uFFA0";

    /// <summary>How many accents and similar marks a letter can have. More would reach into the lines above and below.</summary>
    private const int MaxMarks = 2;

    /// <summary>Removes everything except letters, digits, spaces and ordinary punctuation. The result can be empty.</summary>
    public static string Clean(string text, int maxLength = MaxLength)
    {
        var clean = new StringBuilder();
        var marksLeft = 0;
        foreach (var rune in Compose(text[..Math.Min(text.Length, maxLength * 4)]).EnumerateRunes())
        {
            var isLetter = IsLetter(rune);
            if (!isLetter && !Rune.IsDigit(rune) && !(rune.IsBmp && Punctuation.Contains((char)rune.Value)) && !(marksLeft > 0 && IsMark(rune))) continue;
            if (clean.Length + rune.Utf16SequenceLength > maxLength) break;
            clean.Append(rune);
            marksLeft = isLetter ? MaxMarks : IsMark(rune) ? marksLeft - 1 : 0;
        }
        return clean.ToString().Trim();
    }

    /// <summary>Whether the name can be shown to others without removing anything.</summary>
    public static bool IsReadable(string name) => Clean(name) == Compose(name).Trim();

    /// <summary>Returns a name for players without a readable one. The same player always gets the same name.</summary>
    public static string MakeUp(string playerId) => $"Player#{1000 + (uint)Random.SeedFrom(playerId) % 9000}";

    /// <summary>Normalises the text. Unpaired surrogates and U+FFFE can't be normalised, so they are replaced first.</summary>
    private static string Compose(string text) => string.Concat(text.EnumerateRunes()).Replace('\uFFFE', '\uFFFD').Normalize();

    /// <summary>
    /// Whether names can contain this letter. Excludes historic scripts, whose letters can be as wide as a word or look like others, and
    /// Arabic ligatures, which can stand for a whole sentence.
    /// </summary>
    private static bool IsLetter(Rune rune) =>
        Rune.IsLetter(rune) && (rune.IsBmp ? rune.Value is < 0xFB50 or > 0xFDFF && !InvisibleLetters.Contains((char)rune.Value) : rune.Value >= 0x20000);

    private static bool IsMark(Rune rune) => Rune.GetUnicodeCategory(rune) is UnicodeCategory.NonSpacingMark or UnicodeCategory.SpacingCombiningMark;
}
