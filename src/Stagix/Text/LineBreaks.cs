namespace Stagix;

/// <summary>
/// Where a line may end: after spaces and hyphens, between the characters of Chinese and Japanese, and in Thai, which
/// writes no spaces between words, where a syllable surely begins.
/// </summary>
internal static class LineBreaks
{
    private const string NeverFirst = "、。，．！？：；）」』】〉》〕％ー…～ぁぃぅぇぉっゃゅょァィゥェォッャュョ々!?,.:;)]}%»”’";
    private const string NeverLast = "（「『【〈《〔([{«“‘";
    private const string ThaiSyllableStart = "เแโใไເແໂໃໄ";

    public static bool IsAllowed(string before, string after)
    {
        if (IsSpace(after)) return false;
        if (IsSpace(before) || before[^1] == '\u200B') return true;
        if (before is "-" or "–") return char.IsLetter(after[0]);
        if (IsIdeograph(before) || IsIdeograph(after)) return !NeverFirst.Contains(after[0]) && !NeverLast.Contains(before[0]);
        return IsThai(before[0]) && (ThaiSyllableStart.Contains(after[0]) || before[^1] == 'ะ' && IsThai(after[0]));
    }

    public static bool IsSpace(string cluster) => cluster is " " or "\t" or "\u3000";

    private static bool IsIdeograph(string cluster) =>
        cluster.Base() is >= 0x2E80 and <= 0x9FFF or >= 0xF900 and <= 0xFAFF or >= 0xFF00 and <= 0xFF60 or >= 0x20000 and <= 0x3FFFF;

    private static bool IsThai(char character) => character is >= '\u0E00' and <= '\u0EFF';
}
