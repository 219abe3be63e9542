/*
 * Defines the desert landscape of the map: three scrolling layers, five landmarks, balloons and
 * comets, and a moon that doesn't scroll. The sprites are private, and the Landscape field at the
 * end gathers them with their sizes, places and speeds, which is how the rest of the program gets
 * them. Each layer paints from back to front, with plants and pyramids set slightly too low, so
 * that the ridge painted after them hides their feet. Small painters such as Cactus and Palm draw
 * around their own foot at 0, 0, and Layers.Put places and scales them.
 */
using SkiaSharp;
using Stagix;

namespace Varnolo.Art.Landscapes;

/// <summary>The fifth landscape: a desert at night.</summary>
internal static class DesertArt
{
    private static readonly SKColor[] Sky =
    [
        new(0x12, 0x12, 0x46), new(0x1E, 0x22, 0x66), new(0x34, 0x3C, 0x8E), new(0x6A, 0x5E, 0xA6), new(0xB4, 0x86, 0xA4), new(0xF2, 0xB8, 0x92),
    ];
    /// <summary>
    /// There is one position for each sky colour, in the same order, so the two arrays have to keep
    /// equal lengths.
    /// </summary>
    private static readonly float[] SkyPositions = [0, .16f, .34f, .50f, .62f, .72f];
    private static readonly SKColor Stone = new(0xF0, 0xBE, 0x84), Deep = new(0xB8, 0x74, 0x62);

    private static readonly Sprite Far = new(static (canvas, area) =>
    {
        Layers.Sky(canvas, area, Sky, SkyPositions);
        Layers.Stars(canvas, area, count: 190, heightFraction: .5f);
        // The base of a distant pyramid is 20 below its origin, or 30 at a scale of 1.5. That puts
        // it behind the first ridge, which is painted next.
        foreach (var (x, scale) in new[] { (180f, 1.5f), (330, 1), (880, 1.25f) })
            Layers.Put(canvas, x, area.Height * .67f, scale, DistantPyramid);
        Layers.Range(
            canvas, area, Layers.Line(area, height: area.Height * .66f, swell: 40, shifts: [.2f, .5f, .7f]),
            crest: new(0xDC, 0x96, 0x82), bottom: new(0xE8, 0xAA, 0x8C), gradientHeight: 240);
        // The nearer ridge comes second, so that it overlaps the one behind it.
        Layers.Range(
            canvas, area, Layers.Line(area, height: area.Height * .70f, swell: 44, shifts: [.7f, .3f, .1f]),
            crest: new(0xC0, 0x7A, 0x78), bottom: new(0xD4, 0x92, 0x80), gradientHeight: 240);
    }) { IsOpaque = true };

    private static readonly Sprite Middle = new(static (canvas, area) =>
    {
        // The line gives the height of the ridge at any x. The plants and the ridge use the same
        // line, so the plants follow when its shape changes.
        var line = Layers.Line(area, height: 180, swell: 52, shifts: [.05f, .35f, .75f]);
        SKColor crest = new(0x98, 0x58, 0x76), bottom = new(0xAC, 0x6A, 0x7A);
        // A cactus starts 10 below its origin, so at a scale of 1 its foot is 20 under the ridge.
        // It has the colour of the crest and merges with the ridge into one silhouette.
        foreach (var (x, scale) in new[] { (150f, 1f), (210, .7f), (700, 1.1f), (980, .8f) })
            Layers.Put(canvas, x, line(x) + 10, scale, c => Cactus(c, crest));
        // The rock arch is about 197 wide at this scale. It's sunk deeper than the cacti, so that
        // the slope of the ridge doesn't open a gap under one of its feet.
        Layers.Put(canvas, 470, line(470) + 26, 1.2f, c => c.Fill(crest, "M-80 0 V-70 C-70 -110 60 -116 84 -70 V0 H46 V-40 C40 -70 -30 -70 -40 -36 V0 Z", rounding: 6));
        Layers.Range(canvas, area, line, crest, bottom);
    });

