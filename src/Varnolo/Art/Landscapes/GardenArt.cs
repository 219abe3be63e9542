/*
 * Paints the garden scenery and gathers it in one Landscape value, which is the only public
 * member. The sprite fields hold painting callbacks that get a canvas, and the backdrops also get
 * the area to fill. The three backdrops share Bank for their rows of clouds, and Far adds the sky
 * and copies of DistantIsland. Within a callback, later calls cover earlier ones, so the order of
 * the calls is part of the picture. Static fields are set from top to bottom, so the sprites have
 * to be declared above Landscape, which would otherwise receive null for them.
 */
using SkiaSharp;
using Stagix;

namespace Varnolo.Art.Landscapes;

/// <summary>The sixth landscape: gardens above the clouds.</summary>
internal static class GardenArt
{
    private static readonly SKColor[] Sky =
    [
        new(0x3A, 0x5A, 0xC8), new(0x52, 0x82, 0xE2), new(0x7C, 0xAE, 0xF4), new(0xB2, 0xCE, 0xFA), new(0xEA, 0xD6, 0xF4), new(0xFF, 0xD8, 0xCE),
    ];
    /// <summary>
    /// Goes with Sky entry by entry: six positions for six colours, in rising order. A colour added
    /// to or removed from Sky needs the same change here.
    /// </summary>
    private static readonly float[] SkyPositions = [0, .14f, .32f, .50f, .64f, .76f];
    private static readonly SKColor Marble = new(0xFB, 0xF2, 0xFF), Vein = new(0xC8, 0xB0, 0xE4), Roof = new(0x62, 0x7C, 0xE0), Leaf = new(0x6C, 0xC4, 0x78),
        Pink = new(0xFF, 0x9A, 0xC4);

    /// <summary>
    /// Works from back to front: sky, islands, then two banks. Heights are fractions of the area
    /// here, while Middle and Near use fixed distances from the top.
    /// </summary>
    private static readonly Sprite Far = new(static (canvas, area) =>
    {
        Layers.Sky(canvas, area, Sky, SkyPositions);
        // Here x is a plain canvas coordinate, but y is a fraction of the area's height. The 220f
        // makes the element type float, so that the whole numbers in the other tuples are
        // converted.
        foreach (var (x, y, scale) in new[] { (220f, .50f, .9f), (760, .44f, 1.2f), (980, .56f, .7f) })
            Layers.Put(canvas, x, area.Height * y, scale, DistantIsland);
        Bank(canvas, area, height: area.Height * .63f, size: 74, crest: new(0xF6, 0xE8, 0xFA), bottom: new(0xE4, 0xD6, 0xF6));
        // Lower, larger and darker than the bank behind it. The shift of .4 moves its clouds by
        // four tenths of their spacing, which keeps them from lining up with those behind.
        Bank(canvas, area, height: area.Height * .70f, size: 86, crest: new(0xE8, 0xDA, 0xF8), bottom: new(0xD2, 0xC6, 0xF2), shift: .4f);
    }) { IsOpaque = true };

    private static readonly Sprite Middle = new(static (canvas, area) =>
        Bank(canvas, area, height: 150, size: 100, crest: new(0xD0, 0xC2, 0xF4), bottom: new(0xB4, 0xA6, 0xE8), shift: .2f));

    private static readonly Sprite Near = new(static (canvas, area) =>
        Bank(canvas, area, height: 170, size: 116, crest: new(0xA8, 0x98, 0xE6), bottom: new(0x70, 0x5E, 0xC2), shift: .65f));

    /// <summary>
    /// The radius is half the width, so the glow only fits an area that is at least as high as it
    /// is wide, such as the 640 by 640 used below.
    /// </summary>
    private static readonly Sprite Sun = new(static (canvas, area) => canvas.Glow(new SKColor(0xFF, 0xF6, 0xDC, 210), area.MidX, area.MidY, area.Width / 2));

