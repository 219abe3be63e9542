/*
 * Paints animal heads from ovals and a few polygons, directly onto the caller's canvas at a given
 * centre and radius. Each public method wraps these three in a Face, whose methods turn fractions
 * of the radius into canvas coordinates, so a head keeps its proportions at any size. Painting
 * runs from back to front: ears or feathers come before the head, which hides their lower ends,
 * and markings, eyes and noses come after it. The canvas's matrix and clip are left untouched.
 */
using SkiaSharp;

namespace Varnolo.Art;

/// <summary>Small round animals. They're tiny on the board, so each is recognisable by its colour and ears.</summary>
internal static class Critters
{
    private static readonly SKColor Ink = new(0x2A, 0x1A, 0x38), Milk = new(0xFF, 0xF8, 0xEE);

    public static void Fox(SKCanvas canvas, SKPoint centre, float radius)
    {
        var fur = new SKColor(0xFF, 0x86, 0x2C);
        var face = new Face(canvas, centre, radius);
        foreach (var side in (ReadOnlySpan<int>)[-1, 1])
        {
            // The full ear in darker fur comes first, then a smaller one in ink on top of it,
            // which leaves a border of fur.
            PaintEar(side, .98f, fur.Shaded(.25f));
            PaintEar(side, .62f, Ink);
        }
        // Covers the base of the ears. With a radius of 100 around (0, 0), the right ear's tip is
        // at about (76, -99), well outside the head, while its other two corners, at about (19,
        // -58) and (83, -27), are inside.
        face.PaintHead(fur);
        face.PaintSpots(.46f, .42f, .44f, .36f, Milk);
        // The eyes reach down to about .19 and the pale cheeks up to .06, so the eyes have to come
        // later.
        face.PaintEyes(.36f, .02f, .15f);
        face.PaintSpot(0, .4f, .15f, .12f, Ink);

        void PaintEar(int side, float size, SKColor colour)
        {
            // Multiplying the horizontal offsets by the side, -1 or 1, mirrors the ear.
            var x = centre.X + side * radius * .56f;
            var y = centre.Y - radius * .56f;
            var inner = new SKPoint(x - side * radius * .38f * size, y - radius * .02f);
            var tip = new SKPoint(x + side * radius * .2f * size, y - radius * .44f * size);
            var outer = new SKPoint(x + side * radius * .28f * size, y + radius * .3f * size);
            face.PaintPolygon(colour, rounding: .12f, inner, tip, outer);
        }
    }

    public static void Panda(SKCanvas canvas, SKPoint centre, float radius)
    {
        var face = new Face(canvas, centre, radius);
        face.PaintEars(.6f, -.64f, .32f, Ink, Ink);
        face.PaintHead(new(0xF6, 0xF2, 0xFA));
        // Dark patches that the light eyes need to stand out. Passing a colour to PaintEyes also
        // turns off the highlights.
        face.PaintSpots(.37f, .06f, .24f, .28f, Ink);
        face.PaintEyes(.35f, .02f, .1f, Milk);
        face.PaintSpot(0, .4f, .14f, .1f, Ink);
    }

    public static void Frog(SKCanvas canvas, SKPoint centre, float radius)
    {
        var skin = new SKColor(0x52, 0xC8, 0x3E);
        var face = new Face(canvas, centre, radius);
        // The eyes are where other animals have ears.
        face.PaintEars(.44f, -.62f, .32f, skin, Milk);
        // At the eyes, the head begins at about -.76 and covers most of the bumps. The whites are
        // therefore painted again over it, then the pupils.
        face.PaintHead(skin);
        face.PaintSpot(0, .5f, .62f, .3f, skin.Toward(Milk, .62f));
        face.PaintSpots(.44f, -.54f, .25f, .25f, Milk);
        face.PaintSpots(.42f, -.5f, .15f, .17f, Ink);
        face.PaintSmile(.5f, .12f);
    }

    public static void Pig(SKCanvas canvas, SKPoint centre, float radius)
    {
        var skin = new SKColor(0xFF, 0x9A, 0xB8);
        var face = new Face(canvas, centre, radius);
        face.PaintEars(.58f, -.62f, .28f, skin.Shaded(.3f), skin.Shaded(.6f));
        // Hides the lower part of the ears, so it has to follow them.
        face.PaintHead(skin);
        face.PaintEyes(.42f, -.08f, .14f);
        // The snout with its nostrils.
        face.PaintSpot(0, .32f, .38f, .27f, new(0xE8, 0x5A, 0x88));
        face.PaintSpots(.14f, .32f, .07f, .11f, Ink);
    }

    public static void Penguin(SKCanvas canvas, SKPoint centre, float radius)
    {
        var face = new Face(canvas, centre, radius);
        face.PaintHead(new(0x3A, 0x58, 0xB4));
        // The two ovals overlap by .22 in the middle and merge with the one below into a single
        // pale face with two arches above the eyes.
        face.PaintSpots(.27f, .04f, .38f, .42f, Milk);
        face.PaintSpot(0, .38f, .56f, .4f, Milk);
        face.PaintEyes(.32f, .02f, .15f);
        var beak = new SKColor(0xFF, 0x9C, 0x1E);
        face.PaintPolygon(
            beak, rounding: .1f,
            centre + new SKPoint(-radius * .22f, radius * .2f), centre + new SKPoint(radius * .22f, radius * .2f), centre + new SKPoint(0, radius * .52f));
    }

