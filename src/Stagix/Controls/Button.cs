namespace Stagix;

public enum ButtonState { Normal, Hovered, Pressed, Disabled }

/// <summary>
/// A button that can be tapped. Its picture grows a little under the pointer. It reacts to a press in the same frame: the picture shrinks, and then springs back.
/// </summary>
public class Button : Stagelet, IPointerDown, IPointerUp, IPointerClick, IPointerHover
{
    private const float PressedScale = .93f, HoveredScale = 1.04f;
    private const float SpringSeconds = .25f, GrowSeconds = .08f;

    /// <summary>How much wider or higher the picture of a large button gets under the pointer, at most.</summary>
    private const float MaxGrowth = 24;

    private bool _isHeld, _isHovered;

    /// <summary>The seconds since the last release, as long as the button springs back.</summary>
    private float _sinceRelease = SpringSeconds;

    /// <summary>How far the picture has grown under the pointer, from 0 to 1.</summary>
    private float _growth;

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

    /// <summary>Whether the picture grows under the pointer and shrinks when pressed. Switch this off for buttons that show presses in their own way.</summary>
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
        _growth = 0;
        _state = null;
        Node.DrawScale = 1;
    }

    protected override void Update()
    {
        var isHovered = State == ButtonState.Hovered;
        var hasSettled = _sinceRelease >= SpringSeconds && _growth == (isHovered ? 1 : 0);
        if (!Springs || State == ButtonState.Pressed || hasSettled) return;
        var seconds = Stage.Clock.UnscaledDelta;
        _growth = Math.Clamp(_growth + (isHovered ? seconds : -seconds) / GrowSeconds, 0, 1);
        _sinceRelease = Math.Min(SpringSeconds, _sinceRelease + seconds);

        var size = Math.Max(Node.Size.X, Node.Size.Y);
        var restingScale = 1 + _growth * Math.Min(HoveredScale - 1, MaxGrowth / Math.Max(1, size));
        // A fading wave after a press: the button grows back fast, overshoots a little and settles.
        var progress = _sinceRelease / SpringSeconds;
        var swing = progress == 1 ? 0 : MathF.Exp(-4 * progress) * MathF.Cos(progress * MathF.PI * 2.5f);
        Node.DrawScale = restingScale - (restingScale - PressedScale) * swing;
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
