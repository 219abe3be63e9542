/*
 * Draws a snowy scene from vector shapes and exposes it as the single Landscape value. Each sprite
 * wraps a lambda that paints from back to front, so a later shape covers an earlier one and the
 * order of statements decides what is seen. Firs and peaks are drawn in small local units that
 * Layers.Put places and scales, while towers and aurora get their coordinates directly. Static
 * fields are initialised in the order they are written, so Landscape has to stay below the sprites
 * it takes; above them it would receive unset values.
 */
using SkiaSharp;
using Stagix;

namespace Varnolo.Art.Landscapes;

/// <summary>The fourth landscape: snow under northern lights.</summary>
internal static class SnowArt
{
    private static readonly SKColor[] Sky =
    [
        new(0x22, 0x2A, 0x74), new(0x34, 0x4C, 0xA4), new(0x5C, 0x82, 0xCE), new(0x9A, 0xB8, 0xE8), new(0xDA, 0xD6, 0xF2), new(0xFF, 0xE0, 0xE0),
    ];
    /// <summary>
    /// Pairs with Sky by index, so both arrays need the same length and the positions must rise:
    /// the fourth colour sits at .50, the sixth and last at .72.
    /// </summary>
    private static readonly float[] SkyPositions = [0, .16f, .34f, .50f, .62f, .72f];
    private static readonly SKColor White = new(0xF8, 0xFB, 0xFF), Ice = new(0xBC, 0xDC, 0xFA), Deep = new(0x7C, 0x9C, 0xDC);

    /// <summary>
    /// The sky goes first as the ground for everything else, and the snowy range goes last so that
    /// it overlaps the feet of the peaks, which reach below the given bottom.
    /// </summary>
    private static readonly Sprite Far = new(static (canvas, area) =>
    {
        Layers.Sky(canvas, area, Sky, SkyPositions);
        Layers.Stars(canvas, area, count: 70, heightFraction: .3f);
        Aurora(canvas, area, new(0x7C, 0xF6, 0xC8, 120), height: .10f, depth: .16f, shift: .3f);
        Aurora(canvas, area, new(0xB0, 0x8C, 0xFF, 110), height: .17f, depth: .14f, shift: .75f);
        // Each pair is the x of a summit and a height; where two peaks overlap, the one listed
        // later stands in front.
        Peaks(
            canvas, area, bottom: area.Height * .66f, rock: new(0x8E, 0xA6, 0xDE), haze: new(0xC4, 0xCC, 0xEE),
            [(80, 210), (270, 300), (450, 190), (640, 330), (830, 220), (990, 280)]);
        Layers.Range(
            canvas, area, Layers.Line(area, height: area.Height * .68f, swell: 34, shifts: [.4f, .1f, .6f]),
            crest: new(0xBC, 0xC8, 0xEC), bottom: new(0xD0, 0xD4, 0xF0), gradientHeight: 260);
    }) { IsOpaque = true };

    private static readonly Sprite Middle = new(static (canvas, area) =>
    {
        var line = Layers.Line(area, height: 200, swell: 42, shifts: [.1f, .5f, .8f]);
        // Firs are planted 10 below the ground line and the range is painted over them afterwards.
        // At scale 1.1 the lowest branches end 6.6 above the planting point, so they still sit 3.4
        // under the line and no fir seems to float.
        foreach (var (x, scale) in new[] { (90f, 1.1f), (140, .8f), (420, 1), (660, 1.2f), (716, .85f), (960, 1) })
            Layers.Put(canvas, x, line(x) + 10, scale, static c => Fir(c, new(0x6E, 0x8A, 0xC6), snow: new(0xDC, 0xE8, 0xFC)));
        Layers.Range(canvas, area, line, crest: new(0x9C, 0xB0, 0xE4), bottom: new(0x88, 0x9C, 0xDA));
    });

