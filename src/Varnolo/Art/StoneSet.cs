using Stagix;

namespace Varnolo.Art;

/// <summary>
/// A kind of stones that a player can choose. Its stones come in several colours, which differ in lightness too, so
/// that nobody needs to tell red from green.
/// </summary>
/// <param name="Id">The name under which players own the set.</param>
public sealed record StoneSet(string Id, params Sprite[] Stones)
{
    public static readonly StoneSet Glass = new("Glass", StoneArt.Glass);

    public static readonly StoneSet[] All =
    [
        Glass,
        new("Pearl", StoneArt.Pearl),
        new("Candy", StoneArt.Candy),
        new("Metal", StoneArt.Metal),
        new("Night", StoneArt.Night),
        new("Pebble", StoneArt.Pebble),
    ];
}
