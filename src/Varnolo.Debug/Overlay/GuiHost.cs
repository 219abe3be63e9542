using System.Numerics;
using System.Runtime.InteropServices;
using ImGuiNET;
using Stagix;

namespace Varnolo.Debug.Overlay;

/// <summary>
/// Runs ImGui on the stage: it forwards the input and draws the output. ImGui isn't initialised until the first
/// window opens, and output that hasn't changed isn't painted again.
/// </summary>
internal sealed unsafe class GuiHost : Graphic, IInputGate, IKeyTarget
{
    /// <summary>The length of the screen's longer side in overlay units, whatever the window's size.</summary>
    public const float LongSide = 1440 / 1.25f;

    private const string Library = "cimgui";

    /// <summary>Whether ImGui has a native library for this system. It has none for Linux and Windows on ARM processors, so no window opens there.</summary>
    internal static readonly Lazy<bool> IsSupported = new(static () =>
    {
        if (NativeLibrary.TryLoad(Library, typeof(ImGui).Assembly, searchPath: null, out _)) return true;
        Log.Warning("[GuiHost] The overlay isn't available on this system");
        return false;
    });

    /// <summary>ImGui's equivalent of each key. Keys that it doesn't know are missing.</summary>
    private static readonly Dictionary<Key, ImGuiKey> Keys = MapKeys();

    private readonly GuiPicture _picture = new();
    private readonly List<IGuiWindow> _windows = [];
    private readonly List<Rect> _coveredAreas = [];
    private readonly HashSet<int> _capturedPointers = [];
    private readonly Painting _paint;
    private IntPtr _context;
    private GuiFont? _font;
    private int _version;
    private bool _isOpen;

    public GuiHost() => _paint = (canvas, _) => _picture.Paint(canvas);

    /// <summary>Called for all input before any window gets it. Returns true to consume it.</summary>
    public Func<InputReport, bool>? Shortcut { get; set; }

    /// <summary>Called for all input that the overlay leaves to the game. Returns true to consume it.</summary>
    public Func<InputReport, bool>? GameInputFilter { get; set; }

    /// <summary>The number of input events so far, of any kind.</summary>
    public int Activity { get; private set; }

    /// <summary>Whether text is being typed into a window of the overlay.</summary>
    public bool IsTyping => Stage.Input.Focus == this;

    /// <summary>Draws the window whenever it is open, until the returned object is disposed.</summary>
    public IDisposable Add(IGuiWindow window)
    {
        _windows.Add(window);
        return new Subscription(() => _windows.Remove(window));
    }

    /// <summary>Forwards all input to the overlay first. Returns whether to keep it from the game.</summary>
    public bool Keeps(in InputReport report) => TryCapture(report) || GameInputFilter?.Invoke(report) == true;

    private bool TryCapture(in InputReport report)
    {
        Activity++;
        if (Shortcut?.Invoke(report) == true) return true;
        if (!_isOpen) return false;
        ImGui.SetCurrentContext(_context);
        ForwardToGui(report);
        switch (report.Kind)
        {
            case InputKind.Press:
                var isCaptured = IsForOverlay(report);
                if (isCaptured) _capturedPointers.Add(report.Pointer);
                return isCaptured;
            case InputKind.Release:
                // The overlay only receives the release if it has received the press.
                return _capturedPointers.Remove(report.Pointer);
            case InputKind.KeyUp or InputKind.LetGo:
                // Both the overlay and the game need to know which keys and buttons are no longer held.
                return false;
            default:
                return IsForOverlay(report);
        }
    }

    private bool IsForOverlay(in InputReport report)
    {
        if (_windows.Exists(static window => window is { IsOpen: true, KeepsInput: true })) return true;
        return IsPointing(report.Kind) ? IsOver(report.Position) : IsTyping;
    }

    public void OnKey(Key key, KeyModifiers modifiers) { }
    public void OnText(string text) { }
    public void OnFocusLost() { }

    protected override void OnEnable() => Stage.Input.Gate = this;

    protected override void OnDisable()
    {
        if (Stage.Input.Gate == this) Stage.Input.Gate = null;
    }

    protected override void Update()
    {
        var isOpen = _windows.Exists(static window => window.IsOpen) && IsSupported.Value;
        if (isOpen) RunFrame();
        else if (_isOpen) ReleaseInput();
        _isOpen = isOpen;
    }

    protected override void Draw(DrawList list)
    {
        if (_isOpen) list.Paint(_paint, _version, Color);
    }

    protected override void OnDestroy()
    {
        _picture.Dispose();
        _font?.Dispose();
        if (_context != 0) ImGui.DestroyContext(_context);
    }

    private static Dictionary<Key, ImGuiKey> MapKeys()
    {
        var keys = new Dictionary<Key, ImGuiKey>();
        foreach (var key in Enum.GetValues<Key>())
            if (Enum.TryParse<ImGuiKey>(NameOf(key), out var guiKey) && guiKey != ImGuiKey.None) keys.Add(key, guiKey);
        return keys;
    }

