/*
 * Builds the forest landscape: misty backdrops, five landmarks, and lanterns and fireflies in the
 * air. The backdrops paint from back to front, placing small plant silhouettes along a hill line
 * and then filling the hill over their feet. The landmarks draw in fixed design boxes 400 wide and
 * rely on the same covering order. Landscape combines the sprites with their sizes and places, and
 * has to stay below them because static fields are initialised from top to bottom. The plant
 * helpers share one convention: the origin is at the foot and y is negative upwards.
 */
using SkiaSharp;
using Stagix;

namespace Varnolo.Art.Landscapes;

/// <summary>The second landscape: a forest with lanterns.</summary>
internal static class ForestArt
{
    private static readonly SKColor[] Air =
    [
        new(0x12, 0x24, 0x4E), new(0x17, 0x3E, 0x66), new(0x1F, 0x66, 0x78), new(0x3E, 0x92, 0x80), new(0x8C, 0xC0, 0x86), new(0xD8, 0xDE, 0x96),
    ];
    /// <summary>
    /// One position for each colour in Air, in the same order and ascending. Adding a colour means
    /// adding a position.
    /// </summary>
    private static readonly float[] AirPositions = [0, .16f, .34f, .50f, .62f, .72f];

    private static readonly Sprite Far = new(static (canvas, area) =>
    {
        Layers.Sky(canvas, area, Air, AirPositions);
        Layers.PaintAcrossSeam(canvas, area, c => c.Glow(new SKColor(0xF6, 0xF0, 0xB0, 170), area.Width * .4f, area.Height * .62f, area.Height * .3f));
        // The trunks end at .66 of the height, lower than the .64 given to the first range, and
        // are painted before it, so that the hills cover their feet.
        Trunks(canvas, area, new(0x5E, 0xA8, 0x90, 150), count: 10, width: 34, bottom: area.Height * .66f);
        Layers.Range(
            canvas, area, Layers.Line(area, height: area.Height * .64f, swell: 34, shifts: [.1f, .6f, .2f]),
            crest: new(0x5C, 0xA6, 0x86), bottom: new(0x7A, 0xBC, 0x90), gradientHeight: 260);
        Layers.Range(
            canvas, area, Layers.Line(area, height: area.Height * .70f, swell: 38, shifts: [.5f, .2f, .8f]),
            crest: new(0x3E, 0x88, 0x7A), bottom: new(0x56, 0x9E, 0x84), gradientHeight: 260);
    }) { IsOpaque = true };

    private static readonly Sprite Middle = new(static (canvas, area) =>
    {
        // The line is set this low to leave room for the trees: the crown's topmost listed point
        // is 234 up, so at scale 1.5 it reaches 351 above the foot.
        var line = Layers.Line(area, height: 420, swell: 40, shifts: [.25f, .7f, .1f]);
        SKColor crest = new(0x26, 0x62, 0x6C), bottom = new(0x2E, 0x74, 0x74);
        // The largest tree stands at x 70 and reaches at least 60 * 1.5 = 90 to the left, past the
        // edge of the area. That is why the trees go through PaintAcrossSeam. The inner lambda has
        // to paint on the canvas it is handed, c, and not on the outer one.
        foreach (var (x, scale) in new[] { (70f, 1.5f), (250, 1.1f), (610, 1.45f), (860, 1.2f), (1010, .95f) })
            Layers.PaintAcrossSeam(canvas, area, c => Layers.Put(c, x, line(x) + 14, scale, d => Tree(d, crest)));
        // Comes after the trees to cover their feet, which are sunk 14 below the line. Sharing the
        // crest colour makes trees and hill one silhouette.
        Layers.Range(canvas, area, line, crest, bottom);
    });