    private static readonly Sprite Near = new(static (canvas, area) =>
    {
        var line = Layers.Line(area, height: 200, swell: 44, shifts: [.6f, .2f, .4f]);
        // Planted 14 deep instead of 10 because these firs are larger: at scale 1.7 the lowest
        // branches are 10.2 above the planting point and would just clear the line at a depth of
        // 10.
        foreach (var (x, scale) in new[] { (60f, 1.5f), (130, 1.05f), (540, 1.3f), (610, 1.7f), (680, 1.1f), (1000, 1.2f) })
            Layers.Put(canvas, x, line(x) + 14, scale, static c => Fir(c, new(0x46, 0x58, 0xA2), snow: new(0x9C, 0xB2, 0xE6)));
        Layers.Range(canvas, area, line, crest: new(0x6A, 0x7E, 0xC6), bottom: new(0x40, 0x4C, 0x98));
    });

    /// <summary>
    /// The star is drawn in units where the area is 40 wide, so its arms of 18 nearly fill the half
    /// width of 20. The glow uses .7 of the width, more than that half, and therefore spills past
    /// the area; Bleed is set on this sprite alone.
    /// </summary>
    private static readonly Sprite Flake = new(static (canvas, area) =>
    {
        canvas.Glow(SKColors.White.WithAlpha(120), area.MidX, area.MidY, area.Width * .7f);
        Layers.Put(canvas, area.MidX, area.MidY, area.Width / 40, static c =>
        {
            // One path holds two opposite arms with their barbs. The rotations add up, so the
            // passes at 0, 60 and 120 degrees give all six arms.
            for (var i = 0; i < 3; i++)
            {
                c.Stroke(SKColors.White.WithAlpha(230), "M0 -18 V18 M-6 -15 L0 -9 L6 -15 M-6 15 L0 9 L6 15", width: 3);
                c.RotateDegrees(60);
            }
        });
    }) { Bleed = 12 };

    /// <summary>
    /// Drawn 420 wide and about 96 high, and scaled by the width alone, so the height of the area
    /// has no influence: an area 400 wide gives a scale of .95 and a cloud about 91 high, which
    /// fits the 104 it gets in Landscape.
    /// </summary>
    private static readonly Sprite Cloud = new(static (canvas, area) => Layers.Put(canvas, area.Left, area.Top, area.Width / 420, static c =>
    {
        using var shape = SKPath.ParseSvgPathData("M160 4 H276 A22 22 0 0 1 276 48 H344 A23 23 0 0 1 344 94 H74 A23 23 0 0 1 74 48 H160 A22 22 0 0 1 160 4 Z");
        Painters.Fill(c, shape, Painters.Vertical(new(0, 0, 420, 96), White.WithAlpha(200), Ice.WithAlpha(20)));
    }));

    private static readonly Sprite Cabin = Toy.Of(400, 350, static canvas =>
    {
        SKColor log = new(0xB4, 0x70, 0x50), end = new(0x8A, 0x4C, 0x44);
        // Chimney
        canvas.Fill(end, "M276 60 V10 H316 V120 Z", rounding: 3);
        canvas.Fill(White, "M270 14 C276 0 316 0 322 14 Z", rounding: 3);
        // Log walls
        canvas.Fill(log, "M86 190 H314 V342 H86 Z", rounding: 5);
        canvas.Stroke(end.WithAlpha(150), "M86 218 H314 M86 248 H314 M86 278 H314 M86 308 H314", width: 5);
        // The tip of the gable at y 84 disappears under the roof snow painted below, whose inner
        // corner lies at 92.
        canvas.Fill(log, "M112 190 L200 84 L288 190 Z", rounding: 3);
        Props.Shade(canvas, "M256 190 H314 V342 H256 Z");
        // Snow on the roof
        canvas.Fill(White, "M200 40 C214 40 222 48 232 60 L366 196 C382 214 360 230 342 218 L200 92 L58 218 C40 230 18 214 34 196 L168 60 C178 48 186 40 200 40 Z", rounding: 8);
        // Follows the underside of the snow and shares the points 58 218, 200 92 and 342 218 with
        // it, so a change to the roof outline has to be made in both paths.
        canvas.Fill(Ice, "M58 218 L200 92 L342 218 C352 224 364 222 368 212 C372 236 346 240 330 224 L200 110 L70 224 C54 240 28 236 32 212 C36 222 48 224 58 218 Z", rounding: 4);
        Props.Door(canvas, 166, 342, 54, 88);
        Props.Window(canvas, 250, 304, 42, 44);
        Props.Window(canvas, 200, 172, 24, 30);
        // Snowdrifts
        canvas.Fill(White, "M56 346 C70 322 112 322 126 346 Z M280 346 C290 318 350 318 362 346 Z", rounding: 4);
    });

