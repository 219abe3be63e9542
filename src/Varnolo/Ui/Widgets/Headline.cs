using System.Numerics;
using Stagix;
using Varnolo.Art;

namespace Varnolo.Ui.Widgets;

/// <summary>The title of a popup. A long text takes a second line before it shrinks.</summary>
sealed class Headline(CombinedText text) : Widget
{
    public const float OneLineHeight = 112;

    private static readonly TextStyle Plain = Typography.Bold(FontSize.Headline) with { LineHeight = 1.1f }, Arabic = Plain with { LineHeight = 1.25f };

    private readonly Label _label = new(text, Plain) { Fit = TextFit.WrapAndShrink };

    private (string Text, float Width, float Height) _measured;

    public CombinedText Text { set => _label.Phrase = value; }

    /// <summary>Whether a long text shrinks to fit one line instead of taking a second one.</summary>
    public bool IsOneLine { set => _label.Fit = value ? TextFit.Shrink : TextFit.WrapAndShrink; }

    public Func<float> GetWidth { get; set; } = static () => PopupFrame.ContentWidth;

    public override Vector2 PreferredSize => new(GetWidth(), IsOnNode && _label.Fit == TextFit.WrapAndShrink ? FindHeight() : OneLineHeight);

    private float TwoLinesHeight => 2 * _label.Style.Size * _label.Style.LineHeight;

    protected override void Build()
    {
        Node.Add(new Stagenode("Words") { _label }.Fill());
        Update();
    }

    /// <summary>Sets the style every frame, because Arabic needs a larger line height and the player may change the language.</summary>
    protected override void Update() => _label.Style = PlayerCulture.IsRightToLeft ? Arabic : Plain;

    /// <summary>Returns the height of one or two lines. A single long word shrinks to fit one line.</summary>
    private float FindHeight()
    {
        var text = _label.Text;
        var width = Node.Size.X;
        if (_measured.Text == text && _measured.Width == width) return _measured.Height;
        var textHeight = _label.MeasureIn(new(width, TwoLinesHeight)).Y;
        _measured = (text, width, Math.Clamp(textHeight, OneLineHeight, TwoLinesHeight));
        return _measured.Height;
    }
}
