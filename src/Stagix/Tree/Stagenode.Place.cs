using System.Numerics;

namespace Stagix;

/// <summary>
/// The position of a node. Its rectangle is attached to anchors, which are given relative to the parent's rectangle, from 0 to 1. It rotates and scales around
/// its pivot. Local positions are in canvas pixels relative to the pivot, with y pointing up.
/// </summary>
public sealed partial class Stagenode
{
    private static readonly Vector2 Middle = new(.5f);

    private Vector2 _anchorMin = Middle, _anchorMax = Middle, _pivot = Middle;
    private Vector2 _anchoredPosition, _sizeDelta, _scale = Vector2.One;
    private float _rotation;

    // Whether the cached position is outdated. All descendants of a stale node are stale too, so marking can stop at the first stale node.
    private bool _isStale = true;
    private bool _mirrorsChildren;
    private Vector2 _size, _position;
    private Matrix3x2 _world;

    public Vector2 AnchorMin { get => _anchorMin; set => Move(ref _anchorMin, value); }

    public Vector2 AnchorMax { get => _anchorMax; set => Move(ref _anchorMax, value); }

    /// <summary>Sets both anchors to the same point of the parent.</summary>
    public Vector2 Anchor
    {
        set
        {
            AnchorMin = value;
            AnchorMax = value;
        }
    }

    public Vector2 Pivot { get => _pivot; set => Move(ref _pivot, value); }

    /// <summary>The pivot's distance from its anchor.</summary>
    public Vector2 AnchoredPosition { get => _anchoredPosition; set => Move(ref _anchoredPosition, value); }

    /// <summary>The size in addition to the distance between the anchors. If both anchors are the same point, this is the size itself.</summary>
    public Vector2 SizeDelta { get => _sizeDelta; set => Move(ref _sizeDelta, value); }

    /// <summary>The rotation in degrees, counter-clockwise.</summary>
    public float Rotation { get => _rotation; set => Move(ref _rotation, value); }

    public Vector2 Scale { get => _scale; set => Move(ref _scale, value); }

    /// <summary>Moves only the picture, not the node itself. Used for shakes.</summary>
    public Vector2 DrawOffset { get; set; }

    /// <summary>Scales only the picture around the pivot, not the node itself. Used for presses and pulses.</summary>
    public float DrawScale { get; set; } = 1;

    public Vector2 Size
    {
        get { Refresh(); return _size; }
        set => SizeDelta = value - (_anchorMax - _anchorMin) * ParentSize;
    }

    /// <summary>The node's rectangle in its own space, with the pivot as the origin.</summary>
    public Rect Rect
    {
        get
        {
            var size = Size;
            return new Rect(-_pivot.X * size.X, -_pivot.Y * size.Y, size.X, size.Y);
        }
    }

    /// <summary>The distance of the lower left corner from the lower left anchor.</summary>
    public Vector2 OffsetMin
    {
        get => _anchoredPosition - _sizeDelta * _pivot;
        set => SetOffsets(value, OffsetMax);
    }

    /// <summary>The distance of the upper right corner from the upper right anchor.</summary>
    public Vector2 OffsetMax
    {
        get => _anchoredPosition + _sizeDelta * (Vector2.One - _pivot);
        set => SetOffsets(OffsetMin, value);
    }

    /// <summary>The pivot's position in the parent's space, before <see cref="MirrorsChildren"/> mirrors it.</summary>
    public Vector2 Position
    {
        get { Refresh(); return _position; }
        set => AnchoredPosition += value - Position;
    }

    /// <summary>The pivot's position in scene units.</summary>
    public Vector2 WorldPosition
    {
        get => World.Translation;
        set
        {
            if (!IsMirrored)
            {
                Position = Parent?.ToLocal(value) ?? value * Canvas.PixelsPerUnit;
                return;
            }
            // The position is the one before mirroring, so the node moves to the right if its position moves to the left.
            var distance = Parent!.ToLocal(value) - Parent.ToLocal(WorldPosition);
            Position += distance with { X = -distance.X };
        }
    }

    public float WorldRotation
    {
        get => EffectiveRotation + (Parent?.WorldRotation ?? 0);
        set
        {
            var rotation = value - (Parent?.WorldRotation ?? 0);
            Rotation = IsMirrored ? -rotation : rotation;
        }
    }

    /// <summary>Transforms the node's own pixels to scene units.</summary>
    public Matrix3x2 World
    {
        get { Refresh(); return _world; }
    }

    /// <summary>The node's scale multiplied by the scales of all its ancestors.</summary>
    public Vector2 WorldScale
    {
        get => _scale * ParentWorldScale;
        set
        {
            // No scale makes the node visible if its parent is scaled to zero.
            var parentScale = ParentWorldScale;
            if (parentScale.X != 0) value.X /= parentScale.X;
            if (parentScale.Y != 0) value.Y /= parentScale.Y;
            Scale = value;
        }
    }

