/*
 * Turns cells into rows and tables of text, and rows back into cells. MakeTable and MakeRow escape
 * each cell, and ReadRow splits a row and unescapes its parts. ReadRow needs a whole row, so lines
 * cut from a longer text must go through MergeLines first. Null and empty cells both read back as
 * empty text.
 */
namespace Varnolo.Debug.Values;

/// <summary>Comma-separated values. Cells that contain quotation marks, commas or line breaks are in quotation marks.</summary>
internal static class CSV
{
    private const string Quote = "\"", DoubledQuote = "\"\"";

    public static string Escape(string? cell)
    {
        if (cell == null) return "";
        var doubled = cell.Replace(Quote, DoubledQuote);
        return cell.AsSpan().IndexOfAny('"', ',', '\n') >= 0 ? $"\"{doubled}\"" : doubled;
    }

    public static string UnEscape(string? cell)
    {
        if (string.IsNullOrEmpty(cell)) return "";
        if (cell[0] == '"')
        {
            cell = cell[1..];
            // The closing quotation mark may be missing.
            if (cell.EndsWith('"')) cell = cell[..^1];
        }
        return cell.Replace(DoubledQuote, Quote);
    }

    public static string MakeRow(params string?[] cells) => string.Join(',', cells.Select(Escape));

    public static string MakeTable(IEnumerable<IEnumerable<string?>> rows) => string.Join('\n', rows.Select(static row => MakeRow([.. row])));

    public static string[] ReadRow(string line)
    {
        line = line.Trim();
        var cells = new List<string>();
        var start = 0;
        var isQuoted = false;
        for (var i = 0; i < line.Length; i++)
        {
            // A doubled quotation mark flips this twice and so changes nothing. In "a,b",c the
            // comma at index 2 is skipped and the one at index 5 ends the first cell.
            if (line[i] == '"') isQuoted = !isQuoted;
            if (line[i] != ',' || isQuoted) continue;
            cells.Add(UnEscape(line[start..i]));
            start = i + 1;
        }
        return [.. cells, UnEscape(line[start..])];
    }

    /// <summary>Joins lines that belong to the same row, because one of its cells contains a line break.</summary>
    public static void MergeLines(List<string> lines)
    {
        var merged = new List<string>();
        var isInQuotes = false;
        foreach (var line in lines)
        {
            if (isInQuotes) merged[^1] += $"\n{line}";
            else merged.Add(line);
            var quoteCount = line.Count(static letter => letter == '"');
            // An odd count means that a quoted cell opens or closes on this line. Doubled marks
            // add two, so they don't affect it.
            if (quoteCount % 2 == 1) isInQuotes = !isInQuotes;
        }
        lines.Clear();
        lines.AddRange(merged);
    }
}