    /// <summary>A rainbow whose ends fade out above the clouds.</summary>
    private static readonly Sprite Rainbow = new(static (canvas, area) =>
    {
        SKColor[] colours =
        [
            new(0xFF, 0x8E, 0x9E), new(0xFF, 0xC4, 0x84), new(0xFF, 0xF2, 0x9C), new(0x9C, 0xEC, 0xB0), new(0x9C, 0xC8, 0xFF), new(0xC8, 0xA8, 0xFF),
        ];
        // The bands overlap a little, so that there are no gaps between them.
        const float bandWidth = 16, overlap = 1, margin = 12;
        // The separate layer confines the DstIn mask below to the rainbow. Without it, the mask
        // would also erase whatever the canvas already holds.
        canvas.SaveLayer();
        using (var blur = SKMaskFilter.CreateBlur(SKBlurStyle.Normal, 5))
            for (var i = 0; i < colours.Length; i++)
            {
                using var paint = Painters.Pen(colours[i].WithAlpha(105), width: bandWidth + overlap, blur);
                // The radii shrink by one band each time. With the width of 900 used below they
                // run from 450 - 12 = 438 down to 358. The margin leaves room for half the pen,
                // 8.5, and a little of the blur.
                var radius = area.Width / 2 - margin - i * bandWidth;
                // The centre lies half the width below the top. In an area of 900 by 400 that is
                // 50 below the bottom edge, so only the upper arc of the full circle falls inside.
                canvas.DrawCircle(area.MidX, area.Top + area.Width / 2, radius, paint);
            }
        // DstIn multiplies what is in the layer by the alpha of the mask, so only the alpha values
        // matter here: full at the top, 160 halfway and 0 at the bottom.
        using var fade = Painters.Vertical(area, SKColors.White, SKColors.White.WithAlpha(160), SKColors.White.WithAlpha(0));
        using var mask = new SKPaint { Shader = fade, BlendMode = SKBlendMode.DstIn };
        // DstIn only changes pixels that the rectangle covers. It therefore reaches 20 beyond the
        // area, further than the Bleed of 12. If it ended at the area's edge, colour painted below
        // that would stay unfaded.
        canvas.DrawRect(SKRect.Inflate(area, 20, 20), mask);
        canvas.Restore();
    }) { Bleed = 12 };

    /// <summary>
    /// The cloud is drawn 300 wide and about 112 high, and scaled by the width alone. The height of
    /// a placement has to follow: a width of 260 gives a scale of .87 and a height of 97, which
    /// fits the 98 used below.
    /// </summary>
    private static readonly Sprite Cloud = new(static (canvas, area) => Layers.Put(canvas, area.Left, area.Top, area.Width / 300, static c =>
    {
        using var shape = SKPath.ParseSvgPathData("M40 110 A38 38 0 0 1 48 36 A58 58 0 0 1 152 20 A50 50 0 0 1 238 44 A34 34 0 0 1 262 110 Z");
        Painters.Fill(
            c, shape,
            Painters.Vertical(new(0, 0, 300, 112), SKColors.White.WithAlpha(240), new SKColor(0xF2, 0xE2, 0xFC, 200), new SKColor(0xE0, 0xD2, 0xFA, 70)));
    }));

    /// <summary>
    /// Each call makes a new sprite, because the callback captures the colour. Placements should
    /// keep the proportions of 60 by 50, as 50 by 42 does.
    /// </summary>
    private static Sprite Butterfly(SKColor colour) => Toy.Of(60, 50, canvas =>
    {
        canvas.Fill(colour, "M29 24 C18 -2 -2 2 4 20 C6 28 18 28 29 25 C14 30 10 46 20 46 C28 46 30 34 30 27 C30 34 34 46 42 46 C52 44 46 30 31 25 C44 28 56 28 57 18 C60 0 40 -2 31 24 Z", rounding: 2);
        canvas.Dot(SKColors.White.WithAlpha(190), 14, 15, 4.5f, 4);
        canvas.Dot(SKColors.White.WithAlpha(190), 46, 15, 4.5f, 4);
        // The body comes last to cover the seam where the wings meet, near x = 30. The two light
        // spots lie 16 to either side of that line.
        canvas.Stroke(Props.Dark, "M30 18 V36", width: 4);
    }, light: 60, shade: 60, shadow: 4);

