/*
 * Builds the dusk landscape from sprites drawn in code: three backdrops, a windmill, and the
 * clouds, lanterns and birds in the air. A sprite wraps a delegate that paints on a canvas,
 * measured either against the area it receives or in a fixed design box. The Landscape value
 * gathers the sprites with their sizes, speeds and places, and takes its other landmarks from
 * DuskLandmarks. Static fields are initialised from top to bottom, so Landscape has to stay below
 * the sprites it names. Within a painter later shapes cover earlier ones, so the order of
 * statements is part of the picture.
 */
using SkiaSharp;
using Stagix;

namespace Varnolo.Art.Landscapes;

/// <summary>The first landscape: hills at dusk.</summary>
internal static class DuskArt
{
    private static readonly SKColor[] Sky =
    [
        new(0x2A, 0x1A, 0x5C), new(0x3E, 0x28, 0x7C), new(0x6A, 0x42, 0x9C), new(0xB4, 0x68, 0x96), new(0xF0, 0x8E, 0x86), new(0xFF, 0xB9, 0x8E),
    ];
    /// <summary>
    /// Pairs with Sky by index, so both arrays need the same length and the positions have to
    /// ascend.
    /// </summary>
    private static readonly float[] SkyPositions = [0, .14f, .32f, .48f, .60f, .68f];

    private static readonly Sprite Far = new(static (canvas, area) =>
    {
        Layers.Sky(canvas, area, Sky, SkyPositions);
        Layers.PaintAcrossSeam(canvas, area, c => c.Glow(new SKColor(0xFF, 0xD9, 0xA0, 190), area.Width * .56f, area.Height * .64f, area.Height * .3f));
        Layers.Stars(canvas, area, count: 80, heightFraction: .36f);
        // The hills come after the glow and the stars, so that they hide whatever lies behind
        // them.
        Layers.Range(
            canvas, area, Layers.Line(area, height: area.Height * .635f, swell: 40, shifts: [.2f, .5f, .9f]),
            crest: new(0xC8, 0x70, 0x94), bottom: new(0xE8, 0x90, 0x96), gradientHeight: 220);
        Layers.Range(
            canvas, area, Layers.Line(area, height: area.Height * .69f, swell: 44, shifts: [.62f, .1f, .3f]),
            crest: new(0x9E, 0x56, 0x94), bottom: new(0xC0, 0x6E, 0x98), gradientHeight: 260);
    }) { IsOpaque = true };

    private static readonly Sprite Middle = new(static (canvas, area) =>
    {
        var line = Layers.Line(area, height: 170, swell: 46, shifts: [.02f, .4f, .7f]);
        SKColor crest = new(0x74, 0x40, 0x8C), bottom = new(0x8E, 0x50, 0x92);
        foreach (var x in new[] { 60f, 96, 128, 630, 664, 700 })
        {
            // Derives a fixed but uneven size from the position, so that each repaint gives the
            // same trees: x = 60 leaves 4, hence .8 + .24 = 1.04, while 630 leaves 0 and stays at
            // .8.
            var irregularScale = .8f + x % 7 * .06f;
            // The feet are sunk 6 below the hill line. The range painted afterwards in the same
            // crest colour covers them, so trees and hill merge into one silhouette.
            Layers.Put(canvas, x, line(x) + 6, irregularScale, c => RoundTree(c, crest));
        }
        Layers.Range(canvas, area, line, crest, bottom);
        // Unlike the trees, the houses follow the range and stand 40 below its line, so they
        // appear on the slope. At scale 1.1 the ridge is 46 high and just rises above the line.
        foreach (var (x, scale) in new[] { (976f, 1.1f), (1032f, .85f), (926f, .8f) })
            Layers.Put(canvas, x, line(x) + 40, scale, House);
    });

    private static readonly Sprite Near = new(static (canvas, area) =>
    {
        var line = Layers.Line(area, height: 160, swell: 44, shifts: [.55f, .15f, .6f]);
        SKColor crest = new(0x46, 0x2A, 0x72), bottom = new(0x30, 0x1D, 0x58);
        foreach (var x in new[] { 470f, 512, 556, 600, 1000, 1040 })
        {
            // Same scheme as for the round trees, with remainders of 9: x = 512 leaves 8 and gives
            // 1.38, x = 1000 leaves 1 and gives .96.
            var irregularScale = .9f + x % 9 * .06f;
            // The lowest edge of a fir is 6 above its origin, so the offset of 8 brings it back to
            // the hill: at scale 1.02 it ends about 2 below the line.
            Layers.Put(canvas, x, line(x) + 8, irregularScale, c => Fir(c, crest));
        }
        Layers.Range(canvas, area, line, crest, bottom);
    });

