using System.Numerics;
using SkiaSharp;

namespace Stagix;

/// <summary>The parts of a picture that have changed, as square tiles. Only these need to be repainted.</summary>
internal sealed class Damage : IDisposable
{
    private const int MinTileSize = 32, MaxColumns = 64;

    /// <summary>If at least this fraction of the picture has changed, repainting everything is faster.</summary>
    private const float WholeThreshold = .8f;

    // For each row, the changed tiles as bits.
    private ulong[] _rows = [];
    private readonly List<SKRectI> _areas = [];
    private readonly SKRegion _region = new();
    private int _width, _height, _tileSize, _columns;

    /// <summary>The rectangle around everything that has changed.</summary>
    public SKRectI Bounds { get; private set; }

    /// <summary>The fraction of the tiles that have changed, from 0 to 1.</summary>
    public float Share { get; private set; }

    public bool IsWhole => Share >= WholeThreshold;

    /// <summary>Sets the picture's size. If it differs from the previous size, the whole picture counts as changed.</summary>
    public void Fit(int width, int height)
    {
        if ((width, height) == (_width, _height)) return;
        _width = width;
        _height = height;
        _tileSize = MinTileSize;
        while (width > _tileSize * MaxColumns) _tileSize *= 2;
        _columns = (width + _tileSize - 1) / _tileSize;
        _rows = new ulong[(height + _tileSize - 1) / _tileSize];
        AddAll();
    }

    public void AddAll() => Array.Fill(_rows, Mask(0, _columns - 1));

    /// <param name="area">In the picture's pixels.</param>
    public void Add(in SKRect area)
    {
        if (!TryGetTiles(area, out var mask, out var top, out var bottom)) return;
        for (var row = top; row <= bottom; row++) _rows[row] |= mask;
    }

    public bool Touches(in SKRect area)
    {
        if (!TryGetTiles(area, out var mask, out var top, out var bottom)) return false;
        for (var row = top; row <= bottom; row++)
            if ((_rows[row] & mask) != 0) return true;
        return false;
    }

    public void Clear() => Array.Clear(_rows);

    /// <summary>Updates the properties and the clip region from the areas that have been added.</summary>
    public void Measure()
    {
        var count = 0;
        foreach (var row in _rows) count += BitOperations.PopCount(row);
        Share = _rows.Length == 0 ? 1 : count / (float)(_rows.Length * _columns);

        _areas.Clear();
        for (var row = 0; row < _rows.Length;)
        {
            var first = row;
            var tiles = _rows[row];
            while (row < _rows.Length && _rows[row] == tiles) row++;
            for (var column = 0; tiles >> column != 0;)
            {
                column += BitOperations.TrailingZeroCount(tiles >> column);
                var width = BitOperations.TrailingZeroCount(~(tiles >> column));
                _areas.Add(new(column * _tileSize, first * _tileSize, Math.Min(_width, (column + width) * _tileSize), Math.Min(_height, row * _tileSize)));
                column += width;
                if (column >= MaxColumns) break;
            }
        }
        Bounds = _areas.Count == 0 ? default : _areas.Aggregate(SKRectI.Union);
    }

    /// <summary>Restricts the canvas to the changed tiles.</summary>
    public void Clip(SKCanvas canvas)
    {
        _region.SetRects([.. _areas]);
        canvas.ClipRegion(_region);
    }

    public void Dispose() => _region.Dispose();

    // The margin of two pixels covers antialiased edges and fractional positions.
    private bool TryGetTiles(in SKRect area, out ulong mask, out int top, out int bottom)
    {
        var left = Math.Max(0, (int)area.Left - 2) / _tileSize;
        var right = Math.Min(_width - 1, (int)area.Right + 2) / _tileSize;
        top = Math.Max(0, (int)area.Top - 2) / _tileSize;
        bottom = Math.Min(_height - 1, (int)area.Bottom + 2) / _tileSize;
        var isOutside = area.Right < -2 || area.Bottom < -2 || left > right || top > bottom;
        mask = isOutside ? 0 : Mask(left, right);
        return !isOutside;
    }

    private static ulong Mask(int first, int last) => ulong.MaxValue >> (MaxColumns - 1 - last + first) << first;
}
