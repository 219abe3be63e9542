using System.Numerics;
using ImGuiNET;
using Stagix;
using Varnolo.Core;
using Varnolo.Core.Services;
using Varnolo.Debug.Configurations;
using Varnolo.Debug.Overlay;
using Varnolo.Debug.Visits;
using Varnolo.Settings;

namespace Varnolo.Debug.Qa;

/// <summary>
/// The QA mode, toggled with the Q key. Shows the version and small buttons beside the game elements that they change, and optionally a
/// <see cref="MethodList"/>.
/// </summary>
internal sealed partial class ManualTestManager : Stagelet, IGuiWindow
{
    private const float CharacterWidth = 9, ButtonPadding = 9, ButtonHeight = 30;
    private const int FramesBetweenScans = 20;

    /// <summary>The size of the screen for which the buttons' absolute offsets are defined.</summary>
    private static readonly Vector2 ReferenceSize = new(720, 1280);

    private static readonly List<IQAMethodCalledListener> QAMethodCalledListeners = [];

    private string _version = "";

    public ManualTestManager() => List = new(this);

    public static ManualTestManager? Instance { get => field.OnStage(); private set; }

    /// <summary>Whether the QA mode exists at all. Players' builds don't have it.</summary>
    public bool IsAvailable { get; set; }

    /// <summary>Whether the QA mode is on, and shows its buttons.</summary>
    public bool IsOn { get; set; }

    /// <summary>Called in every frame if the QA mode is available, with whether it is on.</summary>
    public static Action<bool>? OnShowDebugMenu { get; set; }

    /// <summary>The small buttons beside game elements. Each runs an action without arguments.</summary>
    public List<QAMethod> Buttons { get; } = [];

    /// <summary>Can also be open while the QA mode is off.</summary>
    public MethodList List { get; }

    bool IGuiWindow.IsOpen
    {
        get
        {
            var isOverlayInFront = Node.Get<DebugScreenManager>()?.IsVisible == true;
            var hasContent = IsOn || List.IsOpen;
            return IsAvailable && hasContent && !isOverlayInFront;
        }
    }

    bool IGuiWindow.KeepsInput => false;

    private GuiHost Host => Node.Get<GuiHost>()!;

    public static void AddQAMethodCalledListener(IQAMethodCalledListener listener)
    {
        if (!QAMethodCalledListeners.Contains(listener)) QAMethodCalledListeners.Add(listener);
    }

    public static void RemoveQAMethodCalledListener(IQAMethodCalledListener listener) => QAMethodCalledListeners.Remove(listener);

    public static void TriggerQAMethodCalledListeners(QAMethod method)
    {
        foreach (var listener in QAMethodCalledListeners.ToArray()) listener.OnQAMethodCalled(method);
    }

    public void AddQAButton(QAMethod button)
    {
        var isKnown = Buttons.Exists(known => known.Id == button.Id && known.Script == button.Script);
        if (!isKnown) Buttons.Add(button);
    }

    /// <summary>Notifies the listeners, and then runs the button's action, which can open another screen.</summary>
    public void Call(QAMethod button)
    {
        TriggerQAMethodCalledListeners(button);
        try
        {
            button.Run();
        }
        catch (Exception failure)
        {
            Log.Exception(failure, $"[ManualTestManager] {button.ButtonName} failed");
        }
    }

    /// <summary>Returns the version with the build number, as it is shown elsewhere in the game.</summary>
    public string GetVersion()
    {
        if (_version == "") _version = BuildInfo.GetVersion(Stage.Resources);
        return _version;
    }

    protected override void Awake()
    {
        Instance = this;
        // Both the compiled code and the build's configuration must allow it.
        IsAvailable = TesterBuild.IsOn && ProbexConfiguration.MayShowQA;
        Stage.Input.KeyPressed += OnKey;
        Own(Host.Add(this), Log.AddSink(new CrashReportDetails(this)), Log.AddSink(List), new Subscription(() => Stage.Input.KeyPressed -= OnKey));
    }