    /// <summary>
    /// The outer towers come first and the broad middle one last, so each inner tower overlaps its
    /// outer neighbour. Door and flag follow, since the middle tower would cover them.
    /// </summary>
    private static readonly Sprite IcePalace = Toy.Of(400, 440, static canvas =>
    {
        // From back to front
        PaintTower(canvas, x: 92, top: 196, halfWidth: 36);
        PaintTower(canvas, x: 308, top: 196, halfWidth: 36);
        PaintTower(canvas, x: 148, top: 130, halfWidth: 34);
        PaintTower(canvas, x: 252, top: 130, halfWidth: 34);
        PaintTower(canvas, x: 200, top: 96, halfWidth: 48);
        Props.Door(canvas, 200, 432, 62, 96);
        Props.Flag(canvas, Palette.Opponent, 200, 6);
    });

    /// <summary>
    /// The arms start on the edge of the middle ball and are painted over the body. The scarf comes
    /// after the head because it hides the join: the head ends at y 168, inside the band of the
    /// scarf.
    /// </summary>
    private static readonly Sprite Snowman = Toy.Of(400, 430, static canvas =>
    {
        // Body
        canvas.Dot(White, 200, 330, 122, 98);
        canvas.Dot(White, 200, 204, 88, 78);
        // The shade is a smaller ellipse moved right and down, and the white one after it covers
        // most of it again. Its right end at x 314 passes the white end at 292, which leaves a
        // crescent of shadow inside the body.
        canvas.Dot(Ice.WithAlpha(120), 226, 350, 88, 68);
        canvas.Dot(White, 194, 332, 98, 84);
        // Arms
        canvas.Stroke(Props.Wood, "M116 210 L44 150 M72 172 L46 190 M60 164 L60 132 M284 210 L356 150 M328 172 L354 190 M340 164 L340 132", width: 11);
        // Head
        canvas.Dot(White, 200, 104, 68, 64);
        // Scarf
        canvas.Fill(new(0xE8, 0x54, 0x58), "M128 148 C170 172 230 172 272 148 L278 172 C232 200 168 200 122 172 Z M224 174 L268 168 L282 252 L240 258 Z", rounding: 6);
        canvas.Fill(new(0xFF, 0xC8, 0x7A), "M228 212 L275 206 L277 220 L231 226 Z");
        // Hat
        canvas.Fill(Props.Dark, "M146 62 C160 52 240 52 254 62 L250 -6 H150 Z M112 60 H288 V78 H112 Z", rounding: 6);
        canvas.Fill(Palette.Opponent, "M148 32 H252 V52 H148 Z", rounding: 2);
        // Eyes and buttons
        foreach (var (x, y) in new[] { (176f, 98f), (224, 98), (200, 258), (200, 296), (200, 334) })
            canvas.Dot(Props.Dark, x, y, 9, 10);
        // Nose and mouth
        canvas.Fill(new(0xFF, 0x94, 0x42), "M194 106 L262 122 L196 128 Z", rounding: 4);
        canvas.Stroke(Props.Dark, "M168 134 C186 148 206 148 222 138", width: 6);
    });

