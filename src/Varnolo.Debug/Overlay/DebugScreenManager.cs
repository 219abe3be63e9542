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

    /// <summary>Enables this component, which <see cref="DebugScreenManagerActivator"/> may have disabled.</summary>
    public Action SelfActivateAction { get; set; } = static () => { };

    public IReadOnlyList<DebugScreen> Screens => _screens;

    public DebugScreen? ActiveScreen => _activeScreen;

    bool IGuiWindow.IsOpen => IsVisible && IsRunning;

    bool IGuiWindow.KeepsInput => true;

    private GuiHost Host => Node.Get<GuiHost>()!;

    /// <summary>Adds a screen to the existing overlay. It isn't in the menu until it is registered.</summary>
    public static DebugScreen? Add(Type type)
    {
        var manager = Stage.Current.Scenes.FindFirst<DebugScreenManager>(onlyActive: false);
        if (manager == null)
        {
            Log.Error("[DebugScreenManager] No Instance of DebugScreenManager found");
            return null;
        }
        if (!type.IsAssignableTo(typeof(DebugScreen)))
        {
            Log.Error("[DebugScreenManager] must by typeof DebugScreen");
            return null;
        }
        var screen = (DebugScreen)Activator.CreateInstance(type)!;
        screen.Manager = manager;
        manager.Node.Add(screen);
        return screen;
    }

    /// <summary>Whether the tester has moved the mouse, or used any other input, since the overlay last checked.</summary>
    public static bool HasMouseMoved()
    {
        var manager = Stage.Current.Scenes.FindFirst<DebugScreenManager>();
        return manager != null && manager.Host.Activity != manager._lastActivity;
    }

    /// <summary>Opens the overlay with the given screen, if it is registered.</summary>
    public void RequestFocus(DebugScreen toFocus)
    {
        if (!_screens.Contains(toFocus)) return;
        SelfActivateAction();
        // Otherwise, opening the overlay for the first time would show the default screen instead.
        DefaultScreen = null;
        SetNewScreen(toFocus);
        SetVisible(true);
    }

    public void SetVisible(bool visible)
    {
        IsVisible = visible;
        if (!visible)
        {
            if (_activeScreen?.IsRunInBackground() == false) _activeScreen.Enabled = false;
            return;
        }
        _closeTimer = 0;
        _activeScreen?.Enabled = true;
        if (DefaultScreen == null) return;
        SetNewScreen(DefaultScreen);
        DefaultScreen = null;
    }

    public void ToggleVisible() => SetVisible(!IsVisible);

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
        if (_activeScreen?.IsRunInBackground() == false) _activeScreen.Enabled = false;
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
        if (Host.Activity != _lastActivity)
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
        if (ManualTestManager.Instance is { ShowQA: true } qa)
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
