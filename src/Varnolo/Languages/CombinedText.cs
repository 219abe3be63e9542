using System.Globalization;
using Stagix;

namespace Varnolo.Languages;

/// <summary>
/// What a label says: a phrase with its inputs. It keeps numbers as numbers and is put into words each time that it is
/// asked, in the language of that moment.
/// </summary>
public sealed class CombinedText : IPhrase, IEquatable<CombinedText>
{
    private enum Kind { Phrase, Statement, Untranslated, Number, Capitals, Lines }

    private const string NumberFormat = "#,0.##";

    public static readonly CombinedText Empty = Untranslated("");

    private readonly Kind _kind;
    private readonly string _text;
    private readonly CombinedText[] _inputs;

    private CombinedText(Kind kind, string text, CombinedText[] inputs, decimal? value = null)
    {
        _kind = kind;
        _text = text;
        _inputs = inputs;
        Value = value;
    }

    /// <summary>True when there is nothing to say.</summary>
    public bool IsEmpty => _kind is Kind.Capitals or Kind.Lines ? Array.TrueForAll(_inputs, static input => input.IsEmpty) : _text.Length == 0 && Value == null;

    /// <summary>The number, when it is nothing else.</summary>
    internal decimal? Value { get; }

    /// <summary>Whether there is nothing in it that only one language knows. What goes around phrases has to be without letters.</summary>
    public bool IsPhrase => _kind switch
    {
        Kind.Phrase => _text.Length == 0 || Translator.Knows(_text),
        Kind.Capitals or Kind.Lines => Array.TrueForAll(_inputs, static input => input.IsPhrase),
        _ => !_text.Any(char.IsLetter),
    };

    /// <summary>The way around phrases: for names, codes and what players have typed.</summary>
    public static CombinedText Untranslated(string? text) => new(Kind.Untranslated, text ?? "", []);

    /// <summary>A number as the player writes it: 1,250 and, where it has them, with up to two decimals.</summary>
    public static CombinedText Number(decimal number) => new(Kind.Number, "", [], number);

    /// <summary>A phrase whose id stands in a table. What is no id, as when the text comes from afar, is shown as it came.</summary>
    public static CombinedText FromTable(string? id, params CombinedText[] inputs) => new(Kind.Phrase, id ?? "", inputs);

    /// <summary>Several texts, each on a line of its own.</summary>
    public static CombinedText Lines(CombinedText[] lines) => new(Kind.Lines, "", lines);

    /// <summary>A statement with placeholders that belongs to no phrase.</summary>
    public static CombinedText Get(string statement, string input) => Get(statement, [input]);

    public static CombinedText Get(string statement, string[] inputs) => Get(statement, Array.ConvertAll(inputs, Untranslated));

    internal static CombinedText Get(string statement, CombinedText[] inputs) => new(Kind.Statement, statement, inputs);

    public static implicit operator CombinedText(long number) => Number(number);

    public static implicit operator CombinedText(decimal number) => Number(number);

    /// <summary>In English, for what must not depend on the player's language: saves, tracking, logs.</summary>
    public string ToEnglish() => _kind switch
    {
        Kind.Phrase => Combiner.Fill(Translator.GetDefaultTranslation(_text), Locale.English, _inputs, static input => input.ToEnglish()),
        Kind.Number => Value!.Value.ToString(NumberFormat, CultureInfo.InvariantCulture),
        Kind.Lines => string.Join('\n', _inputs.Select(static line => line.ToEnglish())),
        Kind.Capitals => _inputs[0].ToEnglish().ToUpperInvariant(),
        _ => _text,
    };

    public string Say() => ToString();

    /// <summary>The same in capitals, as its language writes them.</summary>
    public CombinedText ToUpper() => new(Kind.Capitals, "", [this]);

    public override string ToString() => _kind switch
    {
        Kind.Phrase => Translator.Find(_text) is var (text, locale) ? locale.Begin(Combiner.Fill(text, locale, _inputs, static input => input.ToString())) : "",
        Kind.Statement => Combiner.Fill(_text, Locale.English, _inputs, static input => input.ToString()),
        Kind.Number => Value!.Value.ToString(NumberFormat, PlayerCulture.Current),
        Kind.Lines => string.Join('\n', _inputs.AsEnumerable()),
        Kind.Capitals => Translator.Locale.ToUpper(_inputs[0].ToString()),
        _ => _text,
    };

    public bool Equals(CombinedText? other) =>
        other != null && (_kind, _text, Value) == (other._kind, other._text, other.Value) && _inputs.AsSpan().SequenceEqual(other._inputs);

    public override bool Equals(object? other) => Equals(other as CombinedText);

    public override int GetHashCode() => HashCode.Combine(_kind, _text, Value, _inputs.Length);
}