    /// <summary>
    /// The ropes are painted first, so that the balloon hides their upper ends and the cabin their
    /// lower ones.
    /// </summary>
    private static readonly Sprite Airship = Toy.Of(400, 340, static canvas =>
    {
        // Ropes
        canvas.Stroke(Props.Wood, "M132 176 L150 250 M268 176 L250 250 M200 190 V250", width: 5);
        // Fins
        canvas.Fill(Palette.Opponent, "M340 60 L394 26 L380 100 L394 172 L340 138 Z", rounding: 6);
        // Striped balloon
        canvas.Fill(new(0xFF, 0xE6, 0xC0), "M10 100 C30 20 130 8 200 8 C290 8 352 56 366 100 C352 144 290 192 200 192 C130 192 30 180 10 100 Z", rounding: 6);
        // This stripe and the next start and end at the same points as the balloon, (10, 100) and
        // (366, 100), but are flatter. That makes the stripes taper towards both tips. The widest
        // shape has to come first, or it would hide the others.
        canvas.Fill(Pink, "M10 100 C30 62 130 52 200 52 C290 52 346 78 366 100 C346 122 290 148 200 148 C130 148 30 138 10 100 Z", rounding: 5);
        canvas.Fill(new(0xFF, 0xF6, 0xE2), "M10 100 C60 84 130 82 200 82 C280 82 330 90 366 100 C330 110 280 118 200 118 C130 118 60 116 10 100 Z", rounding: 4);
        // Cabin with portholes
        canvas.Fill(Props.Wood, "M98 244 H302 C300 296 264 326 200 326 C136 326 100 296 98 244 Z", rounding: 6);
        canvas.Fill(new(0xC4, 0x84, 0x5C), "M90 238 H310 V256 H90 Z", rounding: 4);
        foreach (var x in new[] { 150f, 200, 250 })
        {
            canvas.Dot(Props.Dark, x, 284, 16, 16);
            // The radius is 5 less than that of the dark disc, which leaves a dark ring around the
            // light.
            canvas.Dot(Props.Lamp, x, 284, 11, 11);
        }
        // Propeller
        canvas.Fill(Palette.Sun, "M84 286 C62 262 60 246 72 244 C84 246 88 264 90 284 C70 300 64 320 76 322 C88 320 90 304 84 286 Z", rounding: 3);
    });

    /// <summary>
    /// The same glass outline is filled twice, opaque behind the plants and translucent in front of
    /// them, so that they appear to stand inside. If the outline changes, both fills and the frame
    /// have to change together.
    /// </summary>
    private static readonly Sprite Greenhouse = Toy.Of(400, 370, static canvas =>
    {
        SKColor glass = new(0xB6, 0xEC, 0xF6);
        // Glass behind the plants
        canvas.Fill(glass, "M56 356 V212 C56 96 126 48 200 48 C274 48 344 96 344 212 V356 Z", rounding: 5);
        // Plants
        Props.Bush(canvas, Leaf, 120, 352, 1.7f);
        Props.Bush(canvas, Leaf.Shaded(.15f), 286, 352, 1.8f);
        canvas.Stroke(Leaf, "M200 340 V190", width: 12);
        canvas.Fill(Leaf.Toward(SKColors.White, .15f), "M200 240 C140 240 120 190 116 150 C166 160 196 190 200 240 Z M200 210 C250 204 276 160 280 116 C232 130 200 160 200 210 Z", rounding: 4);
        foreach (var (x, y) in new[] { (116f, 292f), (90, 310), (272, 276), (310, 300), (200, 170), (154, 310) })
        {
            canvas.Dot(Pink, x, y, 13, 13);
            canvas.Dot(Palette.Sun, x, y, 5, 5);
        }
        // Glass and frame in front of the plants
        canvas.Fill(glass.WithAlpha(90), "M56 356 V212 C56 96 126 48 200 48 C274 48 344 96 344 212 V356 Z", rounding: 5);
        // The frame follows the front pane, so that the glass does not tint it. Its outer line
        // repeats the outline of the glass.
        canvas.Stroke(Marble, "M56 356 V212 C56 96 126 48 200 48 C274 48 344 96 344 212 V356 M56 212 H344 M128 356 V212 C128 130 160 70 200 48 C240 70 272 130 272 212 V356 M78 134 H322", width: 10);
        canvas.Stroke(SKColors.White.WithAlpha(170), "M82 200 C84 150 104 110 132 86", width: 10);
        // The sill spans 340 to 366 and so hides the open lower ends of the frame at 356 and the
        // feet of the plants. The door comes later, because it stands in front of the sill.
        canvas.Fill(Marble, "M36 340 H364 V366 H36 Z", rounding: 6);
        canvas.Dot(Palette.Sun, 200, 32, 15, 15);
        Props.Door(canvas, 200, 364, 60, 86);
    });

