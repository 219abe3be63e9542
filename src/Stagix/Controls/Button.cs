namespace Stagix;

public enum ButtonState { Normal, Hovered, Pressed, Disabled }

/// <summary>A button that can be tapped. It reacts to a press in the same frame: the picture shrinks a little and springs back.</summary>
public class Button : Stagelet, IPointerDown, IPointerUp, IPointerClick, IPointerHover
{
    private const float PressedScale = .93f;
    private const float SpringSeconds = .25f;

    private bool _isHeld, _isHovered;

    /// <summary>The seconds since the last release, as long as the button springs back.</summary>
    private float _sinceRelease = SpringSeconds;

    /// <summary>The last reported state, or null while the button isn't running.</summary>
    private ButtonState? _state;

    public Button() { }

    public Button(Action clicked) => Clicked = clicked;

    public Action? Clicked { get; set; }

    public bool IsInteractable
    {
        get;
        set
        {
            field = value;
            Refresh();
        }
    } = true;

    /// <summary>Whether the button shrinks when pressed. Switch this off for buttons that show presses in their own way.</summary>
    public bool Springs { get; set; } = true;

    public ButtonState State => _state ?? ButtonState.Normal;

    /// <summary>Called with the initial state and whenever the state changes, to update the button's look.</summary>
    public Action<ButtonState>? StateChanged { get; set; }

    public virtual void OnPointerDown(Pointer pointer)
    {
        // Set both, because a node that has just appeared under a resting pointer got no enter event.
        _isHeld = true;
        _isHovered = true;
        Refresh();
    }

    public virtual void OnPointerUp(Pointer pointer)
    {
        _isHeld = false;
        Refresh();
    }

    public virtual void OnPointerClick(Pointer pointer) => Click();

    /// <summary>Has the same effect as a tap.</summary>
    public void Click()
    {
        if (!IsInteractable)
        {
            Stage.Input.RaiseButtonRefused(this);
            return;
        }
        Stage.Input.RaiseButtonClicked(this);
        Clicked?.Invoke();
    }

    public void OnPointerEnter(Pointer pointer)
    {
        _isHovered = true;
        Refresh();
    }

    public void OnPointerExit(Pointer pointer)
    {
        _isHovered = false;
        Refresh();
    }

    protected override void OnEnable() => Refresh();

    protected override void OnDisable()
    {
        _isHeld = false;
        _isHovered = false;
        _sinceRelease = SpringSeconds;
        _state = null;
        Node.DrawScale = 1;
    }

    protected override void Update()
    {
        if (State == ButtonState.Pressed || _sinceRelease >= SpringSeconds) return;
        _sinceRelease += Stage.Clock.UnscaledDelta;
        var progress = Math.Min(1, _sinceRelease / SpringSeconds);

        if (progress == 1)
        {
            Node.DrawScale = 1;
            return;
        }
        // A fading wave: the button grows back fast, overshoots a little and settles.
        var swing = MathF.Exp(-4 * progress) * MathF.Cos(progress * MathF.PI * 2.5f);
        Node.DrawScale = 1 - (1 - PressedScale) * swing;
    }

    private void Refresh()
    {
        if (!IsRunning) return;
        var before = _state;
        var state = FindState();
        if (state == before) return;
        _state = state;
        if (Springs && state == ButtonState.Pressed) Node.DrawScale = PressedScale;
        if (Springs && before == ButtonState.Pressed) _sinceRelease = 0;
        StateChanged?.Invoke(state);
    }

    private ButtonState FindState()
    {
        if (!IsInteractable) return ButtonState.Disabled;
        if (!_isHovered) return ButtonState.Normal;
        return _isHeld ? ButtonState.Pressed : ButtonState.Hovered;
    }
}
