using SkiaSharp;

namespace Varnolo.Art;

/// <summary>Divides an area into irregular pieces, like dried mud or a broken cup.</summary>
internal static class Plates
{
    /// <summary>Places random points. Each piece contains everything that's closest to its own point.</summary>
    /// <param name="size">The approximate width of a piece.</param>
    public static IEnumerable<SKPoint[]> Split(SKRect area, float size, int seed)
    {
        var random = new System.Random(seed);
        var points = new List<SKPoint>();
        for (var (y, row) = (area.Top - size, 0); y < area.Bottom + size * 2; y += size * .9f, row++)
            for (var x = area.Left - size + row % 2 * size / 2; x < area.Right + size * 2; x += size)
                points.Add(new(x + (random.NextSingle() - .5f) * size * .8f, y + (random.NextSingle() - .5f) * size * .8f));

        foreach (var point in points)
        {
            List<SKPoint> piece = [new(point.X - size * 2, point.Y - size * 2), new(point.X + size * 2, point.Y - size * 2), new(point.X + size * 2, point.Y + size * 2), new(point.X - size * 2, point.Y + size * 2)];
            foreach (var other in points)
                if (other != point && SKPoint.Distance(other, point) < size * 4) piece = Cut(piece, point, other);
            yield return [.. piece];
        }
    }

    /// <summary>Returns the outline of a piece, shrunk to leave a gap to its neighbours.</summary>
    public static SKPath Shape(SKPoint[] piece, float gap)
    {
        var middle = new SKPoint(piece.Average(static point => point.X), piece.Average(static point => point.Y));
        using var builder = new SKPathBuilder();
        builder.AddPoly([.. piece.Select(point => point + Scaled(middle - point, gap / Math.Max(gap, SKPoint.Distance(middle, point))))], true);
        return builder.Detach();
    }

    private static SKPoint Scaled(SKPoint way, float share) => new(way.X * share, way.Y * share);

    /// <summary>Keeps the part that's closer to one point than to the other.</summary>
    private static List<SKPoint> Cut(List<SKPoint> piece, SKPoint near, SKPoint far)
    {
        var kept = new List<SKPoint>();
        for (var i = 0; i < piece.Count; i++)
        {
            var from = piece[i];
            var to = piece[(i + 1) % piece.Count];
            var here = Lead(from);
            var there = Lead(to);
            if (here >= 0) kept.Add(from);
            if (here >= 0 != there >= 0) kept.Add(from + Scaled(to - from, here / (here - there)));
        }
        return kept;

        float Lead(SKPoint at) => Square(far - at) - Square(near - at);
    }

    private static float Square(SKPoint way) => way.X * way.X + way.Y * way.Y;
}