    /// <summary>
    /// The far legs start at y 240 and 230, behind the zigzag fringe of the body, so their upper
    /// ends stay hidden as long as the body is painted after them. The body outline already
    /// includes one near leg, from x 136 to 180.
    /// </summary>
    private static readonly Sprite Mammoth = Toy.Of(400, 350, static canvas =>
    {
        SKColor wool = new(0xA4, 0x68, 0x60), deep = new(0x7A, 0x44, 0x52), tusk = new(0xFF, 0xF0, 0xD8);
        // Legs on the other side
        canvas.Fill(deep, "M226 240 H270 V342 H226 Z M322 230 H360 V342 H322 Z", rounding: 8);
        // Woolly body with a front leg
        canvas.Fill(wool, "M64 170 C60 80 130 24 190 50 C250 10 356 70 372 180 C378 230 366 262 350 270 L334 250 L318 278 L300 254 L282 284 L262 258 L242 288 L222 260 L202 284 L180 260 V342 H136 V250 C90 250 66 220 64 170 Z", rounding: 7);
        canvas.Fill(wool, "M100 200 H146 V342 H100 Z", rounding: 8);
        // Shade on the back, and an ear
        canvas.Fill(deep, "M188 56 C232 30 320 70 350 140 C300 96 240 84 206 104 Z M182 92 C224 92 236 150 208 186 C184 182 168 130 182 92 Z", rounding: 6);
        // Trunk and tusks
        canvas.Stroke(wool, "M60 150 C40 200 50 260 30 296 C16 312 2 296 12 284", width: 28);
        // Both tusks are in one path and come after the trunk, so they cross in front of it.
        canvas.Fill(tusk, "M92 206 C80 262 50 286 8 252 C42 256 58 236 66 200 Z M124 214 C120 284 76 316 34 292 C74 288 92 262 98 210 Z", rounding: 4);
        canvas.Dot(Props.Dark, 104, 142, 8, 10);
        // Snow on the back
        canvas.Fill(White, "M100 66 C122 30 170 30 192 52 C170 56 160 70 144 62 C130 74 114 62 100 66 Z M230 50 C270 40 320 70 336 100 C310 90 300 96 284 80 C266 84 250 66 230 50 Z", rounding: 5);
    });

    private static readonly Sprite Igloo = Toy.Of(400, 270, static canvas =>
    {
        // Dome of snow blocks
        canvas.Fill(White, "M40 262 C32 108 120 24 216 24 C312 24 386 120 376 262 Z", rounding: 6);
        canvas.Fill(Deep.WithAlpha(80), "M280 46 C350 90 384 170 376 262 H300 C320 180 312 104 280 46 Z", rounding: 5);
        canvas.Stroke(Deep.WithAlpha(150), "M48 196 C140 216 290 216 372 196 M72 128 C150 146 280 146 350 128 M122 70 C180 84 250 84 306 70 M216 24 V78 M150 82 V140 M276 82 V140 M216 144 V208 M110 142 V206 M326 138 V202 M290 210 V262 M350 204 V262", width: 5);
        // Entrance
        canvas.Fill(Ice, "M48 264 V214 C48 140 188 140 188 214 V264 Z", rounding: 5);
        canvas.Glow(new(0xFF, 0xC0, 0x60, 160), 118, 230, 70);
        // Both arches stand on the same foot at 118, 264. The lit one is 16 narrower and 12 lower,
        // which leaves a dark frame of 8 on each side and 12 above.
        Props.Arch(canvas, Props.Dark, 118, 264, 92, 84);
        Props.Arch(canvas, Props.Lamp, 118, 264, 76, 72);
        Props.Flag(canvas, Palette.Player, 216, 28);
    });

