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
/// Makes its node follow another one, <see cref="AttachedTo"/>, like a hat on a head. If that node is a <see cref="Rig.Target"/>, its name is remembered, so
/// that the hat can also follow a new head.
/// </summary>
public sealed partial class Attach : RigStagelet, Attach.InfluencerChangeListener
{
    private readonly List<InfluencerChangeListener> _listeners = [];

    /// <summary>
    /// All attaches that must move for this node to reach its place, in this order. This one is the last. For a hat on a head that follows a body, these are
    /// the head's attach and the hat's.
    /// </summary>
    private List<Attach> _chain = [];
    private Stagenode? _lastAttachedTo;

    /// <summary>Moves with other attaches, its influencers: a hat on a head also moves with the body that the head follows.</summary>
    public interface InfluencerChangeListener
    {
        /// <summary>Called when an influencer has started to follow another node.</summary>
        void OnInfluencerChange();
    }

    public Attach() { }

    /// <param name="target">The target's name, such as "Head".</param>
    /// <param name="component">The space of the piece that contains the target, such as "Body".</param>
    public Attach(string target, string component)
    {
        HasTarget = true;
        Target = target;
        TargetAvatarComponent = component;
    }

    /// <summary>The node being followed.</summary>
    public Stagenode? AttachedTo { get; private set; }

    public BlendAffect Affect { get; init; } = BlendAffect.All;

    /// <summary>Whether this node keeps a larger distance from a larger followed node.</summary>
    public bool ScaleOffset { get; init; }

    public BlendEnd Offset { get; init; } = BlendEnd.Normal;

    /// <summary>Whether the names of a target are known, by which the node to follow can be found again.</summary>
    public bool HasTarget { get; private set; }

    /// <summary>The name of the target's node, such as "Head", or an empty string.</summary>
    public string Target { get; private set; } = "";

    /// <summary>The space of the piece that contains the target, such as "Body".</summary>
    public string TargetAvatarComponent { get; private set; } = "";

    /// <summary>An invisible child of the followed node, at the place for this node. It moves and turns with the followed node.</summary>
    internal Stagenode? Marker { get; private set; }

    internal IReadOnlyList<Attach> Chain => _chain;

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
        if (AttachedTo != _lastAttachedTo) ReplaceMarker();
        if (AttachedTo == null || Marker == null) return;
        var place = BlendEnd.GetWorld(Marker);
        place.ApplyInWorld(Node, Affect);
        SyncedForFrame = true;
    }

    public void AddInfluencerChangeListener(InfluencerChangeListener listener) => _listeners.AddUnique(listener);

    public void RemoveInfluencerChangeListener(InfluencerChangeListener listener) => _listeners.Remove(listener);

    /// <summary>Finds the chain again, because a part of it follows another node now.</summary>
    public void OnInfluencerChange() => UpdateChain();

    internal void BeginFrame() => SyncedForFrame = false;

    /// <summary>Moves the nodes that this one depends on, and then this one. Does nothing if it has already moved in this frame.</summary>
    internal void Follow()
    {
        if (SyncedForFrame) return;
        foreach (var attach in _chain)
        {
            if (attach.IsDestroyed)
            {
                // A piece has been removed. This node follows the remaining ones from the next frame on.
                UpdateChain();
                return;
            }
            attach.Sync();
        }
    }

    /// <summary>Finds the chain again, and listens for changes in it instead of the previous one.</summary>
    internal void UpdateChain()
    {
        foreach (var attach in _chain) attach.RemoveInfluencerChangeListener(this);
        _chain = FindChainUpwards();
        _chain.Reverse();
        foreach (var attach in _chain) attach.AddInfluencerChangeListener(this);
    }

    internal void NotifyListeners()
    {
        foreach (var listener in _listeners.ToArray()) listener.OnInfluencerChange();
    }

    /// <summary>Returns this attach, followed by those that it depends on. Returns none if this node doesn't follow another one.</summary>
    internal List<Attach> FindChainUpwards() => FindChainUpwards([]);

    /// <summary>Throws an exception if this node follows itself, directly or through others.</summary>
    internal void ThrowIfCircular()
    {
        // The search begins with this attach. In a circle, it comes back to it and lists it a second time.
        var others = FindChainUpwards().Skip(1);
        if (others.Contains(this)) throw new InvalidOperationException($"Circular reference in attach {Node.Name} ({nameof(Attach)})");
    }

    protected override void OnCreated() => UpdateChain();

    protected override void OnParentChanged()
    {
        ThrowIfCircular();
        UpdateChain();
        NotifyListeners();
    }

    protected override void OnChildrenChanged() => ThrowIfCircular();

    protected override void OnDestroy()
    {
        foreach (var attach in _chain) attach.RemoveInfluencerChangeListener(this);
        Marker?.Destroy();
    }

    /// <param name="path">The attaches that the search has come through. It ends when it reaches one of them again.</param>
    private List<Attach> FindChainUpwards(List<Attach> path)
    {
        if (AttachedTo == null) return [];
        List<Attach> found = [this];
        if (path.Contains(this)) return found;
        List<Attach> extendedPath = [.. path, this];
        // The followed node moves with all nodes above it, and these may follow others.
        foreach (var attach in OvrinaU.GetComponentsInParents<Attach>(AttachedTo)) found.AddRange(attach.FindChainUpwards(extendedPath));
        return found;
    }

    /// <summary>Removes the marker from the node that was followed before, and adds one to the new node.</summary>
    private void ReplaceMarker()
    {
        _lastAttachedTo = AttachedTo;
        Marker?.DestroyNow();
        Marker = null;
        MarkHidden(AttachedTo != null);
        if (AttachedTo == null) return;

        Marker = new($"{Node.Name}_attach_point");
        AttachedTo.Add(Marker);
        var followed = BlendEnd.GetWorld(AttachedTo);
        // Unlike Add, AddInWorld also scales the distance between the two nodes.
        var place = ScaleOffset ? BlendEnd.AddInWorld(followed, Offset) : BlendEnd.Add(followed, Offset);
        place.ApplyInWorld(Marker, Affect);
        ThrowIfCircular();
        RememberTarget();
        UpdateChain();
        NotifyListeners();
    }

    /// <summary>Stores the names that identify the node being followed, if it is a target.</summary>
    private void RememberTarget()
    {
        HasTarget = false;
        if (AttachedTo?.Get<Target>() is not { } target) return;
        HasTarget = true;
        Target = target.Node.Name;
        TargetAvatarComponent = target.GetAvatarComponent()?.Space ?? "";
    }
}
