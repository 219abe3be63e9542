using Stagix;
using Varnolo.Core.Utilities;

namespace Varnolo.Avatars.Rig;

/// <summary>A point in a component that other nodes can follow, identified by its node's name.</summary>
public sealed class Target : RigStagelet
{
    /// <summary>Returns the component that contains this target.</summary>
    public AvatarComponent? GetAvatarComponent() => Node.GetAbove<AvatarComponent>();
}

/// <summary>
/// Makes its node follow another one, like a hat on a head. The followed node gets an invisible child, the attachable, which marks the place for this node. If
/// the followed node is a <see cref="Rig.Target"/>, it's stored by name, so that the hat also follows a new head. The followed node may itself follow another one.
/// All attaches in such a chain are called influencers, and are updated from the top down.
/// </summary>
public sealed partial class Attach : RigStagelet, Attach.InfluencerChangeListener
{
    private readonly List<InfluencerChangeListener> _listeners = [];
    private List<Attach> _influencers = [];
    private Stagenode? _lastAttachedTo;

    /// <summary>Notified when a node above in the chain follows another one than before.</summary>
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

    public bool HasTarget { get; private set; }
    public string Target { get; private set; } = "";
    public string TargetAvatarComponent { get; private set; } = "";

    /// <summary>The child of the followed node that marks the place for this node.</summary>
    public Stagenode? Attachable { get; private set; }

    public string AttachableName => $"{Node.Name}_attach_point";

    /// <summary>The attaches that determine this node's position, topmost first. The last one is this one itself.</summary>
    public IReadOnlyList<Attach> Influencers => _influencers;

    /// <summary>Whether this node has already been moved in this frame.</summary>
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

    public void Detach()
    {
        AttachedTo = null;
        Sync();
    }

    public bool IsAttached() => AttachedTo != null;

    /// <summary>Moves this node to its place at the followed node.</summary>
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

    /// <summary>Finds the influencers again, and listens for changes to them instead of the previous ones.</summary>
    public void UpdateInfluencerList()
    {
        foreach (var influencer in _influencers) influencer.RemoveInfluencerChangeListener(this);
        _influencers = GetInfluencingAttaches();
        _influencers.Reverse();
        foreach (var influencer in _influencers) influencer.AddInfluencerChangeListener(this);
    }

    /// <summary>Returns this attach and all others that determine its position, from the bottom up.</summary>
    public List<Attach> GetInfluencingAttaches() => GetInfluencingAttaches([]);

    /// <summary>Throws an exception if this node follows itself, directly or through others.</summary>
    public void CheckAttachmentValidity()
    {
        var others = GetInfluencingAttaches().Skip(1);
        if (others.Contains(this)) throw new InvalidOperationException($"Circular reference in attach {Node.Name} ({nameof(Attach)})");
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
                // A piece has been removed. This node follows the remaining ones from the next frame on.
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

    /// <param name="path">The attaches that the search has come through. It ends when it reaches one of them again.</param>
    private List<Attach> GetInfluencingAttaches(List<Attach> path)
    {
        if (AttachedTo == null) return [];
        List<Attach> found = [this];
        if (path.Contains(this)) return found;
        List<Attach> extendedPath = [.. path, this];
        foreach (var attach in OvrinaU.GetComponentsInParents<Attach>(AttachedTo)) found.AddRange(attach.GetInfluencingAttaches(extendedPath));
        return found;
    }

    // Removes the attachable from the node that was followed before, and adds one to the new node.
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
}
