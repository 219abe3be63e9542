using Stagix;
using Varnolo.Core.Utilities;

namespace Varnolo.Avatars.Rig;

/// <summary>A point in a component that other nodes can follow, identified by its node's name.</summary>
public sealed class Target : RigStagelet
{
    /// <summary>Returns the component that contains this target.</summary>
    public AvatarComponent? GetAvatarComponent() => Node.GetAbove<AvatarComponent>();
}

/// <summary>Marks a node that contains targets.</summary>
internal sealed class TargetSet : RigStagelet
{
    public static bool ShowTargets { get; set; }
}

/// <summary>
/// Makes its node follow another one, like a hat on a head. The target is stored by name, so the hat also follows a new head. In a chain, each node is updated
/// after the one it follows.
/// </summary>
public sealed class Attach : RigStagelet, Attach.InfluencerChangeListener, BlendEndRecorder.AntiRecorder
{
    private const string HiddenMark = " (Hidden)";

    private readonly List<InfluencerChangeListener> _listeners = [];
    private List<Attach> _influencers = [];
    private Stagenode? _lastAttachedTo;

    public interface InfluencerChangeListener
    {
        void OnInfluencerChange();
    }

    public Attach() { }

    /// <param name="target">The target's name.</param>
    /// <param name="component">The space of the component that contains the target.</param>
    public Attach(string target, string component)
    {
        HasTarget = true;
        Target = target;
        TargetAvatarComponent = component;
    }

    /// <summary>The node being followed.</summary>
    public Stagenode? AttachedTo { get; private set; }

    public BlendAffect Affect { get; init; } = BlendAffect.All;

    /// <summary>Whether the offset is scaled by the size of the followed node.</summary>
    public bool ScaleOffset { get; init; }

    public BlendEnd Offset { get; init; } = BlendEnd.Normal;

    /// <summary>Whether this node is only a wrapper for its first child, which could follow the target itself.</summary>
    public bool Housing { get; init; }

    public bool HasTarget { get; private set; }
    public string Target { get; private set; } = "";
    public string TargetAvatarComponent { get; private set; } = "";

    /// <summary>A child of the followed node that marks this node's position.</summary>
    public Stagenode? Attachable { get; private set; }

    public string AttachableName => $"{Node.Name}_attach_point";

    /// <summary>The attached nodes that determine this one's position, topmost first. The last one is this node itself.</summary>
    public IReadOnlyList<Attach> Influencers => _influencers;

    public bool SyncedForFrame { get; private set; }

    public void AttachTo(Stagenode node)
    {
        if (node == Node) throw new InvalidOperationException("Cannot attach to own transform");
        AttachedTo = node;
        Sync();
    }

    public void AttachTo(Target? target)
    {
        if (target != null) AttachTo(target.Node);
    }

    /// <summary>Makes the child follow the target directly, and removes this wrapper.</summary>
    public void DeHouse()
    {
        if (!Housing || Node.Children.FirstOrDefault() is not { } content) return;
        content.SetParent(Node.Parent);
        var attach = new Attach
        {
            Affect = Affect,
            ScaleOffset = ScaleOffset,
            Offset = Offset,
            HasTarget = HasTarget,
            Target = Target,
            TargetAvatarComponent = TargetAvatarComponent,
        };
        content.Add(attach);
        if (AttachedTo is { } followed) attach.AttachTo(followed);
        Node.DestroyNow();
    }

    public void Detach()
    {
        AttachedTo = null;
        Sync();
    }

    public bool IsAttached() => AttachedTo != null;

    public bool DoNotRecord() => true;

    /// <summary>Moves this node to the one that it follows.</summary>
    public void Sync()
    {
        if (AttachedTo != _lastAttachedTo) ReplaceAttachable();
        if (AttachedTo == null || Attachable == null) return;
        BlendEnd.GetWorld(Attachable).ApplyInWorld(Node, Affect);
        SyncedForFrame = true;
    }

    public void AddInfluencerChangeListener(InfluencerChangeListener listener) => _listeners.AddUnique(listener);

