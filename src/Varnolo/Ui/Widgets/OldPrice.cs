/*
 * Adds a label that shrinks to fit, then a thin, slightly tilted line over it, sized from the
 * label's preferred width.
 */
using System.Numerics;
using Stagix;
using Varnolo.Art;

namespace Varnolo.Ui.Widgets;

/// <summary>The price of something without its discount, crossed out.</summary>
public sealed class OldPrice(CombinedText price) : Widget
{
    private static readonly Sprite Line = SlabArt.Slab(ColorScheme.Opponent, SlabArt.Pill, depth: 0);

    public override Vector2 PreferredSize => new(280, 60);

    protected override void Build()
    {
        var label = new Label(price, Typography.Bold(Node.Size.Y * .8f)) { Fit = TextFit.Shrink };
        Node.Add(label);
        // Reaches 10 past each end of the text, within the node: 200 gives 220, 270 gives 280.
        var length = Math.Min(Node.Size.X, label.PreferredSize.X + 20);
        Node.Add(new Stagenode("Line", Rect.Around(0, 0, length, Node.Size.Y * .1f)) { new Picture(Line) }.Turned(-4));
    }
}
