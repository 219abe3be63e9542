namespace Varnolo.Debug.Values;

/// <summary>Text in cells, with commas between them. A cell that holds a quotation mark, a comma or a line's end stands in quotation marks.</summary>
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
        // Only a second mark closes: a cell that was never closed keeps its last letter.
        var inner = cell[0] != '"' ? cell : cell.Length > 1 && cell[^1] == '"' ? cell[1..^1] : cell[1..];
        return inner.Replace(DoubledQuote, Quote);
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
            isQuoted ^= line[i] == '"';
            if (line[i] != ',' || isQuoted) continue;
            cells.Add(UnEscape(line[start..i]));
            start = i + 1;
        }
        return [.. cells, UnEscape(line[start..])];
    }

    /// <summary>Joins lines again that belong to one row, since a cell of it goes on over the line's end.</summary>
    public static void MergeLines(List<string> lines)
    {
        var merged = new List<string>();
        var isOpen = false;
        foreach (var line in lines)
        {
            if (isOpen) merged[^1] += $"\n{line}";
            else merged.Add(line);
            isOpen ^= line.Count(static letter => letter == '"') % 2 == 1;
        }
        lines.Clear();
        lines.AddRange(merged);
    }
}
