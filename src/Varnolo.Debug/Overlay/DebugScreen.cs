using System.Numerics;
using Stagix;
using Varnolo.Core.Services;

namespace Varnolo.Debug.Overlay;

/// <summary>
/// The base class of the overlay's screens. A screen only runs while it is shown, unless it runs in the background.
/// It gets its services each time it opens.
/// </summary>
internal abstract class DebugScreen : StageletServiceReceiver
{
    private readonly PageGuard _guard;

    protected DebugScreen() => _guard = new(this);

    /// <summary>
    /// The manager that lists the screen. By default, the screen finds it and registers itself when it wakes. Code that sets it earlier must also register
    /// the screen.
    /// </summary>
    public DebugScreenManager? Manager { get; set; }

    /// <summary>The group and the screen's own name, separated by a slash.</summary>
    public virtual string GetName() => Node.Name;

    public virtual void DrawGUI(int width, int height) { }

    /// <summary>Draws outside the screen's own area.</summary>
    public virtual void LateDrawGUI() { }

    public virtual bool IsRunInBackground() => false;

    protected override void Awake() => Init();

    protected override void OnEnable() => _guard.InjectServices();

    protected override void OnDestroy() => UnregisterFromManager();

    protected void Init()
    {
        var isRegisteredByCaller = Manager != null;
        if (isRegisteredByCaller) return;
        Manager = FindManager();
        RegisterWithManager();
        if (!IsRunInBackground()) Enabled = false;
    }

    protected DebugScreenManager? FindManager()
    {
        for (var at = Node; at != null; at = at.Parent)
            if (at.Get<DebugScreenManager>() is { } manager) return manager;
        return Stage.Scenes.FindFirst<DebugScreenManager>();
    }

    protected void RegisterWithManager()
    {
        if (Manager != null) Manager.RegisterScreen(this);
        else Log.Error($"[{GetType().Name}] Manager was null, could not register");
    }

    protected void UnregisterFromManager() => Manager?.UnregisterScreen(this);

    internal void DrawPage(Vector2 size)
    {
        if (!_guard.DrawProblem()) DrawGUI((int)size.X, (int)size.Y);
    }

    internal void OnFailed(Exception failure) => _guard.OnFailed(failure);
}