    private static readonly Sprite Near = new(static (canvas, area) =>
    {
        var line = Layers.Line(area, height: 170, swell: 48, shifts: [.55f, .1f, .5f]);
        SKColor crest = new(0x62, 0x38, 0x6C), bottom = new(0x3A, 0x24, 0x58);
        // The layer repeats after 1080, so the plants keep away from its sides. The arm of the
        // first cactus reaches 60 - (26 + 8.5) * 1.3, which is about 15.
        foreach (var (x, scale) in new[] { (60f, 1.3f), (400, 1.1f), (462, .7f), (860, 1.4f), (930, .9f) })
            Layers.Put(canvas, x, line(x) + 12, scale, c => Cactus(c, crest));
        Layers.Range(canvas, area, line, crest, bottom);
    });

    /// <summary>
    /// The disc is 148 across in its own coordinates, so this scale makes it exactly as wide as the
    /// area. At a width of 132 the scale is about .89, and the glow reaches roughly 148 beyond the
    /// area.
    /// </summary>
    private static readonly Sprite Moon = new(static (canvas, area) => Layers.Put(canvas, area.MidX, area.MidY, area.Width / 148, static c =>
    {
        c.Glow(new SKColor(0xFF, 0xF2, 0xC8, 150), 0, 0, 240);
        c.Dot(new(0xFF, 0xF4, 0xD6), 0, 0, 74, 74);
        foreach (var (x, y, size) in new[] { (-24f, -18f, 15f), (20, 8, 20), (-14, 30, 10), (30, -32, 8) })
            c.Dot(new(0xEE, 0xD6, 0xB4), x, y, size, size * .9f);
    })) { Bleed = 170 };

    /// <summary>
    /// The ropes come first because both their ends are hidden: the upper ones at 92 by the
    /// balloon, which ends at 98, and the lower ones at 116 by the basket, which starts at 114.
    /// </summary>
    private static readonly Sprite Balloon = Toy.Of(100, 140, static canvas =>
    {
        // Ropes
        canvas.Stroke(Props.Wood, "M34 92 L42 116 M66 92 L58 116", width: 3);
        // Striped balloon
        canvas.Fill(Palette.Opponent, "M50 4 C84 4 98 30 94 52 C90 74 72 86 66 98 H34 C28 86 10 74 6 52 C2 30 16 4 50 4 Z", rounding: 3);
        canvas.Fill(new(0xFF, 0xDC, 0x8E), "M50 4 C66 14 72 34 70 52 C68 74 60 86 58 98 H42 C40 86 32 74 30 52 C28 34 34 14 50 4 Z", rounding: 3);
        // Basket with a flame
        canvas.Fill(new(0xC8, 0x7A, 0x4C), "M38 114 H62 L59 136 H41 Z", rounding: 4);
        canvas.Glow(new(0xFF, 0xD0, 0x70, 170), 50, 98, 22);
    }, light: 60, shade: 90, shadow: 5);

    /// <summary>
    /// The comet is drawn in a space of 120 by 60 from the area's upper left corner, and only the
    /// width sets the scale. Its places should therefore be twice as wide as high, like 120 by 60
    /// and 80 by 40.
    /// </summary>
    private static readonly Sprite Comet = new(static (canvas, area) => Layers.Put(canvas, area.Left, area.Top, area.Width / 120, static c =>
    {
        using var tail = SKPath.ParseSvgPathData("M4 52 L112 4 L118 12 L10 56 Z");
        // The gradient runs along the tail, from nothing at its lower left end to nearly white at
        // the head.
        using var light = SKShader.CreateLinearGradient(
            new(4, 54), new(116, 8), [SKColors.White.WithAlpha(0), SKColors.White.WithAlpha(210)], SKShaderTileMode.Clamp);
        using var paint = Painters.Brush(light);
        c.DrawPath(tail, paint);
        c.Glow(SKColors.White.WithAlpha(200), 115, 8, 16);
    })) { Bleed = 20 };

