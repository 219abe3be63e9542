using System.Text;
using System.Text.RegularExpressions;

namespace Varnolo.Core.Utilities;

public static partial class CoreU
{
    /// <summary>
    /// Splits a name into words. Runs of capitals stay together except for their last letter: "HTTPServer" becomes "HTTP Server", but "ABC" becomes "AB C".
    /// </summary>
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

    [GeneratedRegex("[A-Z]")]
    private static partial Regex AnyCapital();
}
