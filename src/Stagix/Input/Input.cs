using System.Collections.Concurrent;
using System.Numerics;

namespace Stagix;

/// <summary>
/// Where pointers and keys come in. Hosts and tests report what happened at any time; it is delivered, in order, at
/// the beginning of the next frame.
/// </summary>
public sealed class Input
{
    /// <param name="Moved">The pointer that did nothing but move, or null.</param>
    private readonly record struct Report(Action Tell, int? Moved = null);

    private readonly Stage _stage;
    private readonly ConcurrentQueue<Report> _reported = new();
    private readonly PointerRouter _router;
    private readonly HashSet<Key> _down = [], _pressed = [];

    internal Input(Stage stage) => (_stage, _router) = (stage, new(stage));

    /// <summary>Escape or the mouse's back button, when no <see cref="IBackTarget"/> on the stage had a way back.</summary>
    public event Action? Back;

    /// <summary>Raised once for every press, however long the key is held.</summary>
    public event Action<Key, KeyModifiers>? KeyPressed;

    /// <summary>Raised for every button before it answers, so that one place can give them all their sound.</summary>
    public event Action<Button>? ButtonClicked;

    /// <summary>The component that is being typed into.</summary>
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

    /// <summary>What was copied last, here or in another program.</summary>
    public Clipboard Clipboard { get; internal set; } = new();

    internal event Action<bool>? FocusChanged;

    /// <summary>The mouse, or the first finger.</summary>
    public Pointer Pointer => _router.Get(0);

    public bool IsDown(Key key) => _down.Contains(key);

    /// <summary>Whether the key went down in this frame.</summary>
    public bool WasPressed(Key key) => _pressed.Contains(key);

    // Positions are scene units.
    public void Press(Vector2 position, int pointer = 0) => Add(() => _router.Press(pointer, position));
    public void Move(Vector2 position, int pointer = 0) => _reported.Enqueue(new(() => _router.Move(pointer, position), pointer));
    public void Release(Vector2 position, int pointer = 0) => Add(() => _router.Release(pointer, position));
    public void Wheel(Vector2 position, Vector2 steps) => Add(() => _router.Wheel(position, steps));
    public void Type(string text) => Add(() => Focus?.OnText(text));
    public void GoBack() => Add(TakeWayBack);

    /// <param name="isRepeat">True when the key is still held: that types on, but presses nothing again.</param>
    public void PressKey(Key key, KeyModifiers modifiers = KeyModifiers.None, bool isRepeat = false) => Add(() =>
    {
        if (!isRepeat)
        {
            _down.Add(key);
            _pressed.Add(key);
            KeyPressed?.Invoke(key, modifiers);
        }
        if (key != Key.Escape) Focus?.OnKey(key, modifiers);
        else if (isRepeat) return;
        else if (Focus != null) Focus = null;
        else TakeWayBack();
    });

    public void ReleaseKey(Key key) => Add(() => _down.Remove(key));

    /// <summary>Ends every press and drag without a click, as when the player turns to another window.</summary>
    internal void LetGo() => Add(_router.LetGoAll);

    internal void TellClicked(Button button) => ButtonClicked?.Invoke(button);

    internal void Deliver()
    {
        _pressed.Clear();
        for (var count = _reported.Count; count > 0 && _reported.TryDequeue(out var report); count--)
        {
            if (IsOvertaken(report)) continue;
            try
            {
                report.Tell();
            }
            catch (Exception exception)
            {
                Log.Exception(exception, "[Input] An answer to input failed");
            }
        }
    }

    /// <summary>
    /// A fast mouse moves many times in a frame, and only where it ends up matters, except while a press may still
    /// become a drag: that begins where the pointer left the spot.
    /// </summary>
    private bool IsOvertaken(in Report report) =>
        report.Moved is { } id && _reported.TryPeek(out var next) && next.Moved == id
        && _router.Get(id) is var pointer && pointer.IsDown == pointer.IsDragging;

    private void Add(Action tell) => _reported.Enqueue(new(tell));

    private void TakeWayBack()
    {
        if (!WayBack.Take(_stage)) Back?.Invoke();
    }
}
