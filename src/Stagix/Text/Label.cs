using System.Globalization;
using System.Numerics;
using SkiaSharp;

namespace Stagix;

public enum TextFit
{
    /// <summary>Lines only end at line breaks in the text, even if they are too long.</summary>
    None,

    /// <summary>The text shrinks if a line is too long.</summary>
    Shrink,

    /// <summary>Long lines wrap, into as many lines as necessary.</summary>
    Wrap,

    /// <summary>Long lines wrap, and the text shrinks if it doesn't fit into the rectangle.</summary>
    WrapAndShrink,
}

/// <summary>How a text fits into its rectangle.</summary>
/// <param name="Scale">The displayed size relative to the original size, from 0 to 1.</param>
/// <param name="IsCut">Whether the text is shortened and ends in an ellipsis.</param>
/// <param name="Overflows">Whether the text extends beyond the rectangle.</param>
/// <param name="Area">The area of the text's lines, in the node's space.</param>
public readonly record struct TextFitResult(float Scale, bool IsCut, bool Overflows, Rect Area);

/// <summary>Shows text in the middle of its node's rectangle, or at one of its sides.</summary>
public sealed class Label : Graphic, IPreferredSize
{
    private const int CachedNumbers = 1000;

    private static readonly string?[] Numbers = new string?[CachedNumbers];

    private string _text = "";

    // At most one of them is set: what the text was made from.
    private IPhrase? _phrase;
    private int? _number;

    /// <summary>The <see cref="PlayerCulture.Version"/> for which the phrase was written.</summary>
    private int _textVersion;
    private Fitting _fitting;

    public Label() { }

    internal Label(string text, TextStyle style)
    {
        _text = text;
        Style = style;
    }

    public Label(TextStyle style) => Style = style;

    public Label(IPhrase phrase, TextStyle style)
    {
        Phrase = phrase;
        Style = style;
    }

    /// <summary>The text that is currently shown.</summary>
    public string Text
    {
        get
        {
            if (_phrase != null && _textVersion != PlayerCulture.Version)
            {
                _textVersion = PlayerCulture.Version;
                _text = _phrase.GetText();
            }
            return _text;
        }
        internal set
        {
            _text = value ?? "";
            _phrase = null;
            _number = null;
        }
    }

    /// <summary>The phrase that the label shows, in whatever language is selected. Null if the label shows a number, typed text or nothing.</summary>
    public IPhrase? Phrase
    {
        get => _phrase;
        set
        {
            _phrase = value;
            _number = null;
            _textVersion = -1;
            _text = "";
        }
    }

    public TextStyle Style { get; set; } = new(40);
    public TextAlign Align { get; set; } = TextAlign.Center;
    public TextFit Fit { get; set; }

    /// <summary>The smallest size that the text may shrink to, relative to its original size. Text that is still too long ends in an ellipsis.</summary>
    public float MinScale { get; set; } = .5f;

    /// <summary>The maximum number of lines. Longer text ends in an ellipsis.</summary>
    public int MaxLines { get; set; } = int.MaxValue;

    /// <summary>Whether the tags color, size and b are applied. Turn this off for text that players have typed.</summary>
    public bool ReadsTags { get; set; } = true;

    private TextAlign EffectiveAlign
    {
        get
        {
            var isMirrored = IsOnNode && Node.IsMirrored;
            // Align wrapped text to the side where reading begins.
            var startsOnRight = Fit is TextFit.Wrap or TextFit.WrapAndShrink && PlayerCulture.IsRightToLeft;
            return isMirrored || startsOnRight ? Align.Mirrored() : Align;
        }
    }

    /// <summary>The size of the text before it shrinks.</summary>
    public Vector2 PreferredSize => GetFitting().Unshrunk.Size;

    /// <summary>Shows a number. This is cheap for small numbers, and if the number hasn't changed.</summary>
    public void SetNumber(int number)
    {
        if (_number == number) return;
        _number = number;
        _phrase = null;
        _text = Format(number);
    }

    /// <summary>Whether the first line is read from right to left.</summary>
    internal bool RunsFromRight => GetFitting().Unshrunk.Lines[0].IsRightToLeft;

