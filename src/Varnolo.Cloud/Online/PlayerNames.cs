using System.Globalization;
using System.Text;

namespace Varnolo.Online;

/// <summary>The characters that are allowed in names shown to others. None of them takes more space on screen than a letter.</summary>
public static class PlayerNames
{
    public const int MaxLength = 12;

    // Excludes characters that format text or mark placeholders in it. The last ones are Hebrew, Arabic and Japanese.
    private const string Punctuation = " !#%&'()*+,-./:;=?@^_`|~¡¿·’\u05BE\u05F3\u05F4\u060C\u30FB";

    // These count as letters but are invisible.
    private const string Blank = "\u115F\u1160\u3164\uFFA0";

    /// <summary>With more marks, a letter would reach into the lines above and below.</summary>
    private const int MaxMarks = 2;

    /// <summary>Removes everything except letters, digits, spaces and ordinary punctuation. The result can be empty.</summary>
    public static string Clean(string text, int maxLength = MaxLength)
    {
        var clean = new StringBuilder();
        var marks = 0;
        foreach (var letter in Compose(text[..Math.Min(text.Length, maxLength * 4)]).EnumerateRunes())
        {
            var isLetter = IsLetter(letter);
            if (!isLetter && !Rune.IsDigit(letter) && !(letter.IsBmp && Punctuation.Contains((char)letter.Value)) && !(marks > 0 && IsMark(letter))) continue;
            if (clean.Length + letter.Utf16SequenceLength > maxLength) break;
            clean.Append(letter);
            marks = isLetter ? MaxMarks : IsMark(letter) ? marks - 1 : 0;
        }
        return clean.ToString().Trim();
    }

    /// <summary>Whether others can read the whole name.</summary>
    public static bool IsReadable(string name) => Clean(name) == Compose(name).Trim();

    /// <summary>A name for players who have none that others can read. It's always the same for the same player.</summary>
    public static string MakeUp(string playerId) => $"Player#{1000 + (uint)Random.SeedFrom(playerId) % 9000}";

    /// <summary>Normalises the text. Unpaired surrogates and U+FFFE can't be normalised, so they are replaced first.</summary>
    private static string Compose(string text) => string.Concat(text.EnumerateRunes()).Replace('\uFFFE', '\uFFFD').Normalize();

    /// <summary>
    /// Excludes characters outside the scripts in use, which can be as wide as a word or look like other letters, and
    /// Arabic ligatures, which can stand for a whole sentence.
    /// </summary>
    private static bool IsLetter(Rune letter) =>
        Rune.IsLetter(letter) && (letter.IsBmp ? letter.Value is < 0xFB50 or > 0xFDFF && !Blank.Contains((char)letter.Value) : letter.Value >= 0x20000);

    private static bool IsMark(Rune letter) => Rune.GetUnicodeCategory(letter) is UnicodeCategory.NonSpacingMark or UnicodeCategory.SpacingCombiningMark;
}