    /// <summary>
    /// The poles reach up to 150, behind the lower edge of the roof and the fringe, which are
    /// painted after them to hide their ends.
    /// </summary>
    private static readonly Sprite Carousel = Toy.Of(400, 380, static canvas =>
    {
        // Platform and middle column
        canvas.Fill(Vein, "M60 340 H340 L356 372 H44 Z", rounding: 6);
        canvas.Fill(Marble, "M52 326 H348 V346 H52 Z", rounding: 5);
        canvas.Fill(new(0x8E, 0x7C, 0xDC), "M168 150 H232 V328 H168 Z", rounding: 4);
        canvas.Fill(Props.Lamp, "M184 180 H216 V290 H184 Z", rounding: 4);
        // Horses on golden poles
        foreach (var (x, y, colour) in new[] { (96f, 262f, Pink), (304f, 246f, Palette.Player), (200f, 272f, Marble) })
        {
            // Invariant formatting keeps a decimal comma out of the path data if a position ever
            // gets a fraction. For the first horse the result is "M96 150 V326".
            canvas.Stroke(Palette.Sun, FormattableString.Invariant($"M{x} 150 V326"), width: 7);
            // The horse is drawn around its own origin and then moved and enlarged. Its hooves
            // reach 42 * 1.1 = 46 below y, so even the lowest horse, at 272, ends at 318, above
            // the platform's edge at 326.
            Layers.Put(canvas, x, y, 1.1f, c =>
            {
                c.Fill(colour, "M-40 -8 C-34 -26 -12 -22 4 -22 C12 -44 22 -58 42 -54 L54 -34 L44 -26 L32 -30 C34 -6 24 10 16 14 L28 40 H16 L2 18 H-16 L-28 42 H-40 L-32 8 Z", rounding: 4);
                c.Fill(Palette.Sun, "M-12 -24 H12 V-10 C4 -4 -6 -4 -12 -10 Z", rounding: 2);
                c.Fill(Palette.Opponent, "M4 -22 C10 -46 20 -58 36 -58 C26 -46 24 -34 22 -20 Z M-40 -8 C-58 -4 -58 16 -50 24 C-46 10 -42 4 -34 4 Z", rounding: 2);
            });
        }
        // Striped roof with a golden fringe
        canvas.Fill(Marble, "M30 156 C90 136 160 90 200 30 C240 90 310 136 370 156 Z", rounding: 5);
        // Three pieces fan out from the tip at (200, 30), and the marble roof shows between them.
        // The outer two reuse the roof's side curves, so a new roof shape has to be copied here.
        canvas.Fill(Palette.Opponent, "M30 156 C90 136 160 90 200 30 C170 90 130 130 102 156 Z M168 156 C176 110 190 70 200 30 C210 70 224 110 232 156 Z M298 156 C270 130 230 90 200 30 C240 90 310 136 370 156 Z", rounding: 2);
        // The fringe has ten arcs, each 34 or 35 wide, which together span the 344 from 372 back
        // to 28. A radius of 17 makes them half circles; SVG enlarges a radius that is slightly
        // too small for its arc.
        canvas.Fill(Palette.Sun, "M28 150 H372 V162 A17 17 0 0 1 338 166 A17 17 0 0 1 303 166 A17 17 0 0 1 269 166 A17 17 0 0 1 234 166 A17 17 0 0 1 200 166 A17 17 0 0 1 166 166 A17 17 0 0 1 131 166 A17 17 0 0 1 97 166 A17 17 0 0 1 62 166 A17 17 0 0 1 28 162 Z");
        Props.Flag(canvas, Palette.Player, 200, 34);
    });

