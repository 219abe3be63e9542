using Stagix;
using Varnolo.Core.Utilities;

namespace Varnolo.Avatars.Rig;

/// <summary>
/// Makes its node follow another one, like a hat on a head. If the followed node is a <see cref="Target"/>, its address is remembered, so that the hat can also
/// follow a new head.
/// </summary>
public sealed partial class Attach : RigStagelet, Attach.InfluencerChangeListener
{
    private readonly List<InfluencerChangeListener> _listeners = [];
    private List<Attach> _influencers = [];

    public Attach() { }

    /// <param name="target">The target's name, such as "Head".</param>
    /// <param name="component">The space of the component that contains the target, such as "Body".</param>
    public Attach(string target, string component) => TargetAddress = new TargetAddress(target, component);

    /// <summary>Is told when one of the attaches that influence it has started to follow another node.</summary>
    public interface InfluencerChangeListener
    {
        void OnInfluencerChange();
    }

    /// <summary>The node being followed.</summary>
    public Stagenode? AttachedTo { get; private set; }

    /// <summary>Identifies the target to follow. Null if the followed node isn't a target.</summary>
    public TargetAddress? TargetAddress { get; private set; }

    /// <summary>Which parts of the followed node's pose this node takes on.</summary>
    public BlendAffect Affect { get; init; } = BlendAffect.All;

    /// <summary>This node's place, relative to the followed node.</summary>
    public BlendEnd Offset { get; init; } = BlendEnd.Normal;

    /// <summary>Whether the distance from the followed node grows with that node's size.</summary>
    public bool ScaleOffset { get; init; }

    /// <summary>An invisible child of the followed node, at the place for this node.</summary>
    internal Stagenode? AttachPoint { get; private set; }

    /// <summary>
    /// The attaches that determine this node's place, in the order in which they must move. For a hat on a head that follows a body, these are the head's and then
    /// the hat's own.
    /// </summary>
    public IReadOnlyList<Attach> Influencers => _influencers;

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
        MarkHidden(false);
    }

    public bool IsAttached() => AttachedTo != null;

    /// <summary>Moves this node to its place at the followed node.</summary>
    public void Sync()
    {
        if (AttachPoint != null) BlendEnd.GetWorld(AttachPoint).ApplyInWorld(Node, Affect);
    }

    /// <summary>Moves the nodes that this one depends on, and then this one.</summary>
    internal void SyncWithInfluencers()
    {
        foreach (var attach in _influencers)
        {
            if (attach.IsDestroyed)
            {
                // A piece has been removed. This node follows the remaining ones from the next frame on.
                UpdateInfluencerList();
                return;
            }
            attach.Sync();
        }
    }

    public void AddInfluencerChangeListener(InfluencerChangeListener listener) => _listeners.AddUnique(listener);

    public void RemoveInfluencerChangeListener(InfluencerChangeListener listener) => _listeners.Remove(listener);

    public void TriggerInfluencerChangeListeners()
    {
        foreach (var listener in _listeners.ToArray()) listener.OnInfluencerChange();
    }

    public void OnInfluencerChange() => UpdateInfluencerList();

    public void UpdateInfluencerList()
    {
        foreach (var attach in _influencers) attach.RemoveInfluencerChangeListener(this);
        _influencers = GetInfluencingAttaches();
        _influencers.Reverse();
        foreach (var attach in _influencers) attach.AddInfluencerChangeListener(this);
    }

    /// <summary>Returns this attach, followed by those that it depends on. Returns none if this node doesn't follow another one.</summary>
    public List<Attach> GetInfluencingAttaches() => GetInfluencingAttaches([]);

    /// <summary>Throws an exception if this node follows itself, directly or through others.</summary>
    internal void ThrowIfCircular()
    {
        // The search begins with this attach. In a circle, it comes back to it and lists it a second time.
        var others = GetInfluencingAttaches().Skip(1);
        if (others.Contains(this)) throw new InvalidOperationException($"Circular reference in attach {Node.Name} ({nameof(Attach)})");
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
        foreach (var attach in _influencers) attach.RemoveInfluencerChangeListener(this);
        AttachPoint?.Destroy();
    }

    private void Follow(Stagenode node)
    {
        AttachedTo = node;
        RemoveAttachPoint();
        MarkHidden(true);
        AddAttachPoint(node);
        ThrowIfCircular();
        TargetAddress = node.Get<Target>()?.Address;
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

    /// <param name="path">The attaches that the search has come through. It ends when it reaches one of them again.</param>
    private List<Attach> GetInfluencingAttaches(List<Attach> path)
    {
        if (AttachedTo == null) return [];
        List<Attach> found = [this];
        if (path.Contains(this)) return found;
        List<Attach> extendedPath = [.. path, this];
        // The followed node moves with all nodes above it, and these may follow others.
        for (var ancestor = AttachedTo; ancestor != null; ancestor = ancestor.Parent)
            foreach (var attach in ancestor.GetAll<Attach>()) found.AddRange(attach.GetInfluencingAttaches(extendedPath));
        return found;
    }
}
