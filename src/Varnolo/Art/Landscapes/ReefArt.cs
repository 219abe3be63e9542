/*
 * Paints the reef scenery and assembles it, together with the sprites of ReefLandmarks, into one
 * Landscape value. The backdrops ask Layers.Line for a ground line and use it twice, to root
 * plants and to paint the ground over their feet. Corals come from PaintCoral, which ReefLandmarks
 * uses too. The two classes depend on each other, so PaintCoral and PaintBranch work from their
 * arguments alone; if they read static fields of this class, the result could depend on which
 * class is initialised first.
 */
using SkiaSharp;
using Stagix;

namespace Varnolo.Art.Landscapes;

/// <summary>The third landscape: a reef.</summary>
internal static class ReefArt
{
    private static readonly SKColor[] Water =
    [
        new(0x9C, 0xE8, 0xEA), new(0x56, 0xAE, 0xDC), new(0x37, 0x78, 0xCC), new(0x33, 0x54, 0xB0), new(0x2F, 0x36, 0x8C), new(0x22, 0x1C, 0x5A),
    ];
    /// <summary>
    /// One position for each of the six colours in Water, in rising order; the two arrays have to
    /// keep the same length.
    /// </summary>
    private static readonly float[] WaterPositions = [0, .10f, .28f, .50f, .74f, 1];

    private static readonly Sprite Far = new(static (canvas, area) =>
    {
        Layers.Sky(canvas, area, Water, WaterPositions);
        Layers.Range(
            canvas, area, Layers.Line(area, height: area.Height * .60f, swell: 60, shifts: [.30f, .55f, .9f]),
            crest: new(0x35, 0x5C, 0xB4), bottom: new(0x3C, 0x68, 0xC0), gradientHeight: 300);
        Layers.Range(
            canvas, area, Layers.Line(area, height: area.Height * .69f, swell: 56, shifts: [.72f, .2f, .45f]),
            crest: new(0x30, 0x48, 0x9E), bottom: new(0x36, 0x54, 0xAE), gradientHeight: 300);

        // The beams come after both ranges, so that the light falls across them as well as the
        // water.
        PaintSunbeams(canvas, area);
    }) { IsOpaque = true };

    private static readonly Sprite Middle = new(static (canvas, area) =>
    {
        // The line gives the ground's y at any x. The plants and the range below share it, so a
        // change to the ground moves the plants along.
        var line = Layers.Line(area, height: 430, swell: 46, shifts: [.1f, .45f, .7f]);
        SKColor crest = new(0x38, 0x38, 0x94), bottom = new(0x3A, 0x44, 0xA4);
        // These four stand close to the sides, so they go through PaintAcrossSeam. The corals at
        // 440 and 660 are far enough from both ends to be painted directly. Each root is 20 below
        // the line, where the range painted last hides it.
        foreach (var (x, height) in new[] { (46f, 430f), (112, 290), (968, 300), (1036, 410) })
            Layers.PaintAcrossSeam(canvas, area, c => Kelp(c, crest, x, line(x) + 20, height));
        foreach (var x in new[] { 440f, 660 }) PaintCoral(canvas, crest, new(x, line(x) + 16), length: 46, width: 24);
        Layers.Range(canvas, area, line, crest, bottom);
    });

    private static readonly Sprite Near = new(static (canvas, area) =>
    {
        var line = Layers.Line(area, height: 200, swell: 40, shifts: [.6f, .2f, .5f]);
        SKColor crest = new(0x36, 0x25, 0x78), bottom = new(0x22, 0x1A, 0x56);
        PaintCoral(canvas, new(0x6E, 0x38, 0x92), new(400, line(400) + 16), length: 44, width: 26);
        // This coral needs the seam: with its length, width and lean, its leftmost finger ends
        // about 84 to the left of the root at 84, and the round tip goes a little beyond x = 0.
        Layers.PaintAcrossSeam(
            canvas, area, c => PaintCoral(c, new(0x54, 0x32, 0x90), new(84, line(84) + 16), length: 52, width: 30, lean: .2f));
        // The tubes are set 44 into the ground, so the tallest, at 124, shows about 80 above the
        // line at its root.
        Tubes(canvas, new(0x6E, 0x3C, 0xA0), 560, line(560) + 44);
        Layers.Range(canvas, area, line, crest, bottom);
    });