    /// <summary>
    /// Backdrops run from far to near with rising speed, .05 to .45. The landmark sizes keep the
    /// proportions of their drawings to within a rounded unit: Cabin is drawn 400 by 350 and shown
    /// at 320 by 280, both .8. Change one side only together with the other, or the toy no longer
    /// has the shape it was drawn in. Flake areas are square because that sprite scales by width.
    /// </summary>
    public static readonly Landscape Landscape = new("Snow", Ground.Snow,
        UnreachedColour: new(0x5A, 0x64, 0xAE),
        Halo: new(0xFF, 0xF2, 0xC0, 150),
        Backdrops:
        [
            new(Far, Height: 0, Speed: .05f, CoveredHeight: 400),
            new(Middle, Height: 740, Speed: .2f, CoveredHeight: 240),
            new(Near, Height: 540, Speed: .45f),
        ],
        Landmarks:
        [
            new(Cabin, Width: 320, Height: 280),
            new(Snowman, Width: 300, Height: 322),
            new(IcePalace, Width: 316, Height: 348),
            new(Mammoth, Width: 316, Height: 276),
            new(Igloo, Width: 316, Height: 214),
        ],
        Life:
        [
            new(Cloud, Rect.Around(-380, 430, 400, 104), Alpha: .6f),
            new(Cloud, Rect.Around(390, 520, 340, 90), Alpha: .7f),
            new(Flake, Rect.Around(-440, 620, 40, 40)),
            new(Flake, Rect.Around(240, 680, 30, 30)),
            new(Flake, Rect.Around(430, 380, 44, 44)),
            new(Flake, Rect.Around(-170, 420, 30, 30)),
            new(Flake, Rect.Around(350, 40, 34, 34)),
            new(Flake, Rect.Around(-450, 90, 30, 30)),
            new(Flake, Rect.Around(150, -130, 28, 28)),
            new(Flake, Rect.Around(470, -300, 36, 36)),
        ]);

    /// <summary>Paints a tower of the ice palace, with a pointed roof.</summary>
    private static void PaintTower(SKCanvas canvas, float x, float top, float halfWidth)
    {
        // The shared foot of the towers, equal to the y given to the palace door. Y grows
        // downward, so top has to be smaller than this.
        const float bottom = 432;
        var left = x - halfWidth;
        var right = x + halfWidth;
        // Walls with a lit and a dark side
        var litEnd = x - halfWidth * .3f;
        // The tower at x 92 with a half width of 36 has walls from 56 to 128; its lit side ends at
        // 81.2 and its dark side starts at 106.4, leaving plain ice between them.
        var darkStart = x + halfWidth * .4f;
        // The invariant culture is needed for the path syntax: a culture with decimal commas would
        // write 81.2 as 81,2, which a path reads as two numbers.
        canvas.Fill(Ice, FormattableString.Invariant($"M{left} {bottom} V{top} H{right} V{bottom} Z"), rounding: 3);
        canvas.Fill(White.WithAlpha(190), FormattableString.Invariant($"M{left + 6} {bottom} V{top + 6} H{litEnd} V{bottom} Z"), rounding: 3);
        canvas.Fill(Deep.WithAlpha(120), FormattableString.Invariant($"M{darkStart} {bottom} V{top} H{right} V{bottom} Z"), rounding: 3);
        // Roof with a highlight
        var tip = top - halfWidth * 2.3f;
        canvas.Fill(new(0x6E, 0x84, 0xE0), FormattableString.Invariant($"M{left - 10} {top + 4} L{x} {tip} L{right + 10} {top + 4} Z"), rounding: 5);
        // Stays below the tip of the roof so the highlight keeps inside it: for top 196 and half
        // width 36 the roof ends at 113.2 and the highlight at 124.
        var highlightTip = top - halfWidth * 2;
        var highlightEnd = x - halfWidth * .2f;
        canvas.Fill(
            White.WithAlpha(150), FormattableString.Invariant($"M{left + 2} {top - 4} L{x - 2} {highlightTip} L{highlightEnd} {top - 4} Z"), rounding: 4);
        Props.Window(canvas, x, top + 74, width: 20, height: 38);
    }

    /// <summary>
    /// The origin is at the foot, with the tip 96 above it and the trunk running 4 below. The three
    /// snow patches follow the tiers of the outline, so both paths have to change together.
    /// </summary>
    private static void Fir(SKCanvas canvas, SKColor colour, SKColor snow)
    {
        canvas.Fill(colour, "M0 -96 L16 -64 H9 L24 -36 H14 L30 -6 H4 V4 H-4 V-6 H-30 L-14 -36 H-24 L-9 -64 H-16 Z", rounding: 4);
        canvas.Fill(snow, "M0 -96 L12 -72 L4 -76 L-2 -68 L-10 -76 Z M-9 -62 L9 -62 L18 -46 L6 -50 L-4 -42 L-16 -48 Z M-13 -34 H13 L22 -16 L8 -22 L-4 -12 L-20 -20 Z", rounding: 3);
    }