    protected override void Update()
    {
        if (!IsAvailable) return;
        Buttons.RemoveAll(static button => button.Script.IsDestroyed);
        // Recorded sessions can press the buttons, too.
        var needsButtons = IsOn || AutomatedTestManager.IsBusy;
        if (needsButtons && Stage.Clock.Frame % FramesBetweenScans == 0) QaScriptAttacher.AttachScripts(Stage);
        OnShowDebugMenu?.Invoke(IsOn);
    }

    void IGuiWindow.Draw(Vector2 screen)
    {
        DrawModeBar();
        if (IsOn)
            for (var i = 0; i < Buttons.Count; i++) DrawButton(Buttons[i], i, screen);
        if (List.IsOpen) List.Draw(screen, Host);
    }

    void IGuiWindow.OnFailed(Exception failure) => Log.Warning($"[ManualTestManager] Could not draw the QA mode: {failure}");

    private void OnKey(Key key, KeyModifiers modifiers)
    {
        if (key == Key.Q && modifiers == KeyModifiers.None && Stage.Input.Focus == null) IsOn = !IsOn;
    }

    private void DrawModeBar()
    {
        ImGui.SetNextWindowPos(default);
        ImGui.PushStyleVar(ImGuiStyleVar.WindowPadding, new Vector2(4, 0));
        ImGui.Begin("QA", Gui.FixedWindow | ImGuiWindowFlags.AlwaysAutoResize | ImGuiWindowFlags.NoFocusOnAppearing);
        ImGui.PopStyleVar();
        Host.Cover(ImGui.GetWindowPos(), ImGui.GetWindowSize());
        DrawToggle();
        if (Gui.Button("Manual Log Error")) Log.Error("Manual Log Error");
        Gui.Beside();
        DrawListToggle();
        ImGui.End();
    }

    private void DrawListToggle()
    {
        var isOpen = List.IsOpen;
        if (Gui.Toggle("List", ref isOpen)) List.IsOpen = isOpen;
    }

    /// <summary>Draws the checkbox for the QA mode, and the version.</summary>
    internal void DrawToggle()
    {
        var isOn = IsOn;
        if (Gui.Toggle("QA Mode", ref isOn)) IsOn = isOn;
        Gui.Beside();
        Gui.Label(GetVersion());
    }

    private void DrawButton(QAMethod button, int index, Vector2 screen)
    {
        if (button.Script is not { IsDestroyed: false, Node: { ActiveInTree: true } node }) return;
        if (button.ShouldShow?.Invoke() == false) return;
        var size = new Vector2(button.ButtonName.Length * CharacterWidth + 2 * ButtonPadding, ButtonHeight);
        ImGui.SetNextWindowPos(Vector2.Clamp(FindCentre(button, node, screen) - size / 2, default, screen - size));
        ImGui.SetNextWindowSize(size);
        ImGui.PushStyleVar(ImGuiStyleVar.WindowPadding, Vector2.Zero);
        ImGui.PushStyleVar(ImGuiStyleVar.WindowMinSize, Vector2.One);
        ImGui.Begin($"QA {index}", Gui.FixedWindow | ImGuiWindowFlags.NoFocusOnAppearing);
        ImGui.PopStyleVar(2);
        Host.Cover(ImGui.GetWindowPos(), ImGui.GetWindowSize());
        var isPressed = ImGui.Button(button.ButtonName, size);
        ImGui.End();
        if (isPressed) Call(button);
    }

    /// <summary>Returns where the button's centre belongs, in overlay units.</summary>
    private Vector2 FindCentre(QAMethod button, Stagenode node, Vector2 screen)
    {
        var pictureSize = new Vector2(Stage.View.PixelWidth, Stage.View.PixelHeight);
        var nodeCentreInPixels = Stage.View.ToPixel(node.ToWorld(node.Rect.Center));
        var offsetInPixels = button.RelativeOffset * pictureSize + button.AbsoluteOffset * pictureSize / ReferenceSize;
        var unitsPerPixel = screen.X / pictureSize.X;
        return (nodeCentreInPixels + offsetInPixels) * unitsPerPixel;
    }
}