    private static readonly Sprite Near = new(static (canvas, area) =>
    {
        var line = Layers.Line(area, height: 190, swell: 40, shifts: [.6f, .3f, .9f]);
        SKColor crest = new(0x1C, 0x3E, 0x58), bottom = new(0x16, 0x28, 0x48);
        // The ferns are mixed 30 % towards a lighter green, so that they stand out from the hill
        // in front of them. They are sunk 12 below the line for the range to cover their roots.
        foreach (var (x, scale) in new[] { (120f, 1f), (180, .7f), (520, 1.1f), (590, .75f), (900, .9f) })
            Layers.Put(canvas, x, line(x) + 12, scale, c => Fern(c, crest.Toward(new(0x3A, 0x80, 0x78), .3f)));
        // Placed in pairs of a large and a small mushroom. The muted colours fit the dark
        // foreground; the mushroom house passes brighter ones to the same method.
        foreach (var (x, scale) in new[] { (330f, .8f), (372, .55f), (760, .9f), (806, .6f) })
            Layers.Put(canvas, x, line(x) + 10, scale, static c => Mushroom(c, new(0x52, 0x5E, 0x9E), new(0x7E, 0xD6, 0xC8)));
        // Has to stay last, since it hides the roots of the ferns and the feet of the mushrooms.
        Layers.Range(canvas, area, line, crest, bottom);
    });

    /// <summary>A glowing paper lantern.</summary>
    private static readonly Sprite Lantern = new(static (canvas, area) =>
    {
        // The glow is larger than the lantern: at a width of 56 its size is about 73, while the
        // edge is 28 from the centre. Bleed has to leave room for what spills over.
        canvas.Glow(new SKColor(0xFF, 0xB8, 0x5C, 170), area.MidX, area.MidY, area.Width * 1.3f);
        // Only the width sets the scale. The drawing is 50 wide and reaches down to 66, so the
        // areas in Life keep that ratio, for instance 56 by 74.
        Layers.Put(canvas, area.Left, area.Top, area.Width / 50, static c =>
        {
            c.Fill(new(0x8A, 0x3E, 0x4A), "M18 6 H32 V12 H18 Z M18 50 H32 V56 H18 Z M25 56 V66", rounding: 2);
            c.Fill(new(0xFF, 0x8E, 0x4E), "M14 10 H36 C50 20 50 42 36 52 H14 C0 42 0 20 14 10 Z", rounding: 4);
            c.Fill(new(0xFF, 0xD8, 0x8A), "M20 14 H30 C38 24 38 38 30 48 H20 C12 38 12 24 20 14 Z", rounding: 3);
        });
    }) { Bleed = 60 };

    private static readonly Sprite Firefly = new(static (canvas, area) =>
    {
        // The glow's size is the full width, twice the distance from the centre to the edge, so it
        // too needs Bleed. The bright core has a radius of only a fifth of the width, 4.4 for an
        // area of 22.
        canvas.Glow(new SKColor(0xF4, 0xFF, 0xA0, 200), area.MidX, area.MidY, area.Width);
        canvas.Dot(new(0xFF, 0xFF, 0xE0), area.MidX, area.MidY, area.Width * .2f, area.Width * .2f);
    }) { Bleed = 20 };

