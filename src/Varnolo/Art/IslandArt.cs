/*
 * Paints the floating islands of the map, the plants that stand on them, and the beads, hollows
 * and horns that go with the road. Island looks up a sprite by ground and side, and Paint draws it
 * from the rock upwards, taking colours and outlines from the ground. The plant comes last,
 * through the ground's Plant delegate, which has the same signature as the plant methods here.
 * Those methods draw in the island's coordinates, near its left end, and leave the mirroring to
 * Paint.
 */
using SkiaSharp;
using Stagix;

namespace Varnolo.Art;

/// <summary>Floating islands: one for each level, and a larger one for the landmark.</summary>
public static class IslandArt
{
    /// <summary>
    /// Tree and Blossom share both crown outlines and differ only in colour. The lit part has to
    /// stay within the crown, or it would stick out as a second shape. Negative heights lie above
    /// the island's 200 by 150 picture.
    /// </summary>
    private const string TreeCrown = "M6 8 A14 14 0 0 1 6 -19 A18 18 0 0 1 41 -19 A14 14 0 0 1 42 8 A22 14 0 0 1 6 8 Z";
    private const string LitPartOfCrown = "M8 -4 A12 12 0 0 1 10 -18 A15 15 0 0 1 36 -21 A18 14 0 0 1 8 -4 Z";

    /// <summary>
    /// The sprite is built from the key alone, so whatever changes the look of an island has to be
    /// part of the key.
    /// </summary>
    private static readonly SpriteSet<(Ground Ground, bool IsMirrored)> Islands = new(static look =>
        Toy.Of(200, 150, canvas => Paint(canvas, look.Ground, look.IsMirrored), light: 40, shade: 170));

    /// <param name="isMirrored">Whether the plant is at the right. It's always on the side away from the road.</param>
    public static Sprite Island(Ground ground, bool isMirrored = false) => Islands[(ground, isMirrored)];

    private static void Paint(SKCanvas canvas, Ground ground, bool isMirrored)
    {
        // This flips around the middle of the 200 wide picture, so a trunk at 24 moves to 176. It
        // stays in force until the end of the method, and therefore turns the rock's facets as
        // well as the plant.
        if (isMirrored) canvas.Scale(-1, 1, 100, 0);
        // Rock with a lit and a dark side
        canvas.Fill(ground.Rock, ground.Body, rounding: 6);
        canvas.Fill(ground.Rock.Toward(SKColors.White, .22f).WithAlpha(150), "M58 84 L94 80 L86 122 Z M28 66 L48 70 L56 86 Z", rounding: 5);
        canvas.Fill(Palette.Night.WithAlpha(60), "M104 82 L140 84 L108 134 Z M150 72 L176 64 L150 88 Z", rounding: 5);
        // The shadow of the ground on the rock
        canvas.Save();
        // The ground's own outline is drawn 7 lower as a shadow. The ground then covers all but
        // the strip that sticks out below it.
        canvas.Translate(0, 7);
        canvas.Fill(Palette.Night.WithAlpha(80), ground.Edge);
        canvas.Restore();
        // Ground
        canvas.Fill(ground.Skirt, ground.Edge);
        canvas.Dot(ground.Top, 100, 31, 93, 23);
        canvas.Dot(ground.Top.Toward(SKColors.White, .3f), 92, 26, 74, 15);
        // A ground may have no plant: the island for the next level is made with Plant set to
        // null.
        ground.Plant?.Invoke(canvas, ground);
    }

    internal static void Tree(SKCanvas canvas, Ground ground)
    {
        var leaf = ground.Skirt.Toward(Palette.Night, .08f);
        canvas.Stroke(ground.Rock.Toward(Palette.Night, .3f), "M24 36 V8", width: 7);
        // The crown reaches down to about 14, so painting it after the trunk hides the trunk's
        // upper end at 8.
        canvas.Fill(leaf, TreeCrown);
        canvas.Fill(leaf.Toward(ground.Top, .55f), LitPartOfCrown);
    }

    internal static void Coral(SKCanvas canvas, Ground ground)
    {
        canvas.Stroke(ground.Rock.Toward(SKColors.White, .06f), "M25 38 V-14 M25 18 L8 2 V-8 M25 8 L42 -6 V-16", width: 13);
        // The highlight follows the three branches 2 or 3 further left, for example at 22 on the
        // stem at 25. Moving a branch means moving its highlight. Cactus works the same way.
        canvas.Stroke(ground.Rock.Toward(SKColors.White, .3f), "M22 30 V-14 M6 0 V-8 M40 -8 V-16", width: 4);
    }

