using System.Numerics;
using SkiaSharp;

namespace Stagix;

/// <summary>
/// Everything that is drawn in one frame, in order. The list is compared with the previous frame's, so that nothing is painted while nothing moves, and
/// components don't have to report changes.
/// </summary>
public sealed class DrawList
{
    private readonly record struct Inherited(float Alpha, int Clip, int Layer, bool IsOnPixels, float Density, Matrix3x2 FromWorld);

    /// <summary>How many operations ahead to search for one that both frames contain, after operations were added or removed.</summary>
    private const int LookAround = 12;

    private readonly Damage _damage = new();
    private DrawOp[] _ops = new DrawOp[256], _lastOps = new DrawOp[256], _sorted = [];
    private List<ClipShape> _clips = [], _lastClips = [];
    private int _count, _lastCount;
    private bool _hasLayers;
    private int _stillCount;
    private Viewport _view = null!;
    private (int, int) _lastPixelSize;
    private SKSurface? _lastSurface;
    private Matrix3x2 _transform;
    private Inherited _state;

    /// <summary>Screen pixels per canvas pixel: the resolution at which art should be painted.</summary>
    public float Density => _state.Density;

    /// <summary>Whether a painting reads the pixels below it. They must be on the surface before it runs.</summary>
    internal bool LooksBelow { get; private set; }

    internal int PixelWidth => _view.PixelWidth;
    internal int PixelHeight => _view.PixelHeight;

    /// <summary>The operations from bottom to top.</summary>
    internal ReadOnlySpan<DrawOp> Ops => _ops.AsSpan(0, _count);
    internal List<ClipShape> Clips => _clips;

    /// <summary>Draws a sprite in an area of the node. The sprite is painted at exactly that size.</summary>
    public void Sprite(Sprite sprite, Rect area, Color tint, SKBlendMode blend = SKBlendMode.SrcOver)
    {
        var image = sprite.Render(area, Density, out var target);
        Image(image, new(0, 0, image.Width, image.Height), target, tint, blend);
    }

    /// <summary>Draws a sprite rotated and scaled around a point in the node, without needing a node of its own.</summary>
    public void Sprite(Sprite sprite, Vector2 size, Vector2 center, float degrees, Vector2 scale, Color tint)
    {
        var (sin, cos) = MathF.SinCos(-degrees * MathF.PI / 180);
        var nodeTransform = _transform;
        _transform = new Matrix3x2(cos * scale.X, sin * scale.X, -sin * scale.Y, cos * scale.Y, center.X, -center.Y) * nodeTransform;
        Sprite(sprite, Rect.Around(default, size), tint);
        _transform = nodeTransform;
    }

    /// <summary>Draws a sprite with a transform in the node's space, with y pointing down.</summary>
    public void Sprite(Sprite sprite, Rect area, in Matrix3x2 transform, Color tint)
    {
        var nodeTransform = _transform;
        _transform = transform * nodeTransform;
        Sprite(sprite, area, tint);
        _transform = nodeTransform;
    }

    /// <summary>Draws a whole image. Targets are relative to the node's pivot, with y pointing down.</summary>
    public void Image(SKImage image, SKRect target, Color tint) =>
        Image(image, new(0, 0, image.Width, image.Height), target, tint);

    public void Image(SKImage image, SKRect source, SKRect target, Color tint, SKBlendMode blend = SKBlendMode.SrcOver) =>
        Add(new() { Image = image, Source = source, Target = target, Tint = tint, Blend = blend });

    /// <summary>Runs a painting in the node's space, with y pointing down. Pass a new version whenever the painting would look different.</summary>
    /// <param name="area">The bounds of the painting, with y pointing down. Without them, every new version repaints the whole picture.</param>
    public void Paint(Painting painting, int version, Color tint, SKRect area = default) =>
        Add(new() { Painting = painting, Version = version, Tint = tint, Target = area });

    /// <summary>Runs a painting that reads the pixels below it from the surface of its canvas.</summary>
    public void PaintOver(Painting painting, int version, Color tint, SKRect area)
    {
        LooksBelow = true;
        Paint(painting, version, tint, area);
    }

    internal void Begin(Viewport view)
    {
        _view = view;
        (_ops, _lastOps) = (_lastOps, _ops);
        (_clips, _lastClips) = (_lastClips, _clips);
        _lastCount = _count;
        _count = 0;
        _clips.Clear();
        _hasLayers = false;
        LooksBelow = false;
    }