    private static readonly Sprite Pagoda = Toy.Of(400, 430, static canvas =>
    {
        const float middle = 200, storeyHeight = 112;
        // Paints from the ground up. A roof ends 132 above its floor but the next floor starts at
        // 112, so the next storey's wall covers the top 20 of the roof below. Raising storeyHeight
        // above 132 would open a gap.
        for (var storey = 0; storey < 3; storey++)
        {
            // Everything in a storey is relative to the middle of its floor.
            canvas.Save();
            // The floors lie at 424, 312 and 200. Restore undoes the shift, so the next storey
            // starts again from the coordinates of the box.
            canvas.Translate(middle, 424 - storey * storeyHeight);
            // Half widths of 92, 72 and 52. Each wall is wider than the flat top of the roof
            // beneath it, for instance 72 against 92 * .6 = 55.2, and so hides it completely.
            PaintStorey(canvas, halfWidth: 92 - storey * 20, isGroundFloor: storey == 0);
            canvas.Restore();
        }
        // Spire
        canvas.Stroke(Palette.Sun, "M200 76 V20", width: 8);
        canvas.Dot(Palette.Sun, 200, 20, 11, 11);

        // Expects the canvas to be shifted to the middle of the floor. Being static, it can't
        // capture the loop's variables, so whatever differs between storeys is passed in.
        static void PaintStorey(SKCanvas canvas, float halfWidth, bool isGroundFloor)
        {
            canvas.Fill(new(0xF4, 0xDC, 0xC0), Wall(from: -halfWidth, to: halfWidth), rounding: 3);
            Props.Shade(canvas, Wall(from: halfWidth * .4f, to: halfWidth));
            if (isGroundFloor)
            {
                // Only the ground floor is wide enough for this row: the outer windows reach 62 +
                // 9 = 71 from the middle, while the top storey has a half width of 52.
                Props.Door(canvas, 0, 0, 50, 62);
                Props.Window(canvas, -62, -22, 18, 30);
                Props.Window(canvas, 62, -22, 18, 30);
            }
            else
            {
                Props.Window(canvas, 0, -22, 26, 36);
            }

            // The roof is curved, and has a dark lower edge and a lantern at each end.
            var eaves = halfWidth + 56;
            // Continues the outline from Roof, which ends at the right eaves: down and 8 inwards,
            // across to the left, and closed. On the ground floor eaves is 92 + 56 = 148, so this
            // becomes L140 -70 H-140 Z.
            var lowerEdge = FormattableString.Invariant($" L{eaves - 8} -70 H{8 - eaves} Z");
            canvas.Fill(new(0x8E, 0x30, 0x4A), Roof(halfWidth, eaves, y: 0) + lowerEdge, rounding: 4);
            // The lighter roof is 6 narrower on both sides, lies 2 higher and is closed straight
            // across at the eaves, which leaves the dark one visible as a lower edge.
            canvas.Fill(new(0xC8, 0x4E, 0x56), Roof(halfWidth, eaves - 6, y: -2) + " Z", rounding: 4);
            // The lanterns hang 14 inside the eaves, at 134 to either side on the ground floor.
            // Their top at -66 is just below the roof's edge at -70.
            foreach (var lantern in new[] { 14 - eaves, eaves - 14 })
            {
                canvas.Glow(new(0xFF, 0xB0, 0x50, 130), lantern, -52, 30);
                canvas.Dot(new(0xFF, 0xA0, 0x50), lantern, -54, 10, 12);
            }
        }

        // Used for both the wall and its shading, so the two always share top and bottom.
        // Invariant keeps a decimal comma out of fractions such as 36.8, which would split the
        // number in the path.
        static string Wall(float from, float to) => FormattableString.Invariant($"M{from} 0 V-92 H{to} V0 Z");

        // Returns the upper outline of a roof: from the left eaves up to the flat top, and down to the right.
        static string Roof(float halfWidth, float eaves, float y)
        {
            // With a half width of 92 and eaves of 148 the outline runs from (-148, -84) up to a
            // flat top between -55.2 and 55.2 at -132, and down again. The path is left open, so
            // that the caller decides how to close it.
            float shoulder = halfWidth * .7f, top = halfWidth * .6f;
            return FormattableString.Invariant(
                $"M{-eaves} {y - 84} C{-halfWidth} {y - 92} {-shoulder} {y - 116} {-top} {y - 132} H{top} C{shoulder} {y - 116} {halfWidth} {y - 92} {eaves} {y - 84}");
        }
    });

    private static readonly Sprite MushroomHouse = Toy.Of(400, 390, static canvas =>
    {
        // Stem
        canvas.Fill(Props.Cream, "M136 210 C146 290 132 340 118 384 H282 C268 340 254 290 264 210 Z", rounding: 8);
        Props.Shade(canvas, "M222 210 C220 290 228 340 236 384 H282 C268 340 254 290 264 210 Z");
        // Cap with white spots
        canvas.Fill(new(0xA8, 0x32, 0x4C), "M30 214 C30 236 120 250 200 250 C280 250 370 236 370 214 Z", rounding: 6);
        canvas.Fill(new(0xE4, 0x5A, 0x54), "M26 212 C24 100 110 22 200 22 C290 22 376 100 374 212 C330 232 70 232 26 212 Z", rounding: 6);
        // Centre and height radius of each spot. The spots are 15 % wider than high, so 27 gives
        // about 31 by 27. The floats in the first tuple set the type for the whole array.
        foreach (var (x, y, size) in new[] { (200f, 76f, 27f), (112, 120, 21), (288, 124, 23), (172, 168, 17), (66, 186, 13), (246, 190, 14), (334, 186, 12) })
            canvas.Dot(new(0xFF, 0xF2, 0xE0), x, y, size * 1.15f, size);
        Props.Door(canvas, 188, 384, 52, 78);
        Props.Window(canvas, 240, 324, 24, 34);
        // Chimney
        canvas.Fill(Props.Wood, "M296 70 V26 H322 V92 Z", rounding: 3);
        Props.Bush(canvas, new(0x4E, 0x9C, 0x76), 102, 388, .8f);
        Layers.Put(canvas, 310, 388, 1.1f, static c => Mushroom(c, Props.Cream, new(0xF0, 0x8A, 0x5A)));
    });

