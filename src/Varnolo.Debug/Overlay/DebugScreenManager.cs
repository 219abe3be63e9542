using System.Numerics;
using ImGuiNET;
using Stagix;
using Varnolo.Debug.Qa;

namespace Varnolo.Debug.Overlay;

/// <summary>The overlay's main window, with the menu of all screens and the active screen.</summary>
internal sealed class DebugScreenManager : Stagelet, IGuiWindow
{
    private const int ButtonsInRow = 2;
    private const float BarHeight = 40;

    private readonly List<DebugScreen> _screens = [];
    private DebugScreen? _activeScreen;
    private int _lastActivity;
    private float _closeTimer;

    /// <summary>Whether the overlay opens when it starts.</summary>
    public bool IsVisibleOnStart { get; set; }

    public bool IsVisible { get; private set; }

    /// <summary>The screen that is shown when the overlay opens for the first time.</summary>
    public DebugScreen? DefaultScreen { get; set; }

    /// <summary>Screens with a button in the top bar.</summary>
    public List<DebugScreen> PinnedScreens { get; } = [];

    /// <summary>Whether the overlay hides itself when there has been no input for a while.</summary>
    public bool AutomaticClose { get; set; } = true;

    public float AutomaticCloseTimeSeconds { get; set; } = 30;

    public IReadOnlyList<DebugScreen> Screens => _screens;

    public DebugScreen? ActiveScreen => _activeScreen;

    bool IGuiWindow.IsOpen => IsVisible && IsRunning;

    bool IGuiWindow.KeepsInput => true;

    private GuiHost Host => Node.Get<GuiHost>()!;

    /// <summary>Whether there has been any input since the last frame in which the overlay was visible.</summary>
    internal bool HasNewInput => Host.Activity != _lastActivity;

    /// <summary>Opens the overlay with the given screen, if it is registered.</summary>
    public void RequestFocus(DebugScreen toFocus)
    {
        if (!_screens.Contains(toFocus)) return;
        Open();
        SetNewScreen(toFocus);
    }

    public void Open()
    {
        Enabled = true;
        SetVisible(true);
    }

    public void Close()
    {
        Enabled = false;
        SetVisible(false);
    }

    /// <summary>Shows or hides the overlay while it is enabled.</summary>
    public void SetVisible(bool visible)
    {
        IsVisible = visible;
        if (visible) Resume();
        else PauseActiveScreen();
    }

    /// <summary>Continues with the active screen or, the first time, with the default screen.</summary>
    private void Resume()
    {
        _closeTimer = 0;
        var firstScreen = DefaultScreen;
        DefaultScreen = null;
        if (firstScreen != null) SetNewScreen(firstScreen);
        else _activeScreen?.Enabled = true;
    }

    private void PauseActiveScreen()
    {
        if (_activeScreen?.IsRunInBackground() == false) _activeScreen.Enabled = false;
    }

    public void RegisterScreen(DebugScreen screen)
    {
        if (!_screens.Contains(screen)) _screens.Add(screen);
        _screens.Sort(static (one, other) => GetPosition(one).CompareTo(GetPosition(other)));

        // Screens without a group come first.
        static (bool IsInGroup, string Name) GetPosition(DebugScreen screen) => (screen.GetName().Contains('/'), screen.GetName());
    }

    public void UnregisterScreen(DebugScreen screen) => _screens.Remove(screen);

    /// <summary>Shows a screen, or the menu if it is null.</summary>
    public void SetNewScreen(DebugScreen? screen)
    {
        PauseActiveScreen();
        _activeScreen = screen;
        screen?.Enabled = true;
    }

    protected override void Awake()
    {
        Own(Host.Add(this));
        Enabled = IsVisibleOnStart;
    }

    protected override void OnEnable() => SetVisible(true);

    protected override void OnDisable() => SetVisible(false);

    protected override void Update()
    {
        if (!IsVisible || !AutomaticClose) return;
        if (HasNewInput)
        {
            _lastActivity = Host.Activity;
            _closeTimer = 0;
            return;
        }
        _closeTimer += Stage.Clock.UnscaledDelta;
        if (_closeTimer >= AutomaticCloseTimeSeconds) SetVisible(false);
    }

    void IGuiWindow.Draw(Vector2 screen)
    {
        ImGui.SetNextWindowPos(default);
        ImGui.SetNextWindowSize(screen);
        ImGui.Begin("Dashboard", Gui.FixedWindow);
        DrawBar();
        // The bar has a button that closes the overlay.
        if (Enabled)
        {
            ImGui.BeginChild(_activeScreen?.GetName() ?? "Menu");
            if (_activeScreen != null) _activeScreen.DrawPage(ImGui.GetContentRegionAvail());
            else DrawMenu();
            ImGui.EndChild();
            _activeScreen?.LateDrawGUI();
        }
        ImGui.End();
    }

    void IGuiWindow.OnFailed(Exception failure) => _activeScreen?.OnFailed(failure);

    private void DrawBar()
    {
        if (ImGui.Button(_activeScreen == null ? "✘ Close" : "◄ Menu", new(96, BarHeight)))
        {
            if (_activeScreen == null) Enabled = false;
            else SetNewScreen(null);
        }
        ImGui.SameLine();
        ImGui.SetCursorPosY(ImGui.GetCursorPosY() + 8);
        Gui.Heading(_activeScreen == null ? "Dashboard Menu" : $"Dashboard: {_activeScreen.GetName()}");
        if (ManualTestManager.Instance is { IsAvailable: true } qa)
        {
            ImGui.SameLine(0, 24);
            qa.DrawToggle();
        }
        foreach (var pinned in PinnedScreens)
        {
            ImGui.SameLine(0, 8);
            if (Gui.Button(pinned.GetName(), id: $"pinned {pinned.GetName()}")) SetNewScreen(pinned);
        }
        ImGui.Separator();
    }

    private void DrawMenu()
    {
        var spacing = ImGui.GetStyle().ItemSpacing.X * (ButtonsInRow - 1);
        var width = (ImGui.GetContentRegionAvail().X - spacing) / ButtonsInRow;
        for (var i = 0; i < _screens.Count; i++)
        {
            if (i % ButtonsInRow > 0) ImGui.SameLine();
            if (!ImGui.Button(_screens[i].GetName(), new(width, BarHeight))) continue;
            SetNewScreen(_screens[i]);
            break;
        }
    }
}
