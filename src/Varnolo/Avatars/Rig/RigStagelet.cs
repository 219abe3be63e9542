using Stagix;

namespace Varnolo.Avatars.Rig;

/// <summary>
/// A component of the rig. When avatars are built without a running stage, to paint pictures of them, <see cref="CreateAll"/> must be
/// called to initialise the components.
/// </summary>
public abstract class RigStagelet : Stagelet
{
    private bool _isCreated;

    /// <summary>Initialises all rig components of a new tree, parents first, including inactive ones.</summary>
    public static void CreateAll(Stagenode node)
    {
        foreach (var stagelet in node.Stagelets)
            if (stagelet is RigStagelet part) part.Create();
        // Initialising a component may add children, so the number of children can change during the loop.
        for (var i = 0; i < node.Children.Count; i++) CreateAll(node.Children[i]);
    }

    protected sealed override void Awake() => Create();

    protected virtual void OnCreated() { }

    private void Create()
    {
        if (_isCreated) return;
        _isCreated = true;
        OnCreated();
    }
}