    private static readonly Sprite StoneOwl = Toy.Of(400, 400, static canvas =>
    {
        SKColor stone = new(0x9C, 0xA8, 0xB8), deep = new(0x6E, 0x7C, 0x98), moss = new(0x7C, 0xBE, 0x7A);
        // Pedestal
        canvas.Fill(deep, "M90 396 V350 H310 V396 Z", rounding: 8);
        // Body with wings and feathers
        canvas.Fill(stone, "M104 60 L140 96 C176 80 224 80 260 96 L296 60 C312 120 306 150 304 176 C332 250 316 330 280 358 H120 C84 330 68 250 96 176 C94 150 88 120 104 60 Z", rounding: 10);
        canvas.Fill(deep, "M96 190 C64 250 78 330 120 356 C112 300 110 240 96 190 Z M304 190 C336 250 322 330 280 356 C288 300 290 240 304 190 Z", rounding: 6);
        canvas.Stroke(deep.WithAlpha(170), "M166 250 L184 266 L202 250 L220 266 L238 250 M150 282 L168 298 L186 282 L204 298 L222 282 L240 298 L254 284 M166 314 L184 330 L202 314 L220 330 L238 314", width: 7);
        // Both eyes are 44 from the middle line at x 200, and their rings have a radius of 44, so
        // they just touch there. The layers go from ring to glow, lamp and pupil, and the beak
        // follows to lie over the rings.
        foreach (var x in new[] { 156f, 244 })
        {
            canvas.Dot(deep, x, 158, 44, 44);
            canvas.Glow(new(0xFF, 0xD8, 0x70, 150), x, 158, 58);
            canvas.Dot(Props.Lamp, x, 158, 31, 31);
            canvas.Dot(Props.Dark, x, 160, 14, 18);
        }
        // Beak
        canvas.Fill(new(0xF0, 0xA0, 0x50), "M184 182 H216 L200 214 Z", rounding: 5);
        // Moss
        canvas.Fill(moss, "M104 60 L140 96 C160 88 176 84 190 84 C170 100 150 102 138 118 C124 112 110 100 104 60 Z M96 352 H190 C180 366 160 362 150 372 C130 366 110 372 96 366 Z M250 352 H306 V366 C290 374 270 360 250 366 Z", rounding: 5);
    });

