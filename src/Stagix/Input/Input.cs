using System.Collections.Concurrent;
using System.Numerics;

namespace Stagix;

/// <summary>
/// Receives pointer and keyboard input. Hosts and tests can report input at any time. It is delivered in order at the beginning of the next frame.
/// </summary>
public sealed class Input
{
    private readonly Stage _stage;
    private readonly ConcurrentQueue<InputReport> _reported = new();
    private readonly PointerRouter _router;

    /// <summary>The keys that are held.</summary>
    private readonly HashSet<Key> _down = [];

    /// <summary>The keys that went down in this frame.</summary>
    private readonly HashSet<Key> _pressed = [];

    internal Input(Stage stage)
    {
        _stage = stage;
        _router = new(stage);
    }

    /// <summary>Raised by Escape or the mouse's back button if no <see cref="IBackTarget"/> on the stage went back.</summary>
    public event Action? Back;

    /// <summary>Raised once for every press, even if the key is held.</summary>
    public event Action<Key, KeyModifiers>? KeyPressed;

    /// <summary>Raised for every clicked button before its own handler runs. Used to play the same sound for all buttons.</summary>
    public event Action<Button>? ButtonClicked;

    /// <summary>Raised when the player taps a disabled button.</summary>
    public event Action<Button>? ButtonRefused;

    /// <summary>The component that receives keys and typed text, or null.</summary>
    public IKeyTarget? Focus
    {
        get;
        set
        {
            if (field == value) return;
            var before = field;
            field = value;
            before?.OnFocusLost();
            FocusChanged?.Invoke(value != null);
        }
    }

    /// <summary>The text copied last, in this or another program.</summary>
    public Clipboard Clipboard { get; internal set; } = new();

    internal event Action<bool>? FocusChanged;

    /// <summary>The mouse, or the first finger.</summary>
    public Pointer Pointer => _router.Get(0);

    /// <summary>Returns the topmost node that would catch a press at a position.</summary>
    public Stagenode? FindNode(Vector2 position) => HitTest.Topmost(_stage, position);

    /// <summary>Returns all nodes at a position that can catch a press, topmost first.</summary>
    public IEnumerable<Stagenode> FindNodes(Vector2 position) => HitTest.All(_stage, position);

    /// <summary>Returns the topmost node at a position, or null if that node is currently ignoring input.</summary>
    public Stagenode? FindTarget(Vector2 position) => PointerRouter.FindTarget(FindNode(position));

    public bool IsDown(Key key) => _down.Contains(key);

    /// <summary>Whether the key went down in this frame.</summary>
    public bool WasPressed(Key key) => _pressed.Contains(key);

    /// <summary>Can intercept all input before the game receives it.</summary>
    public IInputGate? Gate { get; set; }

    // Positions are in scene units.
    public void Press(Vector2 position, int pointer = 0) => Report(new(InputKind.Press, position) { Pointer = pointer });
    public void Move(Vector2 position, int pointer = 0) => Report(new(InputKind.Move, position) { Pointer = pointer });
    public void Release(Vector2 position, int pointer = 0) => Report(new(InputKind.Release, position) { Pointer = pointer });
    public void Wheel(Vector2 position, Vector2 steps) => Report(new(InputKind.Wheel, position) { Steps = steps });
    public void Type(string text) => Report(new(InputKind.Text) { Text = text });
    public void Compose(string text) => Report(new(InputKind.Composition) { Text = text });
    public void GoBack() => Report(new(InputKind.Back));

    /// <param name="isRepeat">Whether the key is being held. A repeat types the character again, but doesn't count as another press.</param>
    public void PressKey(Key key, KeyModifiers modifiers = KeyModifiers.None, bool isRepeat = false) =>
        Report(new(InputKind.Key) { Key = key, Modifiers = modifiers, IsRepeat = isRepeat });

    public void ReleaseKey(Key key) => Report(new(InputKind.KeyUp) { Key = key });

    /// <summary>Ends every press and drag without a click, for example when the player switches to another window.</summary>
    public void ReleaseAll() => Report(new(InputKind.LetGo));

    public void Report(in InputReport report) => _reported.Enqueue(report);

    internal void RaiseButtonClicked(Button button) => ButtonClicked?.Invoke(button);

    internal void RaiseButtonRefused(Button button) => ButtonRefused?.Invoke(button);

    internal void Deliver()
    {
        _pressed.Clear();
        // Input that is reported meanwhile, for example by a handler, is delivered in the next frame.
        var count = _reported.Count;
        for (var i = 0; i < count && _reported.TryDequeue(out var report); i++)
        {
            try
            {
                var isWithheld = Gate?.Keeps(report) == true;
                if (!isWithheld && !IsOvertaken(report)) Handle(report);
            }
            catch (Exception exception)
            {
                Log.Exception(exception, "[Input] An input handler failed");
            }
        }
    }

    /// <summary>
    /// Whether the next report makes this one irrelevant. Only the last of several moves in a frame matters, unless a press may still become a drag: the drag
    /// must begin where the pointer first moved.
    /// </summary>
    private bool IsOvertaken(in InputReport report)
    {
        if (report.Kind != InputKind.Move || !_reported.TryPeek(out var next)) return false;
        if (next.Kind != InputKind.Move || next.Pointer != report.Pointer) return false;
        var pointer = _router.Get(report.Pointer);
        var mayBecomeDrag = pointer.IsDown && !pointer.IsDragging;
        return !mayBecomeDrag;
    }

    private void Handle(in InputReport report)
    {
        switch (report.Kind)
        {
            case InputKind.Press: _router.Press(report.Pointer, report.Position); break;
            case InputKind.Move: _router.Move(report.Pointer, report.Position); break;
            case InputKind.Release: _router.Release(report.Pointer, report.Position); break;
            case InputKind.Wheel: _router.Wheel(report.Position, report.Steps); break;
            case InputKind.Text: Focus?.OnText(report.Text); break;
            case InputKind.Composition: Focus?.OnComposition(report.Text); break;
            case InputKind.Key: HandleKey(report.Key, report.Modifiers, report.IsRepeat); break;
            case InputKind.KeyUp: _down.Remove(report.Key); break;
            case InputKind.Back: HandleBack(); break;
            case InputKind.LetGo: _router.ReleaseAll(); break;
        }
    }

    private void HandleKey(Key key, KeyModifiers modifiers, bool isRepeat)
    {
        if (!isRepeat)
        {
            _down.Add(key);
            _pressed.Add(key);
            KeyPressed?.Invoke(key, modifiers);
        }
        if (key != Key.Escape)
        {
            Focus?.OnKey(key, modifiers);
            return;
        }
        if (isRepeat) return;
        // Escape first ends typing, and only then goes back.
        if (Focus != null) Focus = null;
        else HandleBack();
    }

    private void HandleBack()
    {
        if (!BackNavigation.GoBack(_stage)) Back?.Invoke();
    }
}
