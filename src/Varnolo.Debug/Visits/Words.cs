using System.Globalization;
using System.Numerics;
using Newtonsoft.Json;

namespace Varnolo.Debug.Visits;

/// <summary>The words of one line in a session's file. Words that contain spaces are in quotation marks.</summary>
internal sealed class Words
{
    private readonly Queue<string> _words = new();

    public Words(string line)
    {
        for (var at = 0; at < line.Length;)
        {
            if (line[at] == ' ') at++;
            else if (line[at] != '"') _words.Enqueue(Take(line, ref at, EndOfWord(line, at)));
            else _words.Enqueue(Unquote(Take(line, ref at, EndOfQuote(line, at))));
        }
    }

    public bool IsEmpty => _words.Count == 0;

    public static string Join(IEnumerable<string> words) => string.Join(' ', words.Select(Quote));

    public static string Number(double number) => number.ToString("0.###", CultureInfo.InvariantCulture);

    public static IEnumerable<string> Place(Vector2 place) => [Number(place.X), Number(place.Y)];

    public string Next(string valueName) => _words.TryDequeue(out var word) ? word : throw new FormatException($"{valueName} is missing");

    public float Number(string valueName) =>
        Next(valueName) is var word && float.TryParse(word, NumberStyles.Float, CultureInfo.InvariantCulture, out var number) && float.IsFinite(number)
            ? number
            : throw new FormatException($"{valueName} is not a number: {word}");

    public Vector2 Place(string valueName) => new(Number(valueName), Number(valueName));

    public T Choice<T>(string valueName) where T : struct, Enum =>
        Next(valueName) is var word && Enum.TryParse<T>(word, ignoreCase: true, out var value)
            ? value
            : throw new FormatException($"{valueName} is unknown: {word}");

    public string Rest()
    {
        var rest = string.Join(' ', _words);
        _words.Clear();
        return rest;
    }

    public IEnumerable<string> All()
    {
        while (_words.TryDequeue(out var word)) yield return word;
    }

    private static string Quote(string word) =>
        word.Length == 0 || word.Any(static letter => letter is ' ' or '"' or '\\' || char.IsControl(letter)) ? JsonConvert.ToString(word) : word;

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

    private static string Take(string line, ref int at, int end)
    {
        var word = line[at..end];
        at = end;
        return word;
    }

    private static int EndOfQuote(string line, int at)
    {
        for (at++; at < line.Length && line[at] != '"'; at++)
            if (line[at] == '\\') at++;
        return Math.Min(at + 1, line.Length);
    }

    private static int EndOfWord(string line, int at) => line.IndexOf(' ', at) is >= 0 and var end ? end : line.Length;
}
