using System.Numerics;
using SkiaSharp;

namespace Stagix;

/// <summary>
/// Everything that is drawn in one frame, in order. The list is compared with the previous frame's, so that nothing is painted while nothing moves, and
/// components don't have to report changes.
/// </summary>
public sealed class DrawList
{
    /// <summary>What a node passes on to everything below it.</summary>
    private struct Inherited
    {
        public float Alpha;
        public int Clip;
        public int Layer;
        public bool IsOnPixels;
        public float Density;

        /// <summary>Transforms scene units to pixels of the picture.</summary>
        public Matrix3x2 FromWorld;
    }

    private readonly FrameChanges _changes = new();
    private DrawnFrame _frame = new(), _lastFrame = new();
    private Viewport _view = null!;

    // The state and the transform of the node whose graphics are being drawn. Each operation that is added gets them.
    private Inherited _state;
    private Matrix3x2 _transform;

    /// <summary>Screen pixels per canvas pixel: the resolution at which art should be painted.</summary>
    public float Density => _state.Density;

    /// <summary>Whether a painting reads the pixels below it. They must be on the surface before it runs.</summary>
    internal bool ReadsPixelsBelow { get; private set; }

    internal int PixelWidth => _view.PixelWidth;
    internal int PixelHeight => _view.PixelHeight;

    /// <summary>The operations from bottom to top.</summary>
    internal ReadOnlySpan<DrawOp> Ops => _frame.Ops;
    internal List<ClipShape> Clips => _frame.Clips;

    /// <summary>Draws a sprite in an area of the node. The sprite is painted at exactly that size.</summary>
    public void Sprite(Sprite sprite, Rect area, Color tint, SKBlendMode blend = SKBlendMode.SrcOver)
    {
        var image = sprite.Render(area, Density, out var target);
        Image(image, new(0, 0, image.Width, image.Height), target, tint, blend);
    }

    /// <summary>
    /// Draws a sprite rotated and scaled around a point in the node, without needing a node of its own. As in nodes, y points up and angles are anticlockwise.
    /// </summary>
    public void Sprite(Sprite sprite, Vector2 size, Vector2 center, float degrees, Vector2 scale, Color tint)
    {
        // The transform has y pointing down, which also reverses the rotation.
        var (sin, cos) = MathF.SinCos(-degrees * MathF.PI / 180);
        var transform = new Matrix3x2(cos * scale.X, sin * scale.X, -sin * scale.Y, cos * scale.Y, center.X, -center.Y);
        Sprite(sprite, Rect.Around(default, size), transform, tint);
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
        ReadsPixelsBelow = true;
        Paint(painting, version, tint, area);
    }

    /// <summary>Begins a new frame. The current one becomes the last frame, with which <see cref="End"/> compares the new one.</summary>
    internal void Begin(Viewport view)
    {
        _view = view;
        (_frame, _lastFrame) = (_lastFrame, _frame);
        _frame.Begin(view.PixelWidth, view.PixelHeight);
        ReadsPixelsBelow = false;
    }

    /// <summary>Adds everything that nodes and their descendants show now.</summary>
    internal void AddNodes(List<Stagenode> roots)
    {
        var state = new Inherited { Alpha = 1, Clip = ClipShape.None, Density = _view.Density, FromWorld = _view.FromWorld };
        foreach (var root in roots) AddNode(root, state);
    }

    /// <summary>Lists everything that a node could show, including what is hidden now, so that its art can be painted in advance.</summary>
    internal void ListArt(Stagenode node, Viewport view)
    {
        Begin(view);
        var density = view.Density;
        for (var above = node.Parent; above != null; above = above.Parent) density *= above.ArtScale;
        AddArt(node, density);
    }

    /// <summary>Returns whether the picture differs from the last one.</summary>
    internal bool End()
    {
        _frame.SortLayers();
        return _changes.Compare(_frame, _lastFrame);
    }

    /// <summary>
    /// Returns how many operations, counted from the first, have stayed the same since the last call. The renderer can keep a picture of them. Without a new
    /// frame since then, it's all of them.
    /// </summary>
    internal int TakeUnchangedCount() => _changes.TakeUnchangedCount(Ops.Length);

    /// <summary>Returns what has changed since the last call for the same surface. On a different surface, everything has changed.</summary>
    internal Damage TakeDamage(SKSurface surface) => _changes.TakeDamage(surface);

    /// <param name="state">The parent's state. The node changes its own copy and passes that on to its children.</param>
    private void AddNode(Stagenode node, Inherited state)
    {
        if (!node.Active || node.Curtain is { IsDown: true }) return;
        if (node.Group is { IsRunning: true } group) state.Alpha *= group.Alpha;
        if (state.Alpha <= 0) return;

        state.Density *= node.ArtScale;
        state.Layer = node.Order ?? state.Layer;
        if (node.DrawScale != 1 || node.DrawOffset != default)
        {
            var change = Matrix3x2.CreateScale(node.DrawScale, node.WorldPosition) * Matrix3x2.CreateTranslation(node.DrawOffset);
            state.FromWorld = change * state.FromWorld;
        }
        if (node.SnapsToPixels)
        {
            var position = Vector2.Transform(node.WorldPosition, state.FromWorld);
            var rounded = new Vector2(MathF.Round(position.X), MathF.Round(position.Y));
            state.FromWorld *= Matrix3x2.CreateTranslation(rounded - position);
            state.IsOnPixels = true;
        }
        if (node.Mask is { IsRunning: true } mask)
        {
            Clips.Add(new ClipShape(Outer: state.Clip, mask.Shape, GetTransform(node, state.FromWorld)));
            state.Clip = Clips.Count - 1;
        }

        if (node.Graphics.Length > 0) ShowGraphics(node, state);
        foreach (var child in node.ChildList) AddNode(child, state);
    }

    private void ShowGraphics(Stagenode node, in Inherited state)
    {
        _state = state;
        _transform = GetTransform(node, state.FromWorld);
        foreach (var graphic in node.Graphics)
            if (graphic.IsRunning) graphic.Show(this);
    }

    private void AddArt(Stagenode node, float density)
    {
        density *= node.ArtScale;
        // Art is painted at this density. The rest of the state doesn't matter, because the list is never shown.
        _state.Density = density;
        // Only pictures and labels can be drawn before they run. Other graphics may not be set up yet.
        foreach (var graphic in node.Graphics)
            if (graphic.IsRunning || graphic is Picture or Label) graphic.Show(this);
        foreach (var child in node.ChildList) AddArt(child, density);
    }

    private static Matrix3x2 GetTransform(Stagenode node, in Matrix3x2 fromWorld)
    {
        // Art is painted with y pointing down, so the node's own space is flipped before it is placed.
        var world = node.World;
        return new Matrix3x2(world.M11, world.M12, -world.M21, -world.M22, world.M31, world.M32) * fromWorld;
    }

    private void Add(DrawOp op)
    {
        op.Tint = op.Tint with { A = op.Tint.A * _state.Alpha };
        if (op.Tint.A <= 0) return;
        op.Transform = _transform;
        // Most scrolled content is outside the window.
        if (op.IsUprightImage && IsOutsideWindow(op.Bounds)) return;
        op.Clip = _state.Clip;
        op.Layer = _state.Layer;
        op.SnapsToPixels = _state.IsOnPixels;
        _frame.Add(op);
    }

    private bool IsOutsideWindow(in SKRect area) =>
        area.Right < -1 || area.Left > PixelWidth + 1 || area.Bottom < -1 || area.Top > PixelHeight + 1;
}
