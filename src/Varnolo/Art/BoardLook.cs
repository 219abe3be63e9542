using SkiaSharp;
using Stagix;

namespace Varnolo.Art;

/// <summary>The look of a board.</summary>
/// <param name="Id">The name that identifies the board in players' collections.</param>
/// <param name="Slab">The board without its pits.</param>
/// <param name="Hollow">A pit or a store, carved into the slab.</param>
public sealed record BoardLook(string Id, Sprite Slab, Sprite Hollow)
{
    public static readonly BoardLook Wood = new("Wood", BoardArt.Wood, BoardArt.Hollow);
    public static readonly BoardLook Marble = new("Marble", BoardArt.Marble, BoardArt.MarbleHollow);
    public static readonly BoardLook Toy = new("Toy", BoardArt.Toy, BoardArt.ToyHollow);

    public static readonly BoardLook[] All = [Wood, Marble, Toy, MoreBoards.Lagoon, MoreBoards.Rose, MoreBoards.Ice, MoreBoards.Ember, MoreBoards.Royal];

    private static readonly SpriteSet<BoardLook> Miniatures = new(static look =>
        new((canvas, area) => Paint(canvas, area, look)) { Bleed = 40, Size = new(172, 218) });

    // The miniature's pits, in pixels on a 520 × 660 board that is then scaled down.
    private static readonly SKRect[] MiniaturePits =
    [
        new(60, 40, 460, 168), new(60, 188, 236, 320), new(284, 188, 460, 320), new(60, 340, 236, 472), new(284, 340, 460, 472), new(60, 492, 460, 620),
    ];

    /// <summary>A small picture of the board with fewer and larger pits. In a wide area, the board lies sideways.</summary>
    public Sprite Miniature => Miniatures[this];

    /// <summary>Returns the board with this name, or the default one if it doesn't exist.</summary>
    public static BoardLook Find(string id) => Array.Find(All, look => look.Id == id) ?? Wood;

    private static void Paint(SKCanvas canvas, SKRect area, BoardLook look)
    {
        var isSideways = area.Width > area.Height;
        var (width, height) = isSideways ? (660, 520) : (520, 660);
        canvas.Save();
        canvas.Translate(area.Left, area.Top);
        canvas.Scale(area.Width / width, area.Height / height);
        look.Slab.PaintOn(canvas, new(0, 0, width, height));
        foreach (var pit in MiniaturePits) look.Hollow.PaintOn(canvas, isSideways ? new(pit.Top, pit.Left, pit.Bottom, pit.Right) : pit);
        canvas.Restore();
    }
}
