namespace Stagix;

/// <summary>
/// Decides where a line may end: after spaces and hyphens, and between Chinese and Japanese characters except within katakana words. Thai has no spaces between
/// words, so lines end where a new syllable is certain to begin.
/// </summary>
internal static class LineBreaks
{
    private const string ClosingMarks = "、。，．！？：；）」』】〉》〕％…～";
    private const string NeverFirst = ClosingMarks + "ーぁぃぅぇぉっゃゅょァィゥェォッャュョ々!?,.:;)]}%»”’";
    private const string NeverLast = "（「『【〈《〔([{«“‘";
    private const string JapanesePrefixes = "おご";
    private const string ThaiSyllableStart = "เแโใไເແໂໃໄ";
    private const char ThaiSyllableEnd = 'ะ';

    /// <summary>Whether a line may end between two clusters.</summary>
    public static bool IsAllowed(string before, string after)
    {
        if (IsSpace(after)) return false;
        if (IsSpace(before) || before[^1] == '\u200B') return true;
        if (before is "-" or "–") return char.IsLetter(after[0]);
        if (IsKatakana(before) && IsKatakana(after)) return false;
        if (IsIdeograph(before) || IsIdeograph(after)) return !NeverFirst.Contains(after[0]) && !NeverLast.Contains(before[0]);
        if (!IsThai(before[0])) return false;
        return ThaiSyllableStart.Contains(after[0]) || before[^1] == ThaiSyllableEnd && IsThai(after[0]);
    }

    /// <summary>Whether a possible line break is certain to be the end of a word.</summary>
    public static bool IsWordEnd(string before, string after)
    {
        // In Chinese, only punctuation shows where words end.
        if (ClosingMarks.Contains(before[0]) || NeverLast.Contains(after[0])) return true;
        if (!IsIdeograph(before))
        {
            // Other scripts only allow breaks between words. But a letter or digit may belong to the ideograph after it, such as "3" in "3個".
            var mayContinueWord = IsIdeograph(after) && char.IsLetterOrDigit(before[0]);
            return !mayContinueWord;
        }

        // In Japanese, many words end in hiragana.
        if (!IsHiragana(before)) return false;
        if (before == "を") return true;
        // More hiragana usually continue the word, unless they begin the verb for "there is".
        if (IsHiragana(after)) return before is "が" or "は" && after == "あ";
        return !JapanesePrefixes.Contains(before[0]);
    }

    public static bool IsSpace(string cluster) => cluster is " " or "\t" or "\u3000";

    /// <summary>Whether a cluster belongs to the Chinese or Japanese script, including kana and full-width punctuation.</summary>
    private static bool IsIdeograph(string cluster) => cluster.Base()
        is >= 0x2E80 and <= 0x9FFF
        or >= 0xF900 and <= 0xFAFF
        or >= 0xFF00 and <= 0xFF60
        or >= 0x20000 and <= 0x3FFFF;

    private static bool IsHiragana(string cluster) => cluster.Base() is >= 0x3041 and <= 0x309F;

    // Exclude the middle dot, because it separates words.
    private static bool IsKatakana(string cluster) => cluster.Base() is >= 0x30A1 and <= 0x30FF and not 0x30FB;

    /// <summary>Whether a character is Thai or Lao. Both scripts follow the same rules.</summary>
    private static bool IsThai(char character) => character is >= '\u0E00' and <= '\u0EFF';
}
