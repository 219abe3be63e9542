using SkiaSharp;

namespace Varnolo.Art;

/// <summary>The name and colour of a rarity. Green and coral aren't used, because they stand for "go" and the opponent.</summary>
public sealed record RarityLook(string Id, CombinedText Name, SKColor Colour)
{
    public static readonly RarityLook Common = new("COMMON", Phrases.RarityCommon, new(0xB4, 0xAC, 0xE0));
    public static readonly RarityLook Uncommon = new("UNCOMMON", Phrases.RarityUncommon, new(0x3F, 0xB0, 0xFF));
    public static readonly RarityLook Fancy = new("FANCY", Phrases.RarityFancy, new(0xFF, 0x78, 0xB8));
    public static readonly RarityLook Rare = new("RARE", Phrases.RarityRare, new(0xFF, 0x8F, 0x3C));
    public static readonly RarityLook Epic = new("EPIC", Phrases.RarityEpic, new(0xB0, 0x5C, 0xFF));
    public static readonly RarityLook Legendary = new("LEGENDARY", Phrases.RarityLegendary, new(0xFF, 0xC2, 0x36));

    /// <summary>All rarities, most common first.</summary>
    public static readonly RarityLook[] All = [Common, Uncommon, Fancy, Rare, Epic, Legendary];

    /// <summary>For locked items, which don't reveal their rarity.</summary>
    public static readonly RarityLook Locked = new("", CombinedText.Empty, new(0x6E, 0x5F, 0xA8));

    /// <summary>The colours of the tag with the rarity's name.</summary>
    public ColorScheme Tag => ColorScheme.Of(Colour.Shaded(.3f));
}
