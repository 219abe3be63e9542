using System.Numerics;
using SkiaSharp;
using Stagix;
using Varnolo.Art;

namespace Varnolo.LegacyBoard.Scene;

/// <summary>A wave that runs outwards from a point and distorts everything drawn below it, like water.</summary>
internal sealed class Distortion : Graphic
{
    /// <summary>The radius to which the wave grows. Above about 340, software rendering becomes too slow.</summary>
    private const float MaxRadius = 280;

    private const float WaveSeconds = .7f;

    /// <summary>The width of the wave relative to its radius, and the strength of the distortion relative to the width.</summary>
    private const float RelativeBreadth = .5f, RelativeDepth = .24f;

    /// <summary>The wave is drawn as a mesh of concentric rings of vertices.</summary>
    private const int Rings = 6, Corners = 32;

    private static readonly ushort[] Triangles = [.. BuildTriangles()];

    private readonly Painting _bend;
    private readonly SKPoint[] _cornerPositions = new SKPoint[Rings * Corners], _sourcePositions = new SKPoint[Rings * Corners];
    private float _time = WaveSeconds;

    public Distortion() => _bend = Bend;

    private float Radius => MaxRadius * Curve.EaseOut.Evaluate(_time / WaveSeconds);

    private SKRect Area => new(-Radius, -Radius, Radius, Radius);

    /// <param name="position">In scene units.</param>
    public void Play(Vector2 position)
    {
        Node.AnchoredPosition = position * Canvas.PixelsPerUnit;
        _time = 0;
    }

    protected override void Update() => _time = Math.Min(WaveSeconds, _time + Stage.Clock.Delta);

    protected override void OnDisable() => _time = WaveSeconds;

    // Using the frame number as the version repaints everything below every frame. Otherwise, the distorted picture would be distorted again.
    protected override void Draw(DrawList list)
    {
        if (_time < WaveSeconds) list.PaintOver(_bend, (int)Stage.Clock.Frame, Color, Area);
    }

    private void Bend(SKCanvas canvas, Color color)
    {
        var toScreen = canvas.TotalMatrix;
        var visibleArea = SKRectI.Intersect(SKRectI.Ceiling(toScreen.MapRect(Area), outwards: true), canvas.DeviceClipBounds);
        if (visibleArea.IsEmpty || canvas.Surface is not { } surface) return;
        FindSources(strength: color.A);
        using var picture = surface.Snapshot(visibleArea);
        using var shader = picture.ToShader(
            SKShaderTileMode.Clamp, SKShaderTileMode.Clamp, new SKSamplingOptions(SKFilterMode.Linear),
            toScreen.Invert().PreConcat(SKMatrix.CreateTranslation(visibleArea.Left, visibleArea.Top)));
        using var paint = new SKPaint { Shader = shader };
        canvas.DrawVertices(SKVertexMode.Triangles, _cornerPositions, _sourcePositions, null, Triangles, paint);
    }

    /// <summary>Connects the vertices of neighbouring rings: two triangles for each corner, as indices of their vertices.</summary>
    private static IEnumerable<ushort> BuildTriangles()
    {
        for (var ring = 0; ring < Rings - 1; ring++)
            for (var corner = 0; corner < Corners; corner++)
            {
                var inner = (ushort)(ring * Corners + corner);
                var nextInner = (ushort)(ring * Corners + (corner + 1) % Corners);
                var outer = (ushort)(inner + Corners);
                var nextOuter = (ushort)(nextInner + Corners);
                foreach (var vertex in (ushort[])[inner, nextInner, outer, nextInner, nextOuter, outer]) yield return vertex;
            }
    }

    /// <summary>Calculates which point of the picture appears at each vertex of the wave's mesh.</summary>
    private void FindSources(float strength)
    {
        var breadth = Radius * RelativeBreadth;
        var depth = breadth * RelativeDepth * strength * (1 - _time / WaveSeconds);
        for (var i = 0; i < _cornerPositions.Length; i++)
        {
            // 0 at the wave's inner edge, and 1 at the outer one.
            var ringFraction = i / Corners / (Rings - 1f);
            var radius = Radius - breadth * (1 - ringFraction);
            var (sin, cos) = MathF.SinCos(i % Corners * MathF.Tau / Corners);
            var sourceRadius = radius - depth * MathF.Sin(ringFraction * MathF.PI);
            _cornerPositions[i] = new(cos * radius, sin * radius);
            _sourcePositions[i] = new(cos * sourceRadius, sin * sourceRadius);
        }
    }
}