    internal static void Toadstool(SKCanvas canvas, Ground ground)
    {
        var cap = ground.Bloom;
        canvas.Fill(ground.Top.Toward(SKColors.White, .5f), "M20 36 L22 6 H32 L35 36 Z M4 38 L6 24 H12 L14 38 Z", rounding: 3);
        canvas.Fill(cap, "M2 10 C4 -26 50 -26 52 10 C36 18 18 18 2 10 Z M-4 28 C-3 12 21 12 22 28 C14 32 4 32 -4 28 Z", rounding: 4);
        canvas.Dot(SKColors.White.WithAlpha(200), 20, -6, 5, 4);
        canvas.Dot(SKColors.White.WithAlpha(200), 36, 0, 4, 3);
    }

    internal static void Fir(SKCanvas canvas, Ground ground)
    {
        var needles = ground.Bloom;
        canvas.Stroke(ground.Rock.Toward(Palette.Night, .3f), "M24 38 V20", width: 7);
        canvas.Fill(needles, "M24 -40 L40 -12 H34 L48 14 H0 L14 -12 H8 Z M24 2 L52 30 H-4 Z", rounding: 4);
        // The tips take the colour of the ground's top, so that they match the island beneath.
        canvas.Fill(ground.Top, "M24 -40 L35 -20 L28 -24 L23 -17 L18 -24 L13 -20 Z M12 -2 L24 2 L36 -2 L42 8 L24 10 L6 8 Z", rounding: 3);
    }

    internal static void Cactus(SKCanvas canvas, Ground ground)
    {
        var green = ground.Bloom;
        canvas.Stroke(green, "M25 38 V-20 M25 18 H6 V-2 M25 8 H43 V-10", width: 14);
        canvas.Stroke(green.Toward(SKColors.White, .3f), "M22 32 V-20 M4 6 V-2 M41 0 V-10", width: 4);
        canvas.Dot(ground.Top.Toward(new(0xFF, 0x6E, 0x9C), .5f), 25, -28, 7, 6);
    }

    internal static void Blossom(SKCanvas canvas, Ground ground)
    {
        var bloom = ground.Bloom;
        canvas.Stroke(ground.Rock.Toward(Palette.Night, .4f), "M24 36 V8", width: 7);
        canvas.Fill(bloom, TreeCrown);
        canvas.Fill(bloom.Toward(SKColors.White, .45f), LitPartOfCrown);
    }

    /// <summary>A bead on the part of the road that the player has completed: warm glass filled with light.</summary>
    public static readonly Sprite Bead = new(static (canvas, area) =>
    {
        var middle = new SKPoint(area.MidX, area.MidY);
        var radius = area.Width / 2;
        canvas.Glow(new SKColor(0xFF, 0xE6, 0xBC, 110), middle.X, middle.Y, radius * 2.6f);
        // This disc is a fifth of the radius lower than the stone that covers it, which leaves a
        // dark rim at the bottom only.
        canvas.Dot(new SKColor(0xB8, 0x6E, 0x4E), middle.X, middle.Y + radius * .2f, radius, radius);
        Painters.Stone(canvas, middle, radius, new(0xFF, 0xEC, 0xCE));
    }) { Bleed = 24 };

    /// <summary>An empty hollow on the part of the road that the player hasn't reached.</summary>
    public static readonly Sprite Hollow = new(static (canvas, area) =>
    {
        var radius = area.Width / 2;
        // The pale disc reaches 1.16 radii down and the dark one over it .9, so a lip shows below.
        // At the top they reach .84 and .9, so no lip shows there.
        canvas.Dot(new SKColor(0xC9, 0xB4, 0xF6, 170), area.MidX, area.MidY + radius * .16f, radius, radius);
        canvas.Dot(new SKColor(0x2E, 0x1D, 0x62), area.MidX, area.MidY, radius * .92f, radius * .9f);
        // The floor ends at .22 + .66 = .88 radii, just inside the dark disc.
        canvas.Dot(new SKColor(0x4A, 0x34, 0x8C), area.MidX, area.MidY + radius * .22f, radius * .74f, radius * .66f);
    }) { Bleed = 4 };

    /// <summary>Horns behind a boss's number.</summary>
    public static readonly Sprite Horns = Toy.Of(200, 80, static canvas =>
    {
        // The second horn mirrors the first around 100: each x becomes 200 - x. Change both
        // together.
        canvas.Fill(Palette.Cream, "M10 2 C0 34 18 66 56 78 L74 48 C44 46 22 32 10 2 Z M190 2 C200 34 182 66 144 78 L126 48 C156 46 178 32 190 2 Z", rounding: 4);
    }, shade: 150, shadow: 5);
}
