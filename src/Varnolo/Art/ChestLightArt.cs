using SkiaSharp;
using Stagix;

namespace Varnolo.Art;

/// <summary>
/// An open chest and its light, combined into single pictures. With software rendering, drawing so many lights over each other would take longer than a frame.
/// </summary>
public static class ChestLightArt
{
    private static readonly Sprite Stream = LightArt.Stream(262);
    private static readonly Sprite Blaze = LightArt.Glow(new(0xFF, 0x78, 0x18, 110), new(0xFF, 0x58, 0x18, 60), new(0xFF, 0x40, 0x20, 0));

    // The upper left corner of the chest's own square, in canvas pixels.
    private const float ChestLeft = 220, ChestTop = 1112;
    // The stones in the chest, in canvas pixels.
    private static readonly (float X, float Y, float Size)[] Heap =
    [
        (360, 1394, 92), (724, 1392, 92), (440, 1374, 100), (640, 1372, 104), (540, 1358, 112), (306, 1432, 84), (776, 1432, 84), (388, 1428, 88),
        (694, 1428, 92), (484, 1416, 96), (594, 1416, 92),
    ];

    private static readonly SpriteSet<ChestBackground> Evenings = new(static background => new((canvas, area) =>
    {
        BackdropArt.Night.PaintOn(canvas, area);
        var scale = area.Height / Canvas.Height;
        canvas.Save();
        canvas.Translate(area.MidX - Canvas.Width / 2 * scale, area.Top);
        canvas.Scale(scale);
        Add(canvas, background.Glow, new(-80, 760, 1160, 2000));
        Add(canvas, Stream, new(-420, 0, 1500, 1452));
        canvas.Restore();
    }) { IsOpaque = true });

    private static readonly SpriteSet<ChestLook> Insides = new(static chest => Shapes.Square(640, canvas =>
    {
        var area = new SKRect(0, 0, 640, 640);
        OpenChestArt.Lid(chest).PaintOn(canvas, area);
        OpenChestArt.Mouth.PaintOn(canvas, area);
        Add(canvas, Blaze, new(-80, -110, 720, 690));
        for (var i = 0; i < Heap.Length; i++)
        {
            var (x, y, size) = Heap[i];
            var place = SKRect.Create(x - size / 2 - ChestLeft, y - size / 2 - ChestTop, size, size);
            StoneArt.Glass[i % StoneArt.Glass.Length].PaintOn(canvas, place);
        }
    }, bleed: 120));

    /// <summary>The evening background, lit by a chest low in the middle. It fills the window.</summary>
    public static Sprite Evening(ChestBackground background) => Evenings[background];

    /// <summary>An open chest without its front, in the same square as <see cref="OpenChestArt"/>.</summary>
    public static Sprite Inside(ChestLook chest) => Insides[chest];

    private static void Add(SKCanvas canvas, Sprite light, SKRect area)
    {
        using var additive = new SKPaint { BlendMode = SKBlendMode.Plus };
        canvas.SaveLayer(additive);
        light.PaintOn(canvas, area);
        canvas.Restore();
    }
}
