using System.Numerics;
using ImGuiNET;
using Stagix;
using Varnolo.Core;
using Varnolo.Core.Services;
using Varnolo.Debug.Configurations;
using Varnolo.Debug.Overlay;
using Varnolo.Debug.Visits;
using Varnolo.Settings;
using Varnolo.Tracking;

namespace Varnolo.Debug.Qa;

/// <summary>
/// The QA mode, toggled with the Q key. Shows the version and small buttons beside the game elements that they change, and optionally a list of
/// methods that testers can call.
/// </summary>
internal sealed partial class ManualTestManager : Stagelet, IGuiWindow, ILogSink
{
    private const float ReferenceWidth = 720, ReferenceHeight = 1280;
    private const float CharacterWidth = 9, ButtonPadding = 9, ButtonHeight = 30;
    private const int MaxLogCharacters = 100_000, FramesBetweenScans = 20;

    private static readonly List<IQAMethodCalledListener> QAMethodCalledListeners = [];

    private readonly Lock _lock = new();
    private readonly Dictionary<string, string[]> _parameters = [];
    private string _logList = "", _version = "";

    public static ManualTestManager? Instance { get => field.OnStage(); private set; }

    /// <summary>Whether the QA mode exists at all. Players' builds don't have it.</summary>
    public bool IsAvailable { get; set; }

    /// <summary>Whether the QA mode is on, and shows its buttons.</summary>
    public bool IsOn { get; set; }

    /// <summary>Whether the list of methods is open. It can also be open while the QA mode is off.</summary>
    public bool IsListOpen
    {
        get;
        set
        {
            field = value;
            Refresh();
        }
    }

    /// <summary>Called in every frame if the QA mode is available, with whether it is on.</summary>
    public static Action<bool>? OnShowDebugMenu { get; set; }

    /// <summary>The small buttons beside game elements. Each runs an action without arguments.</summary>
    public List<QAMethod> Buttons { get; } = [];

    /// <summary>The list of methods that testers can call on the components on the stage. Testers enter the arguments.</summary>
    internal List<ProbexMethod> Methods { get; } = [];

    /// <summary>Everything that was logged while the list was open, newest first.</summary>
    public string LogList
    {
        get { lock (_lock) return _logList; }
    }

