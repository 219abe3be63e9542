using System.Globalization;
using System.Numerics;
using SkiaSharp;

namespace Stagix;

public enum TextFit
{
    /// <summary>One line, however long.</summary>
    None,

    /// <summary>One line that shrinks until it fits.</summary>
    Shrink,

    /// <summary>As many lines as it takes.</summary>
    Wrap,
}

/// <summary>Shows text in the middle of its node's rectangle, or at one of its sides.</summary>
public sealed class Label : Graphic, IPreferredSize
{
    private static readonly string[] Numbers = [.. Enumerable.Range(0, 200).Select(static number => number.ToString(CultureInfo.InvariantCulture))];

    private string _text = "";
    private TextStyle? _shrunkStyle;
    private (string Text, TextStyle Style, float Width) _shrunkFor;

    private Vector2 _preferredSize;
    private (string, TextStyle?, float) _measuredFor;
    private TextCache.Entry? _entry;
    private (string, TextStyle, float, float) _entryFor;

    public Label() { }

    public Label(string text, TextStyle style) => (_text, Style) = (text, style);

    public string Text { get => _text; set => _text = value ?? ""; }

    public TextStyle Style { get; set; } = new(40);
    public TextAlign Align { get; set; } = TextAlign.Center;
    public TextFit Fit { get; set; }

    /// <summary>What does not fit into so many lines ends in three dots.</summary>
    public int MaxLines { get; set; } = int.MaxValue;

    /// <summary>The room that the text takes by itself.</summary>
    public Vector2 PreferredSize
    {
        get
        {
            var width = Fit == TextFit.Wrap ? Node.Size.X : float.PositiveInfinity;
            if (_measuredFor == (_text, Style, width)) return _preferredSize;
            _measuredFor = (_text, Style, width);
            var layout = TextLayout.Create(_text, Style, width, MaxLines);
            return _preferredSize = new(layout.Width, layout.Height);
        }
    }

    /// <summary>Shows a number; small ones cost nothing.</summary>
    public void SetNumber(int number) => _text = number >= 0 && number < Numbers.Length ? Numbers[number] : number.ToString(CultureInfo.InvariantCulture);

    protected override void Draw(DrawList list)
    {
        if (_text.Length == 0) return;
        var area = Node.Rect;
        var style = Fit == TextFit.Shrink ? ShrinkTo(area.Width) : Style;
        var entry = Find(style, Fit == TextFit.Wrap ? area.Width : float.PositiveInfinity, list.Density);
        var left = Align switch
        {
            TextAlign.Left => area.XMin,
            TextAlign.Right => area.XMax - entry.Width,
            _ => area.Center.X - entry.Width / 2,
        };
        var top = -area.Center.Y - entry.Height / 2;
        list.Image(entry.Image, SKRect.Create(left - style.Margin, top - style.Margin, entry.Image.Width / list.Density, entry.Image.Height / list.Density), Color);
    }

    // The look-up by text and style is for the first frame; after that the answer is at hand.
    private TextCache.Entry Find(TextStyle style, float maxWidth, float density)
    {
        if (_entry != null && _entryFor == (_text, style, maxWidth, density)) return _entry;
        _entryFor = (_text, style, maxWidth, density);
        return _entry = TextCache.Get(_text, style, Align, maxWidth, MaxLines, density);
    }

    private TextStyle ShrinkTo(float width)
    {
        if (_shrunkStyle != null && _shrunkFor == (_text, Style, width)) return _shrunkStyle;
        _shrunkFor = (_text, Style, width);
        var own = TextLayout.Create(_text, Style).Width;
        return _shrunkStyle = own <= width || width <= 0 ? Style : Style with { Size = Style.Size * width / own };
    }
}