    internal void Visit(List<Stagenode> roots)
    {
        foreach (var root in roots) Visit(root, new(1, -1, 0, false, _view.Density, _view.FromWorld));
    }

    /// <summary>Lists everything that a node could show, including what is hidden now.</summary>
    internal void VisitAll(Stagenode node, Viewport view)
    {
        Begin(view);
        var density = view.Density;
        for (var above = node.Parent; above != null; above = above.Parent) density *= above.ArtScale;
        VisitAll(node, density);
    }

    /// <summary>Returns whether the picture differs from the last one.</summary>
    internal bool End()
    {
        if (_hasLayers) SortLayers();
        var pixelSize = (_view.PixelWidth, _view.PixelHeight);
        var isSameWindow = pixelSize == _lastPixelSize && _clips.SequenceEqual(_lastClips);
        var hasChanged = _count != _lastCount || !isSameWindow;
        var stillCount = 0;
        for (var i = 0; i < _count; i++)
        {
            ref var op = ref _ops[i];
            var isStill = i < _lastCount && op.LooksLike(_lastOps[i]);
            // Also compare from the end: items entering or leaving a scrolling strip shift the indices of everything drawn after them.
            var indexFromEnd = i + _lastCount - _count;
            var isResting = isStill || (indexFromEnd >= 0 && indexFromEnd != i && op.LooksLike(_lastOps[indexFromEnd]));
            op.SnapsToPixels |= isResting || (i < _lastCount && (op.HasMovedFast(_lastOps[i]) || op.Replaces(_lastOps[i])));
            // An image that has just come to rest is drawn again, aligned to whole pixels.
            hasChanged |= !isStill || (op.IsUprightImage && op.SnapsToPixels != _lastOps[i].SnapsToPixels);
            if (isStill && stillCount == i && isSameWindow) stillCount++;
        }
        _stillCount = Math.Min(_stillCount, stillCount);
        _damage.Fit(_view.PixelWidth, _view.PixelHeight);
        if (isSameWindow) FindDamage();
        else _damage.AddAll();
        _lastPixelSize = pixelSize;
        return hasChanged;
    }

    /// <summary>Returns how many operations, counted from the first, have stayed the same since the last call.</summary>
    internal int TakeStillCount()
    {
        var count = _stillCount;
        _stillCount = int.MaxValue;
        return Math.Min(count, _count);
    }

    /// <summary>
    /// Returns what has changed since the last call for the same surface. On a different surface, everything has changed.
    /// </summary>
    internal Damage TakeDamage(SKSurface surface)
    {
        if (_lastSurface != surface) _damage.AddAll();
        _lastSurface = surface;
        _damage.Measure();
        return _damage;
    }

    /// <summary>Compares both frames and marks the areas of all operations that are only in one of them.</summary>
    private void FindDamage()
    {
        var i = 0;
        var last = 0;
        while (i < _count && last < _lastCount)
        {
            ref readonly var op = ref _ops[i];
            ref readonly var before = ref _lastOps[last];
            if (op.LooksLike(before))
            {
                if (op.SnapsToPixels != before.SnapsToPixels && op.IsUprightImage) AddDamage(op);
                i++;
                last++;
                continue;
            }
            var (added, removed) = FindNext(i, last);
            for (; added > 0; added--) AddDamage(_ops[i++]);
            for (; removed > 0; removed--) AddDamage(_lastOps[last++]);
        }
        while (i < _count) AddDamage(_ops[i++]);
        while (last < _lastCount) AddDamage(_lastOps[last++]);
    }

    private (int Added, int Removed) FindNext(int i, int last)
    {
        for (var ahead = 1; ahead <= LookAround; ahead++)
        {
            if (i + ahead < _count && _ops[i + ahead].LooksLike(_lastOps[last])) return (ahead, 0);
            if (last + ahead < _lastCount && _ops[i].LooksLike(_lastOps[last + ahead])) return (0, ahead);
        }
        return (1, 1);
    }

    private void AddDamage(in DrawOp op)
    {
        if (op.IsBoundless) _damage.AddAll();
        else _damage.Add(op.Bounds);
    }

