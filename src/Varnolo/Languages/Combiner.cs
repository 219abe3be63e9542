using System.Globalization;
using System.Text.RegularExpressions;
using Stagix;

namespace Varnolo.Languages;

/// <summary>Inserts names and numbers into a statement, and selects the wordings that match the numbers.</summary>
internal static partial class Combiner
{
    /// <summary>The placeholder in a text that has only one input.</summary>
    public const string PlaceHolder = "_{@}_";

    private const string NoInput = "-";

    /// <summary>The placeholder for one of several inputs, which are numbered from 1.</summary>
    [GeneratedRegex(@"_{@(?<Index>\d+)}_")]
    public static partial Regex IndexedPlaceHolder { get; }

    /// <summary>
    /// The placeholder for a wording that depends on a number, with one wording per plural form of the language: _{@1|stone|stones}_.
    /// </summary>
    [GeneratedRegex(@"_{@(?<Index>\d+)\|(?<Wordings>.+?)}_")]
    public static partial Regex IndexedPlaceHoldersConditionals { get; }

    public static CombinedText Combine(string singular, string plural, int number) => Combine(number == 1 ? singular : plural, number);

    public static CombinedText Combine(string statement, int number) => CombinedText.Get(statement, [CombinedText.Number(number)]);

    public static CombinedText Combine(string statement, string word) => CombinedText.Get(statement, word);

    public static CombinedText Combine(string statement, string[] words) => CombinedText.Get(statement, words);

    public static CombinedText Combine(string statement, object[] values) =>
        CombinedText.Get(statement, Array.ConvertAll(values, static value => Convert.ToString(value, PlayerCulture.Current) ?? ""));

    internal static string Fill(string statement, Locale locale, CombinedText[] inputs, Func<CombinedText, string> getText)
    {
        if (!statement.Contains("_{@", StringComparison.Ordinal)) return statement;
        if (statement.Contains(PlaceHolder, StringComparison.Ordinal))
            return statement.Replace(PlaceHolder, locale.IsolateDirection(getText(inputs[0])), StringComparison.Ordinal);
        statement = IndexedPlaceHolder.Replace(statement, match => Find(match) is { } input ? locale.IsolateDirection(getText(input)) : NoInput);
        return IndexedPlaceHoldersConditionals.Replace(
            statement, match => Find(match) is { } input ? SelectWording(input, match.Groups["Wordings"].Value.Split('|')) : NoInput);

        CombinedText? Find(System.Text.RegularExpressions.Match match) =>
            int.TryParse(match.Groups["Index"].ValueSpan, CultureInfo.InvariantCulture, out var index) && index >= 1 && index <= inputs.Length
                ? inputs[index - 1]
                : null;

        string SelectWording(CombinedText input, string[] wordings) =>
            (input.Value ?? ParseNumber(getText(input))) is { } number ? wordings[Math.Min(locale.GetPluralForm(number), wordings.Length - 1)] : "";
    }

    private static decimal? ParseNumber(string text) =>
        decimal.TryParse(text, NumberStyles.Float | NumberStyles.AllowThousands, PlayerCulture.Current, out var number) ? number : null;
}
