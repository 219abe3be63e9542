using System.Numerics;
using Stagix;
using Varnolo.Art;

namespace Varnolo.Ui.Widgets;

/// <summary>What a popup is about. It takes a second line before it gets small.</summary>
sealed class Headline(CombinedText text) : Widget
{
    private const float OneLine = 112, TwoLines = 208;

    private readonly Label _label = new(text, Words.Bold(Words.Headline) with { LineHeight = .95f }) { Fit = TextFit.WrapAndShrink };

    public CombinedText Text { set => _label.Says = value; }

    /// <summary>It gets small at once and never higher.</summary>
    public bool IsOneLine { set => _label.Fit = value ? TextFit.Shrink : TextFit.WrapAndShrink; }

    public override Vector2 PreferredSize =>
        new(PopupFrame.Room, IsOnNode && _label.Fit == TextFit.WrapAndShrink && _label.PreferredSize.Y > OneLine ? TwoLines : OneLine);

    protected override void Build() => Node.Add(new Stagenode("Words") { _label }.Fill());
}
