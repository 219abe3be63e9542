using System.Numerics;
using SkiaSharp;

namespace Stagix;

/// <summary>The parts of a picture that have changed, as square tiles. Only these need to be repainted.</summary>
internal sealed class Damage : IDisposable
{
    private const int MinTileSize = 32;

    /// <summary>The number of bits for the tiles of a row.</summary>
    private const int MaxColumns = 64;

    /// <summary>How far the pixels of an operation may be outside its area, because of antialiased edges and fractional positions.</summary>
    private const int EdgePixels = 2;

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

    public void AddAll() => Array.Fill(_rows, GetTiles(0, _columns - 1));

    /// <param name="area">In the picture's pixels.</param>
    public void Add(in SKRect area)
    {
        if (!TryGetTiles(area, out var tiles, out var top, out var bottom)) return;
        for (var row = top; row <= bottom; row++) _rows[row] |= tiles;
    }

    public bool Touches(in SKRect area)
    {
        if (!TryGetTiles(area, out var tiles, out var top, out var bottom)) return false;
        for (var row = top; row <= bottom; row++)
            if ((_rows[row] & tiles) != 0) return true;
        return false;
    }

    public void Clear() => Array.Clear(_rows);

    /// <summary>Updates the properties and the clip region from the areas that have been added.</summary>
    public void Measure()
    {
        var count = 0;
        foreach (var tiles in _rows) count += BitOperations.PopCount(tiles);
        Share = _rows.Length == 0 ? 1 : count / (float)(_rows.Length * _columns);

        _areas.Clear();
        var row = 0;
        while (row < _rows.Length)
        {
            // Combine rows in which the same tiles have changed.
            var endRow = row + 1;
            while (endRow < _rows.Length && _rows[endRow] == _rows[row]) endRow++;
            if (_rows[row] != 0) AddAreas(_rows[row], row, endRow);
            row = endRow;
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

    /// <summary>Adds a rectangle for each group of adjacent tiles in identical rows.</summary>
    private void AddAreas(ulong tiles, int row, int endRow)
    {
        var column = 0;
        while (column < _columns)
        {
            var endColumn = column;
            while (endColumn < _columns && (tiles & GetTiles(endColumn, endColumn)) != 0) endColumn++;
            if (endColumn > column)
            {
                var right = Math.Min(_width, endColumn * _tileSize);
                var bottom = Math.Min(_height, endRow * _tileSize);
                _areas.Add(new SKRectI(column * _tileSize, row * _tileSize, right, bottom));
            }
            // The tile that ended the search hasn't changed.
            column = endColumn + 1;
        }
    }

    /// <summary>Finds the tiles that an area touches. Returns false if the area is outside the picture.</summary>
    /// <param name="tiles">The tiles in each row from top to bottom.</param>
    private bool TryGetTiles(in SKRect area, out ulong tiles, out int top, out int bottom)
    {
        var left = Math.Max(0, (int)area.Left - EdgePixels) / _tileSize;
        var right = Math.Min(_width - 1, (int)area.Right + EdgePixels) / _tileSize;
        top = Math.Max(0, (int)area.Top - EdgePixels) / _tileSize;
        bottom = Math.Min(_height - 1, (int)area.Bottom + EdgePixels) / _tileSize;
        var isLeftOrAbove = area.Right < -EdgePixels || area.Bottom < -EdgePixels;
        var isRightOrBelow = left > right || top > bottom;
        var isOutside = isLeftOrAbove || isRightOrBelow;
        tiles = isOutside ? 0 : GetTiles(left, right);
        return !isOutside;
    }

    /// <summary>Returns the bits for all tiles of a row from the first to the last column.</summary>
    private static ulong GetTiles(int first, int last)
    {
        var count = last - first + 1;
        return ulong.MaxValue >> (MaxColumns - count) << first;
    }
}
