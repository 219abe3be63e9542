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

    public static void InjectIntoEnvironment(
        IReadOnlyDictionary<string, string> variables, EnvironmentVariableTarget target = EnvironmentVariableTarget.Process)
    {
        foreach (var (name, value) in variables) Environment.SetEnvironmentVariable(name, value, target);
    }

    public static void RemoveFromEnvironment(
        IReadOnlyDictionary<string, string> variables, EnvironmentVariableTarget target = EnvironmentVariableTarget.Process)
    {
        foreach (var name in variables.Keys) Environment.SetEnvironmentVariable(name, null, target);
    }

    [GeneratedRegex("( *: *)|( *= *)|( +)")]
    private static partial Regex Separator();
}
