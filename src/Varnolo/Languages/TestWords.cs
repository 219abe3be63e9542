using System.Text;
using System.Text.RegularExpressions;

namespace Varnolo.Languages;

/// <summary>Converts English to the made-up language for tests, with accents wherever possible and words that are 40 % longer.</summary>
internal static partial class TestWords
{
    private const string Plain = "acdeghijklnorstuwyzACDEGHIJKLNORSTUWYZ", Accented = "áćďéĝĥíĵķĺñóŕšţúŵýžÁĆĎÉĜĤÍĴĶĹÑÓŔŠŢÚŴÝŽ";
    private const float Growth = .4f;

    /// <summary>Matches words. Tags and parts of placeholders are also matched, so that the letters in them don't count as words.</summary>
    [GeneratedRegex(@"<[^>]*>|_\{@\d*|\}_|\p{L}+")]
    private static partial Regex Word { get; }

    public static string Write(string text) => Word.Replace(text, static match => char.IsLetter(match.Value[0]) ? Stretch(match.Value) : match.Value);

    private static string Stretch(string word)
    {
        var stretched = new StringBuilder();
        var extraLetters = 0f;
        foreach (var letter in word)
        {
            var index = Plain.IndexOf(letter);
            var accented = index >= 0 ? Accented[index] : letter;
            stretched.Append(accented);
            extraLetters += Growth;
            if (extraLetters < 1) continue;
            stretched.Append(accented);
            extraLetters--;
        }
        return stretched.ToString();
    }
}
