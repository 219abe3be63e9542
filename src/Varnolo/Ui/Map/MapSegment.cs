using Stagix;
using Varnolo.Art;
using Varnolo.Core.Services;

namespace Varnolo.Ui.Map;

/// <summary>Ten levels of the map, with their boss's chest. The strip reuses a few segments for all levels.</summary>
internal sealed class MapSegment : Stagelet
{
    private readonly SagaNode[] _nodes = [.. Enumerable.Range(0, Road.Levels).Select(static _ => new SagaNode())];
    private readonly SagaChestNode _chestNode = new();
    private readonly MapGround _ground;
    private NodeReferences _references = null!;

    private MapSegment(NodesPool pool) => _ground = new(pool);

    public static MapSegment Build(NodesPool pool)
    {
        var segment = new MapSegment(pool);
        // The nodes are larger than the stones, to make them easy to tap.
        var levels = segment._nodes.Select(static level => new Stagenode("Level", Rect.Around(0, 0, 150, 140))
        {
            level.Graphics,
            level,
            new Button(level.OnNodeTap),
        });
        var chest = segment._chestNode;
        var node = new Stagenode("Segment", Rect.Around(0, 0, Road.Width, 1400))
        {
            segment, segment._ground,
            new Stagenode("Chest", Rect.Around(0, 0, 130, 130)) { chest.Graphics, chest, new Button(chest.OnNodeTap) },
            levels,
        };
        node.Anchor = new(0, .5f);
        return segment;
    }

    /// <summary>The segment's index on the strip, from 0, or -1 if it isn't in use yet.</summary>
    public int Index { get; private set; } = -1;

    public int FirstLevel => Index * Road.Levels + 1;
    public int LastLevel => FirstLevel + Road.Levels - 1;

    public Result<SagaNode> GetNodeByLevel(int level) =>
        level >= FirstLevel && level <= LastLevel && Array.Find(_nodes, node => node.CurrentLevel == level) is { } found
            ? Result<SagaNode>.Success(found)
            : Result<SagaNode>.Failure("Node not in set");

    /// <summary>Updates the nodes after the saved progress has changed.</summary>
    public void UpdateNodes()
    {
        foreach (var node in _nodes) node.TryUpdateNode(_references.Progress.GetRank(node.CurrentLevel));
        _chestNode.SetNode(LastLevel, _references);
        Light(LitRoad.Of(_references.Progress));
    }

    public void Light(LitRoad lit) => _ground.Light(lit);

    /// <summary>Moves the segment to another place on the strip.</summary>
    public void SetUpSegment(int index, NodeReferences references)
    {
        Index = index;
        _references = references;
        for (var i = 0; i < _nodes.Length; i++) _nodes[i].SetNode(FirstLevel + i, references);
        SetPositions(MapPositions.IsFlipped(index));
        _ground.SetUp(index, LitRoad.Of(references.Progress));
        // This also sets up the chest.
        UpdateNodes();
    }

    private void SetPositions(bool flipped)
    {
        Node.AnchoredPosition = new(MapPositions.MiddleOf(Index), 0);
        for (var i = 0; i < _nodes.Length; i++)
            _nodes[i].Node.AnchoredPosition = Road.Island(i, flipped) + (i == Road.Levels - 1 ? MapPositions.BossOffset : default);
        _chestNode.Node.AnchoredPosition = Road.Island(Road.Levels - 1, flipped) + MapPositions.ChestOffset;
    }
}
