using System.Numerics;
using Stagix;
using Varnolo.Art;

namespace Varnolo.Ui.Widgets;

/// <summary>A word on the edge of a card, such as "NEW", "BEST VALUE" or the name of a rarity. Its width fits the word.</summary>
public sealed class Tag(CombinedText word, ColorScheme? colorScheme = null) : Widget
{
    private readonly ColorScheme _colorScheme = colorScheme ?? ColorScheme.Opponent;

    private TextStyle Style => _colorScheme.TextStyle(FontSize.Tag);

    public override Vector2 PreferredSize => new(MathF.Round(TextLayout.Create(word.ToString(), Style).Width) + 64, 2 * FontSize.Tag);

    protected override void Build()
    {
        Node.Add(new Picture(SlabArt.Slab(_colorScheme, SlabArt.Pill, depth: 6)));
        Node.Add(new Stagenode("Word") { new Label(word, Style) { Fit = TextFit.Shrink } }.Fill(12));
    }
}

/// <summary>Today's discount, for the upper right corner of a card.</summary>
public sealed class SaleTag(CombinedText discount) : Widget
{
    public override Vector2 PreferredSize => new(208, 80);

    protected override void Build()
    {
        Node.Add(new Picture(SlabArt.SaleTag));
        Node.Add(new Stagenode("Share", Rect.Around(Node.Size.X * .08f, 0, Node.Size.X * .74f, Node.Size.Y))
        {
            new Label(discount, ColorScheme.Opponent.TextStyle(Node.Size.Y * .55f)) { Fit = TextFit.Shrink },
        });
    }
}
