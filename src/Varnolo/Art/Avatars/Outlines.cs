using SkiaSharp;

namespace Varnolo.Art.Avatars;

/// <summary>
/// The basic outlines that avatars are drawn with. The middle of the face is the origin, half a frame is 1, and y points down.
/// </summary>
static class Outlines
{
    public static SKPath Oval(double x, double y, double radiusX, double radiusY) =>
        Build(builder => builder.AddOval(new((float)(x - radiusX), (float)(y - radiusY), (float)(x + radiusX), (float)(y + radiusY))));

    public static SKPath Dot(double x, double y, double radius) => Oval(x, y, radius, radius);

    public static SKPath Box(double x, double y, double width, double height, double corner, double? cornerBelow = null) =>
        Shapes.Rounded(SKRect.Create((float)x, (float)y, (float)width, (float)height), (float)corner, (float)(cornerBelow ?? corner));

    /// <summary>The upper half of an oval.</summary>
    public static SKPath Dome(double x, double bottom, double radiusX, double height) => Build(builder =>
    {
        builder.AddArc(new((float)(x - radiusX), (float)(bottom - height), (float)(x + radiusX), (float)(bottom + height)), 180, 180);
        builder.Close();
    });

    /// <summary>Parses path data such as "M0 0L1 1".</summary>
    public static SKPath Path(string data) => SKPath.ParseSvgPathData(data) ?? throw new FormatException($"'{data}' is not a path");

    public static SKPath Star(double x, double y, double radius, double waist = .5) => Painters.Star(
        new((float)x, (float)y), (float)radius, points: 5, (float)waist);

    public static SKPath Heart(double x, double y, double radius) => Painters.Heart(new((float)x, (float)y), (float)radius);

    /// <summary>Returns the outline together with its mirror image on the other side of the face.</summary>
    public static SKPath Pair(SKPath right) => All(right, Flip(right));

    public static SKPath Flip(SKPath path) => Change(path, SKMatrix.CreateScale(-1, 1));

    public static SKPath Turn(SKPath path, double degrees, double x = 0, double y = 0) =>
        Change(path, SKMatrix.CreateRotationDegrees((float)degrees, (float)x, (float)y));

    public static SKPath Shift(SKPath path, double x, double y) => Change(path, SKMatrix.CreateTranslation((float)x, (float)y));

    public static SKPath All(params IEnumerable<SKPath> paths) => paths.Aggregate(static (all, next) => all.Op(next, SKPathOp.Union));

    public static SKPath Within(SKPath outline, SKPath path) => path.Op(outline, SKPathOp.Intersect);

    public static SKPath Without(SKPath path, SKPath hole) => path.Op(hole, SKPathOp.Difference);

    /// <summary>Places shapes along a line, for example curls or beads.</summary>
    /// <param name="createAt">Creates the shape at a position from 0 to 1.</param>
    public static SKPath Row(int count, Func<double, SKPath> createAt) =>
        All(Enumerable.Range(0, count).Select(i => createAt(count == 1 ? .5 : i / (count - 1.0))));

    /// <summary>Returns the six petals of a flower.</summary>
    /// <param name="distance">The distance of the petals from the middle.</param>
    public static SKPath Petals(double x, double y, double distance, double size)
    {
        // The last petal is a sixth of a turn before the first.
        const double lastAngle = 5.236;
        return Row(6, at => Dot(x + distance * Math.Cos(at * lastAngle), y + distance * Math.Sin(at * lastAngle), size));
    }

    private static SKPath Change(SKPath path, SKMatrix matrix)
    {
        var result = new SKPath();
        path.Transform(matrix, result);
        return result;
    }

    private static SKPath Build(Action<SKPathBuilder> draw)
    {
        using var builder = new SKPathBuilder();
        draw(builder);
        return builder.Detach();
    }
}
