using System.Numerics;
using SkiaSharp;

namespace Stagix;

/// <summary>Draws something that is no image. The colour is the tint with all inherited transparency.</summary>
public delegate void Painting(SKCanvas canvas, Color color);

/// <summary>One thing to draw: an image, or a painting with the version of what it shows.</summary>
internal struct DrawOp
{
    /// <summary>So far a thing moves in a frame when half a pixel more or less cannot be seen.</summary>
    private const float FastPixels = 2;

    public SKImage? Image;
    public Painting? Painting;
    public int Version;
    public int Clip;
    public int Layer;
    public SKBlendMode Blend;
    public Color Tint;
    public SKRect Source;
    public SKRect Target;
    public Matrix3x2 Place;

    /// <summary>
    /// Whether the image may lie on whole pixels, where it is sharp and costs a tenth: it rests, it glides with a layer
    /// that does, it takes another's place, or it is too fast for anybody to see the difference.
    /// </summary>
    public bool IsOnPixels;

    /// <summary>Whether this is the same thing some pixels further on.</summary>
    public readonly bool Races(in DrawOp last) =>
        ReferenceEquals(Image, last.Image) && Vector2.DistanceSquared(Place.Translation, last.Place.Translation) >= FastPixels * FastPixels
        && Place.M11 == last.Place.M11 && Place.M22 == last.Place.M22;

    /// <summary>Whether this is another image of something that stays where it is, such as the next number of a clock.</summary>
    public readonly bool Replaces(in DrawOp last) => Image != null && last.Image != null && !ReferenceEquals(Image, last.Image) && Place == last.Place;

    /// <summary>Only such an image ever lies on whole pixels.</summary>
    public readonly bool IsUprightImage => Image != null && Place.M12 == 0 && Place.M21 == 0;

    /// <summary>Whether nobody knows how far it reaches.</summary>
    public readonly bool IsBoundless => Image == null && Target.IsEmpty;

    /// <summary>Where it lies, in pixels of the picture.</summary>
    public readonly SKRect Bounds
    {
        get
        {
            if (Place.M12 == 0 && Place.M21 == 0)
            {
                var left = Target.Left * Place.M11 + Place.M31;
                var right = Target.Right * Place.M11 + Place.M31;
                var top = Target.Top * Place.M22 + Place.M32;
                var foot = Target.Bottom * Place.M22 + Place.M32;
                return new(Math.Min(left, right), Math.Min(top, foot), Math.Max(left, right), Math.Max(top, foot));
            }
            var a = Vector2.Transform(new(Target.Left, Target.Top), Place);
            var b = Vector2.Transform(new(Target.Right, Target.Top), Place);
            var c = Vector2.Transform(new(Target.Left, Target.Bottom), Place);
            var d = Vector2.Transform(new(Target.Right, Target.Bottom), Place);
            var low = Vector2.Min(Vector2.Min(a, b), Vector2.Min(c, d));
            var high = Vector2.Max(Vector2.Max(a, b), Vector2.Max(c, d));
            return new(low.X, low.Y, high.X, high.Y);
        }
    }

    /// <summary>Whether nothing below it can be seen anywhere in a picture of this size.</summary>
    public readonly bool Hides(int width, int height) =>
        Tint.A >= 1 && Clip < 0 && Blend == SKBlendMode.SrcOver && IsUprightImage
        // A pixel is coloured by what lies over its middle.
        && Bounds is { Left: < .5f, Top: < .5f } bounds && bounds.Right > width - .5f && bounds.Bottom > height - .5f
        && Image!.AlphaType == SKAlphaType.Opaque;

    public readonly bool Shows(in DrawOp other) =>
        ReferenceEquals(Image, other.Image) && Place == other.Place && Tint == other.Tint && Clip == other.Clip
        && Layer == other.Layer && Blend == other.Blend && Version == other.Version
        && ReferenceEquals(Painting, other.Painting) && Source == other.Source && Target == other.Target;
}

/// <summary>A shape outside of which nothing shows, inside another such shape or none (−1).</summary>
internal readonly record struct ClipShape(int Outer, SKRoundRect Shape, Matrix3x2 Place);
