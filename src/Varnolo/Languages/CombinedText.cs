using System.Globalization;
using Stagix;

namespace Varnolo.Languages;

/// <summary>
/// The text of a label: a phrase and its inputs, such as numbers. It's formatted in the current language each time it's requested.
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

    public bool IsEmpty => _kind switch
    {
        Kind.Capitals or Kind.Lines => Array.TrueForAll(_inputs, static input => input.IsEmpty),
        _ => _text.Length == 0 && Value == null,
    };

    /// <summary>The number, if the text consists of nothing else.</summary>
    internal decimal? Value { get; }

    /// <summary>Whether the text consists only of translated phrases and of parts without letters, such as numbers.</summary>
    public bool IsPhrase => _kind switch
    {
        Kind.Phrase => _text.Length == 0 || Translator.IsPhraseId(_text),
        Kind.Capitals or Kind.Lines => Array.TrueForAll(_inputs, static input => input.IsPhrase),
        _ => !_text.Any(char.IsLetter),
    };

    /// <summary>Text that isn't translated, such as names, codes and anything that players have entered.</summary>
    public static CombinedText Untranslated(string? text) => new(Kind.Untranslated, text ?? "", []);

    /// <summary>A number in the player's format, for example 1,250. Has up to two decimals if necessary.</summary>
    public static CombinedText Number(decimal number) => new(Kind.Number, "", [], number);

    /// <summary>A phrase whose id comes from a table. Text that isn't an id, for example from a remote table, is shown unchanged.</summary>
    public static CombinedText FromTable(string? id, params CombinedText[] inputs) => new(Kind.Phrase, id ?? "", inputs);

    /// <summary>Several texts, each on its own line.</summary>
    public static CombinedText Lines(CombinedText[] lines) => new(Kind.Lines, "", lines);

    /// <summary>A text with placeholders that isn't one of the game's phrases.</summary>
    public static CombinedText Get(string statement, string input) => Get(statement, [input]);

    public static CombinedText Get(string statement, string[] inputs) => Get(statement, Array.ConvertAll(inputs, Untranslated));

    internal static CombinedText Get(string statement, CombinedText[] inputs) => new(Kind.Statement, statement, inputs);

    public static implicit operator CombinedText(long number) => Number(number);

    public static implicit operator CombinedText(decimal number) => Number(number);

    /// <summary>The text in English, for everything that must not depend on the player's language: saves, tracking, logs.</summary>
    public string ToEnglish() => _kind switch
    {
        Kind.Phrase => Combiner.Fill(Translator.GetDefaultTranslation(_text), Locale.English, _inputs, static input => input.ToEnglish()),
        Kind.Statement => Combiner.Fill(_text, Locale.English, _inputs, static input => input.ToEnglish()),
        Kind.Number => Value!.Value.ToString(NumberFormat, CultureInfo.InvariantCulture),
        Kind.Lines => string.Join('\n', _inputs.Select(static line => line.ToEnglish())),
        Kind.Capitals => _inputs[0].ToEnglish().ToUpperInvariant(),
        _ => _text,
    };

    public string GetText() => ToString();

    /// <summary>The same text in capitals, according to the rules of its language.</summary>
    public CombinedText ToUpper() => new(Kind.Capitals, "", [this]);

    public override string ToString() => _kind switch
    {
        Kind.Phrase => TranslatePhrase(),
        Kind.Statement => Combiner.Fill(_text, Locale.English, _inputs, static input => input.ToString()),
        Kind.Number => Value!.Value.ToString(NumberFormat, PlayerCulture.Current),
        Kind.Lines => string.Join('\n', _inputs.AsEnumerable()),
        Kind.Capitals => Translator.Locale.ToUpper(_inputs[0].ToString()),
        _ => _text,
    };

    private string TranslatePhrase()
    {
        var (text, locale) = Translator.Find(_text);
        return locale.MarkDirection(Combiner.Fill(text, locale, _inputs, static input => input.ToString()));
    }

    public bool Equals(CombinedText? other) =>
        other != null && (_kind, _text, Value) == (other._kind, other._text, other.Value) && _inputs.AsSpan().SequenceEqual(other._inputs);

    public override bool Equals(object? other) => Equals(other as CombinedText);

    public override int GetHashCode() => HashCode.Combine(_kind, _text, Value, _inputs.Length);
}
