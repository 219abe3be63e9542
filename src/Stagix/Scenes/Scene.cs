namespace Stagix;

/// <summary>
/// A set of nodes that are loaded and unloaded together. Scenes are drawn on top of each other in the
/// order in which they were loaded.
/// </summary>
public sealed class Scene(string name, int buildIndex = -1)
{
    public string Name { get; } = name;

    /// <summary>The number under which the scene was registered, or −1 if it wasn't.</summary>
    public int BuildIndex { get; } = buildIndex;

    public bool IsLoaded => LiveStage != null;

    public IReadOnlyList<Stagenode> Roots => RootList;

    internal List<Stagenode> RootList { get; } = [];

    internal Stage? LiveStage { get; private set; }

    public void Add(Stagenode root)
    {
        if (root.Parent != null || root.Scene != null) throw new InvalidOperationException($"[Scene] '{root.Name}' is already part of another tree");
        root.SetScene(this);
        RootList.Add(root);
        if (LiveStage != null) root.EnterStage(LiveStage);
    }

    /// <summary>Wakes everything in the scene.</summary>
    internal void GoLive(Stage stage)
    {
        LiveStage = stage;
        // An earlier root may already have moved or woken this one.
        foreach (var root in RootList.ToArray())
            if (root.Stage == null && root.Scene == this) root.EnterStage(stage);
    }

    /// <summary>Disables everything in the scene, and then destroys it.</summary>
    internal void End()
    {
        foreach (var root in RootList.ToArray()) root.Leave();
        foreach (var root in RootList.ToArray()) root.DestroyNow();
        LiveStage = null;
    }
}
