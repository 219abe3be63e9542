using System.Diagnostics;

namespace Stagix;

/// <summary>A scene that is being loaded. Once built, it stays inactive until its activation is allowed.</summary>
public sealed class SceneLoad
{
    private readonly Func<IEnumerable<Stagenode?>> _build;
    private readonly TaskCompletionSource<Scene> _done = new(TaskCreationOptions.RunContinuationsAsynchronously);
    private IEnumerator<Stagenode?>? _roots;
    private bool _isBuilt;

    internal SceneLoad(Scene scene, Func<IEnumerable<Stagenode?>> build, bool isAdditive)
    {
        Scene = scene;
        _build = build;
        IsAdditive = isAdditive;
    }

    public Scene Scene { get; }

    public bool AllowActivation { get; set; } = true;

    /// <summary>0 before the scene is built, 0.9 while it waits for activation, and 1 when it is live.</summary>
    public float Progress
    {
        get
        {
            if (IsDone) return 1;
            return _isBuilt ? .9f : 0;
        }
    }

    /// <summary>True if the scene is live, or if loading has failed or was cancelled.</summary>
    public bool IsDone => _done.Task.IsCompleted;

    /// <summary>Completes with the live scene, before anything in it has started. Fails if the scene can't be built.</summary>
    public Task<Scene> Done => _done.Task;

    internal bool IsAdditive { get; }

    /// <summary>Whether the scene is complete and may go live.</summary>
    internal bool IsReady => _isBuilt && AllowActivation;

    /// <summary>Continues building the scene if it isn't complete. If that fails, the load is done.</summary>
    /// <param name="maxSeconds">How long to build before stopping at the next pause, in seconds. The next frame continues from there.</param>
    internal void Build(double maxSeconds)
    {
        if (_isBuilt) return;
        var since = Stopwatch.GetTimestamp();
        try
        {
            _roots ??= _build().GetEnumerator();
            while (_roots.MoveNext())
            {
                // Null marks a pause, at which building may continue in the next frame.
                if (_roots.Current is { } root) Scene.Add(root);
                else if (Stopwatch.GetElapsedTime(since).TotalSeconds >= maxSeconds) return;
            }
            _isBuilt = true;
        }
        catch (Exception exception)
        {
            Log.Exception(exception, $"[SceneLoad] Could not build the scene '{Scene.Name}'");
            _done.SetException(exception);
        }
    }

    internal void Finish() => _done.SetResult(Scene);

    internal void Cancel() => _done.SetCanceled();
}
