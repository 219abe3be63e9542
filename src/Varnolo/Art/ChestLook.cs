using SkiaSharp;

namespace Varnolo.Art;

/// <summary>A kind of chest, recognisable by its wood and by the emblem on its lock.</summary>
/// <param name="Emblem">The emblem as SVG path data. If it's empty, the lock has a red stone instead.</param>
public sealed record ChestLook(SKColor Wood, string Emblem)
{
    private const string StarEmblem = "M0 -11L3.2 -4.2L10.6 -3.4L5.1 1.7L6.6 9L0 5.3L-6.6 9L-5.1 1.7L-10.6 -3.4L-3.2 -4.2Z";

    private const string Hanger = "M-1.4 -6A2.6 2.6 0 1 1 1.4 -3.4V-1.6L11 5.4C12.6 6.8 12 9 10 9H-10C-12 9 -12.6 6.8 -11 5.4L-1.4 -1.6V-5.2H-1.4ZM0 1.2L-6.8 6H6.8Z";

    public static readonly ChestLook Boss = new(ChestArt.Timber, "");
    public static readonly ChestLook Plain = new(ChestArt.Timber, "M0 -8A6 6 0 0 1 3 3.5L5 11H-5L-3 3.5A6 6 0 0 1 0 -8Z");
    public static readonly ChestLook Star = new(new(0x8E, 0x62, 0xE8), StarEmblem);
    public static readonly ChestLook FirstStar = new(new(0x2C, 0xA8, 0xB4), StarEmblem);
    public static readonly ChestLook Film = new(ChestArt.Timber, "M-5 -7L8 1L-5 9Z");
    public static readonly ChestLook Style = new(new(0xF0, 0x7F, 0xB2), Hanger);
    public static readonly ChestLook Gala = new(new(0x35, 0xB8, 0x98), Hanger);
    public static readonly ChestLook Boosts = new(Palette.Player, "M3 -10L-9 3H-2L-4 13L9 -1H2Z");
}
