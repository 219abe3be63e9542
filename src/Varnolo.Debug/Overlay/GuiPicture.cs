using System.Numerics;
using System.Runtime.InteropServices;
using ImGuiNET;
using SkiaSharp;
using Stagix;

namespace Varnolo.Debug.Overlay;

/// <summary>
/// Stores ImGui's output for a frame and paints it. Nearly all of it consists of axis-aligned rectangles, plain or with a character. They are
/// painted as rectangles, which is many times faster than painting triangles.
/// </summary>
internal sealed class GuiPicture : IDisposable
{
    private const int IndicesPerTriangle = 3, IndicesPerRectangle = 2 * IndicesPerTriangle;

    private readonly record struct Part(SKRect Clip, int FirstVertex, int FirstIndex, int Count);

    private static readonly SKSamplingOptions Exact = new(SKFilterMode.Nearest);

    private readonly SKPaint _paint = new();
    private readonly List<SKPoint> _corners = [];
    private readonly List<SKColor> _colors = [];
    private ImDrawVert[] _vertices = [], _lastVertices = [];
    private ushort[] _indices = [], _lastIndices = [];
    private List<Part> _parts = [], _lastParts = [];
    private GuiFont _font = null!;

    /// <summary>Stores the frame and returns whether it differs from the previous one.</summary>
    public unsafe bool Take(ImDrawDataPtr data, GuiFont font)
    {
        (_vertices, _lastVertices) = (_lastVertices, _vertices);
        (_indices, _lastIndices) = (_lastIndices, _indices);
        (_parts, _lastParts) = (_lastParts, _parts);
        _parts.Clear();
        if (_vertices.Length != data.TotalVtxCount) _vertices = new ImDrawVert[data.TotalVtxCount];
        if (_indices.Length != data.TotalIdxCount) _indices = new ushort[data.TotalIdxCount];
        var vertex = 0;
        var index = 0;
        for (var i = 0; i < data.CmdListsCount; i++)
        {
            var list = data.CmdListsRange[i];
            new Span<ImDrawVert>((void*)list.VtxBuffer.Data, list.VtxBuffer.Size).CopyTo(_vertices.AsSpan(vertex));
            new Span<ushort>((void*)list.IdxBuffer.Data, list.IdxBuffer.Size).CopyTo(_indices.AsSpan(index));
            for (var j = 0; j < list.CmdBuffer.Size; j++)
            {
                var part = list.CmdBuffer[j];
                var edges = part.ClipRect * font.Scale;
                var clip = new SKRect(edges.X, edges.Y, edges.Z, edges.W);
                _parts.Add(new Part(clip, vertex + (int)part.VtxOffset, index + (int)part.IdxOffset, (int)part.ElemCount));
            }
            vertex += list.VtxBuffer.Size;
            index += list.IdxBuffer.Size;
        }
        var isSame = _font == font && _parts.SequenceEqual(_lastParts) && _indices.AsSpan().SequenceEqual(_lastIndices)
            && MemoryMarshal.AsBytes(_vertices.AsSpan()).SequenceEqual(MemoryMarshal.AsBytes(_lastVertices.AsSpan()));
        _font = font;
        return !isSame;
    }

    public void Paint(SKCanvas canvas)
    {
        canvas.ResetMatrix();
        foreach (var part in _parts)
        {
            var saveCount = canvas.Save();
            canvas.ClipRect(part.Clip);
            Paint(canvas, part);
            canvas.RestoreToCount(saveCount);
        }
    }

    public void Dispose() => _paint.Dispose();

    private void Paint(SKCanvas canvas, in Part part)
    {
        var vertices = _vertices.AsSpan(part.FirstVertex);
        var indices = _indices.AsSpan(part.FirstIndex, part.Count);
        var next = 0;
        while (next < indices.Length)
        {
            var isRectangle = next + IndicesPerRectangle <= indices.Length && IsAlignedRectangle(vertices, indices.Slice(next, IndicesPerRectangle));
            if (isRectangle)
            {
                PaintTriangles(canvas);
                PaintRectangle(canvas, vertices[indices[next]], vertices[indices[next + 2]]);
                next += IndicesPerRectangle;
            }
            else
            {
                AddTriangle(vertices, indices.Slice(next, IndicesPerTriangle));
                next += IndicesPerTriangle;
            }
        }
        PaintTriangles(canvas);
    }

    /// <summary>Collects a triangle, because it's faster to paint many of them together.</summary>
    private void AddTriangle(Span<ImDrawVert> vertices, Span<ushort> indices)
    {
        foreach (var index in indices)
        {
            var corner = vertices[index];
            _corners.Add(new SKPoint(corner.pos.X * _font.Scale, corner.pos.Y * _font.Scale));
            _colors.Add(ToSkia(corner.col));
        }
    }

    /// <summary>Whether two triangles form an axis-aligned rectangle with a single colour.</summary>
    private static bool IsAlignedRectangle(Span<ImDrawVert> vertices, Span<ushort> indices)
    {
        // ImGui divides a rectangle along the diagonal from its first to its third corner.
        if (indices[3] != indices[0] || indices[4] != indices[2]) return false;
        ref readonly var first = ref vertices[indices[0]];
        ref readonly var second = ref vertices[indices[1]];
        ref readonly var third = ref vertices[indices[2]];
        ref readonly var last = ref vertices[indices[5]];
        return first.pos.Y == second.pos.Y && second.pos.X == third.pos.X && third.pos.Y == last.pos.Y && last.pos.X == first.pos.X
            && first.col == second.col && second.col == third.col && third.col == last.col;
    }

    /// <summary>Paints a plain rectangle or a character, given by two opposite corners.</summary>
    private void PaintRectangle(SKCanvas canvas, in ImDrawVert low, in ImDrawVert high)
    {
        _paint.Color = ToSkia(low.col);
        var from = low.pos * _font.Scale;
        var to = high.pos * _font.Scale;
        if (low.uv == high.uv)
        {
            canvas.DrawRect(new(MathF.Round(from.X), MathF.Round(from.Y), MathF.Round(to.X), MathF.Round(to.Y)), _paint);
            return;
        }
        // Characters are aligned to whole pixels, as they are in the atlas.
        var atlas = new Vector2(_font.Letters.Width, _font.Letters.Height);
        var source = Round(low.uv * atlas);
        var size = Round((high.uv - low.uv) * atlas);
        from = Round(from);
        canvas.DrawImage(_font.Letters, SKRect.Create(source.X, source.Y, size.X, size.Y), SKRect.Create(from.X, from.Y, size.X, size.Y), Exact, _paint);
    }

    /// <summary>
    /// Rounds with a small bias. The characters of a line are often halfway
    /// between two pixels, and must all be rounded in the same direction.
    /// </summary>
    private static Vector2 Round(Vector2 value) => new(MathF.Floor(value.X + .53f), MathF.Floor(value.Y + .53f));

    /// <summary>Paints the triangles that have been collected so far.</summary>
    private void PaintTriangles(SKCanvas canvas)
    {
        if (_corners.Count == 0) return;
        _paint.Color = SKColors.White;
        using var triangles = SKVertices.CreateCopy(SKVertexMode.Triangles, [.. _corners], [.. _colors]);
        // This blend mode uses the colours of the vertices.
        canvas.DrawVertices(triangles, SKBlendMode.Dst, _paint);
        _corners.Clear();
        _colors.Clear();
    }

    private static SKColor ToSkia(uint color) => new((byte)color, (byte)(color >> 8), (byte)(color >> 16), (byte)(color >> 24));
}
