using SkiaSharp;

namespace Varnolo.Art;

/// <summary>Divides an area into irregular pieces, like dried mud or a broken cup.</summary>
internal static class Plates
{
    /// <summary>Returns the Voronoi cells of random points: each piece is the area that's closest to its point.</summary>
    /// <param name="size">The approximate width of a piece.</param>
    public static IEnumerable<SKPoint[]> Split(SKRect area, float size, int seed)
    {
        var random = new System.Random(seed);
        var points = new List<SKPoint>();
        var row = 0;
        for (var y = area.Top - size; y < area.Bottom + size * 2; y += size * .9f)
        {
            // Shift every other row, like bricks.
            for (var x = area.Left - size + row % 2 * size / 2; x < area.Right + size * 2; x += size) points.Add(new(x + GetOffset(), y + GetOffset()));
            row++;
        }

        foreach (var point in points)
        {
            // Start with a large square, and cut off everything that's closer to a neighbour.
            var reach = size * 2;
            List<SKPoint> piece =
            [
                new(point.X - reach, point.Y - reach), new(point.X + reach, point.Y - reach),
                new(point.X + reach, point.Y + reach), new(point.X - reach, point.Y + reach),
            ];
            foreach (var neighbour in points)
                if (neighbour != point && SKPoint.Distance(neighbour, point) < size * 4) piece = Cut(piece, point, neighbour);
            yield return [.. piece];
        }

        float GetOffset() => (random.NextSingle() - .5f) * size * .8f;
    }

    /// <summary>Returns the outline of a piece, shrunk to leave a gap to its neighbours.</summary>
    public static SKPath Shape(SKPoint[] piece, float gap)
    {
        var middle = new SKPoint(piece.Average(static point => point.X), piece.Average(static point => point.Y));
        return Shapes.Polygon([.. piece.Select(MoveInwards)]);

        SKPoint MoveInwards(SKPoint corner) => corner + Scaled(middle - corner, gap / Math.Max(gap, SKPoint.Distance(middle, corner)));
    }

    private static SKPoint Scaled(SKPoint vector, float factor) => new(vector.X * factor, vector.Y * factor);

    /// <summary>Returns the part of a piece that's closer to one point than to the other.</summary>
    private static List<SKPoint> Cut(List<SKPoint> piece, SKPoint near, SKPoint far)
    {
        var corners = new List<SKPoint>();
        for (var i = 0; i < piece.Count; i++)
        {
            var from = piece[i];
            var to = piece[(i + 1) % piece.Count];
            var fromLead = GetLead(from);
            var toLead = GetLead(to);
            if (fromLead >= 0) corners.Add(from);
            // If the edge crosses the border between the two points, cut it there.
            var crossesBorder = fromLead >= 0 != toLead >= 0;
            if (crossesBorder) corners.Add(from + Scaled(to - from, fromLead / (fromLead - toLead)));
        }
        return corners;

        // Positive if the point is closer to near than to far.
        float GetLead(SKPoint point) => LengthSquared(far - point) - LengthSquared(near - point);
    }

    private static float LengthSquared(SKPoint vector) => vector.X * vector.X + vector.Y * vector.Y;
}
