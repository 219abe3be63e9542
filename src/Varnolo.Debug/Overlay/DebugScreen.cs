using System.Numerics;
using Stagix;
using Varnolo.Core.Services;

namespace Varnolo.Debug.Overlay;

/// <summary>
/// The base of every screen of the overlay. It runs only while it is shown, unless it works in the background, and
/// takes its services each time it opens.
/// </summary>
internal abstract class DebugScreen : StageletServiceReceiver
{
    private readonly PageGuard _guard;

    protected DebugScreen() => _guard = new(this);

    /// <summary>Where it is listed. Whoever has set it before the screen wakes registers it too.</summary>
    public DebugScreenManager? Manager { get; set; }

    /// <summary>A group, a slash, and its own name.</summary>
    public virtual string GetName() => Node.Name;

    public virtual void DrawGUI(int width, int height) { }

    /// <summary>Draws beside the screen's own place.</summary>
    public virtual void LateDrawGUI() { }

    public virtual bool IsRunInBackground() => false;

    protected override void Awake() => Init();

    protected override void OnEnable() => _guard.TakeServices();

    protected override void OnDestroy() => UnregisterFromManager();

    protected void Init()
    {
        if (Manager != null) return;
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
        if (_guard.LetsDraw()) DrawGUI((int)size.X, (int)size.Y);
    }

    internal void OnFailed(Exception failure) => _guard.OnFailed(failure);
}
