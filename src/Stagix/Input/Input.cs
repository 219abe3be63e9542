using System.Collections.Concurrent;
using System.Numerics;

namespace Stagix;

/// <summary>
/// Where pointers and keys come in. Hosts and tests report what happened at any time; it is delivered, in order, at
/// the beginning of the next frame.
/// </summary>
public sealed class Input
{
    private readonly Stage _stage;
    private readonly ConcurrentQueue<Action> _reported = new();
    private readonly PointerRouter _router;
    private readonly HashSet<Key> _down = [], _pressed = [];

    internal Input(Stage stage) => (_stage, _router) = (stage, new(stage));

    /// <summary>Escape, or the mouse's back button: the way out of whatever is open.</summary>
    public event Action? Back;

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
    public void Press(Vector2 position, int pointer = 0) => _reported.Enqueue(() => _router.Press(pointer, position));
    public void Move(Vector2 position, int pointer = 0) => _reported.Enqueue(() => _router.Move(pointer, position));
    public void Release(Vector2 position, int pointer = 0) => _reported.Enqueue(() => _router.Release(pointer, position));
    public void Wheel(Vector2 position, Vector2 steps) => _reported.Enqueue(() => _router.Wheel(position, steps));
    public void Type(string text) => _reported.Enqueue(() => Focus?.OnText(text));
    public void GoBack() => _reported.Enqueue(() => Back?.Invoke());

    public void PressKey(Key key, KeyModifiers modifiers = KeyModifiers.None) => _reported.Enqueue(() =>
    {
        _down.Add(key);
        _pressed.Add(key);
        KeyPressed?.Invoke(key, modifiers);
        if (key == Key.Escape && Focus != null) Focus = null;
        else if (key == Key.Escape) Back?.Invoke();
        else Focus?.OnKey(key, modifiers);
    });

    public void ReleaseKey(Key key) => _reported.Enqueue(() => _down.Remove(key));

    internal void TellClicked(Button button) => ButtonClicked?.Invoke(button);

    internal bool HasReports => !_reported.IsEmpty;

    internal void Deliver()
    {
        _pressed.Clear();
        for (var count = _reported.Count; count > 0 && _reported.TryDequeue(out var report); count--)
        {
            try
            {
                report();
            }
            catch (Exception exception)
            {
                Log.Exception(exception, "[Input] An answer to input failed");
            }
        }
    }
}