    private static string NameOf(Key key) => key switch
    {
        >= Key.D0 and <= Key.D9 => $"_{key - Key.D0}",
        Key.Left or Key.Right or Key.Up or Key.Down => $"{key}Arrow",
        Key.Backquote => nameof(ImGuiKey.GraveAccent),
        _ => key.ToString(),
    };

    private static bool IsPointing(InputKind kind) => kind is InputKind.Press or InputKind.Move or InputKind.Wheel or InputKind.SideButton;

    private void RunFrame()
    {
        if (_context == 0) CreateContext();
        ImGui.SetCurrentContext(_context);
        var pixels = new Vector2(Stage.View.PixelWidth, Stage.View.PixelHeight);
        var scale = Math.Max(pixels.X, pixels.Y) / LongSide;
        if (_font?.Scale != scale)
        {
            _font?.Dispose();
            _font = new(scale);
        }

        var io = ImGui.GetIO();
        io.DisplaySize = pixels / scale;
        io.DeltaTime = Math.Max(Stage.Clock.UnscaledDelta, 1e-4f);
        ImGui.NewFrame();
        _coveredAreas.Clear();
        for (var i = 0; i < _windows.Count; i++)
            if (_windows[i].IsOpen) Draw(_windows[i], io.DisplaySize);
        ImGui.Render();
        if (_picture.Take(ImGui.GetDrawData(), _font)) _version++;
        HoldFocus(io.WantTextInput);
    }

    private void Draw(IGuiWindow window, Vector2 screen)
    {
        try
        {
            window.Draw(screen);
        }
        catch (Exception failure)
        {
            // Any ImGui block that is still open would crash the process when the frame is rendered.
            EndAll(null, null);
            Log.Warning($"[GuiHost] {window.GetType().Name} could not be drawn: {failure}");
            window.OnFailed(failure);
        }
    }

    [DllImport(Library, EntryPoint = "igErrorCheckEndFrameRecover")]
    private static extern void EndAll(void* log, void* state);

    private void CreateContext()
    {
        _context = ImGui.CreateContext();
        ImGui.SetCurrentContext(_context);
        var io = ImGui.GetIO();
        io.NativePtr->IniFilename = null;
        io.NativePtr->LogFilename = null;
        io.BackendFlags |= ImGuiBackendFlags.RendererHasVtxOffset;
        io.ConfigInputTextCursorBlink = false;
        Gui.SetStyle(ImGui.GetStyle());
    }

    private void ReleaseInput()
    {
        HoldFocus(false);
        _capturedPointers.Clear();
        _coveredAreas.Clear();
        ImGui.SetCurrentContext(_context);
        ImGui.GetIO().ClearInputKeys();
    }

    /// <summary>Takes the focus while text is being typed into the overlay, so that the system sends text input and no field of the game receives it.</summary>
    private void HoldFocus(bool isTyping)
    {
        if (isTyping) Stage.Input.Focus = this;
        else if (IsTyping) Stage.Input.Focus = null;
    }

    /// <summary>Marks an area that belongs to a window, so that presses there don't reach the game.</summary>
    internal void Cover(Vector2 position, Vector2 size) => _coveredAreas.Add(new(position.X, position.Y, size.X, size.Y));

    private bool IsOver(Vector2 world)
    {
        var position = ToGui(world);
        return ImGui.GetIO().WantCaptureMouse || _coveredAreas.Exists(area => area.Contains(position));
    }

    /// <summary>Converts scene coordinates to overlay units.</summary>
    internal Vector2 ToGui(Vector2 world) => _font == null ? default : Stage.View.ToPixel(world) / _font.Scale;

    private void ForwardToGui(in InputReport report)
    {
        var io = ImGui.GetIO();
        if (IsPointing(report.Kind) || report.Kind == InputKind.Release)
        {
            var position = ToGui(report.Position);
            io.AddMousePosEvent(position.X, position.Y);
        }
        switch (report.Kind)
        {
            case InputKind.Press or InputKind.Release when report.Pointer == 0:
                io.AddMouseButtonEvent(0, report.Kind == InputKind.Press);
                break;
            case InputKind.Wheel:
                io.AddMouseWheelEvent(report.Steps.X, report.Steps.Y);
                break;
            case InputKind.Text:
                io.AddInputCharactersUTF8(report.Text);
                break;
            case InputKind.Key or InputKind.KeyUp when Keys.TryGetValue(report.Key, out var key):
                io.AddKeyEvent(ImGuiKey.ImGuiMod_Ctrl, report.Modifiers.HasFlag(KeyModifiers.Control));
                io.AddKeyEvent(ImGuiKey.ImGuiMod_Shift, report.Modifiers.HasFlag(KeyModifiers.Shift));
                io.AddKeyEvent(ImGuiKey.ImGuiMod_Alt, report.Modifiers.HasFlag(KeyModifiers.Alt));
                io.AddKeyEvent(key, report.Kind == InputKind.Key);
                break;
            case InputKind.LetGo:
                io.AddMouseButtonEvent(0, false);
                break;
        }
    }
}