    /// <summary>Long evening clouds: bars with round ends, lit from above and fading out at the bottom.</summary>
    private static readonly Sprite Cloud = new(static (canvas, area) => Layers.Put(canvas, area.Left, area.Top, area.Width / 420, static c =>
    {
        // Drawn 420 wide and scaled by width alone, so an area of 300 gives about .71. The arcs
        // are half circles because their radii, 22 and 23, are half the height of each bar.
        using var shape = SKPath.ParseSvgPathData("M160 4 H276 A22 22 0 0 1 276 48 H344 A23 23 0 0 1 344 94 H74 A23 23 0 0 1 74 48 H160 A22 22 0 0 1 160 4 Z");
        Painters.Fill(
            c, shape,
            Painters.Vertical(new(0, 0, 420, 96), new SKColor(0xFF, 0xC8, 0xCC, 230), new SKColor(0xF0, 0xA4, 0xC0, 150), new SKColor(0xD8, 0x88, 0xB8, 30)));
    }));

    private static readonly Sprite Lantern = new(static (canvas, area) =>
    {
        // At a width of 50 the glow gets a size of 65, though the edge is only 25 from the centre.
        // It therefore spills over the area, which is what Bleed makes room for.
        canvas.Glow(new SKColor(0xFF, 0xA8, 0x5C, 150), area.MidX, area.MidY, area.Width * 1.3f);
        Layers.Put(canvas, area.Left, area.Top, area.Width / 50, static c =>
        {
            c.Fill(new(0xFF, 0x9A, 0x52), "M8 8 C14 2 36 2 42 8 L38 52 H12 Z", rounding: 5);
            c.Fill(new(0xFF, 0xDC, 0x96), "M14 30 L36 30 L35 50 H15 Z", rounding: 4);
            c.Fill(new(0xC0, 0x5C, 0x3A), "M12 50 H38 V56 H12 Z", rounding: 2);
        });
    }) { Bleed = 60 };

    /// <summary>
    /// The areas in Life keep the 2:1 shape of this box, for instance 64 by 32.
    /// </summary>
    private static readonly Sprite Bird = Toy.Of(60, 30, static canvas =>
        canvas.Fill(new(0xFF, 0xE9, 0xDC), "M2 6 C14 2 24 8 30 18 C36 8 46 2 58 6 C48 8 42 14 36 24 C33 28 27 28 24 24 C18 14 12 8 2 6 Z", rounding: 2), shade: 90, shadow: 3);

    private static readonly Sprite Windmill = Toy.Of(400, 470, static canvas =>
    {
        SKColor wall = new(0xF6, 0xDC, 0xCE), wood = new(0x8A, 0x50, 0x46), roof = new(0x8E, 0x58, 0xC0), shade = new(0xC9, 0x96, 0xA8),
            leaf = new(0x62, 0x8E, 0x68);
        canvas.Dot(Palette.Night.WithAlpha(70), 200, 460, 112, 12);
        // Tower with a cap
        canvas.Fill(wall, "M154 190 H246 L282 462 H118 Z", rounding: 8);
        canvas.Fill(shade.WithAlpha(150), "M214 190 H246 L282 462 H226 Z", rounding: 8);
        canvas.Fill(roof, "M140 196 C146 140 180 118 200 104 C220 118 254 140 260 196 C240 206 160 206 140 196 Z", rounding: 5);
        // Gallery and door
        canvas.Fill(wood, "M104 340 H296 V354 H104 Z M112 314 H120 V342 H112 Z M146 314 H154 V342 H146 Z M246 314 H254 V342 H246 Z M280 314 H288 V342 H280 Z M106 308 H294 V316 H106 Z", rounding: 2);
        canvas.Fill(wood, "M176 462 V412 C176 384 224 384 224 412 V462 Z");
        canvas.Glow(new(0xFF, 0xC8, 0x70, 120), 200, 270, 50);
        // Windows
        canvas.Fill(new(0xFF, 0xD0, 0x70), "M186 268 C186 246 214 246 214 268 V290 H186 Z M152 402 H164 V420 H152 Z");
        // Sails
        for (var i = 0; i < 4; i++)
        {
            canvas.Save();
            // Each sail is drawn upright and turned about the hub at (200, 168), giving 18, 108,
            // 198 and 288 degrees. Save and Restore keep the turns from adding up.
            canvas.RotateDegrees(i * 90 + 18, 200, 168);
            canvas.Fill(new(0xFF, 0xF4, 0xE4), "M202 126 H244 V-14 H202 Z", rounding: 6);
            canvas.Stroke(shade, "M206 20 H240 M206 54 H240 M206 88 H240 M223 -8 V122", width: 4);
            canvas.Stroke(wood, "M200 168 V-18", width: 9);
            canvas.Restore();
        }
        // The hub follows the sails to cover the point where their beams meet.
        canvas.Dot(wood, 200, 168, 15, 15);
        canvas.Dot(Palette.Sun, 200, 166, 8, 8);
        canvas.Fill(leaf, "M62 462 A24 24 0 0 1 78 422 A26 26 0 0 1 122 424 A22 22 0 0 1 134 462 Z M274 466 A20 20 0 0 1 292 434 A22 22 0 0 1 326 440 A16 16 0 0 1 332 466 Z", rounding: 6);
    });

