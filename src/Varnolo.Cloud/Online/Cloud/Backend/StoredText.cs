namespace Varnolo.Online.Cloud.Backend;

/// <summary>
/// A value as <see cref="StoredValue"/> has written it. Most of a save is the same in the next one, and all that it stands for
/// would need a hundred times as much room as its text. An operator may have changed it by hand, with spaces in between.
/// </summary>
internal sealed class StoredText(ReadOnlyMemory<char> text)
{
    public ReadOnlyMemory<char> Letters { get; } = text.Trim();

    /// <summary>The fields of a map, each still a text; null for what is none.</summary>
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

    /// <summary>Where the name or value ends that begins there.</summary>
    private int FindEnd(int at)
    {
        var text = Letters.Span;
        var depth = 0;
        do
        {
            switch (text[at])
            {
                case '"':
                    // Most of a save are long texts.
                    at++;
                    while (text[at += text[at..].IndexOfAny('"', '\\')] != '"') at += 2;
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
