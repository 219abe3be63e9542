/*
 * Lays a picture and a text over a shared backdrop, placing both from the node's width.
 */
using System.Numerics;
using Stagix;
using Varnolo.Art;

namespace Varnolo.Ui.Widgets;

/// <summary>One line of an explanation: a short sentence beside a small picture.</summary>
public sealed class PictureLine(Sprite picture, CombinedText text) : Widget
{
    public override Vector2 PreferredSize => new(PopupFrame.ContentWidth, 120);

    protected override void Build()
    {
        var width = Node.Size.X;
        Node.Add(new Picture(SlabArt.Socket));
        // Positions count from the centre, so the picture starts 32 from the left edge.
        Node.Add(new Stagenode("Sign", Rect.Around(72 - width / 2, 0, 80, 80)) { new Picture(picture) });
        // Starts 144 from the left edge, clear of the picture, and ends 24 before the right one.
        Node.Add(new Stagenode("Text", Rect.Around(60, 0, width - 168, Node.Size.Y - 16))
        {
            new Label(text, Typography.Plain with { Size = 38 }) { Fit = TextFit.WrapAndShrink },
        });
        Node.Add(new RtlLayout());
    }
}
