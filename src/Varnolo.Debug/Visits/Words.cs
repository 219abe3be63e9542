using System.Globalization;
using System.Numerics;
using Newtonsoft.Json;

namespace Varnolo.Debug.Visits;

/// <summary>
/// The words of one line in a session's file, which are read one after the other. Words that contain spaces are in quotation marks.
/// </summary>
internal sealed class Words
{
    private readonly Queue<string> _words = new();

    public Words(string line)
    {
        var start = 0;
        while (start < line.Length)
        {
            if (line[start] == ' ')
            {
                start++;
                continue;
            }
            var isQuoted = line[start] == '"';
            var end = isQuoted ? FindEndOfQuote(line, start) : FindEndOfWord(line, start);
            var word = line[start..end];
            _words.Enqueue(isQuoted ? Unquote(word) : word);
            start = end;
        }
    }

    public bool IsEmpty => _words.Count == 0;

    public static string Join(IEnumerable<string> words) => string.Join(' ', words.Select(Quote));

    public static string FormatNumber(double number, string format = "0.###") => number.ToString(format, CultureInfo.InvariantCulture);

    public static IEnumerable<string> FormatPlace(Vector2 place, string format = "0.###") => [FormatNumber(place.X, format), FormatNumber(place.Y, format)];

    /// <param name="valueName">The name of the value in error messages.</param>
    public string ReadNext(string valueName) => _words.TryDequeue(out var word) ? word : throw new FormatException($"{valueName} is missing");

    public float ReadNumber(string valueName)
    {
        var word = ReadNext(valueName);
        var isNumber = float.TryParse(word, NumberStyles.Float, CultureInfo.InvariantCulture, out var number) && float.IsFinite(number);
        return isNumber ? number : throw new FormatException($"{valueName} is not a number: {word}");
    }

    public Vector2 ReadPlace(string valueName)
    {
        var x = ReadNumber(valueName);
        var y = ReadNumber(valueName);
        return new Vector2(x, y);
    }

    public T ReadChoice<T>(string valueName) where T : struct, Enum
    {
        var word = ReadNext(valueName);
        return Enum.TryParse<T>(word, ignoreCase: true, out var value) ? value : throw new FormatException($"{valueName} is unknown: {word}");
    }

    /// <summary>Returns all remaining words as a single text.</summary>
    public string ReadRest()
    {
        var rest = string.Join(' ', _words);
        _words.Clear();
        return rest;
    }

    public IEnumerable<string> ReadAll()
    {
        while (_words.TryDequeue(out var word)) yield return word;
    }

    private static string Quote(string word)
    {
        var needsQuotes = word.Length == 0 || word.Any(static letter => letter is ' ' or '"' or '\\' || char.IsControl(letter));
        return needsQuotes ? JsonConvert.ToString(word) : word;
    }

    private static string Unquote(string word)
    {
        try
        {
            return JsonConvert.DeserializeObject<string>(word) ?? "";
        }
        catch (JsonException)
        {
            throw new FormatException($"The quotation marks don't match: {word}");
        }
    }

    /// <summary>Returns the position after the closing quotation mark, or the end of the line if there is none.</summary>
    private static int FindEndOfQuote(string line, int start)
    {
        var at = start + 1;
        while (at < line.Length && line[at] != '"')
        {
            // A backslash belongs to the character after it, which can be a quotation mark.
            at += line[at] == '\\' ? 2 : 1;
        }
        return Math.Min(at + 1, line.Length);
    }

    private static int FindEndOfWord(string line, int start)
    {
        var end = line.IndexOf(' ', start);
        return end < 0 ? line.Length : end;
    }
}
