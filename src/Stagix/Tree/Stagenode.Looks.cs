namespace Stagix;

/// <summary>What drawing and input ask of a node in every frame, kept ready.</summary>
public sealed partial class Stagenode
{
    /// <summary>
    /// The sorting order of the node and all below it: higher ones are drawn over lower ones wherever they stand in
    /// the tree. Null takes the parent's.
    /// </summary>
    public int? Order { get; set; }

    /// <summary>
    /// Keeps a large thing that scrolls on whole pixels of the screen, rounded once for the node and all below it: its
    /// parts never jitter against each other and are copied rather than filtered.
    /// </summary>
    public bool GlidesOnPixels { get; set; }

    /// <summary>
    /// Has all below it painted larger or smaller from the start. Set it to a <see cref="Scale"/> that stays, so that
    /// pictures are copied rather than filtered.
    /// </summary>
    public float ArtScale { get; set; } = 1;

    internal Graphic[] Graphics { get; private set; } = [];
    internal Group? Group { get; private set; }
    internal Mask? Mask { get; private set; }
    internal Curtain? Curtain { get; private set; }
    internal bool CatchesInput { get; private set; }

    private void NoteStagelets()
    {
        Graphics = [.. _stagelets.OfType<Graphic>()];
        Group = this.Get<Group>();
        Mask = this.Get<Mask>();
        Curtain = this.Get<Curtain>();
        CatchesInput = _stagelets.Exists(static stagelet => stagelet is IPointerTarget);
    }
}
