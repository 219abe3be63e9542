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
        for (var at = 1; at < Letters.Length - 1 && !Letters[at..^1].Trim().IsEmpty;)
        {
            var colon = FindEnd(at);
            var end = FindEnd(colon + 1);
            if (StoredValue.ReadName(Letters[at..colon].Trim().ToString()) is not { } name) return null;
            fields[name] = new StoredText(Letters[(colon + 1)..end]);
            at = end + 1;
        }
        return fields;
    }

    public override string ToString() => Letters.ToString();

    /// <summary>Returns the end of the name or value that starts at this position.</summary>
    private int FindEnd(int at)
    {
        var text = Letters.Span;
        var depth = 0;
        do
        {
            switch (text[at])
            {
                case '"':
                    // Search for the closing quote instead of checking each character, because most of a save consists of long strings.
                    at++;
                    at += text[at..].IndexOfAny('"', '\\');
                    while (text[at] != '"')
                    {
                        // Skips the backslash and the character after it, which may be a quote.
                        at += 2;
                        at += text[at..].IndexOfAny('"', '\\');
                    }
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
}