    /// <summary>Paints a wavy curtain of light whose left and right ends are at the same height.</summary>
    private static void Aurora(SKCanvas canvas, SKRect area, SKColor colour, float height, float depth, float shift)
    {
        // Only the first shift comes from the caller, which gives the two curtains different
        // waves.
        var line = Layers.Line(area, area.Height * height, swell: 70, shifts: [shift, .3f]);
        using var builder = new SKPathBuilder();
        builder.MoveTo(area.Left - 60, line(area.Left - 60));
        // The outline starts and ends 60 outside the area, so the upright ends of the curtain are
        // out of view. When the width is no multiple of 12 this pass stops less than 12 short of
        // the right end, which is still outside.
        for (var x = area.Left - 60; x <= area.Right + 60; x += 12) builder.LineTo(x, line(x));
        // Goes back along the same line, lowered by depth, so the curtain is equally deep
        // everywhere and the path closes without crossing itself.
        for (var x = area.Right + 60; x >= area.Left - 60; x -= 12) builder.LineTo(x, line(x) + area.Height * depth);
        builder.Close();
        using var shape = builder.Detach();
        using var blur = SKMaskFilter.CreateBlur(SKBlurStyle.Normal, 22);
        // The light fades in from nothing, peaks, drops to a third and fades out, so an alpha of
        // 120 becomes 40 on the way. The gradient hangs at fixed heights and does not bend with
        // the wave: for height .10 and depth .16 it spans .07 to .26 of the area.
        using var light = Painters.Vertical(
            new(0, area.Height * (height - .03f), 0, area.Height * (height + depth)), colour.WithAlpha(0), colour,
            colour.WithAlpha((byte)(colour.Alpha / 3)), colour.WithAlpha(0));
        using var paint = Painters.Brush(light, blur);
        canvas.DrawPath(shape, paint);
    }

    /// <summary>
    /// PaintPeak draws 100 units high, hence the division: a height of 330 gives scale 3.3. The
    /// origin is 40 below bottom, so that summit rises 290 above bottom. Wide peaks cross the side
    /// of the picture, as the one at x 80 with height 210 starts at -113, and so each goes through
    /// PaintAcrossSeam.
    /// </summary>
    private static void Peaks(SKCanvas canvas, SKRect area, float bottom, SKColor rock, SKColor haze, (float X, float Height)[] peaks)
    {
        foreach (var (x, height) in peaks)
            Layers.PaintAcrossSeam(canvas, area, layer => Layers.Put(layer, x, bottom + 40, scale: height / 100, place => PaintPeak(place, rock, haze)));
    }

    /// <summary>Paints a mountain that is 100 units high.</summary>
    private static void PaintPeak(SKCanvas canvas, SKColor rock, SKColor haze)
    {
        // The origin is inside the mountain, with the foot 30 below it. The snow and the shadow
        // reuse the ridge points 0 -100 and 22 -56, so moving the summit means changing all three
        // paths.
        using var shape = SKPath.ParseSvgPathData("M-92 30 L-40 -46 L-26 -38 L0 -100 L22 -56 L36 -62 L92 30 Z");
        Painters.Fill(canvas, shape, Painters.Vertical(new(0, -100, 0, 10), rock, haze));
        // Snow
        canvas.Fill(White.WithAlpha(235), "M0 -100 L22 -56 L12 -62 L4 -46 L-6 -60 L-16 -50 L-18 -58 Z", rounding: 1);
        // Shadow
        canvas.Fill(Deep.WithAlpha(70), "M0 -100 L22 -56 L36 -62 L92 30 H20 L8 -30 Z");
    }
}
