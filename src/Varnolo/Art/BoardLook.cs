using Stagix;

namespace Varnolo.Art;

/// <summary>What a board is made of.</summary>
/// <param name="Id">The name under which players own the board.</param>
/// <param name="Slab">The board without its pits.</param>
/// <param name="Hollow">A pit or a store, carved into the slab.</param>
public sealed record BoardLook(string Id, Sprite Slab, Sprite Hollow)
{
    public static readonly BoardLook Wood = new("Wood", BoardArt.Wood, BoardArt.Hollow);
    public static readonly BoardLook Marble = new("Marble", BoardArt.Marble, BoardArt.MarbleHollow);
    public static readonly BoardLook Toy = new("Toy", BoardArt.Toy, BoardArt.ToyHollow);

    public static readonly BoardLook[] All = [Wood, Marble, Toy];
}
