using System.Numerics;
using System.Text;
using System.Text.RegularExpressions;
using Stagix;

namespace Varnolo.Core.Utilities;

public static partial class CoreU
{
    /// <summary>Formats a number with digit grouping for the player's culture, such as 1,234,567.</summary>
    public static string Comma<T>(T value) where T : IBinaryInteger<T> => value.ToString("n0", PlayerCulture.Current);

    public static string NonComma<T>(T value) where T : IBinaryInteger<T> => value.ToString("d", null);

    /// <summary>Splits a name into words but keeps runs of capitals together: "HTTPServer" becomes "HTTP Server".</summary>
    public static string PascalToTitle(string text)
    {
        var title = new StringBuilder();
        for (var i = 0; i < text.Length; i++)
        {
            var isInRun = IsCapital(i - 1) && IsCapital(i + 1);
            if (i > 0 && IsCapital(i) && !isInRun) title.Append(' ');
            title.Append(i == 0 ? char.ToUpperInvariant(text[i]) : text[i]);
        }
        return title.ToString();

        bool IsCapital(int index) => index >= 0 && index < text.Length && char.IsUpper(text[index]);
    }

    /// <summary>"PascalCase" becomes "_pascal_case".</summary>
    public static string PascalToSnake(string text) => AnyCapital().Replace(text, "_$0").ToLowerInvariant();

    public static string TitleToSnake(string text) => text.Replace(' ', '_').ToLowerInvariant();

    public static bool IsNumeric(string? text) => decimal.TryParse(text, out _);

    /// <summary>Whether the text contains at least one letter.</summary>
    public static bool IsAlphabetic(string? text) => text?.Any(char.IsLetter) == true;

    [GeneratedRegex("[A-Z]")]
    private static partial Regex AnyCapital();
}
