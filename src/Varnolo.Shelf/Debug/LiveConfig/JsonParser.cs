namespace Varnolo.Debug.LiveConfig;

/// <summary>Modifies JSON documents before they are deserialised. A second pass runs when all documents have been parsed.</summary>
internal abstract class JsonParser
{
    /// <summary>Returns the document with this parser's changes.</summary>
    public abstract string Parse(string text);

    /// <summary>Called when <see cref="Parse"/> has seen all documents. Returns the document with further changes.</summary>
    public virtual string PostParse(string text) => text;

    public static void ParseList(IReadOnlyList<JsonParser> parsers, IList<string> texts)
    {
        for (var i = 0; i < texts.Count; i++) texts[i] = parsers.Aggregate(texts[i], static (text, parser) => parser.Parse(text));
        for (var i = 0; i < texts.Count; i++) texts[i] = parsers.Aggregate(texts[i], static (text, parser) => parser.PostParse(text));
    }
}