    public void RemoveInfluencerChangeListener(InfluencerChangeListener listener) => _listeners.Remove(listener);

    public void TriggerInfluencerChangeListeners()
    {
        foreach (var listener in _listeners.ToArray()) listener.OnInfluencerChange();
    }

    public void OnInfluencerChange() => UpdateInfluencerList();

    /// <summary>Returns all attached nodes that determine this one's position. Circular references are only followed once.</summary>
    public List<Attach> GetInfluencingAttaches() => GetInfluencingAttaches([]);

    public void UpdateInfluencerList()
    {
        foreach (var influencer in _influencers) influencer.RemoveInfluencerChangeListener(this);
        _influencers = GetInfluencingAttaches();
        _influencers.Reverse();
        foreach (var influencer in _influencers) influencer.AddInfluencerChangeListener(this);
    }

    /// <summary>Throws an exception if this node follows itself, directly or through others.</summary>
    public void CheckAttachmentValidity()
    {
        if (GetInfluencingAttaches().Skip(1).Contains(this))
            throw new InvalidOperationException($"Circular reference in attach {Node.Name} ({nameof(Attach)})");
    }

    internal void BeginFrame() => SyncedForFrame = false;

    /// <summary>Updates the position for this frame, after all nodes that it depends on.</summary>
    internal void Follow()
    {
        if (SyncedForFrame) return;
        foreach (var influencer in _influencers)
        {
            if (influencer.IsDestroyed)
            {
                UpdateInfluencerList();
                return;
            }
            influencer.Sync();
        }
    }

    protected override void OnCreated() => UpdateInfluencerList();

    protected override void OnParentChanged()
    {
        CheckAttachmentValidity();
        UpdateInfluencerList();
        TriggerInfluencerChangeListeners();
    }

    protected override void OnChildrenChanged() => CheckAttachmentValidity();

    protected override void OnDestroy()
    {
        foreach (var influencer in _influencers) influencer.RemoveInfluencerChangeListener(this);
        Attachable?.Destroy();
    }

    private List<Attach> GetInfluencingAttaches(List<Attach> path)
    {
        if (AttachedTo == null) return [];
        List<Attach> all = [this];
        if (path.Contains(this)) return all;
        foreach (var ancestor in OvrinaU.GetComponentsInParents<Attach>(AttachedTo)) all.AddRange(ancestor.GetInfluencingAttaches([.. path, this]));
        return all;
    }

    // Removes the marker from the node that was followed before, and adds one to the new node.
    private void ReplaceAttachable()
    {
        _lastAttachedTo = AttachedTo;
        Attachable?.DestroyNow();
        Attachable = null;
        MarkHidden(AttachedTo != null);
        if (AttachedTo == null) return;
        Attachable = new(AttachableName);
        AttachedTo.Add(Attachable);
        var target = BlendEnd.GetWorld(AttachedTo);
        var pose = ScaleOffset ? BlendEnd.AddInWorld(target, Offset) : BlendEnd.Add(target, Offset);
        pose.ApplyInWorld(Attachable, Affect);
        CheckAttachmentValidity();
        CheckAttachPath();
        UpdateInfluencerList();
        TriggerInfluencerChangeListeners();
    }

    /// <summary>Stores the names that identify the node being followed, if it is a target.</summary>
    private void CheckAttachPath()
    {
        HasTarget = false;
        if (AttachedTo?.Get<Target>() is not { } target) return;
        HasTarget = true;
        Target = target.Node.Name;
        TargetAvatarComponent = target.GetAvatarComponent()?.Space ?? "";
    }

    // Marks bones that follow others, because they aren't meant to be moved by hand.
    private void MarkHidden(bool isHidden)
    {
        if (!isHidden) Node.Name = Node.Name.Replace(HiddenMark, "");
        else if (Node.GetAbove<BlendBones>() != null && !Node.Name.Contains(HiddenMark.Trim())) Node.Name += HiddenMark;
    }
}