    private static readonly Sprite HollowTree = Toy.Of(400, 430, static canvas =>
    {
        SKColor bark = new(0x8C, 0x5E, 0x5E), leaf = new(0x3E, 0x92, 0x78), bright = new(0x78, 0xC4, 0x84);
        // Trunk
        canvas.Fill(bark, "M150 170 C160 270 140 350 84 424 C120 410 140 420 156 424 C180 412 220 412 244 424 C262 418 290 410 318 424 C262 350 240 270 252 170 Z", rounding: 6);
        Props.Shade(canvas, "M214 170 C212 280 224 360 260 424 C280 414 300 414 318 424 C262 350 240 270 252 170 Z");
        // Crown
        canvas.Fill(leaf, "M60 210 A54 54 0 0 1 46 120 A66 66 0 0 1 122 48 A82 82 0 0 1 268 40 A68 68 0 0 1 358 116 A54 54 0 0 1 336 212 C290 236 250 206 204 224 C150 240 104 228 60 210 Z", rounding: 6);
        canvas.Fill(bright, "M74 160 A48 48 0 0 1 84 100 A60 60 0 0 1 140 66 A76 70 0 0 1 258 58 A60 56 0 0 1 318 104 C280 130 240 100 200 122 C150 146 110 130 74 160 Z", rounding: 6);
        Props.Door(canvas, 198, 420, 52, 76);
        Props.Window(canvas, 198, 306, 30, 40);
        // Each pair is the lower end of a lantern's string. For (92, 258) the string runs from 208
        // to 258 and the lamp is centred at 266; being 14 in radius, it covers the string's end.
        foreach (var (x, y) in new[] { (92f, 258f), (150, 282), (268, 270), (322, 250) })
        {
            canvas.Stroke(Props.Dark, FormattableString.Invariant($"M{x} {y - 50} V{y}"), width: 3);
            canvas.Glow(new(0xFF, 0xB4, 0x54, 170), x, y + 8, 40);
            canvas.Dot(new(0xFF, 0xC0, 0x60), x, y + 8, 12, 14);
        }
    });

    private static readonly Sprite SleepingFox = Toy.Of(400, 260, static canvas =>
    {
        SKColor coat = new(0xF2, 0x8A, 0x4C), deep = new(0xC8, 0x5E, 0x42), white = new(0xFF, 0xF2, 0xE2);
        // Body
        canvas.Fill(coat, "M40 200 C30 110 110 46 210 50 C310 54 376 120 366 196 C360 240 300 252 200 252 C100 252 46 244 40 200 Z", rounding: 6);
        canvas.Fill(deep, "M120 92 C180 60 270 70 320 130 C270 104 190 96 150 130 Z", rounding: 6);
        // Tail with a white tip
        canvas.Fill(deep, "M372 190 C384 110 330 92 300 140 C280 190 200 190 150 214 C190 260 340 268 372 190 Z", rounding: 6);
        canvas.Fill(white, "M150 214 C190 196 226 196 256 184 C240 210 250 230 262 248 C210 252 170 238 150 214 Z", rounding: 5);
        // Head
        canvas.Fill(coat, "M34 190 L44 104 L88 140 C104 134 126 134 142 142 L186 112 L186 190 C180 232 140 246 110 246 C76 246 40 232 34 190 Z", rounding: 7);
        canvas.Fill(deep, "M50 122 L56 158 L78 146 Z M178 128 L152 148 L172 164 Z", rounding: 3);
        canvas.Fill(white, "M42 196 C70 188 92 200 110 222 C128 200 152 188 180 196 C170 232 138 246 110 246 C80 246 50 232 42 196 Z", rounding: 5);
        // Closed eyes and nose
        canvas.Stroke(Props.Dark, "M62 190 C70 200 84 200 92 192 M130 192 C138 200 152 200 160 190", width: 6);
        canvas.Dot(Props.Dark, 110, 224, 10, 8);
    });

    /// <summary>
    /// Speeds rise from the far to the near backdrop, so nearer hills move faster. Each landmark
    /// keeps the proportions of its design box: the fox, drawn at 400 by 260, is shown at 300 by
    /// 195.
    /// </summary>
    public static readonly Landscape Landscape = new("Forest", Ground.Moss,
        UnreachedColour: new(0x3E, 0x4A, 0x92),
        Halo: new(0xFF, 0xE4, 0x9A, 140),
        Backdrops:
        [
            new(Far, Height: 0, Speed: .05f, CoveredHeight: 400),
            new(Middle, Height: 960, Speed: .2f, CoveredHeight: 240),
            new(Near, Height: 520, Speed: .45f),
        ],
        Landmarks:
        [
            new(Pagoda, Width: 316, Height: 340),
            new(MushroomHouse, Width: 320, Height: 312),
            new(SleepingFox, Width: 300, Height: 195),
            new(HollowTree, Width: 326, Height: 350),
            new(StoneOwl, Width: 290, Height: 290),
        ],
        Life:
        [
            new(Lantern, Rect.Around(-440, 480, 56, 74)),
            new(Lantern, Rect.Around(330, 560, 62, 82)),
            new(Lantern, Rect.Around(420, 380, 44, 58)),
            new(Lantern, Rect.Around(-150, 700, 40, 53)),
            new(Firefly, Rect.Around(-420, 300, 22, 22)),
            new(Firefly, Rect.Around(250, 160, 18, 18)),
            new(Firefly, Rect.Around(360, -20, 22, 22)),
            new(Firefly, Rect.Around(-180, -120, 18, 18)),
            new(Firefly, Rect.Around(120, -420, 22, 22)),
            new(Firefly, Rect.Around(470, 240, 16, 16)),
        ])
    {
        Daylight = .3f,
    };

