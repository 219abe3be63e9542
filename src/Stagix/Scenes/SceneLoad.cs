namespace Stagix;

/// <summary>A scene on its way. It waits, built but asleep, until its activation is allowed.</summary>
public sealed class SceneLoad
{
    private readonly Func<IEnumerable<Stagenode>> _build;
    private readonly TaskCompletionSource<Scene> _done = new();
    private bool _isBuilt;

    internal SceneLoad(Scene scene, Func<IEnumerable<Stagenode>> build, bool isAdditive)
    {
        (Scene, _build, IsAdditive) = (scene, build, isAdditive);
    }

    public Scene Scene { get; }

    public bool AllowActivation { get; set; } = true;

    /// <summary>0 before the scene is built, 0.9 while it waits for its activation, 1 when it is live.</summary>
    public float Progress => IsDone ? 1 : _isBuilt ? .9f : 0;

    public bool IsDone => _done.Task.IsCompleted;

    public Task<Scene> Done => _done.Task;

    internal bool IsAdditive { get; }

    internal void Build()
    {
        if (_isBuilt) return;
        _isBuilt = true;
        foreach (var root in _build()) Scene.Add(root);
    }

    internal void Finish() => _done.SetResult(Scene);
}