    private static readonly Sprite Bubble = new(static (canvas, area) =>
    {
        var radius = area.Width / 2;
        // The colours run from the centre to the rim, with alpha 10, 30 and 150, so the bubble is
        // nearly clear inside and bright at its edge.
        using var skin = Painters.Round(
            new(area.MidX, area.MidY), radius, SKColors.White.WithAlpha(10), SKColors.White.WithAlpha(30), SKColors.White.WithAlpha(150));
        using var paint = Painters.Brush(skin);
        canvas.DrawCircle(area.MidX, area.MidY, radius, paint);
        Painters.Shine(canvas, new(area.MidX, area.MidY), radius * .8f, strength: 230);
    });

    /// <summary>
    /// Each call creates a sprite, since the callback captures both colours. The fish looks to the
    /// left. Its fins come first, so that the body covers their roots.
    /// </summary>
    public static Sprite Fish(SKColor colour, SKColor stripe) => Toy.Of(90, 56, canvas =>
    {
        canvas.Fill(colour.Shaded(.25f), "M30 12 C38 0 54 0 60 12 Z M34 44 C40 56 50 54 54 44 Z", rounding: 3);
        canvas.Fill(colour, "M4 28 C14 6 50 2 66 24 L84 10 C80 22 80 34 84 46 L66 32 C50 54 14 50 4 28 Z", rounding: 4);
        canvas.Fill(stripe, "M34 10 C28 22 28 34 34 46 L42 46 C36 34 36 22 42 10 Z");
        canvas.Dot(SKColors.White, 18, 24, 6, 6);
        canvas.Dot(new(0x2B, 0x1E, 0x3A), 17, 24, 3.4f, 3.8f);
    }, shade: 90, shadow: 4);

    private static readonly Sprite Wreck = Toy.Of(420, 400, static canvas =>
    {
        SKColor wood = new(0xA8, 0x6E, 0x74), dark = new(0x50, 0x30, 0x5E), rail = new(0xDC, 0xA8, 0x94), cloth = new(0xE6, 0xE2, 0xFA),
            sand = new(0xFF, 0xE2, 0xBC);
        // The ship is drawn almost upright and tilted as a whole. Negative degrees turn it
        // anticlockwise, which lowers the bow on the left and raises the stern.
        canvas.Save();
        canvas.RotateDegrees(-11, 210, 340);
        // Bowsprit, masts and yard
        canvas.Stroke(dark, "M30 152 L-36 98", width: 12);
        canvas.Stroke(dark, "M140 200 L128 -4 M236 210 L240 118 L252 104", width: 16);
        canvas.Stroke(dark, "M50 42 L208 30", width: 11);
        // Torn sail
        canvas.Fill(cloth, "M56 46 L203 35 C192 78 202 112 190 150 L170 126 L150 164 L130 132 L108 168 L94 132 L70 148 C80 112 70 84 56 46 Z", rounding: 7);
        // Hull with planks and a railing
        canvas.Fill(wood, "M14 142 C56 178 58 268 108 336 C124 356 150 364 180 364 H322 C368 342 398 262 404 118 L288 142 L278 200 C200 210 108 192 14 142 Z", rounding: 4);
        canvas.Stroke(dark.WithAlpha(120), "M58 212 C130 240 290 248 394 204 M72 254 C140 280 290 286 384 248 M92 296 C160 320 290 322 370 290", width: 4);
        canvas.Fill(rail, "M6 128 C100 180 196 198 270 186 L280 128 L410 100 L412 124 L298 148 L288 206 C200 222 96 202 10 152 Z", rounding: 5);
        // Gun ports
        canvas.Fill(dark, "M104 212 H130 V238 H104 Z M154 222 H180 V248 H154 Z", rounding: 5);
        // A hole with treasure inside
        canvas.Fill(Palette.Night.Toward(dark, .35f), "M172 280 L206 262 L220 276 L252 260 L288 274 L280 300 L300 322 L262 348 H196 L170 328 L186 306 Z", rounding: 4);
        canvas.Fill(Palette.Sun, "M200 350 C206 322 252 320 262 350 Z");
        // The ribs cross the hole after the treasure is painted, which places the gold inside the
        // hull.
        canvas.Stroke(wood.Toward(dark, .4f), "M204 266 V352 M254 264 V352", width: 9);
        // Lit windows
        canvas.Fill(dark, "M312 162 H346 V200 H312 Z M356 154 H388 V190 H356 Z", rounding: 8);
        // The light panes are 6 smaller than the dark ones on every side, which leaves a frame.
        canvas.Fill(new(0xFF, 0xD6, 0x80), "M318 168 H340 V194 H318 Z M362 160 H382 V184 H362 Z", rounding: 6);
        // Ends the tilt, so that the sand and corals are painted level. The sand then covers the
        // keel.
        canvas.Restore();
        // Sand and corals
        canvas.Fill(sand, "M14 380 C50 352 120 346 172 366 C226 338 344 340 408 380 C380 404 44 404 14 380 Z", rounding: 6);
        PaintCoral(canvas, new(0xF0, 0x7E, 0xB4), new(66, 392), length: 26, width: 19, lean: -.1f);
        PaintCoral(canvas, new(0xB4, 0x74, 0xE8), new(362, 392), length: 22, width: 17, lean: .1f);
    }, light: 70, shade: 40, shadow: 0);