    /// <summary>
    /// Returns the position of the caret before the character at this index, in the node's space. All
    /// lines must have the same height.
    /// </summary>
    public Vector2 GetCaret(int index)
    {
        var shown = GetFitting().Shown;
        var scale = GetFitting().Scale;
        var topLeft = FindTopLeft(shown.Size * scale);
        var line = shown.FindLine(index);
        var distanceFromLeft = (shown.LeftOf(shown.Lines[line], EffectiveAlign) + shown.GetCaret(index, line)) * scale;
        var distanceFromTop = shown.Height * scale * (line + .5f) / shown.Lines.Length;
        return new Vector2(topLeft.X + distanceFromLeft, topLeft.Y - distanceFromTop);
    }

    /// <summary>Returns the index whose caret is nearest to a position in the node's space. All lines must have the same height.</summary>
    public int GetIndex(Vector2 local)
    {
        var shown = GetFitting().Shown;
        var scale = GetFitting().Scale;
        var topLeft = FindTopLeft(shown.Size * scale);
        // Divide by the scale, because the lines are measured before they shrink.
        var distanceFromLeft = (local.X - topLeft.X) / scale;
        var distanceFromTop = (topLeft.Y - local.Y) / scale;
        var line = Math.Clamp((int)(distanceFromTop * shown.Lines.Length / shown.Height), 0, shown.Lines.Length - 1);
        return shown.GetIndex(distanceFromLeft - shown.LeftOf(shown.Lines[line], EffectiveAlign), line);
    }

    protected override void Draw(DrawList list)
    {
        if (Text.Length == 0) return;
        // Without fitting, the text needn't be measured.
        var (maxWidth, maxLines, scale) = Fit == TextFit.None ? TextLimits.Unbroken(MaxLines) : GetFitting().Limits;
        var painted = TextCache.Get(new TextKey(_text, Style, EffectiveAlign, maxWidth, maxLines, ReadsTags, list.Density * scale));
        var topLeft = FindTopLeft(painted.Size / list.Density);
        // Y points up in the node, and down on the screen.
        painted.Show(list, topLeft with { Y = -topLeft.Y }, Color);
    }

    /// <summary>Returns how the text fits into its rectangle.</summary>
    public TextFitResult GetFitResult()
    {
        var shown = GetFitting().Shown;
        var scale = GetFitting().Scale;
        var size = shown.Size * scale;
        var topLeft = FindTopLeft(size);
        var area = new Rect(topLeft.X, topLeft.Y - size.Y, size.X, size.Y);
        // Lines are higher than their letters, so half a line may be outside the rectangle.
        var halfLine = Style.Size * Style.LineHeight * scale * .5f;
        var overflows = size.X > Node.Size.X + 1 || size.Y > Node.Size.Y + halfLine;
        return new TextFitResult(scale, shown.IsCut, overflows, area);
    }

    /// <summary>Returns the size that the text would have in a rectangle of the given size.</summary>
    public Vector2 MeasureIn(Vector2 rectangleSize)
    {
        var fitting = Fitting.Find(GetFittingKey(rectangleSize));
        return fitting.Shown.Size * fitting.Scale;
    }

    private static string Format(int number)
    {
        if (number is < 0 or >= CachedNumbers) return number.ToString(CultureInfo.InvariantCulture);
        return Numbers[number] ??= number.ToString(CultureInfo.InvariantCulture);
    }

    /// <summary>Returns the upper left corner of a text of this size, in the node's space.</summary>
    private Vector2 FindTopLeft(Vector2 size)
    {
        var area = Node.Rect;
        var distance = (area.Size - size) * EffectiveAlign.Share();
        return new Vector2(area.XMin + distance.X, area.YMax - distance.Y);
    }

    // Only measures the text again if something has changed.
    private ref readonly Fitting GetFitting()
    {
        var key = GetFittingKey(Fit == TextFit.None ? default : Node.Size);
        if (key != _fitting.Key) _fitting = Fitting.Find(key);
        return ref _fitting;
    }

    private FittingKey GetFittingKey(Vector2 size) => new(Text, Style, EffectiveAlign, Fit, size, MaxLines, MinScale, ReadsTags, PlayerCulture.GlyphLanguage);
}