    private static readonly Sprite Pyramid = Toy.Of(400, 330, static canvas =>
    {
        // Two faces, of which one has visible blocks
        canvas.Fill(Stone, "M14 322 L200 30 L386 322 Z", rounding: 5);
        canvas.Fill(Deep, "M200 30 L386 322 H250 Z", rounding: 4);
        // The courses end on the slopes: at 270 the left slope is at 14 + 186 * 52 / 292, about
        // 47. They also cross the dark face, but don't show there because they have its colour.
        canvas.Stroke(Deep.WithAlpha(120), "M48 270 H352 M82 216 H318 M116 162 H284 M150 110 H250 M140 216 V270 M210 216 V270 M170 162 V216 M100 270 V322 M300 270 V322 M196 110 V162", width: 5);
        // Golden tip
        canvas.Glow(new(0xFF, 0xE0, 0x80, 170), 200, 46, 70);
        // The tip is slightly wider than the pyramid at its lower edge, 84 against about 79, so no
        // stone shows beside it.
        canvas.Fill(Palette.Sun, "M200 22 L242 92 H158 Z", rounding: 5);
        // Entrance
        canvas.Fill(Props.Dark, "M156 322 V262 L170 248 H214 L228 262 V322 Z", rounding: 4);
        canvas.Fill(Props.Lamp, "M168 322 V268 L176 260 H208 L216 268 V322 Z", rounding: 3);
        Layers.Put(canvas, 60, 326, .6f, static c => Palm(c));
    });

    /// <summary>
    /// The parts overlap from back to front: body, haunch, paws, headdress, head, chest. The head,
    /// chest and headdress are symmetrical around 150, not around the middle of the picture.
    /// </summary>
    private static readonly Sprite CatSphinx = Toy.Of(400, 370, static canvas =>
    {
        SKColor blue = new(0x4E, 0x8E, 0xDA);
        // Pedestal
        canvas.Fill(Deep, "M30 364 V330 H378 V364 Z", rounding: 5);
        // Body and paws
        canvas.Fill(Stone, "M150 190 C240 170 350 200 366 290 V336 H150 Z", rounding: 8);
        canvas.Fill(Deep, "M250 336 C240 270 300 240 340 262 C366 280 366 320 366 336 Z", rounding: 6);
        canvas.Fill(Stone, "M40 336 C36 300 60 296 100 296 H250 C262 300 262 336 250 336 Z", rounding: 7);
        // Headdress
        canvas.Fill(blue, "M64 90 C60 170 40 210 44 262 H104 L110 150 Z M236 90 C240 170 262 210 256 262 H196 L190 150 Z", rounding: 6);
        // Head and chest
        canvas.Fill(Stone, "M70 50 L84 -6 L122 32 C140 28 160 28 178 32 L216 -6 L230 50 C240 120 210 176 150 176 C90 176 60 120 70 50 Z", rounding: 8);
        canvas.Fill(Stone, "M108 160 H192 V300 H108 Z", rounding: 6);
        // Stripes and a jewel
        canvas.Fill(blue, "M70 50 C100 26 200 26 230 50 L226 72 C190 56 110 56 74 72 Z M112 206 H188 V222 H112 Z M112 238 H188 V252 H112 Z", rounding: 3);
        canvas.Fill(Palette.Sun, "M150 34 L164 54 L150 74 L136 54 Z", rounding: 3);
        // Closed eyes, nose and mouth
        canvas.Stroke(Props.Dark, "M98 100 C110 112 124 112 134 102 M166 102 C176 112 190 112 202 100 M150 122 V132 M136 138 C144 144 156 144 164 138", width: 6);
        // Toes
        canvas.Stroke(Deep, "M86 316 V336 M112 316 V336 M206 316 V336 M230 316 V336", width: 5);
    });

    private static readonly Sprite Oasis = Toy.Of(400, 380, static canvas =>
    {
        // Pond
        canvas.Dot(new(0xE2, 0xA0, 0x6A), 200, 346, 168, 32);
        canvas.Dot(new(0x3E, 0x8E, 0xD0), 200, 342, 146, 25);
        canvas.Dot(new(0x7E, 0xD0, 0xF0), 186, 337, 110, 15);
        canvas.Stroke(SKColors.White.WithAlpha(190), "M120 338 H168 M214 346 H270 M160 350 H186", width: 4);
        Layers.Put(canvas, 110, 338, 1.55f, static c => Palm(c));
        // The palm's foot is at 0, so flipping it there turns its lean around without moving it
        // away from 296.
        Layers.Put(canvas, 296, 344, 1.15f, static c => { c.Scale(-1, 1); Palm(c); });
        // Rocks
        canvas.Fill(Stone, "M300 366 C304 340 350 338 362 366 Z M40 364 C44 346 74 346 80 364 Z", rounding: 5);
        Props.Bush(canvas, new(0x58, 0xB0, 0x7A), 226, 326, .7f);
    });

