using System.Numerics;
using SkiaSharp;

namespace Stagix;

/// <summary>Draws something that isn't an image. The colour is the tint, faded by all groups around the node.</summary>
public delegate void Painting(SKCanvas canvas, Color color);

/// <summary>A single drawing operation: an image, or a painting with the version of its content.</summary>
internal struct DrawOp
{
    /// <summary>The distance in pixels that counts as fast. If an image moves at least this far in a frame, an error of half a pixel can't be seen.</summary>
    private const float FastPixels = 2;

    public SKImage? Image;
    public Painting? Painting;
    public int Version;

    /// <summary>The index of the shape that clips the operation, or <see cref="ClipShape.None"/>.</summary>
    public int Clip;
    public int Layer;
    public SKBlendMode Blend;
    public Color Tint;
    public SKRect Source;
    public SKRect Target;
    public Matrix3x2 Transform;

    /// <summary>
    /// Whether the image may be aligned to whole pixels, which keeps it sharp and is ten times as fast. This is allowed if the image is at rest, moves with an
    /// aligned layer, replaces another image, or is too fast for the difference to be seen.
    /// </summary>
    public bool SnapsToPixels;

    /// <summary>Whether the same image has moved by at least <see cref="FastPixels"/> since the last frame.</summary>
    public readonly bool HasMovedFast(in DrawOp last) =>
        ReferenceEquals(Image, last.Image)
        && Vector2.DistanceSquared(Transform.Translation, last.Transform.Translation) >= FastPixels * FastPixels
        && Transform.M11 == last.Transform.M11
        && Transform.M22 == last.Transform.M22;

    /// <summary>Whether this is a new image in the same place, such as the next digit on a clock.</summary>
    public readonly bool Replaces(in DrawOp last) => Image != null && last.Image != null && !ReferenceEquals(Image, last.Image) && Transform == last.Transform;

    /// <summary>Whether this is an image that isn't rotated. Only those are aligned to whole pixels.</summary>
    public readonly bool IsUprightImage => Image != null && Transform.M12 == 0 && Transform.M21 == 0;

    /// <summary>Whether the bounds are unknown.</summary>
    public readonly bool IsBoundless => Image == null && Target.IsEmpty;

    /// <summary>The rectangle that the operation covers, in pixels of the picture.</summary>
    public readonly SKRect Bounds
    {
        get
        {
            if (Transform.M12 == 0 && Transform.M21 == 0)
            {
                var left = Target.Left * Transform.M11 + Transform.M31;
                var right = Target.Right * Transform.M11 + Transform.M31;
                var top = Target.Top * Transform.M22 + Transform.M32;
                var bottom = Target.Bottom * Transform.M22 + Transform.M32;
                return new(Math.Min(left, right), Math.Min(top, bottom), Math.Max(left, right), Math.Max(top, bottom));
            }
            // Return the rectangle around the four rotated corners.
            var a = Vector2.Transform(new(Target.Left, Target.Top), Transform);
            var b = Vector2.Transform(new(Target.Right, Target.Top), Transform);
            var c = Vector2.Transform(new(Target.Left, Target.Bottom), Transform);
            var d = Vector2.Transform(new(Target.Right, Target.Bottom), Transform);
            var low = Vector2.Min(Vector2.Min(a, b), Vector2.Min(c, d));
            var high = Vector2.Max(Vector2.Max(a, b), Vector2.Max(c, d));
            return new(low.X, low.Y, high.X, high.Y);
        }
    }

    /// <summary>Whether the image completely hides everything below it in a picture of this size.</summary>
    public readonly bool Hides(int width, int height)
    {
        if (Tint.A < 1 || Clip != ClipShape.None || Blend != SKBlendMode.SrcOver || !IsUprightImage) return false;
        // A pixel gets the colour of whatever covers its centre, so half a pixel may be missing at the edges.
        const float tolerance = .5f;
        var bounds = Bounds;
        var coversPicture = bounds.Left < tolerance && bounds.Top < tolerance && bounds.Right > width - tolerance && bounds.Bottom > height - tolerance;
        return coversPicture && Image!.AlphaType == SKAlphaType.Opaque;
    }

    /// <summary>Whether both operations draw the same, apart from aligning it to whole pixels. Compares first what differs most often.</summary>
    public readonly bool LooksLike(in DrawOp other) =>
        ReferenceEquals(Image, other.Image)
        && Transform == other.Transform
        && Tint == other.Tint
        && Clip == other.Clip
        && Layer == other.Layer
        && Blend == other.Blend
        && Version == other.Version
        && ReferenceEquals(Painting, other.Painting)
        && Source == other.Source
        && Target == other.Target;
}

/// <summary>A shape that clips what is drawn.</summary>
/// <param name="Outer">The index of the clip shape around this one, or <see cref="None"/>.</param>
internal readonly record struct ClipShape(int Outer, SKRoundRect Shape, Matrix3x2 Transform)
{
    /// <summary>The index for operations that aren't clipped.</summary>
    public const int None = -1;
}
