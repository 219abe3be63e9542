using System.Text.RegularExpressions;

namespace Varnolo.Debug.Essentials;

/// <summary>Parses files of names and values, with one pair per line: "NAME=value", "NAME: value" or "NAME value".</summary>
internal static partial class DotEnvFile
{
    /// <param name="throwOnInvalidValues">Whether to throw for lines without a pair instead of skipping them. Duplicate names always throw.</param>
    public static Dictionary<string, string> LoadENV(string text, bool throwOnInvalidValues)
    {
        var found = new Dictionary<string, string>();
        foreach (var line in text.Split('\n'))
        {
            try
            {
                var (name, value) = ParseLine(line);
                found.Add(name, value);
            }
            catch (FormatException) when (!throwOnInvalidValues)
            {
                // Skip lines without a pair, such as empty lines.
            }
        }
        return found;
    }

    public static KeyValuePair<string, string> ParseLine(string line)
    {
        var separator = Separator().Match(line);
        if (!separator.Success)
            throw new FormatException($"Line does not contain valid separators. Valid separators are ':', '=' and spaces. Line value was {line}");
        return new(line[..separator.Index].Trim(), line[(separator.Index + separator.Length)..].Trim());
    }

    [GeneratedRegex("( *: *)|( *= *)|( +)")]
    private static partial Regex Separator();
}
