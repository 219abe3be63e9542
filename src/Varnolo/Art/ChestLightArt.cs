using SkiaSharp;
using Stagix;

namespace Varnolo.Art;

/// <summary>
/// An open chest and its light, combined into single pictures. With software rendering, drawing so many lights over each other would take longer than a frame.
/// </summary>
public static class ChestLightArt
{
    // The light that rises from the chest. It's as wide as the chest's mouth at the bottom.
    private static readonly Sprite Stream = LightArt.Stream(HalfMouthWidth);
    private static readonly Sprite WideStream = LightArt.Stream(HalfMouthWidth, fillsArea: true);
    private static readonly Sprite Blaze = LightArt.Glow(new(0xFF, 0x78, 0x18, 110), new(0xFF, 0x58, 0x18, 60), new(0xFF, 0x40, 0x20, 0));

    private const float HalfMouthWidth = 262;

    // Places in the evening background are in canvas pixels, from the upper left corner. The inside of the chest is painted in a square of its own, whose upper
    // left corner is here.
    private const float ChestLeft = 220, ChestTop = 1112, ChestSize = 640;

    // The stones in the chest, in canvas pixels.
    private static readonly (float X, float Y, float Size)[] Heap =
    [
        (360, 1394, 92), (724, 1392, 92), (440, 1374, 100), (640, 1372, 104), (540, 1358, 112), (306, 1432, 84), (776, 1432, 84), (388, 1428, 88),
        (694, 1428, 92), (484, 1416, 96), (594, 1416, 92),
    ];

    private static readonly SpriteSet<ChestBackground> Evenings = new(static background => new((canvas, area) =>
    {
        BackdropArt.Night.PaintOn(canvas, area);
        // The window can be wider than the canvas, which is in its middle.
        var scale = area.Height / Canvas.Height;
        canvas.Save();
        canvas.Translate(area.MidX - Canvas.Width / 2 * scale, area.Top);
        canvas.Scale(scale);
        AddLight(canvas, background.Glow, new SKRect(left: -80, top: 760, right: 1160, bottom: 2000));
        AddStream(canvas, windowWidth: area.Width / scale);
        canvas.Restore();
    }) { IsOpaque = true });

    private static readonly SpriteSet<ChestLook> Insides = new(static chest => Shapes.Square(ChestSize, canvas =>
    {
        var area = new SKRect(0, 0, ChestSize, ChestSize);
        OpenChestArt.Lid(chest).PaintOn(canvas, area);
        OpenChestArt.Mouth.PaintOn(canvas, area);
        AddLight(canvas, Blaze, new SKRect(left: -80, top: -110, right: 720, bottom: 690));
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

    private static void AddStream(SKCanvas canvas, float windowWidth)
    {
        var isWide = new Rect(0, 0, windowWidth, Canvas.Height).IsWide;
        var width = isWide ? windowWidth : 1920;
        AddLight(canvas, isWide ? WideStream : Stream, SKRect.Create((Canvas.Width - width) / 2, 0, width, 1452));
    }

    private static void AddLight(SKCanvas canvas, Sprite light, SKRect area)
    {
        using var additive = new SKPaint { BlendMode = SKBlendMode.Plus };
        canvas.SaveLayer(additive);
        light.PaintOn(canvas, area);
        canvas.Restore();
    }
}