    private static readonly Sprite Tent = Toy.Of(400, 340, static canvas =>
    {
        SKColor red = new(0xE0, 0x5A, 0x62), cream = new(0xFF, 0xEC, 0xCE);
        // Striped walls
        canvas.Fill(cream, "M60 332 L76 184 H324 L340 332 Z", rounding: 4);
        // The first and last stripes share their outer edges with the cream wall, so a change to
        // the wall's outline has to be made here too.
        canvas.Fill(red, "M60 332 L76 184 H116 L108 332 Z M154 332 L158 184 H242 L246 332 Z M292 332 L284 184 H324 L340 332 Z", rounding: 2);
        // Lit entrance
        canvas.Fill(Props.Dark, "M152 332 C160 280 180 240 200 214 C220 240 240 280 248 332 Z", rounding: 4);
        canvas.Glow(new(0xFF, 0xB0, 0x50, 190), 200, 300, 60);
        canvas.Fill(Props.Lamp, "M174 332 C180 292 190 268 200 252 C210 268 220 292 226 332 Z", rounding: 4);
        // Striped roof with a golden fringe
        canvas.Fill(red, "M24 186 C110 160 170 110 200 50 C230 110 290 160 376 186 L368 206 H32 Z", rounding: 5);
        canvas.Fill(cream, "M90 172 C146 140 182 100 200 50 C196 110 170 160 150 200 H70 Z M310 172 C254 140 218 100 200 50 C204 110 230 160 250 200 H330 Z", rounding: 3);
        // Nine arcs 34 wide lead from 32 to 338. The last 30 up to the roof's corner at 368 need a
        // smaller arc, with a radius of 15 instead of 17. The arcs hang down because their sweep
        // flag is 0.
        canvas.Fill(Palette.Sun, "M32 200 A17 17 0 0 0 66 200 A17 17 0 0 0 100 200 A17 17 0 0 0 134 200 A17 17 0 0 0 168 200 A17 17 0 0 0 202 200 A17 17 0 0 0 236 200 A17 17 0 0 0 270 200 A17 17 0 0 0 304 200 A17 17 0 0 0 338 200 A15 15 0 0 0 368 200 Z");
        Props.Flag(canvas, Palette.Player, 200, 54);
        // Jar
        canvas.Fill(new(0xC0, 0x74, 0x54), "M292 336 C284 312 284 300 296 294 H324 C336 300 336 312 328 336 Z", rounding: 4);
    });

    /// <summary>
    /// The handle and the foot are painted before the body, which covers the places where they join
    /// it. The jewels and highlights have to stay last.
    /// </summary>
    private static readonly Sprite MagicLamp = Toy.Of(400, 350, static canvas =>
    {
        SKColor gold = Palette.Sun, deep = new(0xD4, 0x86, 0x2A);
        // Smoke
        canvas.Glow(new(0xB8, 0x9A, 0xFF, 150), 96, 70, 90);
        canvas.Fill(new(0xD2, 0xBE, 0xFF, 220), "M40 176 C10 140 40 116 74 118 C110 120 112 92 88 88 C60 84 66 40 106 44 C96 56 100 68 118 74 C156 88 144 144 92 142 C66 142 56 156 62 176 Z", rounding: 5);
        // Handle and foot
        canvas.Stroke(deep, "M320 200 C386 180 400 250 352 270 C330 280 306 274 296 264", width: 17);
        canvas.Fill(deep, "M150 300 H250 L280 342 H120 Z", rounding: 7);
        // Body with a lid
        canvas.Fill(gold, "M34 180 C64 178 82 190 108 196 H318 C322 262 270 308 200 308 C130 308 98 270 78 226 C66 204 50 196 34 180 Z", rounding: 7);
        canvas.Fill(deep, "M126 200 H296 V214 H126 Z", rounding: 3);
        canvas.Fill(gold, "M140 198 C144 150 276 150 282 198 Z", rounding: 5);
        canvas.Dot(gold, 211, 146, 15, 15);
        // Jewels and highlights
        canvas.Fill(Palette.Opponent, "M200 232 L222 254 L200 276 L178 254 Z", rounding: 4);
        canvas.Fill(Palette.Player, "M142 236 L154 250 L142 264 L130 250 Z M258 236 L270 250 L258 264 L246 250 Z", rounding: 3);
        canvas.Stroke(SKColors.White.WithAlpha(170), "M108 214 C116 240 128 258 146 274 M164 178 C172 168 190 164 204 164", width: 8);
    });