    private static readonly Sprite ClockTower = Toy.Of(400, 450, static canvas =>
    {
        // Tower
        canvas.Fill(Marble, "M136 444 V130 H264 V444 Z", rounding: 5);
        // The shade covers the right 38 of the tower's 128. It comes before the ledges, which
        // therefore keep their full colour.
        Props.Shade(canvas, "M226 444 V130 H264 V444 Z");
        canvas.Fill(Vein, "M120 120 H280 V142 H120 Z M126 262 H274 V278 H126 Z M116 424 H284 V446 H116 Z", rounding: 4);
        // Roof
        canvas.Fill(Roof, "M112 122 L200 -6 L288 122 Z", rounding: 6);
        canvas.Fill(Roof.Toward(SKColors.White, .25f), "M126 116 L198 8 L182 116 Z", rounding: 4);
        // Clock
        canvas.Dot(Palette.Sun, 200, 202, 54, 54);
        // The centre is 2 higher than that of the golden disc, so the rim is 9 wide at the top and
        // 13 at the bottom.
        canvas.Dot(SKColors.White, 200, 200, 43, 43);
        // The first two lines are the hands, which show about four o'clock. The other four are
        // short marks at twelve, six, nine and three.
        canvas.Stroke(Props.Dark, "M200 202 V170 M200 202 L224 214 M200 164 V168 M200 232 V236 M164 200 H168 M232 200 H236", width: 7);
        Props.Window(canvas, 200, 340, 30, 46);
        Props.Door(canvas, 200, 444, 54, 74);
        // Climbing roses
        canvas.Fill(Leaf, "M136 444 C120 400 150 380 134 340 C152 350 160 372 154 392 C166 402 160 430 156 444 Z", rounding: 5);
        foreach (var (x, y) in new[] { (140f, 364f), (150, 402), (138, 426) }) canvas.Dot(Pink, x, y, 8, 8);
        Props.Bush(canvas, Leaf, 290, 446, .9f);
        Props.Flag(canvas, Palette.Opponent, 200, 0);
    });

    /// <summary>
    /// The fountain is built from the bottom up: the column covers the middle of the lower pool,
    /// and the jets and falling water come after the basins they run over.
    /// </summary>
    private static readonly Sprite Fountain = Toy.Of(400, 350, static canvas =>
    {
        SKColor water = new(0x8A, 0xDC, 0xFA);
        // Lower basin
        canvas.Fill(Vein, "M24 290 H376 L352 342 H48 Z", rounding: 8);
        canvas.Fill(Marble, "M14 270 C60 254 340 254 386 270 C390 296 372 304 350 304 H50 C28 304 10 296 14 270 Z", rounding: 6);
        canvas.Dot(water, 200, 272, 164, 15);
        // Column with two more basins
        canvas.Fill(Marble, "M176 272 L184 170 H216 L224 272 Z", rounding: 5);
        canvas.Fill(Marble, "M92 158 H308 C300 196 252 206 200 206 C148 206 100 196 92 158 Z", rounding: 6);
        canvas.Dot(water, 200, 160, 98, 10);
        canvas.Fill(Marble, "M186 160 L192 88 H208 L214 160 Z M146 80 H254 C248 106 226 110 200 110 C174 110 152 106 146 80 Z", rounding: 5);
        // Water
        canvas.Stroke(water.WithAlpha(235), "M196 84 C190 50 180 26 158 22 C136 24 132 56 134 80 M204 84 C210 50 220 26 242 22 C264 24 268 56 266 80 M200 84 V18", width: 9);
        // The streams start near the rim of one basin and end near the water of the next: from 164
        // to 266 for the outer pair and from 100 to 156 for the inner one.
        canvas.Stroke(water.WithAlpha(220), "M112 164 C96 180 92 220 90 266 M288 164 C304 180 308 220 310 266 M150 100 C140 116 138 134 138 156 M250 100 C260 116 262 134 262 156", width: 11);
        canvas.Stroke(SKColors.White.WithAlpha(200), "M106 170 C96 190 94 220 93 250 M294 170 C304 190 306 220 307 250 M70 272 H130 M240 276 H310", width: 4);
        foreach (var (x, colour) in new[] { (52f, Pink), (92, Palette.Sun), (308, Pink), (350, Palette.Sun) })
        {
            Props.Bush(canvas, Leaf, x, 346, .55f);
            canvas.Dot(colour, x, 328, 8, 8);
        }
    });

    /// <summary>
    /// Landmark sizes keep the proportions of their toys, so that nothing is stretched: the
    /// greenhouse of 400 by 370 becomes 316 by 292, a scale of .79 both ways. Cloud is one sprite
    /// that is reused at three sizes, while each butterfly is a sprite of its own.
    /// </summary>
    public static readonly Landscape Landscape = new("Garden", Ground.Garden,
        UnreachedColour: new(0x7C, 0x74, 0xC8),
        Halo: new(0xFF, 0xF6, 0xC4, 170),
        Backdrops:
        [
            new(Far, Height: 0, Speed: .05f, CoveredHeight: 380),
            new(Middle, Height: 700, Speed: .2f, CoveredHeight: 220),
            new(Near, Height: 500, Speed: .45f),
        ],
        Landmarks:
        [
            new(Greenhouse, Width: 316, Height: 292),
            new(Airship, Width: 320, Height: 272),
            new(ClockTower, Width: 300, Height: 338),
            new(Carousel, Width: 320, Height: 304),
            new(Fountain, Width: 316, Height: 276),
        ],
        Life:
        [
            new(Cloud, Rect.Around(-400, 470, 260, 98), Alpha: .9f),
            new(Cloud, Rect.Around(410, 560, 300, 112), Alpha: .85f),
            new(Cloud, Rect.Around(220, 180, 180, 68), Alpha: .7f),
            new(Butterfly(Pink), Rect.Around(-160, 640, 50, 42)),
            new(Butterfly(Palette.Sun), Rect.Around(330, 40, 44, 37)),
            new(Butterfly(Palette.Opponent), Rect.Around(-450, 120, 40, 33)),
        ])
    {
        SkyObjects = [new(Sun, Rect.Around(-300, 560, 640, 640)), new(Rainbow, Rect.Around(80, -10, 900, 400))],
    };