    public static void Chick(SKCanvas canvas, SKPoint centre, float radius)
    {
        var down = new SKColor(0xFF, 0xD2, 0x3A);
        var face = new Face(canvas, centre, radius);
        // Three feathers on top.
        foreach (var x in (ReadOnlySpan<float>)[-.16f, .0f, .16f]) face.PaintSpot(x, -.9f + Math.Abs(x) * .6f, .1f, .18f, down.Shaded(.2f));
        // The middle feather spans -1.08 to -.72 and the head begins at -.86, so .22 of it stays
        // visible. The outer two start about .1 lower, following the curve of the head.
        face.PaintHead(down);
        face.PaintSpots(.58f, .28f, .16f, .12f, new(0xFF, 0x8E, 0x5A));
        face.PaintEyes(.36f, -.02f, .15f);
        face.PaintSpot(0, .24f, .2f, .14f, new(0xF2, 0x6A, 0x1E));
    }

    /// <summary>Paints the parts of a face. Their positions and sizes are fractions of its radius, and y points down.</summary>
    private readonly record struct Face(SKCanvas Canvas, SKPoint Centre, float Radius)
    {
        /// <summary>Paints the head, leaving room for the ears above it.</summary>
        public void PaintHead(SKColor colour)
        {
            // The gradient's centre is up and to the left, which makes the head look round and lit
            // from there. The oval spans -.86 to .98 vertically, so it stays within the radius.
            var light = Centre + new SKPoint(-Radius * .25f, -Radius * .3f);
            using var fur = Painters.Round(light, Radius * 1.5f, colour.Toward(SKColors.White, .38f), colour, colour.Shaded(.55f));
            using var paint = Painters.Brush(fur);
            Canvas.DrawOval(Centre.X, Centre.Y + Radius * .06f, Radius * .97f, Radius * .92f, paint);
        }

        public void PaintEars(float x, float y, float size, SKColor colour, SKColor inner)
        {
            // Call this before PaintHead, or the ears lie on top of the face.
            PaintSpots(x, y, size, size, colour);
            PaintSpots(x, y, size * .55f, size * .55f, inner);
        }

        /// <summary>Paints two eyes. They have highlights unless they are light themselves.</summary>
        /// <param name="colour">Dark if null.</param>
        public void PaintEyes(float x, float y, float size, SKColor? colour = null)
        {
            // Eyes are 15% taller than they are wide.
            PaintSpots(x, y, size, size * 1.15f, colour ?? Ink);
            // PaintSpots would mirror the highlights, so they are placed one by one. For x = .36
            // and size = .15 they lie at -.405 and .315.
            if (colour != null) return;
            // Both highlights are on the left, because the light comes from there.
            foreach (var side in (ReadOnlySpan<int>)[-1, 1]) PaintSpot(side * x - size * .3f, y - size * .4f, size * .36f, size * .36f, SKColors.White);
        }

        public void PaintSmile(float width, float y)
        {
            using var paint = new SKPaint
            {
                IsAntialias = true, Style = SKPaintStyle.Stroke, StrokeCap = SKStrokeCap.Round, StrokeWidth = Radius * .1f, Color = Ink,
            };
            using var builder = new SKPathBuilder();
            builder.MoveTo(Centre.X - Radius * width, Centre.Y + Radius * y);
            // The curve passes halfway to its control point, so the mouth sinks by .25 of the
            // radius and not by .5.
            builder.QuadTo(Centre.X, Centre.Y + Radius * (y + .5f), Centre.X + Radius * width, Centre.Y + Radius * y);
            using var mouth = builder.Detach();
            Canvas.DrawPath(mouth, paint);
        }

        /// <param name="corners">In the coordinates of the canvas.</param>
        public void PaintPolygon(SKColor colour, float rounding, params SKPoint[] corners)
        {
            using var shape = Shapes.Polygon(corners);
            // Rounding is a fraction of the radius, unlike the corners, so callers have to scale
            // only the latter themselves.
            using var roundCorners = SKPathEffect.CreateCorner(Radius * rounding);
            using var paint = new SKPaint { IsAntialias = true, Color = colour, PathEffect = roundCorners };
            Canvas.DrawPath(shape, paint);
        }

        /// <summary>Paints the same spot on both sides.</summary>
        public void PaintSpots(float x, float y, float width, float height, SKColor colour)
        {
            PaintSpot(-x, y, width, height, colour);
            PaintSpot(x, y, width, height, colour);
        }

        /// <summary>
        /// Width and height are measured from the middle of the oval to its edge: a width of .38
        /// paints a spot that is .76 of the radius across.
        /// </summary>
        public void PaintSpot(float x, float y, float width, float height, SKColor colour)
        {
            using var paint = Painters.Brush(colour);
            Canvas.DrawOval(Centre.X + x * Radius, Centre.Y + y * Radius, width * Radius, height * Radius, paint);
        }
    }
}