    /// <summary>
    /// One sprite serves for the whole shoal in Life, at three sizes. It has to stay above
    /// Landscape, which reads it while the fields are being set.
    /// </summary>
    private static readonly Sprite Clownfish = Fish(new(0xFF, 0x9A, 0x4A), SKColors.White);

    public static readonly Landscape Landscape = new("Reef", Ground.Coral,
        UnreachedColour: new(0x3E, 0x4A, 0xA6),
        Halo: new(0x9F, 0xF0, 0xFF, 128),
        Backdrops:
        [
            new(Far, Height: 0, Speed: .05f, CoveredHeight: 440),
            new(Middle, Height: 980, Speed: .2f, CoveredHeight: 240),
            new(Near, Height: 540, Speed: .45f),
        ],
        Landmarks:
        [
            new(ReefLandmarks.Submarine, Width: 320, Height: 240),
            new(ReefLandmarks.Shell, Width: 310, Height: 264),
            new(Wreck, Width: 330, Height: 314),
            new(ReefLandmarks.Whale, Width: 330, Height: 223),
            new(ReefLandmarks.Temple, Width: 320, Height: 296),
        ],
        Life:
        [
            new(Clownfish, Rect.Around(-420, 560, 96, 60)),
            new(Clownfish, Rect.Around(-330, 500, 70, 43)),
            new(Clownfish, Rect.Around(-440, 470, 60, 37)),
            new(Bubble, Rect.Around(-170, 300, 30, 30)),
            new(Bubble, Rect.Around(-150, 350, 18, 18)),
            new(Bubble, Rect.Around(-178, 392, 24, 24)),
            new(Bubble, Rect.Around(400, -60, 26, 26)),
            new(Bubble, Rect.Around(424, -10, 16, 16)),
            new(Bubble, Rect.Around(396, 30, 20, 20)),
        ]);

    /// <summary>Paints beams of light from above that widen and fade.</summary>
    private static void PaintSunbeams(SKCanvas canvas, SKRect area)
    {
        (float X, float Width, float Lean, byte Strength)[] beams =
        [
            (120, 60, -120, 60), (300, 40, -70, 44), (470, 110, -20, 70), (690, 50, 40, 50), (860, 100, 110, 64), (1020, 40, 150, 40),
        ];
        // The beams end at .72 of the height, but their light has already faded to nothing at .70,
        // so the lower edge never shows.
        var bottom = area.Height * .72f;
        using var blur = SKMaskFilter.CreateBlur(SKBlurStyle.Normal, 16);
        foreach (var (x, width, lean, strength) in beams)
        {
            // A beam is 3.3 times as wide at the bottom as at the top. The first one goes from 120
            // to 180 at the top and from -54 to 144 at the bottom, which is why beams are painted
            // across the seam. Starting at -40 keeps the blurred upper edge out of sight.
            using var beam = Shapes.Polygon([new(x, -40), new(x + width, -40), new(x + width * 2.4f + lean, bottom), new(x - width * .9f + lean, bottom)]);
            using var light = Painters.Vertical(new(0, 0, 0, area.Height * .7f), new SKColor(0xE4, 0xFF, 0xFA, strength), new SKColor(0xC0, 0xF0, 0xFF, 0));
            using var paint = Painters.Brush(light, blur);
            Layers.PaintAcrossSeam(canvas, area, c => c.DrawPath(beam, paint));
        }
    }