    /// <summary>
    /// This field must stay below the sprites, because static fields are initialised in the order
    /// of the text and a sprite declared later would still be null here. The backdrops are listed
    /// from far to near, with growing speeds. Middle's ridge is around 180 below the top of its
    /// 700, so about 520 less the swell is left to cover Far's lowest 400: check CoveredHeight when
    /// a ridge or a layer's height changes. The landmarks keep the proportions of their pictures,
    /// such as 326 by 269 for 400 by 330, and there is one for each of the five segments.
    /// </summary>
    public static readonly Landscape Landscape = new("Desert", Ground.Sand,
        UnreachedColour: new(0x56, 0x46, 0x9A),
        Halo: new(0xFF, 0xE6, 0xA8, 140),
        Backdrops:
        [
            new(Far, Height: 0, Speed: .05f, CoveredHeight: 400),
            new(Middle, Height: 700, Speed: .2f, CoveredHeight: 240),
            new(Near, Height: 500, Speed: .45f),
        ],
        Landmarks:
        [
            new(Pyramid, Width: 326, Height: 269),
            new(Oasis, Width: 326, Height: 310),
            new(CatSphinx, Width: 316, Height: 292),
            new(Tent, Width: 322, Height: 274),
            new(MagicLamp, Width: 310, Height: 271),
        ],
        Life:
        [
            new(Balloon, Rect.Around(-430, 420, 90, 126)),
            new(Balloon, Rect.Around(420, 500, 64, 90)),
            new(Comet, Rect.Around(270, 690, 120, 60), Alpha: .8f),
            new(Comet, Rect.Around(-180, 760, 80, 40), Alpha: .6f),
        ])
    {
        Daylight = .3f,
        SkyObjects = [new(Moon, Rect.Around(-150, 716, 132, 132))],
    };

    /// <summary>
    /// The stem starts below the origin, so that callers can place the origin near a ridge and
    /// still have the foot buried.
    /// </summary>
    private static void Cactus(SKCanvas canvas, SKColor colour) => canvas.Stroke(colour, "M0 10 V-84 M0 -28 H-26 V-60 M0 -16 H24 V-46", width: 17);

    private static void DistantPyramid(SKCanvas canvas)
    {
        canvas.Fill(new(0xB4, 0x7C, 0x9A), "M-90 20 L0 -74 L90 20 Z");
        // The shaded face lies over the right part of the whole pyramid and shares its top and
        // right corner.
        canvas.Fill(new(0x94, 0x62, 0x90), "M0 -74 L90 20 H26 Z");
    }

    private static void Palm(SKCanvas canvas)
    {
        SKColor trunk = new(0xA0, 0x62, 0x50), leaf = new(0x4A, 0xA8, 0x76);
        canvas.Fill(trunk, "M-10 0 C-14 -60 0 -110 18 -148 L30 -142 C14 -104 8 -60 12 0 Z", rounding: 3);
        // One leaf shape is turned around the top of the trunk in steps of 42 degrees. The first
        // three leaves are lighter and the two at the right darker, as if the light came from the
        // left.
        foreach (var angle in new[] { -70f, -28, 14, 56, 98 })
        {
            canvas.Save();
            canvas.RotateDegrees(angle, 24, -146);
            canvas.Fill(angle > 20 ? leaf.Shaded(.2f) : leaf.Toward(SKColors.White, .1f), "M24 -146 C14 -180 20 -206 44 -226 C50 -196 44 -164 24 -146 Z", rounding: 2);
            canvas.Restore();
        }
        // The nuts are painted last, over the point where the leaves meet.
        canvas.Dot(new(0x7A, 0x46, 0x3E), 16, -138, 7, 7);
        canvas.Dot(new(0x7A, 0x46, 0x3E), 30, -136, 7, 7);
    }
}
