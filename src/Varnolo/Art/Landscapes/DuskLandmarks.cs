/*
 * Paints four landmarks for the dusk landscape, which DuskArt lists with their display sizes. Each
 * sprite draws in its own design box, 400 wide, with y growing downwards and the ground near the
 * lower edge. The painters work from back to front: large bodies first, then roofs and shading,
 * then details such as doors, windows and bushes from Props. Joints are hidden by letting a later
 * shape overlap an earlier one by a few units, so moving one shape usually means moving its
 * neighbours too.
 */
using SkiaSharp;
using Stagix;

namespace Varnolo.Art.Landscapes;

/// <summary>The landmarks on the hills at dusk, apart from the windmill.</summary>
static class DuskLandmarks
{
    /// <summary>
    /// The windmill in DuskArt repeats these three values in its own locals, so a change here has
    /// to be made there as well for the landmarks to match.
    /// </summary>
    private static readonly SKColor Wall = new(0xF6, 0xDC, 0xCE), Roof = new(0x8E, 0x58, 0xC0), Leaf = new(0x62, 0x8E, 0x68);

    public static readonly Sprite Castle = Toy.Of(400, 410, static canvas =>
    {
        SKColor stone = new(0xDC, 0xC0, 0xC8);
        // Walls with battlements, and three towers
        canvas.Fill(stone, "M96 402 V216 H116 V234 H142 V216 H168 V234 H194 V216 H220 V234 H246 V216 H272 V234 H304 V402 Z", rounding: 2);
        // Centre, top of the wall and half the width of each tower. The f suffixes in the first
        // tuple make the whole array float. The roof tip lies 106 above top, so the middle tower's
        // 106 puts it exactly at y 0, the upper edge of the box.
        foreach (var (x, top, half) in new[] { (84f, 176f, 42f), (316, 176, 42), (200, 106, 46) })
        {
            // Tower with a pointed roof
            canvas.Fill(Wall, FormattableString.Invariant($"M{x - half} 402 V{top} H{x + half} V402 Z"), rounding: 4);
            // Shades the right 30 % of the tower. For the left one the edge is 84 + 42 * .4 =
            // 100.8, and a culture with decimal commas would write that as two numbers in the
            // path, hence Invariant.
            Props.Shade(canvas, FormattableString.Invariant($"M{x + half * .4f} 402 V{top} H{x + half} V402 Z"));
            // The eaves stick out 14 on both sides and hang 6 below the top of the wall, which
            // hides the joint.
            canvas.Fill(Roof, FormattableString.Invariant($"M{x - half - 14} {top + 6} L{x} {top - 106} L{x + half + 14} {top + 6} Z"), rounding: 6);
            canvas.Fill(
                Roof.Toward(SKColors.White, .25f),
                FormattableString.Invariant($"M{x - half + 2} {top - 2} L{x - 4} {top - 88} L{x - 10} {top - 2} Z"), rounding: 4);
            Props.Window(canvas, x, top + 76, 22, 40);
        }
        // The side towers end at 176 - 106 = 70, and the flags are set 6 below that. These numbers
        // are not derived from the tuples, so they have to be moved by hand with the towers.
        Props.Flag(canvas, Palette.Opponent, 84, 76);
        Props.Flag(canvas, Palette.Player, 316, 76);
        Props.Door(canvas, 200, 402, 66, 92);
        Props.Window(canvas, 200, 262, 26, 40);
        Props.Bush(canvas, Leaf, 126, 404, .7f);
        Props.Bush(canvas, Leaf, 276, 404, .7f);
    });

    public static readonly Sprite TreeHouse = Toy.Of(400, 430, static canvas =>
    {
        SKColor bark = new(0x96, 0x60, 0x58);
        // Trunk and crown
        canvas.Fill(bark, "M160 240 C168 320 154 380 104 424 C140 410 160 424 180 424 C200 412 226 414 246 424 C266 416 280 414 304 424 C252 380 238 320 246 240 Z", rounding: 5);
        canvas.Fill(Leaf, "M52 200 A50 50 0 0 1 44 112 A62 62 0 0 1 116 44 A80 80 0 0 1 262 34 A66 66 0 0 1 354 108 A52 52 0 0 1 344 202 C290 224 110 224 52 200 Z", rounding: 6);
        canvas.Fill(new(0x94, 0xB8, 0x78), "M70 140 A46 46 0 0 1 82 92 A58 58 0 0 1 138 62 A74 70 0 0 1 252 52 A58 56 0 0 1 312 92 C270 120 240 92 196 112 C150 134 110 116 70 140 Z", rounding: 6);
        // Hut
        canvas.Fill(Wall, "M128 262 V166 H272 V262 Z", rounding: 4);
        Props.Shade(canvas, "M236 262 V166 H272 V262 Z");
        canvas.Fill(Roof, "M104 176 L200 96 L296 176 L286 190 H114 Z", rounding: 5);
        Props.Window(canvas, 166, 236, 30, 40);
        Props.Door(canvas, 228, 262, 40, 62);
        // Platform with a railing, a ladder and a swing
        canvas.Fill(Props.Wood, "M92 258 H308 V276 H92 Z", rounding: 3);
        canvas.Stroke(Props.Wood, "M100 258 V226 M300 258 V226 M96 230 H128 M272 230 H304", width: 6);
        // The ladder leans 16 to the right over its height of 144, so each rung starts a little
        // further right than the one above: 274, 278, 282, 285.
        canvas.Stroke(Props.Wood, "M270 276 L286 420 M300 276 L316 420 M274 306 H304 M278 340 H308 M282 374 H312 M285 404 H315", width: 6);
        canvas.Stroke(Props.Cream, "M112 276 V356 M146 276 V356", width: 3);
        // The seat starts at 354 and so covers the ends of the ropes at 356.
        canvas.Fill(Palette.Opponent, "M104 354 H154 V366 H104 Z", rounding: 3);
    });