    /// <summary>
    /// The origin is the middle of the foot. The cap overlaps the top of the stem, and its spots
    /// are mixed halfway from the cap colour to white, so they suit whichever colour the caller
    /// passes.
    /// </summary>
    internal static void Mushroom(SKCanvas canvas, SKColor stem, SKColor cap)
    {
        canvas.Fill(stem, "M-8 0 L-5 -34 H7 L10 0 Z", rounding: 3);
        canvas.Fill(cap, "M-30 -28 C-28 -62 28 -62 30 -28 C14 -20 -14 -20 -30 -28 Z", rounding: 4);
        canvas.Dot(cap.Toward(SKColors.White, .5f), -9, -42, 6, 4.5f);
        canvas.Dot(cap.Toward(SKColors.White, .5f), 11, -37, 4.5f, 3.5f);
    }

    private static void Trunks(SKCanvas canvas, SKRect area, SKColor colour, int count, float width, float bottom)
    {
        // Positions follow a pattern instead of random numbers, so each repaint gives the same
        // forest. With a count of 10 the trunks start at .3, 1.65, 3.0, 3.3, 4.65 and so on, in
        // tenths of the width. A count of zero paints nothing.
        for (var i = 0; i < count; i++)
        {
            // Vary the distances and widths, so that the forest looks natural.
            var x = (i + .3f + .35f * (i % 3)) * area.Width / count;
            // The remainder of i * 7 runs through 0, 3, 2, 1, so the factors are .6, 1.5, 1.2 and
            // .9. A width of 34 gives 20.4, 51, 40.8 and 30.6.
            var trunkWidth = width * (.6f + .3f * (i * 7 % 4));
            // Fades from the same colour at zero alpha, so that only the opacity changes on the
            // way down. Shader and paint are released at the end of each round, the paint first.
            using var mist = Painters.Vertical(new(0, area.Height * .1f, 0, bottom), colour.WithAlpha(0), colour);
            using var paint = Painters.Brush(mist);
            canvas.DrawRect(x, 0, trunkWidth, bottom, paint);
        }
    }

    /// <summary>
    /// Trunk and crown share one colour and overlap, so they read as a single silhouette. The trunk
    /// reaches 10 below the origin, which keeps it rooted in the hill.
    /// </summary>
    private static void Tree(SKCanvas canvas, SKColor colour)
    {
        canvas.Fill(colour, "M-14 10 C-8 -60 -8 -120 -10 -160 H12 C10 -120 10 -60 18 10 Z");
        canvas.Fill(colour, "M-60 -128 A34 34 0 0 1 -56 -182 A44 44 0 0 1 -12 -234 A44 44 0 0 1 46 -204 A38 38 0 0 1 64 -136 C40 -118 -34 -112 -60 -128 Z");
    }

    /// <summary>
    /// Four fronds that start together at y 4, just below the origin, and spread to both sides. The
    /// tallest is 104 high.
    /// </summary>
    private static void Fern(SKCanvas canvas, SKColor colour) =>
        canvas.Fill(colour, "M0 4 C-10 -40 -40 -60 -70 -56 C-44 -46 -24 -30 -8 4 Z M0 4 C-8 -50 -18 -84 -36 -104 C-6 -90 8 -50 6 4 Z M0 4 C2 -50 20 -86 44 -100 C30 -74 18 -40 10 4 Z M4 4 C14 -34 40 -56 74 -50 C48 -40 26 -24 14 4 Z");
}
