/*
 * Draws four toy landmarks in their own fixed coordinates, which ReefArt scales and places in its
 * Landscape. Each callback paints from back to front, so moving a call changes what hides what.
 * The corals at their feet come from ReefArt.PaintCoral, rooted at (0, 0) and moved into place by
 * Layers.Put.
 */
using SkiaSharp;
using Stagix;

namespace Varnolo.Art.Landscapes;

/// <summary>The landmarks in the reef, apart from the wreck.</summary>
static class ReefLandmarks
{
    /// <summary>
    /// Shared by the callbacks below. Static lambdas cannot capture locals, but they can read these
    /// fields.
    /// </summary>
    private static readonly SKColor Coral = new(0xF0, 0x7E, 0xB4), Lilac = new(0xB4, 0x74, 0xE8), Marble = new(0xDA, 0xE4, 0xF8), Deep = new(0x8A, 0x9C, 0xD4);

    /// <summary>
    /// The tail comes first, so that the body hides where it joins.
    /// </summary>
    public static readonly Sprite Whale = Toy.Of(400, 270, static canvas =>
    {
        SKColor skin = new(0x5E, 0x8C, 0xE0), belly = new(0xDC, 0xEC, 0xFF), dark = new(0x3E, 0x62, 0xBC);
        // Tail
        canvas.Fill(dark, "M316 130 C340 100 336 60 310 34 C340 30 362 48 368 74 C380 52 394 46 400 50 C402 90 386 130 350 164 Z", rounding: 6);
        // Body with a pale belly
        canvas.Fill(skin, "M10 190 C4 90 110 50 190 66 C270 82 300 130 352 126 C362 190 300 258 190 260 C90 262 16 250 10 190 Z", rounding: 7);
        // The belly follows the same lower outline as the body and shares its point at (190, 260);
        // a change to one curve has to be made in the other.
        canvas.Fill(belly, "M12 200 C70 214 150 200 210 226 C250 240 270 240 286 232 C256 252 222 260 190 260 C90 262 20 248 12 200 Z", rounding: 6);
        canvas.Stroke(Deep, "M60 224 C110 228 150 224 190 238 M50 238 C100 244 140 242 170 250", width: 5);
        // Fin
        canvas.Fill(dark, "M172 196 C200 190 236 204 244 250 C210 252 180 232 172 196 Z", rounding: 6);
        // Closed eye, mouth and cheek
        canvas.Stroke(Props.Dark, "M74 160 C84 170 100 170 110 160 M16 196 C60 208 100 198 132 202", width: 7);
        canvas.Dot(new(0xFF, 0x9A, 0xB4, 120), 66, 182, 15, 9);
        // Bubbles
        foreach (var (x, y, size) in new[] { (138f, 34f, 12f), (164, 12, 8), (118, 6, 7) })
        {
            canvas.Dot(SKColors.White.WithAlpha(120), x, y, size, size);
            // The highlight's offset and radius are fractions of the bubble's size, so it keeps
            // its place in all of them: for a size of 12 it lies 3.6 to the left of and above the
            // centre.
            canvas.Dot(SKColors.White, x - size * .3f, y - size * .3f, size * .3f, size * .3f);
        }
    });

    /// <summary>
    /// The rudder and periscope are painted first, so that the hull and tower cover where they are
    /// attached.
    /// </summary>
    public static readonly Sprite Submarine = Toy.Of(400, 300, static canvas =>
    {
        SKColor yellow = new(0xFF, 0xC8, 0x44), orange = new(0xE8, 0x8C, 0x34);
        // Rudder and periscope
        canvas.Fill(orange, "M346 136 L390 96 V228 L346 188 Z M244 76 V20 H284 V36 H262 V76 Z", rounding: 5);
        // Hull
        canvas.Fill(yellow, "M150 100 V58 H264 V100 Z", rounding: 10);
        // Has the same colour as the tower above, so the two overlapping shapes read as one hull.
        canvas.Fill(yellow, "M20 164 C20 108 90 84 200 84 C310 84 366 120 366 164 C366 212 310 248 200 248 C90 248 20 220 20 164 Z", rounding: 6);
        // Repeats the lower curve of the hull, so that the orange ends at the same edge.
        canvas.Fill(orange, "M24 184 C90 200 300 200 362 184 C350 224 300 248 200 248 C90 248 34 224 24 184 Z", rounding: 5);
        // Portholes
        foreach (var (x, size) in new[] { (98f, 34f), (192, 28), (272, 24) })
        {
            // The wooden ring is 9 wider than the glass. The portholes shrink towards the stern
            // and stay apart: the rings span 55 to 141, 155 to 229 and 239 to 305.
            canvas.Dot(Props.Wood, x, 156, size + 9, size + 9);
            canvas.Dot(new(0x2E, 0x56, 0xA8), x, 156, size, size);
            // The glow has the radius of the glass and is only 2 lower, so the light stays within
            // the wooden ring.
            canvas.Glow(new(0xFF, 0xE8, 0x9A, 170), x, 158, size);
            canvas.Dot(SKColors.White.WithAlpha(200), x - size * .35f, 156 - size * .35f, size * .24f, size * .2f);
        }
        // Skids
        canvas.Stroke(Props.Wood, "M120 246 L104 288 M270 246 L288 288 M80 290 H310", width: 11);
        // A width of 16 gives three levels of branches, or seven lines, before they become too
        // thin.
        Layers.Put(canvas, 350, 296, 1, static c => ReefArt.PaintCoral(c, Coral, new(0, 0), length: 22, width: 16));
    });

