using System.Numerics;
using SkiaSharp;

namespace Varnolo.Art.Avatars;

/// <summary>A part of the drawing of a piece.</summary>
abstract record Part
{
    /// <summary>A flat shape, or a line where it has a width.</summary>
    public static Part Of(Ink ink, SKPath path, double line = 0) => new Flat(ink, path, (float)line);

    /// <summary>Several that are one thing.</summary>
    public static Part Both(params Part[] parts) => new Grouped(parts);

    /// <summary>Shows only while nothing further in front fills the region.</summary>
    public static Part In(string region, params Part[] parts) => new Regional(region, parts);

    /// <summary>Hangs behind the shoulders.</summary>
    public static Part Behind(params Part[] parts) => new Handed(parts);

    /// <summary>Moves by itself about a place.</summary>
    public static Part Joint(string name, double x, double y, params Part[] parts) => new Jointed(name, new((float)x, (float)y), parts);
}

sealed record Flat(Ink Ink, SKPath Path, float Line) : Part;
sealed record Grouped(Part[] Parts) : Part;
sealed record Regional(string Region, Part[] Parts) : Part;
sealed record Handed(Part[] Parts) : Part;
sealed record Jointed(string Name, Vector2 Place, Part[] Parts) : Part;

/// <summary>Drawn in the band of another space than the piece's own.</summary>
sealed record Banded(string Space, params Part[] Parts) : Part;

/// <summary>Where others put what hangs behind the shoulders.</summary>
sealed record Slot(string Name) : Part;

/// <summary>A colour that comes into the face with anger.</summary>
sealed record Flushed(Ink Ink, SKPath Path) : Part;

sealed record Lips(MouthStyle Style) : Part;

/// <param name="Width">Compared with the usual mouth.</param>
sealed record MouthStyle(float Width, Ink Ink)
{
    public float Line { get; init; } = .05f;
    public bool HasGap { get; init; }
    public bool HasDimples { get; init; }
}

/// <summary>The regions for which pieces compete.</summary>
static class Regions
{
    /// <summary>Above the line of a brim.</summary>
    public const string Crown = "Crown";

    /// <summary>Hair at the temples and down the neck, which only a scarf covers.</summary>
    public const string Sides = "Sides", Length = "Length";
    public const string Ears = "Ears";
}

/// <summary>How a piece is drawn.</summary>
/// <param name="Id">By which wares and tables know it.</param>
sealed record PieceDrawing(string Id, string Space, params Part[] Parts)
{
    /// <summary>The target that it follows when somebody moves.</summary>
    public string Follows { get; init; } = "Head";

    /// <summary>Drawn in the band of another space.</summary>
    public string Band { get; init; } = "";

    /// <summary>Whether light falls on it as on a body.</summary>
    public bool IsLit { get; init; } = true;
}
