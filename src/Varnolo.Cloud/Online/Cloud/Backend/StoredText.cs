namespace Varnolo.Online.Cloud.Backend;

/// <summary>
/// A value that is still in the form written by <see cref="StoredValue"/>. Parsing is avoided because it would need a hundred times as much memory, and most of
/// a save stays the same between two writes. Can contain spaces added by an operator.
/// </summary>
internal sealed class StoredText(ReadOnlyMemory<char> text)
{
    public ReadOnlyMemory<char> Letters { get; } = text.Trim();

    /// <summary>Returns the fields of a JSON object without parsing their values, or null if the value isn't an object.</summary>
    public Dictionary<string, object?>? TakeApart()
    {
        if (Letters.Span[0] != '{') return null;
        var fields = new Dictionary<string, object?>();
        var start = 1;
        var closingBrace = Letters.Length - 1;
        while (start < closingBrace)
        {
            var isEmptyObject = Letters[start..closingBrace].Trim().IsEmpty;
            if (isEmptyObject) break;
            var colon = FindSeparator(start);
            var commaOrBrace = FindSeparator(colon + 1);
            if (StoredValue.ReadName(Letters[start..colon].Trim().ToString()) is not { } name) return null;
            fields[name] = new StoredText(Letters[(colon + 1)..commaOrBrace]);
            start = commaOrBrace + 1;
        }
        return fields;
    }

    public override string ToString() => Letters.ToString();

    /// <summary>Returns the position of the colon, comma or bracket that follows the name or value at this position.</summary>
    private int FindSeparator(int start)
    {
        var text = Letters.Span;
        var at = start;
        var depth = 0;
        do
        {
            switch (text[at])
            {
                case '"':
                    at = FindClosingQuote(text, at + 1);
                    break;
                case '{' or '[':
                    depth++;
                    break;
                case '}' or ']':
                    depth--;
                    break;
            }
            at++;
        }
        while (depth > 0 || text[at] is not (',' or ':' or '}' or ']'));
        return at;
    }

    /// <summary>Returns the end of a string. Searches instead of checking each character, because most of a save consists of long strings.</summary>
    private static int FindClosingQuote(ReadOnlySpan<char> text, int start)
    {
        var at = start + text[start..].IndexOfAny('"', '\\');
        while (text[at] != '"')
        {
            // Skip the backslash and the character after it, which may be a quote.
            at += 2;
            at += text[at..].IndexOfAny('"', '\\');
        }
        return at;
    }
}
