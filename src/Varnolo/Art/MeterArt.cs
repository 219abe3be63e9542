using SkiaSharp;
using Stagix;

namespace Varnolo.Art;

/// <summary>A semicircular gauge with coloured sections, and its needle.</summary>
public static class MeterArt
{
    /// <summary>The angle between the middle of the gauge and either end, in degrees.</summary>
    public const float Reach = 78;

    private const float Thickness = .34f;

    private static readonly SKColor[] Colours = [new(0x7E, 0x66, 0xDC), Palette.Player, new(0xFF, 0x78, 0xB8), Palette.Sun];

    /// <summary>Returns the gauge, centred on the bottom of the area.</summary>
    /// <param name="starts">The start of each section, from 0 to 1.</param>
    /// <param name="values">How valuable each section is, from 0 to 1.</param>
    public static Sprite Ring(IReadOnlyList<float> starts, IReadOnlyList<float> values) => new((canvas, area) =>
    {
        var centre = new SKPoint(area.MidX, area.Bottom);
        var radius = area.Height;
        using (var edge = Section(centre, radius + 14, radius * (1 - Thickness) - 14, -Reach - 2, Reach + 2))
        {
            Painters.Shadow(canvas, edge, drop: 12, softness: 14, strength: 160);
            Painters.Fill(canvas, edge, Painters.Vertical(area, Palette.Sun.Toward(SKColors.White, .5f), Palette.Sun.Shaded(.35f)));
        }
        for (var i = 0; i < starts.Count; i++)
        {
            var from = Angle(starts[i]);
            var to = Angle(i + 1 < starts.Count ? starts[i + 1] : 1);
            // Leave a thin gap between the sections.
            using var section = Section(centre, radius, radius * (1 - Thickness), from + .5f, to - .5f);
            var colour = Colours[Math.Clamp((int)MathF.Round(values[i] * (Colours.Length - 1)), 0, Colours.Length - 1)];
            Painters.Fill(canvas, section, Painters.Round(centre, radius, colour.Shaded(.5f), colour.Shaded(.3f), colour.Toward(SKColors.White, .18f)));
        }
    }) { Bleed = 48 };

    /// <summary>A needle that points up from the bottom centre of the area.</summary>
    public static readonly Sprite Needle = new(static (canvas, area) =>
    {
        using var needle = Shapes.Polygon(
            rounding: 5, new(area.MidX - 7, area.Top), new(area.MidX + 7, area.Top), new(area.MidX + area.Width * .3f, area.Bottom - area.Width * .4f),
            new(area.MidX - area.Width * .3f, area.Bottom - area.Width * .4f));
        Painters.Shadow(canvas, needle, drop: 6, softness: 8, strength: 170);
        Painters.Fill(canvas, needle, Painters.Vertical(area, SKColors.White, Palette.Cream.Shaded(.2f)));
        SlabArt.Paint(canvas, new(area.Left, area.Bottom - area.Width, area.Right, area.Bottom), area.Width / 2, ColorScheme.Sun, depth: 8);
    }) { Bleed = 24 };

    /// <summary>Converts a position from 0 to 1 into an angle in degrees, clockwise from the top.</summary>
    public static float Angle(float position) => (position * 2 - 1) * Reach;

    private static SKPath Section(SKPoint centre, float outerRadius, float innerRadius, float from, float to)
    {
        using var builder = new SKPathBuilder();
        builder.ArcTo(Around(outerRadius), from - 90, to - from, true);
        builder.ArcTo(Around(innerRadius), to - 90, from - to, false);
        builder.Close();
        return builder.Detach();

        SKRect Around(float radius) => new(centre.X - radius, centre.Y - radius, centre.X + radius, centre.Y + radius);
    }
}
