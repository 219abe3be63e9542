using System.Numerics;
using Stagix;
using Varnolo.Art;

namespace Varnolo.Ui.Widgets;

/// <summary>What something costs otherwise, struck out.</summary>
public sealed class OldPrice(CombinedText price) : Widget
{
    private static readonly Sprite Line = SlabArt.Slab(Coat.Opponent, SlabArt.Pill, 0);

    public override Vector2 PreferredSize => new(200, 40);

    protected override void Build()
    {
        var words = new Label(price, Words.Bold(Words.Tag) with { Color = Words.Soft }) { Fit = TextFit.Shrink };
        Node.Add(words);
        Node.Add(new Stagenode("Line", Rect.Around(0, 0, Math.Min(Node.Size.X, words.PreferredSize.X + 20), 4)) { new Picture(Line) }.Turned(-4));
    }
}
