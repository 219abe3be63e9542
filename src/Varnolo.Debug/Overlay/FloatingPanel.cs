using System.Numerics;
using ImGuiNET;
using Stagix;
using Varnolo.Core.Services;

namespace Varnolo.Debug.Overlay;

/// <summary>A window that lies beside the game, which goes on. A key opens and closes it, unless somebody types.</summary>
internal abstract class FloatingPanel : StageletServiceReceiver, IGuiWindow
{
    private readonly PageGuard _guard;
    private bool _isTall;

    protected FloatingPanel() => _guard = new(this);

    public bool IsOpen { get; private set; }

    bool IGuiWindow.KeepsInput => false;

    protected abstract string Title { get; }

    /// <summary>Shows the window, and hides it again.</summary>
    protected abstract Key ToggleKey { get; }

    /// <summary>Only hides it: the other window that shares its place opens.</summary>
    protected abstract Key HideKey { get; }

    internal GuiHost Host => Node.Get<GuiHost>()!;

    protected override void Awake()
    {
        Own(Host.Add(this), new Subscription(() => Stage.Input.KeyPressed -= OnKey));
        Stage.Input.KeyPressed += OnKey;
    }

    protected abstract void DrawPanel();

    private protected virtual void OnClosed() { }

    protected void SetOpen(bool isOpen)
    {
        if (isOpen && !IsOpen) _guard.TakeServices();
        if (!isOpen && IsOpen) OnClosed();
        IsOpen = isOpen;
    }

    /// <summary>Draws what lies beside the window.</summary>
    private protected virtual void DrawBeside() { }

    void IGuiWindow.Draw(Vector2 screen)
    {
        ImGui.SetNextWindowPos(new(8, 60), ImGuiCond.FirstUseEver);
        var most = screen - new Vector2(16, 68);
        ImGui.SetNextWindowSizeConstraints(default, most);
        var isOpen = true;
        var isShown = ImGui.Begin(
            Title, ref isOpen, ImGuiWindowFlags.AlwaysAutoResize | ImGuiWindowFlags.NoSavedSettings | (_isTall ? 0 : ImGuiWindowFlags.NoScrollbar));
        // A height with a fraction would have a scroll bar for less than a pixel.
        _isTall = ImGui.GetWindowHeight() > most.Y - 1;
        Host.Cover(ImGui.GetWindowPos(), ImGui.GetWindowSize());
        var isReady = isShown && _guard.LetsDraw();
        if (isReady) DrawPanel();
        ImGui.End();
        if (isReady) DrawBeside();
        if (!isOpen) SetOpen(false);
    }

    void IGuiWindow.OnFailed(Exception failure) => _guard.OnFailed(failure);

    private void OnKey(Key key, KeyModifiers modifiers)
    {
        if (Stage.Input.Focus != null || modifiers != KeyModifiers.None) return;
        if (key == ToggleKey) SetOpen(!IsOpen);
        else if (key == HideKey) SetOpen(false);
    }
}
