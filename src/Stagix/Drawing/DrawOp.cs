using System.Numerics;
using SkiaSharp;

namespace Stagix;

/// <summary>Draws something that is no image. The colour is the tint with all inherited transparency.</summary>
public delegate void Painting(SKCanvas canvas, Color color);

/// <summary>One thing to draw: an image, or a painting with the version of what it shows.</summary>
internal struct DrawOp
{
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

    /// <summary>True when it was there in the last picture too, so that it may rest on whole pixels.</summary>
    public bool IsStill;

    public readonly bool Shows(in DrawOp other) =>
        ReferenceEquals(Image, other.Image) && Place == other.Place && Tint == other.Tint && Clip == other.Clip
        && Layer == other.Layer && Blend == other.Blend && Version == other.Version
        && ReferenceEquals(Painting, other.Painting) && Source == other.Source && Target == other.Target;
}

/// <summary>A shape outside of which nothing shows, inside another such shape or none (−1).</summary>
internal readonly record struct ClipShape(int Outer, SKRoundRect Shape, Matrix3x2 Place);
