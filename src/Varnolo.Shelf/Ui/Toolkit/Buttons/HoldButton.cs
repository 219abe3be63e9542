using System.Collections;
using Stagix;

namespace Varnolo.Ui.Toolkit.Buttons;

/// <summary>A button with a second action for holding it. Releasing the button afterwards doesn't count as a click.</summary>
internal sealed class HoldButton : Button
{
    private Stageroutine? _hold;
    private bool _throwOutNextClick;

    /// <summary>How long the button must be held, in seconds.</summary>
    public required float HoldTime { get; set; }
    public Action? OnHold { get; set; }

    public override void OnPointerDown(Pointer pointer)
    {
        base.OnPointerDown(pointer);
        _throwOutNextClick = false;
        _hold?.Stop();
        _hold = StartRoutine(Hold());
    }

    public override void OnPointerUp(Pointer pointer)
    {
        base.OnPointerUp(pointer);
        _hold?.Stop();
    }

    public override void OnPointerClick(Pointer pointer)
    {
        if (!_throwOutNextClick) base.OnPointerClick(pointer);
        _throwOutNextClick = false;
    }

    private IEnumerator Hold()
    {
        yield return Wait.Seconds(HoldTime);
        if (!IsInteractable) yield break;
        _throwOutNextClick = true;
        OnHold?.Invoke();
    }
}
