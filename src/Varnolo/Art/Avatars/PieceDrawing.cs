using System.Numerics;
using SkiaSharp;

namespace Varnolo.Art.Avatars;

/// <summary>One part of a piece's drawing.</summary>
abstract record Part
{
    /// <summary>A flat shape, or an outline if it has a line width.</summary>
    public static Part Draw(Ink ink, SKPath path, double line = 0) => new Flat(ink, path, (float)line);

    /// <summary>Combines several parts into one.</summary>
    public static Part Both(params Part[] parts) => new Grouped(parts);

    /// <summary>Parts that are only visible while no piece further in front occupies the region.</summary>
    public static Part In(string region, params Part[] parts) => new Regional(region, parts);

    /// <summary>Occupies a region without drawing anything, which hides the parts of other pieces there.</summary>
    public static Part Hide(string region) => new Regional(region, []);

    /// <summary>Parts that hang behind the shoulders.</summary>
    public static Part Behind(params Part[] parts) => new BehindShoulders(parts);

    /// <summary>Parts that move together around a point.</summary>
    public static Part Joint(string name, double x, double y, params Part[] parts) => new Jointed(name, new((float)x, (float)y), parts);
}

sealed record Flat(Ink Ink, SKPath Path, float Line) : Part;
sealed record Grouped(Part[] Parts) : Part;
sealed record Regional(string Region, Part[] Parts) : Part;
sealed record BehindShoulders(Part[] Parts) : Part;
sealed record Jointed(string Name, Vector2 Place, Part[] Parts) : Part;

/// <summary>Parts that are drawn in another space's layer.</summary>
sealed record InOtherLayer(string Space, params Part[] Parts) : Part;

/// <summary>The place for the <see cref="BehindShoulders"/> parts of other pieces.</summary>
sealed record HolderBehindShoulders : Part;

/// <summary>A colour that fades in when the face flushes with anger.</summary>
sealed record Flushed(Ink Ink, SKPath Path) : Part;

sealed record Lips(MouthStyle Style) : Part;

/// <param name="Width">The width relative to the default mouth.</param>
sealed record MouthStyle(float Width, Ink Ink)
{
    public float Line { get; init; } = .05f;
    public bool HasGap { get; init; }
    public bool HasDimples { get; init; }
}

/// <summary>The regions that several pieces can claim. Only the one in front shows its parts there.</summary>
static class Regions
{
    /// <summary>The top of the head, above the brim of a hat.</summary>
    public const string Crown = "Crown";

    /// <summary>Hair at the temples and down the neck. Only a scarf covers it.</summary>
    public const string Sides = "Sides", Length = "Length";
    public const string Ears = "Ears";
}

/// <summary>The drawing of a piece.</summary>
/// <param name="Id">The id used by shops and tables.</param>
sealed record PieceDrawing(string Id, string Space, params Part[] Parts)
{
    /// <summary>The joint that the piece follows when the avatar moves, if any.</summary>
    public string? Follows { get; init; } = "Head";

    /// <summary>The space in whose layer the piece is drawn. Empty for its own.</summary>
    public string LayerSpace { get; init; } = "";

    /// <summary>Whether the piece is shaded like a solid object.</summary>
    public bool IsLit { get; init; } = true;
}