    private void Visit(Stagenode node, in Inherited inherited)
    {
        if (!node.Active || node.Curtain is { IsDown: true }) return;
        var state = inherited with { Density = inherited.Density * node.ArtScale };
        if (node.DrawScale != 1 || node.DrawOffset != default)
        {
            var change = Matrix3x2.CreateScale(node.DrawScale, node.WorldPosition) * Matrix3x2.CreateTranslation(node.DrawOffset);
            state = state with { FromWorld = change * inherited.FromWorld };
        }
        if (node.SnapsToPixels)
        {
            var position = Vector2.Transform(node.WorldPosition, state.FromWorld);
            var rounded = new Vector2(MathF.Round(position.X), MathF.Round(position.Y));
            state = state with { IsOnPixels = true, FromWorld = state.FromWorld * Matrix3x2.CreateTranslation(rounded - position) };
        }
        if (node.Order is { } layer) state = state with { Layer = layer };
        if (node.Group is { IsRunning: true } group) state = state with { Alpha = state.Alpha * group.Alpha };
        if (state.Alpha <= 0) return;
        if (node.Mask is { IsRunning: true } mask)
        {
            _clips.Add(new(state.Clip, mask.Shape, GetTransform(node, state.FromWorld)));
            state = state with { Clip = _clips.Count - 1 };
        }

        if (node.Graphics.Length > 0)
        {
            _transform = GetTransform(node, state.FromWorld);
            _state = state;
            foreach (var graphic in node.Graphics)
                if (graphic.IsRunning)
                    graphic.Show(this);
        }

        foreach (var child in node.ChildList) Visit(child, state);
    }

    private void VisitAll(Stagenode node, float density)
    {
        density *= node.ArtScale;
        _state = _state with { Density = density };
        foreach (var graphic in node.Graphics)
            if (graphic.IsRunning || graphic is Picture or Label) graphic.Show(this);
        foreach (var child in node.ChildList) VisitAll(child, density);
    }

    private static Matrix3x2 GetTransform(Stagenode node, in Matrix3x2 fromWorld)
    {
        // Art is painted with y pointing down, so the node's own space is flipped before it is placed.
        var world = node.World;
        return new Matrix3x2(world.M11, world.M12, -world.M21, -world.M22, world.M31, world.M32) * fromWorld;
    }

    private void Add(DrawOp op)
    {
        var alpha = op.Tint.A * _state.Alpha;
        if (alpha <= 0) return;
        op.Tint = op.Tint with { A = alpha };
        if (op.Image != null && IsOutside(op.Target)) return;
        op.Transform = _transform;
        op.Clip = _state.Clip;
        op.Layer = _state.Layer;
        op.SnapsToPixels = _state.IsOnPixels;
        _hasLayers |= op.Layer != 0;
        if (_count == _ops.Length) Array.Resize(ref _ops, _count * 2);
        _ops[_count++] = op;
    }

    /// <summary>Whether an upright image is outside the window, as most scrolled content is.</summary>
    private bool IsOutside(in SKRect target)
    {
        if (_transform.M12 != 0 || _transform.M21 != 0) return false;
        var x1 = target.Left * _transform.M11 + _transform.M31;
        var x2 = target.Right * _transform.M11 + _transform.M31;
        var y1 = target.Top * _transform.M22 + _transform.M32;
        var y2 = target.Bottom * _transform.M22 + _transform.M32;
        return Math.Max(x1, x2) < -1 || Math.Min(x1, x2) > _view.PixelWidth + 1 || Math.Max(y1, y2) < -1 || Math.Min(y1, y2) > _view.PixelHeight + 1;
    }

    /// <summary>Sorts the operations by layer, so that higher layers are drawn on top of lower ones.</summary>
    private void SortLayers()
    {
        if (_sorted.Length < _ops.Length) _sorted = new DrawOp[_ops.Length];
        var previousLayer = long.MinValue;
        for (var done = 0; done < _count;)
        {
            var layer = long.MaxValue;
            for (var i = 0; i < _count; i++)
                if (_ops[i].Layer > previousLayer && _ops[i].Layer < layer) layer = _ops[i].Layer;
            for (var i = 0; i < _count; i++)
                if (_ops[i].Layer == layer) _sorted[done++] = _ops[i];
            previousLayer = layer;
        }
        (_ops, _sorted) = (_sorted, _ops);
    }
}
