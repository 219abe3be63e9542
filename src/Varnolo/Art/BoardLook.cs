using Stagix;

namespace Varnolo.Art;

/// <summary>What a board is made of.</summary>
/// <param name="Id">The name under which players own the board.</param>
/// <param name="Slab">The board without its pits.</param>
/// <param name="Hollow">A pit or a store, carved into the slab.</param>
/// <param name="Ink">What is written on it.</param>
public sealed record BoardLook(string Id, Sprite Slab, Sprite Hollow, Color Ink)
{
    public static readonly BoardLook Wood = new("Wood", BoardArt.Wood, BoardArt.Hollow, Color.Hex(0x7A3F12));

    public static readonly BoardLook[] All = [Wood];
}