    /// <summary>
    /// The island is drawn around x = 0 with its ground near y = 0, which is the point that Far
    /// places. The rock hangs 74 below it, so at a scale of 1.2 it reaches 89 down.
    /// </summary>
    private static void DistantIsland(SKCanvas canvas)
    {
        canvas.Fill(new(0xC6, 0xBC, 0xEC), "M-60 0 H60 C50 30 20 40 4 74 C-10 40 -50 30 -60 0 Z", rounding: 6);
        canvas.Fill(new(0xB4, 0xD8, 0xD4), "M-66 2 C-60 -16 60 -16 66 2 C40 14 -40 14 -66 2 Z", rounding: 4);
        canvas.Fill(new(0xA6, 0xCC, 0xD0), "M-30 -8 A14 14 0 0 1 -24 -34 A14 14 0 0 1 2 -30 A12 12 0 0 1 6 -8 Z", rounding: 3);
    }

    /// <summary>Paints a bank of round clouds side by side.</summary>
    private static void Bank(SKCanvas canvas, SKRect area, float height, float size, SKColor crest, SKColor bottom, float shift = 0)
    {
        // The radius of the smallest clouds, and how much larger the largest ones are, as fractions of the size.
        const float smallest = .72f, growth = .34f;
        // The clouds are about 1.15 sizes apart, rounded to a whole number that fills the width:
        // 1000 / 100 / 1.15 = 8.7 gives 9 clouds. The width has to be more than about .6 of the
        // size, because a count of 0 would make the remainder below throw.
        var count = (int)MathF.Round(area.Width / size / 1.15f);
        var getWaveHeight = Layers.Line(area, height, swell: size * .3f, shifts: [shift, shift * 2]);
        using var builder = new SKPathBuilder();
        // The rectangle fills the bank below the clouds. It goes 60 beyond both sides and the
        // bottom, so that those edges lie outside the area.
        builder.AddRect(new(area.Left - 60, area.Top + height + size * .5f, area.Right + 60, area.Bottom + 60));
        for (var i = -1; i <= count; i++)
        {
            // Cloud -1 lies exactly one area width to the left of cloud count - 1, and cloud count
            // the same distance to the right of cloud 0.
            var x = area.Left + (i + shift) * area.Width / count;
            // The clouds have three different sizes, in an irregular order. Those beyond both ends repeat others, so that the layer has no seam.
            var number = (i + count) % count;
            // Evaluated from left to right. With a count of 8, the clouds get the sizes 0, 2, 2,
            // 1, 1, 1, 0, 0.
            var sizeFrom0To2 = number * 5 % count % 3;
            // The factors are .72, .89 and 1.06. The multiplication comes before the division, so
            // this is float arithmetic; sizeFrom0To2 / 2 on its own would be a whole number. Even
            // the smallest clouds are 1.44 sizes wide, more than their spacing, so neighbours
            // overlap.
            var radius = size * (smallest + growth * sizeFrom0To2 / 2);
            builder.AddCircle(x, getWaveHeight(x) + size * .5f, radius);
        }
        // The clouds and the rectangle form one path and are filled once, so a single gradient
        // runs through the bank and the overlaps leave no edges.
        using var shape = builder.Detach();
        // Only the top and bottom count for a vertical gradient, hence the width of 0.
        var light = new SKRect(0, area.Top + height - size * .8f, 0, area.Top + height + 300);
        Painters.Fill(canvas, shape, Painters.Vertical(light, crest.Toward(SKColors.White, .35f), crest, bottom));
    }
}
