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
    private readonly SKPoint[] _vertexPositions = new SKPoint[Rings * Corners], _sourcePositions = new SKPoint[Rings * Corners];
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
        var waveToScreen = canvas.TotalMatrix;
        var areaOnScreen = SKRectI.Ceiling(waveToScreen.MapRect(Area), outwards: true);
        var visibleArea = SKRectI.Intersect(areaOnScreen, canvas.DeviceClipBounds);
        if (visibleArea.IsEmpty || canvas.Surface is not { } surface) return;
        PlaceVertices(strength: color.A);
        using var picture = surface.Snapshot(visibleArea);
        var pictureToScreen = SKMatrix.CreateTranslation(visibleArea.Left, visibleArea.Top);
        var pictureToWave = waveToScreen.Invert().PreConcat(pictureToScreen);
        using var shader = picture.ToShader(SKShaderTileMode.Clamp, SKShaderTileMode.Clamp, new SKSamplingOptions(SKFilterMode.Linear), pictureToWave);
        using var paint = new SKPaint { Shader = shader };
        canvas.DrawVertices(SKVertexMode.Triangles, _vertexPositions, _sourcePositions, null, Triangles, paint);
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

    /// <summary>Places the vertices of the wave's mesh, and determines which point of the picture appears at each of them.</summary>
    private void PlaceVertices(float strength)
    {
        var breadth = Radius * RelativeBreadth;
        var depth = breadth * RelativeDepth * strength * (1 - _time / WaveSeconds);
        for (var ring = 0; ring < Rings; ring++)
        {
            // 0 at the wave's inner edge, and 1 at the outer one.
            var ringFraction = ring / (Rings - 1f);
            var radius = Radius - breadth * (1 - ringFraction);
            // The picture is displaced most in the middle of the wave, and not at all at its edges.
            var sourceRadius = radius - depth * MathF.Sin(ringFraction * MathF.PI);
            for (var corner = 0; corner < Corners; corner++)
            {
                var (sin, cos) = MathF.SinCos(corner * MathF.Tau / Corners);
                var vertex = ring * Corners + corner;
                _vertexPositions[vertex] = new(cos * radius, sin * radius);
                _sourcePositions[vertex] = new(cos * sourceRadius, sin * sourceRadius);
            }
        }
    }
}