    private static void Kelp(SKCanvas canvas, SKColor colour, float x, float y, float height)
    {
        const float leafDistance = 34;
        // Puts a piece of stem with one leaf every 34 units: a height of 430 gives 13 of them, at
        // 0 to 408. A height of 0 or less paints nothing, so the division by height below is never
        // reached.
        for (var up = 0f; up < height; up += leafDistance)
        {
            // The leaves shrink from 1.05 at the root towards .45 at the tip.
            var size = 1.05f - .6f * up / height;
            // Leaves grow to the right and left in turn.
            var side = up / leafDistance % 2 < 1 ? 1 : -1;
            // The stem sways by up to 18 to either side. Adding x to the angle starts the wave at
            // a different point for each plant.
            Layers.Put(canvas, x + MathF.Sin(up / 120 + x) * 18, y - up, size, c =>
            {
                c.Stroke(colour, "M0 8 V-44", width: 9);
                // Follows the stem's stroke, so only the leaf is turned.
                c.RotateDegrees(side * 42);
                c.Fill(colour, "M0 4 C-18 -16 -16 -46 0 -70 C16 -46 18 -16 0 4 Z");
            });
        }
    }

    /// <summary>Paints a coral that branches like a small tree with thick, round fingers.</summary>
    /// <param name="lean">How far it leans to the right, as an angle.</param>
    internal static void PaintCoral(SKCanvas canvas, SKColor colour, SKPoint root, float length, float width, float lean = 0) =>
        PaintBranch(canvas, colour, root, angle: -MathF.PI / 2 + lean, length, width);

    /// <summary>Paints a branch and those that grow from its end, until they are too thin.</summary>
    private static void PaintBranch(SKCanvas canvas, SKColor colour, SKPoint from, float angle, float length, float width)
    {
        // Ends the recursion. The width shrinks to .78 at each level whatever the length: from 30
        // it goes 23.4, 18.3, 14.2, 11.1 and then 8.7, which makes five levels and 31 lines.
        // Raising the factor or lowering the limit soon multiplies the work, because each level
        // doubles the lines.
        if (width < 9) return;
        var (sin, cos) = MathF.SinCos(angle);
        // Since y grows downwards, the starting angle of -π/2 points up, and a smaller angle turns
        // to the left.
        var to = from + new SKPoint(cos * length, sin * length);
        // The round caps close the joints between branches and give the fingers their rounded
        // tips.
        using var paint = new SKPaint { IsAntialias = true, Color = colour, StrokeWidth = width, StrokeCap = SKStrokeCap.Round };
        canvas.DrawLine(from, to, paint);
        // The two branches differ in angle and length, so that the coral does not look
        // symmetrical.
        PaintBranch(canvas, colour, to, angle - .5f, length * .84f, width * .78f);
        PaintBranch(canvas, colour, to, angle + .42f, length * .8f, width * .78f);
    }

    private static void Tubes(SKCanvas canvas, SKColor colour, float x, float y)
    {
        foreach (var (dx, height, width) in new[] { (-34f, 70f, 30f), (30, 92, 32), (0, 124, 36), (58, 54, 26) })
        {
            using var paint = Painters.Brush(colour);
            // The rectangle goes 20 below y, so its rounded lower end is buried when the caller
            // covers the root.
            canvas.DrawRoundRect(x + dx - width / 2, y - height, width, height + 20, width / 2, width / 2, paint);
            // The dark opening sits just inside the rounded top: a tube 36 wide has it 13 below
            // the upper edge, with radii of 10.8 and 7.2.
            canvas.Dot(colour.Toward(Palette.Night, .5f), x + dx, y - height + width * .36f, width * .3f, width * .2f);
        }
    }
}
