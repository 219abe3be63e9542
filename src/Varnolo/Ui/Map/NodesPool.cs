using Stagix;
using Varnolo.Art;
using Varnolo.Core.Services;

namespace Varnolo.Ui.Map;

/// <summary>
/// The strip of all levels. There is only one segment more than fits in the view. A segment that leaves the view is reused on the other side.
/// </summary>
internal sealed class NodesPool(NodeReferences references) : Stagelet
{
    // A segment's index in this array is its index on the strip modulo the array's length.
    private MapSegment[] _segments = [];

    /// <summary>The first segment's index on the strip.</summary>
    private int _first;

    /// <summary>The first and last level that currently have a node.</summary>
    public int CurrentMin => _first * Road.Levels + 1;
    public int CurrentMax => (_first + _segments.Length) * Road.Levels;

    /// <summary>How far the next level's island is lowered, in canvas pixels.</summary>
    public float Dip { get; set; }

    public Result<SagaNode> GetNodeOnLevel(int level)
    {
        foreach (var segment in _segments)
            if (segment.GetNodeByLevel(level) is { IsSuccess: true } node) return node;
        return Result<SagaNode>.Failure("Not found");
    }

    /// <summary>Updates all segments after the saved progress has changed.</summary>
    public void LevelStateChanged()
    {
        foreach (var segment in _segments) segment.UpdateNodes();
    }

    public void Light(LitRoad lit)
    {
        foreach (var segment in _segments) segment.Light(lit);
    }

    /// <summary>Moves segments into the visible part of the strip.</summary>
    /// <param name="left">The position of the view's left edge on the strip.</param>
    public void MapMovedTo(float left, float width)
    {
        var needed = Math.Min((int)MathF.Ceiling(width / Road.Width) + 1, MapPositions.Segments);
        var mustGrow = _segments.Length < needed;
        if (mustGrow) Grow(needed);

        var first = FindFirstSegment(left, right: left + width, hasGrown: mustGrow);
        if (first == _first && !mustGrow) return;
        _first = first;
        // Only set up the segments whose place on the strip has changed.
        for (var index = first; index < first + _segments.Length; index++)
        {
            var segment = _segments[index % _segments.Length];
            if (segment.Index != index) segment.SetUpSegment(index, references);
        }
    }

    /// <summary>
    /// Returns the index of the first segment to show between these positions. It only changes when the view reaches beyond the first or last segment, or
    /// when there are more segments.
    /// </summary>
    private int FindFirstSegment(float left, float right, bool hasGrown)
    {
        var isBeyondLast = right > (_first + _segments.Length) * Road.Width;
        var isBeyondFirst = left < _first * Road.Width;
        var first = _first;
        if (hasGrown || isBeyondLast) first = (int)MathF.Ceiling(right / Road.Width) - _segments.Length;
        else if (isBeyondFirst) first = (int)MathF.Floor(left / Road.Width);
        return Math.Clamp(first, 0, MapPositions.Segments - _segments.Length);
    }

    private void Grow(int count)
    {
        var added = Enumerable.Range(0, count - _segments.Length).Select(_ => MapSegment.Build(this)).ToArray();
        foreach (var segment in added) Node.Add(segment.Node);
        _segments = [.. _segments, .. added];
    }
}
