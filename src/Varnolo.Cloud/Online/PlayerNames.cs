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

    private const int FirstArabicLigature = 0xFB50, LastArabicLigature = 0xFDFF;

    /// <summary>The first of the rare Chinese characters. Between the common letters and these are the historic scripts.</summary>
    private const int FirstRareIdeograph = 0x20000;

    /// <summary>How many accents and similar marks a letter can have. More would reach into the lines above and below.</summary>
    private const int MaxMarks = 2;

    /// <summary>Only this many times the maximum length is read, to limit the work for a very long text. Some characters may be removed.</summary>
    private const int ReadLengthFactor = 4;

    /// <summary>Removes everything except letters, digits, spaces and ordinary punctuation. The result can be empty.</summary>
    public static string Clean(string text, int maxLength = MaxLength)
    {
        var clean = new StringBuilder();
        // How many more marks the last letter can have.
        var marksLeft = 0;
        var start = text[..Math.Min(text.Length, maxLength * ReadLengthFactor)];
        foreach (var rune in Compose(start).EnumerateRunes())
        {
            var isMark = IsMark(rune);
            if (isMark && marksLeft == 0) continue;
            if (!isMark && !IsLetter(rune) && !Rune.IsDigit(rune) && !IsPunctuation(rune)) continue;
            if (clean.Length + rune.Utf16SequenceLength > maxLength) break;
            clean.Append(rune);
            if (isMark) marksLeft--;
            else marksLeft = IsLetter(rune) ? MaxMarks : 0;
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
    private static bool IsLetter(Rune rune)
    {
        if (!Rune.IsLetter(rune)) return false;
        if (!rune.IsBmp) return rune.Value >= FirstRareIdeograph;
        var isLigature = rune.Value is >= FirstArabicLigature and <= LastArabicLigature;
        return !isLigature && !InvisibleLetters.Contains((char)rune.Value);
    }

    private static bool IsPunctuation(Rune rune) => rune.IsBmp && Punctuation.Contains((char)rune.Value);

    private static bool IsMark(Rune rune) => Rune.GetUnicodeCategory(rune) is UnicodeCategory.NonSpacingMark or UnicodeCategory.SpacingCombiningMark;
}
