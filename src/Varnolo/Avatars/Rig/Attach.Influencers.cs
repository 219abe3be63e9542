using Stagix;
using Varnolo.Core.Utilities;

namespace Varnolo.Avatars.Rig;

// A followed node can itself follow another one: a hat follows a head, which follows a body. The head must then move before the hat. The attaches that
// determine a node's place are called its influencers.
public sealed partial class Attach : Attach.InfluencerChangeListener
{
    private readonly List<InfluencerChangeListener> _listeners = [];

    /// <summary>Is told when one of its influencers has started to follow another node.</summary>
    public interface InfluencerChangeListener
    {
        void OnInfluencerChange();
    }

    /// <summary>The influencers in the order in which they must move. The last one is this attach itself.</summary>
    public IReadOnlyList<Attach> Influencers { get; private set; } = [];

    public void AddInfluencerChangeListener(InfluencerChangeListener listener) => _listeners.AddUnique(listener);

    public void RemoveInfluencerChangeListener(InfluencerChangeListener listener) => _listeners.Remove(listener);

    public void TriggerInfluencerChangeListeners()
    {
        foreach (var listener in _listeners.ToArray()) listener.OnInfluencerChange();
    }

    public void OnInfluencerChange() => UpdateInfluencerList();

    /// <summary>Finds the influencers again, and listens to them instead of the previous ones.</summary>
    public void UpdateInfluencerList()
    {
        foreach (var attach in Influencers) attach.RemoveInfluencerChangeListener(this);
        Influencers = FindInfluencers(path: []);
        foreach (var attach in Influencers) attach.AddInfluencerChangeListener(this);
    }

    /// <summary>Moves everything that this node depends on, and then this node.</summary>
    internal void SyncWithInfluencers()
    {
        foreach (var attach in Influencers)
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

    /// <summary>Throws an exception if this node follows itself, directly or through others.</summary>
    internal void ThrowIfCircular()
    {
        // In a circle, the search comes back to this attach and lists it a second time.
        var isCircular = FindInfluencers(path: []).Count(attach => attach == this) > 1;
        if (isCircular) throw new InvalidOperationException($"Circular reference in attach {Node.Name} ({nameof(Attach)})");
    }

    /// <summary>Finds the <see cref="Influencers"/>.</summary>
    /// <param name="path">The attaches that the search has come through. It ends when it reaches one of them again.</param>
    internal List<Attach> FindInfluencers(List<Attach> path)
    {
        if (AttachedTo == null) return [];
        List<Attach> found = [this];
        if (path.Contains(this)) return found;
        List<Attach> extendedPath = [.. path, this];
        // The followed node moves with all nodes above it, and these may follow others.
        for (var ancestor = AttachedTo; ancestor != null; ancestor = ancestor.Parent)
            foreach (var attach in ancestor.GetAll<Attach>()) found.InsertRange(0, attach.FindInfluencers(extendedPath));
        return found;
    }
}
