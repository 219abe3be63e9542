namespace Stagix;

/// <summary>The properties of a node that drawing and input need every frame, cached where necessary.</summary>
public sealed partial class Stagenode
{
    /// <summary>
    /// The drawing order of the node and everything below it. Nodes with a higher order are drawn on top, regardless of their place in the tree. Null inherits
    /// the parent's order.
    /// </summary>
    public int? Order { get; set; }

    /// <summary>
    /// Whether the position is rounded to whole screen pixels. Use this for large nodes that scroll: everything below the node moves together without jitter,
    /// and can be copied instead of filtered.
    /// </summary>
    public bool SnapsToPixels { get; set; }

    /// <summary>
    /// Multiplies the resolution at which the node and everything below it are painted. If the node's <see cref="Scale"/> never changes, set this to the same
    /// value, so that pictures are copied instead of filtered.
    /// </summary>
    public float ArtScale { get; set; } = 1;

    internal Graphic[] Graphics { get; private set; } = [];
    internal Group? Group { get; private set; }
    internal Mask? Mask { get; private set; }
    internal Curtain? Curtain { get; private set; }
    internal bool CatchesInput { get; private set; }

    private void CacheStagelets()
    {
        Graphics = [.. _stagelets.OfType<Graphic>()];
        Group = this.Get<Group>();
        Mask = this.Get<Mask>();
        Curtain = this.Get<Curtain>();
        CatchesInput = _stagelets.Exists(static stagelet => stagelet is IPointerTarget);
    }
}