    /// <summary>
    /// Whether the children's positions are mirrored, so that left becomes right. Their content isn't mirrored, except for the alignment of labels. Set by
    /// <see cref="RtlLayout"/>.
    /// </summary>
    internal bool MirrorsChildren
    {
        get => _mirrorsChildren;
        set
        {
            if (_mirrorsChildren == value) return;
            _mirrorsChildren = value;
            foreach (var child in _children) child.MarkMoved();
        }
    }

    /// <summary>Whether the parent mirrors the node's position.</summary>
    internal bool IsMirrored => Parent is { _mirrorsChildren: true };

    private float EffectiveRotation => IsMirrored ? -_rotation : _rotation;

    private Vector2 ParentWorldScale => Parent?.WorldScale ?? Vector2.One;

    private Vector2 ParentSize => Parent?.Size ?? Canvas.Size;

    private Vector2 ParentPivot => Parent?._pivot ?? Middle;

    private (Vector2 Position, float Rotation, Vector2 Scale) WorldTransform
    {
        get => (WorldPosition, WorldRotation, WorldScale);
        set => (WorldPosition, WorldRotation, WorldScale) = value;
    }

    /// <summary>Makes the node fill its parent, except for a margin of <paramref name="inset"/> pixels.</summary>
    public Stagenode Fill(float inset = 0)
    {
        AnchorMin = Vector2.Zero;
        AnchorMax = Vector2.One;
        AnchoredPosition = Vector2.Zero;
        SizeDelta = new(-2 * inset);
        return this;
    }

    public Vector2 ToWorld(Vector2 local) => Vector2.Transform(local, World);

    public Vector2 ToLocal(Vector2 world) =>
        Matrix3x2.Invert(World, out var inverse) ? Vector2.Transform(world, inverse) : Vector2.Zero;

    /// <summary>The corners in scene units: lower left, upper left, upper right, lower right.</summary>
    public void GetWorldCorners(Span<Vector2> corners)
    {
        var rect = Rect;
        corners[0] = ToWorld(new(rect.XMin, rect.YMin));
        corners[1] = ToWorld(new(rect.XMin, rect.YMax));
        corners[2] = ToWorld(new(rect.XMax, rect.YMax));
        corners[3] = ToWorld(new(rect.XMax, rect.YMin));
    }

    private void SetOffsets(Vector2 min, Vector2 max)
    {
        SizeDelta = max - min;
        AnchoredPosition = min + _sizeDelta * _pivot;
    }

    /// <summary>Sets a field that the node's position or size depends on.</summary>
    private void Move<T>(ref T field, T value) where T : struct, IEquatable<T>
    {
        if (field.Equals(value)) return;
        field = value;
        MarkMoved();
    }

    /// <summary>Marks the cached positions of the node and everything below it as outdated.</summary>
    private void MarkMoved()
    {
        if (_isStale) return;
        _isStale = true;
        foreach (var child in _children) child.MarkMoved();
    }

    /// <summary>Calculates the cached size, position and transform if they are outdated.</summary>
    private void Refresh()
    {
        if (!_isStale) return;
        var parentSize = ParentSize;
        var anchorDistance = _anchorMax - _anchorMin;
        _size = _sizeDelta + anchorDistance * parentSize;
        // The anchored point of the parent, relative to the parent's pivot.
        var anchor = parentSize * (_anchorMin + anchorDistance * _pivot - ParentPivot);
        _position = anchor + _anchoredPosition;

        var rotation = EffectiveRotation;
        var (sin, cos) = rotation == 0 ? (0, 1) : MathF.SinCos(rotation * MathF.PI / 180);
        var position = IsMirrored ? Mirror(sin, cos) : _position;
        var local = new Matrix3x2(cos * _scale.X, sin * _scale.X, -sin * _scale.Y, cos * _scale.Y, position.X, position.Y);
        _world = local * (Parent?.World ?? Canvas.ToWorld);
        _isStale = false;
    }

    /// <summary>
    /// Returns the pivot's position in a mirrored parent. The middle of the node moves to the other side of the parent's middle, equally far from it and at the
    /// same height.
    /// </summary>
    private Vector2 Mirror(float sin, float cos)
    {
        // Twice the horizontal distance from each pivot to the middle of its rectangle. The node's own is measured along its rotated axis.
        var twiceToParentMiddle = (1 - 2 * ParentPivot.X) * ParentSize.X;
        var twiceToOwnMiddle = (1 - 2 * _pivot.X) * _size.X * _scale.X;
        return new Vector2(twiceToParentMiddle - _position.X - twiceToOwnMiddle * cos, _position.Y - twiceToOwnMiddle * sin);
    }
}
