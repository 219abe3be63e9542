using Stagix;
using Varnolo.Art.Stones;

namespace Varnolo.Art;

/// <summary>
/// A kind of stones that a player can choose. Its stones come in several colours, which differ in lightness too, so
/// that nobody needs to tell red from green.
/// </summary>
/// <param name="Id">The name under which players own the set.</param>
public sealed record StoneSet(string Id, params Sprite[] Stones)
{
    public static readonly StoneSet Glass = new("Glass", StoneArt.Glass);
    public static readonly StoneSet Pearl = new("Pearl", PearlStones.All);
    public static readonly StoneSet Candy = new("Candy", CandyStones.All);
    public static readonly StoneSet Metal = new("Metal", MetalStones.All);
    public static readonly StoneSet Night = new("Night", NightStones.All);
    public static readonly StoneSet Pebble = new("Pebble", PebbleStones.All);

    public static readonly StoneSet[] All = [Glass, Pearl, Candy, Metal, Night, Pebble];
}