    public static readonly Sprite Observatory = Toy.Of(400, 370, static canvas =>
    {
        canvas.Fill(Wall, "M72 362 V214 H328 V362 Z", rounding: 5);
        Props.Shade(canvas, "M260 362 V214 H328 V362 Z");
        // Dome with an open slit
        canvas.Fill(Props.Wood, "M56 204 H344 V224 H56 Z", rounding: 4);
        canvas.Fill(new(0x7C, 0x5E, 0xCE), "M74 206 C74 96 140 50 200 50 C260 50 326 96 326 206 Z", rounding: 5);
        canvas.Fill(new(0xA8, 0x8C, 0xEC), "M92 196 C94 120 136 80 176 66 C150 100 138 150 138 196 Z", rounding: 5);
        // The dark slit has to come before the telescope, so that the tube seems to stick out of
        // the dome.
        canvas.Fill(Props.Dark, "M206 52 L254 68 C270 110 276 160 276 206 H222 C222 150 218 100 206 52 Z", rounding: 3);
        // Telescope
        canvas.Fill(new(0xD0, 0xB0, 0x74), "M214 146 L318 16 L352 42 L252 178 Z", rounding: 5);
        canvas.Fill(Palette.Sun, "M308 8 L364 50 L350 68 L294 26 Z", rounding: 4);
        Props.Door(canvas, 200, 362, 56, 84);
        Props.Window(canvas, 118, 316, 28, 46);
        Props.Window(canvas, 286, 316, 28, 46);
        Props.Bush(canvas, Leaf, 70, 366, .8f);
        Props.Bush(canvas, Leaf, 334, 366, .7f);
    });

    public static readonly Sprite Balloon = Toy.Of(400, 430, static canvas =>
    {
        // Ropes
        canvas.Stroke(Props.Wood, "M144 276 L166 348 M256 276 L234 348 M184 290 V348 M216 290 V348", width: 5);
        // Pairs with shapes by index. The loop counts the shapes, so a shape without a colour
        // would throw.
        SKColor[] stripes = [Palette.Opponent, Palette.Cream, Palette.Sun, Palette.Cream, Palette.Opponent];
        string[] shapes =
        [
            "M200 8 C320 8 380 92 366 164 C354 226 288 252 262 298 H138 C112 252 46 226 34 164 C20 92 80 8 200 8 Z", "M200 8 C290 10 326 92 314 164 C304 226 264 256 246 298 H154 C136 256 96 226 86 164 C74 92 110 10 200 8 Z",
            "M200 8 C262 12 282 92 276 164 C270 226 244 258 232 298 H168 C156 258 130 226 124 164 C118 92 138 12 200 8 Z", "M200 8 C232 20 242 92 240 164 C238 226 222 260 216 298 H184 C178 260 162 226 160 164 C158 92 168 20 200 8 Z",
            "M200 8 C212 30 216 92 216 164 C214 226 208 260 206 298 H194 C192 260 186 226 184 164 C184 92 188 30 200 8 Z",
        ];
        // Each shape is a whole envelope, narrower than the one before: at y 164 the first spans
        // 34 to 366, the second 86 to 314. What stays visible is a stripe on either side, so the
        // order has to run from wide to narrow.
        for (var i = 0; i < shapes.Length; i++) canvas.Fill(stripes[i], shapes[i], rounding: 3);
        // Painted between envelope and basket, so it lights the envelope's lower end while the
        // basket stays in front of it.
        canvas.Glow(new(0xFF, 0xB8, 0x50, 190), 200, 318, 48);
        // Basket
        canvas.Fill(new(0xC4, 0x82, 0x56), "M150 346 H250 L240 416 H160 Z", rounding: 7);
        canvas.Fill(Props.Wood, "M142 340 H258 V358 H142 Z M154 378 H246 V384 H154 Z", rounding: 4);
        canvas.Fill(Leaf, "M92 424 A20 20 0 0 1 110 392 A22 22 0 0 1 146 402 A14 14 0 0 1 150 424 Z", rounding: 5);
    });
}