    public static readonly Sprite Shell = Toy.Of(400, 340, static canvas =>
    {
        SKColor shell = new(0xF8, 0xB0, 0xD0), rim = new(0xD8, 0x74, 0xB4);
        // Upper half with its ribs
        canvas.Fill(rim, "M52 230 C-4 170 40 70 96 60 C120 14 176 10 200 26 C224 10 280 14 304 60 C360 70 404 170 348 230 Z", rounding: 8);
        // A smaller copy of the shape before it, which leaves the darker colour visible as a rim.
        canvas.Fill(shell, "M66 222 C20 168 56 84 104 74 C128 30 174 26 200 42 C226 26 272 30 296 74 C344 84 380 168 334 222 Z", rounding: 8);
        // Seven ribs fan out from (200, 236), in pairs mirrored about x = 200. The inside of the
        // shell is painted next and hides the point where they meet.
        canvas.Stroke(rim.WithAlpha(150), "M200 236 V46 M200 236 L130 56 M200 236 L270 56 M200 236 L72 108 M200 236 L328 108 M200 236 L48 178 M200 236 L352 178", width: 7);
        // Inside with a pearl
        canvas.Fill(new(0x7A, 0x3C, 0x94), "M50 230 C90 200 310 200 350 230 C320 270 80 270 50 230 Z", rounding: 6);
        // The glow has twice the radius of the pearl and comes before it, so it shows as a halo.
        canvas.Glow(new(0xFF, 0xFA, 0xE0, 200), 200, 204, 96);
        canvas.Dot(new(0xF0, 0xE4, 0xFA), 200, 204, 48, 48);
        canvas.Dot(SKColors.White, 190, 192, 32, 30);
        // Lower half
        canvas.Fill(rim, "M30 232 C80 262 320 262 370 232 C374 300 300 330 200 330 C100 330 26 300 30 232 Z", rounding: 8);
        canvas.Fill(shell, "M42 246 C100 272 300 272 358 246 C350 296 290 314 200 314 C110 314 50 296 42 246 Z", rounding: 8);
        canvas.Stroke(rim.WithAlpha(150), "M120 266 L136 308 M200 270 V314 M280 266 L264 308", width: 7);
        Layers.Put(canvas, 350, 338, 1, static c => ReefArt.PaintCoral(c, Lilac, new(0, 0), length: 24, width: 17, lean: .1f));
    });

    public static readonly Sprite Temple = Toy.Of(400, 370, static canvas =>
    {
        // Steps
        canvas.Fill(Deep, "M30 362 V334 H370 V362 Z M52 336 V312 H348 V336 Z", rounding: 4);
        // Hall with a golden starfish
        canvas.Fill(new(0x3C, 0x46, 0x96), "M92 312 V150 H308 V312 Z");
        canvas.Glow(new(0x8A, 0xF0, 0xF0, 180), 200, 250, 84);
        // The starfish spans 150 to 250. The columns painted next cover 131 to 169 and 231 to 269,
        // so the tips of its side arms lie behind them.
        canvas.Fill(Palette.Sun, "M200 196 L214 230 L250 232 L222 256 L232 290 L200 270 L168 290 L178 256 L150 232 L186 230 Z", rounding: 4);
        // Columns, of which the last one is broken
        foreach (var (x, top) in new[] { (84f, 140f), (150, 140), (250, 140), (316, 196) })
        {
            // The shaft is 38 wide: for the first column the path is "M65 314 V140 H103 V314 Z".
            // Invariant formatting keeps the numbers readable as path data in any culture. The
            // last column has its top at 196 instead of 140, so it is 56 shorter.
            canvas.Fill(Marble, FormattableString.Invariant($"M{x - 19} 314 V{top} H{x + 19} V314 Z"), rounding: 3);
            canvas.Stroke(Deep.WithAlpha(130), FormattableString.Invariant($"M{x - 6} 306 V{top + 10} M{x + 8} 306 V{top + 10}"), width: 5);
            // One path holds both the capital and the base, each 54 wide. The capital is placed
            // relative to the top, so it moves down with the broken column, while the base stays
            // at 302 to 316.
            canvas.Fill(
                Marble, FormattableString.Invariant($"M{x - 27} {top + 6} V{top - 10} H{x + 27} V{top + 6} Z M{x - 27} 316 V302 H{x + 27} V316 Z"), rounding: 3);
        }
        // Broken gable
        canvas.Fill(Marble, "M46 132 V104 H296 L284 132 Z", rounding: 4);
        canvas.Fill(Marble, "M40 108 L190 30 L262 66 L250 84 L300 108 Z", rounding: 4);
        canvas.Fill(Deep, "M90 100 L190 48 L236 72 L226 88 L248 100 Z", rounding: 4);
        // Seaweed
        canvas.Fill(new(0x56, 0xB8, 0xA0), "M44 130 C56 150 48 176 58 196 C68 176 60 150 70 130 Z M186 130 C194 146 190 160 198 174 C206 160 202 146 208 130 Z", rounding: 4);
        Layers.Put(canvas, 336, 364, 1, static c => ReefArt.PaintCoral(c, Coral, new(0, 0), length: 26, width: 19));
        Layers.Put(canvas, 56, 364, 1, static c => ReefArt.PaintCoral(c, Lilac, new(0, 0), length: 22, width: 17, lean: -.1f));
    });
}
