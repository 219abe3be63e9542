using System.Globalization;
using System.Text;

namespace Varnolo.Online;

/// <summary>What may stand in a name that others read. It takes no more room on their screens than letters need.</summary>
public static class PlayerNames
{
    public const int MaxLength = 12;

    // Without what styles texts or marks a place in them. The last ones are Hebrew, Arabic and Japanese.
    private const string Punctuation = " !#%&'()*+,-./:;=?@^_`|~¡¿·’\u05BE\u05F3\u05F4\u060C\u30FB";

    // They count as letters, but nobody sees them.
    private const string Blank = "\u115F\u1160\u3164\uFFA0";

    /// <summary>More of them on one letter reach into the lines above and below.</summary>
    private const int MostMarks = 2;

    /// <summary>The text without all that is no letter, digit, space or ordinary punctuation. It may be empty then.</summary>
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
            marks = isLetter ? MostMarks : IsMark(letter) ? marks - 1 : 0;
        }
        return clean.ToString().Trim();
    }

    /// <summary>Whether others can read all of the name.</summary>
    public static bool IsReadable(string name) => Clean(name) == Compose(name).Trim();

    /// <summary>What others call a player without a name that they could read; always the same for the same player.</summary>
    public static string MakeUp(string playerId) => $"Player#{1000 + (uint)Random.SeedFrom(playerId) % 9000}";

    /// <summary>Half a pair is no letter, nor is U+FFFE, and nothing can be put together from them.</summary>
    private static string Compose(string text) => string.Concat(text.EnumerateRunes()).Replace('\uFFFE', '\uFFFD').Normalize();

    /// <summary>
    /// Beyond the living scripts come signs as wide as a word, and copies of other letters; and one Arabic sign can stand for a
    /// whole sentence.
    /// </summary>
    private static bool IsLetter(Rune letter) =>
        Rune.IsLetter(letter) && (letter.IsBmp ? letter.Value is < 0xFB50 or > 0xFDFF && !Blank.Contains((char)letter.Value) : letter.Value >= 0x20000);

    private static bool IsMark(Rune letter) => Rune.GetUnicodeCategory(letter) is UnicodeCategory.NonSpacingMark or UnicodeCategory.SpacingCombiningMark;
}