    /// <summary>
    /// Backdrops run from far to near with rising speeds. The landmark sizes keep the proportions
    /// of the design boxes: the windmill's 400 by 470 becomes 320 by 376, a factor of .8 both ways.
    /// Changing only one of the two numbers would break that.
    /// </summary>
    public static readonly Landscape Landscape = new("Dusk", Ground.Meadow,
        UnreachedColour: new(0x5A, 0x3F, 0x96),
        Halo: new(0xFF, 0xD9, 0x8A, 140),
        Backdrops:
        [
            new(Far, Height: 0, Speed: .05f, CoveredHeight: 400),
            new(Middle, Height: 720, Speed: .2f, CoveredHeight: 240),
            new(Near, Height: 500, Speed: .45f),
        ],
        Landmarks:
        [
            new(DuskLandmarks.Castle, Width: 316, Height: 324),
            new(DuskLandmarks.TreeHouse, Width: 316, Height: 340),
            new(Windmill, Width: 320, Height: 376),
            new(DuskLandmarks.Observatory, Width: 316, Height: 292),
            new(DuskLandmarks.Balloon, Width: 306, Height: 329),
        ],
        Life:
        [
            new(Cloud, Rect.Around(-380, 396, 420, 110), Alpha: .34f),
            new(Cloud, Rect.Around(400, 470, 380, 100), Alpha: .42f),
            new(Cloud, Rect.Around(250, 250, 300, 78), Alpha: .26f),
            new(Lantern, Rect.Around(330, 470, 50, 60)),
            new(Lantern, Rect.Around(440, 330, 36, 43)),
            new(Bird, Rect.Around(300, 640, 64, 32)),
            new(Bird, Rect.Around(376, 672, 50, 25)),
            new(Bird, Rect.Around(426, 622, 42, 21)),
        ])
    {
        Daylight = .3f,
    };

    /// <summary>
    /// The origin is the foot of the trunk and y is negative upwards, so callers place a tree by
    /// its ground point.
    /// </summary>
    private static void RoundTree(SKCanvas canvas, SKColor colour) => canvas.Fill(colour, "M-4 0 V-16 C-24 -16 -24 -44 -8 -46 C-4 -60 14 -56 14 -44 C26 -40 24 -16 4 -16 V0 Z");

    private static void Fir(SKCanvas canvas, SKColor colour) => canvas.Fill(colour, "M0 -96 L16 -64 H9 L24 -36 H14 L30 -6 H-30 L-14 -36 H-24 L-9 -64 H-16 Z", rounding: 4);

    /// <summary>
    /// Origin at the middle of the ground line, 42 high. The windows come last to lie on the wall.
    /// </summary>
    private static void House(SKCanvas canvas)
    {
        canvas.Fill(new(0x6E, 0x3F, 0x84), "M-18 0 V-22 H18 V0 Z");
        canvas.Fill(new(0x4C, 0x2C, 0x6E), "M-24 -20 L0 -42 L24 -20 Z", rounding: 2);
        canvas.Fill(new(0xFF, 0xD6, 0x84), "M-10 -16 H-2 V-7 H-10 Z M4 -16 H12 V-7 H4 Z");
    }
}
