using System.Numerics;
using ImGuiNET;
using Stagix;
using Varnolo.Core.Services;

namespace Varnolo.Debug.Overlay;

/// <summary>
/// A window over the running game. Input outside the window still reaches the game. A key opens and closes the window, except while text
/// is being typed.
/// </summary>
internal abstract class FloatingPanel : StageletServiceReceiver, IGuiWindow
{
    private readonly PageGuard _guard;
    private bool _needsScrollbar;

    protected FloatingPanel() => _guard = new(this);

    public bool IsOpen { get; private set; }

    bool IGuiWindow.KeepsInput => false;

    protected abstract string Title { get; }

    /// <summary>The key that shows or hides the window.</summary>
    protected abstract Key ToggleKey { get; }

    /// <summary>The key that only hides the window, because it opens another one in the same place.</summary>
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
        if (isOpen && !IsOpen) _guard.InjectServices();
        if (!isOpen && IsOpen) OnClosed();
        IsOpen = isOpen;
    }

    /// <summary>Draws controls outside the window.</summary>
    private protected virtual void DrawOutside() { }

    void IGuiWindow.Draw(Vector2 screen)
    {
        ImGui.SetNextWindowPos(new(8, 60), ImGuiCond.FirstUseEver);
        var maxSize = screen - new Vector2(16, 68);
        ImGui.SetNextWindowSizeConstraints(default, maxSize);
        var isOpen = true;
        var flags = ImGuiWindowFlags.AlwaysAutoResize | ImGuiWindowFlags.NoSavedSettings;
        if (!_needsScrollbar) flags |= ImGuiWindowFlags.NoScrollbar;
        var isShown = ImGui.Begin(Title, ref isOpen, flags);
        // The tolerance of a pixel prevents a scroll bar for fractional heights.
        _needsScrollbar = ImGui.GetWindowHeight() > maxSize.Y - 1;
        Host.Cover(ImGui.GetWindowPos(), ImGui.GetWindowSize());
        var isReady = isShown && !_guard.DrawProblem();
        if (isReady) DrawPanel();
        ImGui.End();
        if (isReady) DrawOutside();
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
