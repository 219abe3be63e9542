using Stagix;

namespace Varnolo.Art;

/// <summary>What a board is made of.</summary>
/// <param name="Id">The name under which players own the board.</param>
/// <param name="Slab">The board without its pits.</param>
/// <param name="Hollow">A pit, carved into the slab.</param>
/// <param name="Ink">What is written on it.</param>
public sealed record BoardLook(string Id, Sprite Slab, Sprite Hollow, Color Ink)
{
    public static readonly BoardLook Wood = new("Wood", BoardArt.Wood, BoardArt.Hollow, Color.Hex(0x7A3F12));
    public static readonly BoardLook Marble = new("Marble", BoardArt.Marble, BoardArt.MarbleHollow, Color.Hex(0xC9CDFF));
    public static readonly BoardLook Toy = new("Toy", BoardArt.Toy, BoardArt.ToyHollow, Color.Hex(0x8A4A6E)) { Store = BoardArt.ToyStore };

    public static readonly BoardLook[] All = [Wood, Marble, Toy];

    /// <summary>A store; on most boards it is carved like the pits.</summary>
    public Sprite Store { get; init; } = Hollow;
}
