using System.Numerics;
using Stagix;
using Varnolo.Art;

namespace Varnolo.Ui.Widgets;

/// <summary>The usual price of something, struck out.</summary>
public sealed class OldPrice(CombinedText price) : Widget
{
    private static readonly Sprite Line = SlabArt.Slab(ColorScheme.Opponent, SlabArt.Pill, 0);

    public override Vector2 PreferredSize => new(280, 60);

    protected override void Build()
    {
        var words = new Label(price, Typography.Bold(Node.Size.Y * .8f)) { Fit = TextFit.Shrink };
        Node.Add(words);
        var length = Math.Min(Node.Size.X, words.PreferredSize.X + 20);
        Node.Add(new Stagenode("Line", Rect.Around(0, 0, length, Node.Size.Y * .1f)) { new Picture(Line) }.Turned(-4));
    }
}
