using System.Numerics;

namespace Stagix;

/// <summary>Answers a tap. A press is felt in the same frame: the node shrinks a little and springs back.</summary>
public sealed class Button : Stagelet, IPointerDown, IPointerUp, IPointerClick, IPointerHover
{
    private const float PressedScale = .93f;
    private const float SpringSeconds = .22f;

    private Vector2 _restScale;
    private float _since = SpringSeconds;

    public Button() { }

    public Button(Action clicked) => Clicked = clicked;

    public Action? Clicked { get; set; }

    /// <summary>Raised by all buttons when they are pressed, so that one place can give them their sound.</summary>
    public static event Action<Button>? Pressed;

    public bool IsInteractable { get; set; } = true;

    /// <summary>Switched off for buttons that show a press in their own way.</summary>
    public bool Springs { get; set; } = true;

    public bool IsPressed { get; private set; }

    public bool IsHovered { get; private set; }

    public void OnPointerDown(Pointer pointer)
    {
        if (!IsInteractable) return;
        IsPressed = true;
        if (Springs) Node.Scale = _restScale * PressedScale;
        Pressed?.Invoke(this);
    }

    public void OnPointerUp(Pointer pointer)
    {
        if (!IsPressed) return;
        IsPressed = false;
        _since = 0;
    }

    public void OnPointerClick(Pointer pointer)
    {
        if (IsInteractable) Clicked?.Invoke();
    }

    public void OnPointerEnter(Pointer pointer) => IsHovered = true;

    public void OnPointerExit(Pointer pointer) => IsHovered = false;

    protected override void Awake() => _restScale = Node.Scale;

    protected override void Update()
    {
        if (!Springs || IsPressed || _since >= SpringSeconds) return;
        _since = Math.Min(SpringSeconds, _since + Stage.Clock.UnscaledDelta);
        var way = _since / SpringSeconds;

        // Out fast, a little too far, and back.
        var swing = MathF.Exp(-5 * way) * MathF.Cos(way * MathF.PI * 2.5f);
        Node.Scale = _restScale * (way >= 1 ? 1 : 1 - (1 - PressedScale) * swing);
    }

    protected override void OnDisable()
    {
        (IsPressed, IsHovered, _since) = (false, false, SpringSeconds);
        Node.Scale = _restScale;
    }
}
