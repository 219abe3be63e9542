using System.Numerics;
using SkiaSharp;

namespace Stagix;

/// <summary>The parts of a picture that have changed, in square tiles: only these have to be painted again.</summary>
internal sealed class Damage : IDisposable
{
    private const int SmallestTile = 32, MostColumns = 64;

    /// <summary>Where nearly everything has changed, it is quicker not to choose.</summary>
    private const float Nearly = .8f;

    // A bit for each tile of a row.
    private ulong[] _rows = [];
    private readonly List<SKRectI> _areas = [];
    private readonly SKRegion _region = new();
    private int _width, _height, _tile, _columns;

    /// <summary>All that has changed, as one rectangle.</summary>
    public SKRectI Bounds { get; private set; }

    /// <summary>Counted in tiles.</summary>
    public float Share { get; private set; }

    public bool IsWhole => Share >= Nearly;

    /// <summary>A picture of another size is new as a whole.</summary>
    public void Fit(int width, int height)
    {
        if ((width, height) == (_width, _height)) return;
        _width = width;
        _height = height;
        _tile = SmallestTile;
        while (width > _tile * MostColumns) _tile *= 2;
        _columns = (width + _tile - 1) / _tile;
        _rows = new ulong[(height + _tile - 1) / _tile];
        AddAll();
    }

    public void AddAll() => Array.Fill(_rows, Mask(0, _columns - 1));

    /// <param name="area">In the picture's pixels.</param>
    public void Add(in SKRect area)
    {
        if (!TryFind(area, out var mask, out var top, out var foot)) return;
        for (var row = top; row <= foot; row++) _rows[row] |= mask;
    }

    public bool Touches(in SKRect area)
    {
        if (!TryFind(area, out var mask, out var top, out var foot)) return false;
        for (var row = top; row <= foot; row++)
            if ((_rows[row] & mask) != 0) return true;
        return false;
    }

    public void Clear() => Array.Clear(_rows);

    /// <summary>Sums up what has been added.</summary>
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
                _areas.Add(new(column * _tile, first * _tile, Math.Min(_width, (column + width) * _tile), Math.Min(_height, row * _tile)));
                column += width;
                if (column >= MostColumns) break;
            }
        }
        Bounds = _areas.Count == 0 ? default : _areas.Aggregate(SKRectI.Union);
    }

    /// <summary>Lets the canvas change nothing else.</summary>
    public void Clip(SKCanvas canvas)
    {
        _region.SetRects([.. _areas]);
        canvas.ClipRegion(_region);
    }

    public void Dispose() => _region.Dispose();

    // What is drawn between pixels, or softened, reaches a little further.
    private bool TryFind(in SKRect area, out ulong mask, out int top, out int foot)
    {
        var left = Math.Max(0, (int)area.Left - 2) / _tile;
        var right = Math.Min(_width - 1, (int)area.Right + 2) / _tile;
        top = Math.Max(0, (int)area.Top - 2) / _tile;
        foot = Math.Min(_height - 1, (int)area.Bottom + 2) / _tile;
        var isOutside = area.Right < -2 || area.Bottom < -2 || left > right || top > foot;
        mask = isOutside ? 0 : Mask(left, right);
        return !isOutside;
    }

    private static ulong Mask(int first, int last) => ulong.MaxValue >> (MostColumns - 1 - last + first) << first;
}
