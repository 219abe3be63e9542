using System.Numerics;
using Stagix;

namespace Varnolo.Ui.Toolkit.Utilities;

/// <summary>
/// A path through the nodes below it, either straight or curved. Curves leave each node in the direction that it faces. A node's scale is the length of the
/// curve's handles, so larger nodes make wider curves. A <see cref="Line"/> on the same node draws the path.
/// </summary>
internal sealed class Path : Stagelet
{
    /// <summary>A curve from one point to the next.</summary>
    public readonly record struct PathSegment(Vector2 Start, Vector2 Handle1, Vector2 Handle2, Vector2 End)
    {
        public Vector2 At(float t)
        {
            var rest = 1 - t;
            return rest * rest * rest * Start + 3 * rest * rest * t * Handle1 + 3 * rest * t * t * Handle2 + t * t * t * End;
        }
    }

    private const float AlmostOne = .999999f;

    /// <summary>The direction at a point is measured between two points of the path, this far before and after it.</summary>
    private const float DirectionStep = .01f;

    public bool Curve { get; set; }

    /// <summary>The number of straight segments with which the curve between two points is drawn.</summary>
    public int Resolution { get; set; } = 12;

    /// <summary>How far ahead of the last point a new one is placed, in scene units.</summary>
    public float CreateOffset { get; set; } = 20;

    /// <summary>The scale of a new point, as a fraction of its distance from the last one.</summary>
    public float CreateScale { get; set; } = .5f;

    /// <summary>The nodes that define the path.</summary>
    private Stagenode[] Points => [.. Node.SelfAndBelow().Skip(1)];

    /// <param name="alpha">From 0 at the first point to 1 at the last.</param>
    /// <returns>A world position.</returns>
    public Vector2 GetPointAt(float alpha)
    {
        var points = Points;
        if (points.Length < 2) return points.Length == 0 ? Node.WorldPosition : points[0].WorldPosition;
        var position = Math.Clamp(alpha, 0, AlmostOne) * (points.Length - 1);
        var index = (int)position;
        return PointOn(SegmentAt(points, index), position - index);
    }

    /// <summary>Returns the direction of the path, in degrees.</summary>
    public float GetRotationAt(float alpha)
    {
        var center = Math.Clamp(alpha, DirectionStep, 1 - DirectionStep);
        var direction = GetPointAt(center + DirectionStep) - GetPointAt(center - DirectionStep);
        return MathF.Atan2(direction.Y, direction.X) * 180 / MathF.PI;
    }

    /// <summary>Returns the length of the path as it is drawn.</summary>
    public float CalculateLength()
    {
        var line = GetLine();
        var length = 0f;
        for (var i = 1; i < line.Count; i++) length += Vector2.Distance(line[i - 1], line[i]);
        return length;
    }

    /// <summary>Returns where <see cref="AddPoint"/> puts a new point: ahead of the last one or, without any points, at the path's own node.</summary>
    public Vector2 GetNextPosition()
    {
        var last = Points.LastOrDefault();
        return last == null ? Node.WorldPosition : last.WorldPosition + Forward(last) * CreateOffset;
    }

    public float GetNextRotation()
    {
        var last = Points.LastOrDefault() ?? Node;
        return last.WorldRotation;
    }

    public Vector2 GetNextScale()
    {
        if (Points.Length == 0) return Vector2.One;
        var distance = MathF.Abs(CreateOffset);
        return new Vector2(distance * CreateScale);
    }

    public Stagenode AddPoint()
    {
        var position = GetNextPosition();
        var rotation = GetNextRotation();
        var scale = GetNextScale();
        var point = new Stagenode($"Point {Points.Length + 1}");
        Node.Add(point);
        point.WorldPosition = position;
        point.WorldRotation = rotation;
        point.Scale = scale;
        return point;
    }

    public Stagenode AddPointAt(int index)
    {
        var point = AddPoint();
        point.SiblingIndex = index;
        return point;
    }

    /// <summary>Scales each point to a third of the distance to the next one, which makes a smooth curve, and the last point like the one before it.</summary>
    public void SmoothScale()
    {
        var points = Points;
        if (points.Length < 2) return;
        for (var i = 0; i < points.Length - 1; i++)
        {
            var distance = Vector2.Distance(points[i].WorldPosition, points[i + 1].WorldPosition);
            points[i].Scale = new Vector2(distance / 3);
        }
        points[^1].Scale = points[^2].Scale;
    }

    protected override void Update()
    {
        if (Node.Get<Line>() is { } line) line.SetPoints([.. GetLine().Select(Node.ToLocal)]);
    }

    private static Vector2 Forward(Stagenode point)
    {
        var (sin, cos) = MathF.SinCos(point.WorldRotation * MathF.PI / 180);
        return new(cos, sin);
    }

    private static PathSegment SegmentAt(Stagenode[] points, int index)
    {
        var from = points[index];
        var to = points[index + 1];
        var startHandle = from.WorldPosition + Forward(from) * from.Scale.X;
        var endHandle = to.WorldPosition - Forward(to) * to.Scale.X;
        return new PathSegment(from.WorldPosition, startHandle, endHandle, to.WorldPosition);
    }

    private Vector2 PointOn(in PathSegment segment, float t) => Curve ? segment.At(t) : Vector2.Lerp(segment.Start, segment.End, t);

    /// <summary>Returns the corners of the line that is drawn. Curves consist of many short pieces.</summary>
    private List<Vector2> GetLine()
    {
        var points = Points;
        var line = new List<Vector2>();
        for (var i = 0; i < points.Length; i++)
        {
            if (!Curve || i == points.Length - 1)
            {
                line.Add(points[i].WorldPosition);
                continue;
            }
            var segment = SegmentAt(points, i);
            for (var step = 0; step < Resolution; step++) line.Add(segment.At((float)step / Resolution));
        }
        return line;
    }
}