    bool IGuiWindow.IsOpen
    {
        get
        {
            var isOverlayInFront = Node.Get<DebugScreenManager>()?.IsVisible == true;
            var hasContent = IsOn || IsListOpen;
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

    /// <summary>Runs the button's action and notifies the listeners.</summary>
    public void Call(QAMethod button)
    {
        try
        {
            button.Run();
        }
        catch (Exception failure)
        {
            Log.Exception(failure, $"[ManualTestManager] {button.ButtonName} failed");
        }
        TriggerQAMethodCalledListeners(button);
    }

    /// <summary>Returns the version with the build number, as it is shown elsewhere in the game.</summary>
    public string GetVersion()
    {
        if (_version == "") _version = BuildInfo.GetVersion(Stage.Resources);
        return _version;
    }

    /// <summary>Updates the list of methods if it's open.</summary>
    public void Refresh()
    {
        if (IsListOpen && IsOnNode) FindMethods();
    }

    /// <summary>Fills the list of methods.</summary>
    internal void FindMethods()
    {
        Log.Info("Finding Probexables");
        Methods.Clear();
        QaScriptAttacher.AttachScripts(Stage);
        foreach (var component in Stage.Scenes.Roots.SelectMany(static root => root.AllBelow<Stagelet>(onlyActive: false)))
            Methods.AddRange(MarkedMembers.MethodsOf(component));
    }

    void ILogSink.Write(LogLevel level, string message, Exception? exception)
    {
        var kind = level switch
        {
            _ when exception != null => "Exception",
            LogLevel.Info => "Log",
            LogLevel.Warning => "Warning",
            _ => "Error",
        };
        var entry = $"{kind}:   {message}";
        // The crash reporter is a service of the game, and those can only be found on the main thread.
        if (IsAvailable && SynchronizationContext.Current is MainThread) Report(level, entry, exception);
        if (!IsListOpen) return;
        lock (_lock)
        {
            _logList = $"{entry}\n\n{_logList}";
            // The oldest entries are at the end.
            if (_logList.Length > MaxLogCharacters) _logList = _logList[..MaxLogCharacters];
        }
    }

    protected override void Awake()
    {
        Instance = this;
        // Both the compiled code and the build's configuration must allow it.
        IsAvailable = TesterBuild.IsOn && ProbexConfiguration.MayShowQA;
        Stage.Input.KeyPressed += OnKey;
        Own(Host.Add(this), Log.AddSink(this), new Subscription(() => Stage.Input.KeyPressed -= OnKey));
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
        if (IsListOpen) DrawMethods(screen);
    }

    void IGuiWindow.OnFailed(Exception failure) => Log.Warning($"[ManualTestManager] Could not draw the QA mode: {failure}");

    /// <summary>
    /// Adds details to testers' crash reports: logged errors are reported with a stack trace, and info messages are included for context.
    /// Warnings and exceptions are already part of every report.
    /// </summary>
    private static void Report(LogLevel level, string entry, Exception? exception)
    {
        if (exception != null) return;
        if (level == LogLevel.Info) GameServices.Find<ICrashReporter>()?.Log(entry);
        else if (level == LogLevel.Error) GameServices.Find<ICrashReporter>()?.LogException(new StacktraceException(entry, Environment.StackTrace));
    }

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
        var isOpen = IsListOpen;
        Gui.Toggle("List", ref isOpen);
        var isClicked = isOpen != IsListOpen;
        if (isClicked) IsListOpen = isOpen;
    }

    /// <summary>Draws the checkbox for the QA mode, and the version.</summary>
    internal void DrawToggle()
    {
        var isOn = IsOn;
        Gui.Toggle("QA Mode", ref isOn);
        IsOn = isOn;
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
        var pixels = new Vector2(Stage.View.PixelWidth, Stage.View.PixelHeight);
        var nodeCentre = Stage.View.ToPixel(node.ToWorld(node.Rect.Center));
        var offset = button.RelativeOffset * pixels + button.AbsoluteOffset * pixels / new Vector2(ReferenceWidth, ReferenceHeight);
        var unitsPerPixel = screen.X / pixels.X;
        return (nodeCentre + offset) * unitsPerPixel;
    }

    private void DrawMethods(Vector2 screen)
    {
        ImGui.SetNextWindowPos(new(0, 72));
        ImGui.SetNextWindowSize(new(screen.X, screen.Y / 2));
        ImGui.Begin("Methods", ImGuiWindowFlags.NoCollapse | ImGuiWindowFlags.NoSavedSettings);
        Host.Cover(ImGui.GetWindowPos(), ImGui.GetWindowSize());
        ImGui.BeginChild("list", new(Math.Min(360, screen.X / 2), 0));
        for (var i = 0; i < Methods.Count; i++)
        {
            ImGui.PushID(i);
            DrawMethod(Methods[i]);
            ImGui.PopID();
        }
        ImGui.EndChild();
        Gui.Beside();
        ImGui.BeginChild("log");
        if (Gui.Button("Clear")) lock (_lock) _logList = "";
        Gui.Paragraph(LogList);
        ImGui.EndChild();
        ImGui.End();
    }

    private void DrawMethod(ProbexMethod method)
    {
        // Methods with the same name share the arguments that the tester has entered.
        var parameterInfos = method.Method.GetParameters();
        if (!_parameters.TryGetValue(method.Name, out var typed) || typed.Length != parameterInfos.Length)
        {
            typed = [.. parameterInfos.Select(static _ => "")];
            _parameters[method.Name] = typed;
        }
        for (var i = 0; i < parameterInfos.Length; i++)
            if (MarkedMembers.CanRead(parameterInfos[i].ParameterType)) Gui.Field(parameterInfos[i].Name!, ref typed[i], 80);
        if (Gui.Button(method.Name)) CallMethod(method, typed);
    }

    private static void CallMethod(ProbexMethod method, string[] typed)
    {
        try
        {
            object?[] arguments = [.. method.Method.GetParameters().Select((info, i) => MarkedMembers.ReadArgument(info.ParameterType, typed[i]))];
            var result = method.Method.Invoke(method.Component, arguments);
            if (method.Method.ReturnType != typeof(void)) Log.Info($"Probex call returned: {result}");
        }
        catch (Exception failure)
        {
            Log.Exception(failure.InnerException ?? failure, $"[ManualTestManager] {method.Name} failed");
        }
    }
}
