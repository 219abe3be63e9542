using System.Globalization;
using System.Text.RegularExpressions;
using Stagix;
using PlaceHolderMatch = System.Text.RegularExpressions.Match;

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

    /// <summary>Replaces all placeholders in a statement. Those without an input become a dash.</summary>
    /// <param name="getText">Returns the text of an input, in English or in the player's language.</param>
    internal static string Fill(string statement, Locale locale, CombinedText[] inputs, Func<CombinedText, string> getText)
    {
        if (!statement.Contains("_{@", StringComparison.Ordinal)) return statement;
        if (statement.Contains(PlaceHolder, StringComparison.Ordinal))
            return statement.Replace(PlaceHolder, locale.IsolateDirection(getText(inputs[0])), StringComparison.Ordinal);
        var withInputs = IndexedPlaceHolder.Replace(statement, InsertInput);
        return IndexedPlaceHoldersConditionals.Replace(withInputs, SelectWording);

        string InsertInput(PlaceHolderMatch match)
        {
            var input = FindInput(match);
            return input == null ? NoInput : locale.IsolateDirection(getText(input));
        }

        string SelectWording(PlaceHolderMatch match)
        {
            var input = FindInput(match);
            if (input == null) return NoInput;
            var number = input.Value ?? ParseNumber(getText(input));
            if (number == null) return "";
            var wordings = match.Groups["Wordings"].Value.Split('|');
            return wordings[Math.Min(locale.GetPluralForm(number.Value), wordings.Length - 1)];
        }

        CombinedText? FindInput(PlaceHolderMatch match)
        {
            var isNumber = int.TryParse(match.Groups["Index"].ValueSpan, CultureInfo.InvariantCulture, out var index);
            return isNumber && index >= 1 && index <= inputs.Length ? inputs[index - 1] : null;
        }
    }

    private static decimal? ParseNumber(string text) =>
        decimal.TryParse(text, NumberStyles.Float | NumberStyles.AllowThousands, PlayerCulture.Current, out var number) ? number : null;
}
