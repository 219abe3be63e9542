namespace Stagix;

/// <summary>
/// The scenes of a stage: the registered ones, the loaded ones, and the active one, in which the game looks for nodes. Scenes go
/// live at the beginning of a frame: components wake first, then <see cref="Loaded"/> is raised, and only then do components start.
/// </summary>
public sealed class SceneSet
{
    private readonly Stage _stage;
    private readonly Dictionary<int, (string Name, Func<IEnumerable<Stagenode?>> Build)> _registered = [];
    private readonly List<Scene> _loaded = [];
    private readonly List<SceneLoad> _loading = [];
    private readonly List<(Scene Scene, TaskCompletionSource Done)> _unloading = [];
    private Scene? _active;

    internal SceneSet(Stage stage)
    {
        _stage = stage;
        Persistent = new Scene("Persistent");
        Persistent.GoLive(stage);
    }

    public event Action<Scene>? Loaded;
    public event Action<Scene>? Unloaded;
    public event Action<Scene?>? ActiveChanged;

    public IReadOnlyList<Scene> All => _loaded;

    /// <summary>Contains the nodes that outlive their scenes.</summary>
    public Scene Persistent { get; }

    public Scene? Active
    {
        get => _active;
        set
        {
            if (value == _active) return;
            if (value is { IsLoaded: false }) throw new InvalidOperationException($"[SceneSet] '{value.Name}' is not loaded");
            _active = value;
            ActiveChanged.Raise(value, nameof(SceneSet));
        }
    }

    /// <summary>The root nodes of all scenes, in drawing order.</summary>
    public IEnumerable<Stagenode> Roots => _loaded.SelectMany(static scene => scene.Roots).Concat(Persistent.Roots);

    /// <summary>Registers a scene, so that it can be loaded by its number.</summary>
    /// <param name="build">Returns the root nodes. Null marks a pause, at which a frame can be drawn while the stage is loading.</param>
    public void Register(int buildIndex, string name, Func<IEnumerable<Stagenode?>> build) => _registered.Add(buildIndex, (name, build));

    public Scene? Find(int buildIndex) => _loaded.Find(scene => scene.BuildIndex == buildIndex);

    /// <summary>Returns the first component of a type in the loaded scenes.</summary>
    public T? FindFirst<T>(bool onlyActive = true) where T : class =>
        Roots.Select(root => root.GetBelow<T>(onlyActive)).FirstOrDefault(static found => found != null);

    /// <summary>Starts loading a registered scene. It goes live at the beginning of a later frame.</summary>
    /// <param name="additive">If false, unloads all other registered scenes, including those that are still loading. Scenes created by <see cref="Show"/>
    /// stay.</param>
    public SceneLoad Load(int buildIndex, bool additive = true)
    {
        if (!_registered.TryGetValue(buildIndex, out var registered))
            throw new ArgumentException($"[SceneSet] There is no scene with the build index {buildIndex}");
        var load = new SceneLoad(new Scene(registered.Name, buildIndex), registered.Build, additive);
        _loading.Add(load);
        return load;
    }

    /// <summary>Immediately puts nodes on the stage, in a new scene.</summary>
    public Scene Show(string name, params IEnumerable<Stagenode> roots)
    {
        using var context = _stage.MainThread.Enter();
        var scene = new Scene(name);
        foreach (var root in roots) scene.Add(root);
        GoLive(scene);
        return scene;
    }

    /// <summary>Unloads the scene at the end of this frame.</summary>
    public Task Unload(Scene scene)
    {
        var done = new TaskCompletionSource(TaskCreationOptions.RunContinuationsAsynchronously);
        _unloading.Add((scene, done));
        return done.Task;
    }

    /// <summary>Continues building the scenes that are being loaded. Those that are complete go live.</summary>
    /// <param name="maxSeconds">How long building a scene may take in this frame, in seconds.</param>
    internal void Advance(double maxSeconds)
    {
        if (_loading.Count == 0) return;
        foreach (var load in _loading.ToArray())
        {
            // An earlier one may have cancelled this one.
            if (!_loading.Contains(load)) continue;
            load.Build(maxSeconds);
            var hasFailed = load.IsDone;
            if (hasFailed) _loading.Remove(load);
            else if (load.IsReady) Activate(load);
        }
    }

    internal void FinishUnloading()
    {
        if (_unloading.Count == 0) return;
        var unloading = _unloading.ToArray();
        _unloading.Clear();
        foreach (var (scene, done) in unloading)
        {
            End(scene);
            done.SetResult();
        }
    }

    internal void EndAll()
    {
        foreach (var scene in _loaded.ToArray()) End(scene);
        Persistent.End();
    }

    private void Activate(SceneLoad load)
    {
        _loading.Remove(load);
        if (!load.IsAdditive) EndRegistered();
        GoLive(load.Scene);
        load.Finish();
    }

    private void GoLive(Scene scene)
    {
        _loaded.Add(scene);
        scene.GoLive(_stage);
        Loaded.Raise(scene, nameof(SceneSet));
        Active ??= scene;
    }

    /// <summary>Ends all registered scenes, including those that are still loading.</summary>
    private void EndRegistered()
    {
        foreach (var load in _loading) load.Cancel();
        _loading.Clear();
        foreach (var scene in _loaded.Where(static scene => scene.BuildIndex >= 0).ToArray()) End(scene);
    }

    private void End(Scene scene)
    {
        if (!_loaded.Remove(scene)) return;
        scene.End();
        if (_active == scene) Active = _loaded.LastOrDefault();
        Unloaded.Raise(scene, nameof(SceneSet));
    }
}
