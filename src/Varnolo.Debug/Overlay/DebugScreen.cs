using System.Numerics;
using Stagix;
using Varnolo.Core.Services;

namespace Varnolo.Debug.Overlay;

/// <summary>
/// The base of every screen of the overlay. It runs only while it is shown, unless it works in the background, and
/// takes its services each time it opens: the game around it may have begun anew.
/// </summary>
public abstract class DebugScreen : StageletServiceReceiver
{
    private ServicesConfigurationProvider? _source;
    private string[] _missing = [];
    private Exception? _failure;

    /// <summary>Where it is listed. Whoever has set it before the screen wakes registers it too.</summary>
    public DebugScreenManager? Manager { get; set; }

    /// <summary>A group, a slash, and its own name.</summary>
    public virtual string GetName() => Node.Name;

    public virtual void DrawGUI(int width, int height) { }

    /// <summary>Draws beside the screen's own place.</summary>
    public virtual void LateDrawGUI() { }

    public virtual bool IsRunInBackground() => false;

    protected override void Awake() => Init();

    protected override void OnEnable() => TakeServices();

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

    /// <summary>Draws the screen, or why it cannot be shown.</summary>
    internal void DrawPage(Vector2 size)
    {
        if (_missing.Length > 0 || _source != ServicesConfigurationProvider.Instance) TakeServices();
        if (_failure != null)
        {
            Gui.Bold("This screen has failed", Gui.Red);
            if (Gui.Button("Try again")) _failure = null;
            else Gui.Paragraph($"{_failure}");
        }
        else if (_missing.Length > 0) Gui.Paragraph($"Missing now: {string.Join(", ", _missing)}");
        else DrawGUI((int)size.X, (int)size.Y);
    }

    internal void OnFailed(Exception failure) => _failure = failure;

    private void TakeServices()
    {
        var before = _missing;
        (_source, _missing) = (ServicesConfigurationProvider.Instance, GameServices.Fill(this));
        // Asked in every frame, it is told once.
        if (_missing.Length > 0 && !_missing.SequenceEqual(before)) Log.Info($"[{GetType().Name}] Missing now: {string.Join(", ", _missing)}");
    }
}
