using Stagix;

namespace Varnolo.Avatars.Rig;

/// <summary>
/// A part of the rig. Avatars are also built where no stage runs, to paint a picture of them: there whoever builds one
/// wakes its parts by hand.
/// </summary>
public abstract class RigStagelet : Stagelet
{
    private bool _isCreated;

    /// <summary>Wakes all parts of a new tree, parents first, also those that are switched off.</summary>
    public static void CreateAll(Stagenode node)
    {
        foreach (var stagelet in node.Stagelets)
            if (stagelet is RigStagelet part) part.Create();
        // Waking may bring new children, and these wake with whoever brings them.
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
