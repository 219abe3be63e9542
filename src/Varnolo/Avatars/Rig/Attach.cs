using Stagix;

namespace Varnolo.Avatars.Rig;

/// <summary>
/// Makes its node follow another one, like a hat on a head. If the followed node is a <see cref="Target"/>, its address is remembered, so that the hat can also
/// follow a new head.
/// </summary>
public sealed partial class Attach : RigStagelet
{
    public Attach() { }

    /// <param name="target">The target's name, such as "Head".</param>
    /// <param name="component">The space of the component that contains the target, such as "Body".</param>
    public Attach(string target, string component)
    {
        HasTarget = true;
        TargetAddress = new TargetAddress(target, component);
    }

    /// <summary>The node being followed.</summary>
    public Stagenode? AttachedTo { get; private set; }

    /// <summary>Whether this node follows a target, or will follow one when its piece is embedded.</summary>
    public bool HasTarget { get; private set; }

    /// <summary>Identifies the target or, if this node has none now, the last one that it followed.</summary>
    public TargetAddress? TargetAddress { get; private set; }

    /// <summary>Which parts of the followed node's pose this node takes on.</summary>
    public BlendAffect Affect { get; init; } = BlendAffect.All;

    /// <summary>This node's place, relative to the followed node.</summary>
    public BlendEnd Offset { get; init; } = BlendEnd.Normal;

    /// <summary>Whether the distance from the followed node grows with that node's size.</summary>
    public bool ScaleOffset { get; init; }

    /// <summary>Whether this node has already been moved in this frame.</summary>
    public bool SyncedForFrame { get; internal set; }

    /// <summary>An invisible child of the followed node, at the place for this node.</summary>
    internal Stagenode? AttachPoint { get; private set; }

    public void AttachTo(Stagenode node)
    {
        if (node == Node) throw new InvalidOperationException("Cannot attach to own transform");
        if (node != AttachedTo) Follow(node);
        Sync();
    }

    public void AttachTo(Target? target)
    {
        if (target != null) AttachTo(target.Node);
    }

    /// <summary>Stops following. This node stays where it is.</summary>
    public void Detach()
    {
        if (AttachedTo == null) return;
        AttachedTo = null;
        RemoveAttachPoint();
        UpdateNameForEditors();
    }

    public bool IsAttached() => AttachedTo != null;

    /// <summary>Moves this node to its place at the followed node.</summary>
    public void Sync()
    {
        if (AttachPoint == null) return;
        BlendEnd.GetWorld(AttachPoint).ApplyInWorld(Node, Affect);
        SyncedForFrame = true;
    }

    protected override void OnCreated() => UpdateInfluencerList();

    protected override void OnParentChanged()
    {
        ThrowIfCircular();
        UpdateInfluencerList();
        TriggerInfluencerChangeListeners();
    }

    protected override void OnChildrenChanged() => ThrowIfCircular();

    protected override void OnDestroy()
    {
        foreach (var attach in Influencers) attach.RemoveInfluencerChangeListener(this);
        AttachPoint?.Destroy();
    }

    private void Follow(Stagenode node)
    {
        AttachedTo = node;
        RemoveAttachPoint();
        UpdateNameForEditors();
        AddAttachPoint(node);
        ThrowIfCircular();
        var target = node.Get<Target>();
        HasTarget = target != null;
        if (target != null) TargetAddress = target.Address;
        UpdateInfluencerList();
        TriggerInfluencerChangeListeners();
    }

    private void AddAttachPoint(Stagenode followed)
    {
        AttachPoint = new Stagenode($"{Node.Name}_attach_point");
        followed.Add(AttachPoint);
        var origin = BlendEnd.GetWorld(followed);
        var place = ScaleOffset ? BlendEnd.AddInWorld(origin, Offset) : BlendEnd.Add(origin, Offset);
        place.ApplyInWorld(AttachPoint, Affect);
    }

    private void RemoveAttachPoint()
    {
        AttachPoint?.DestroyNow();
        AttachPoint = null;
    }
}
