using Stagix;

namespace Varnolo.Ui.Widgets;

/// <summary>Scrolls a view with the keyboard: the arrow keys, Page Up and Page Down, Home and End.</summary>
public sealed class ScrollKeys(ScrollView view) : Stagelet
{
    private const float Speed = 1400, PageShare = .85f;

    /// <summary>Whether something is in front of the view, such as a popup.</summary>
    private bool IsCovered => Stage.Input.FindNode(view.Node.ToWorld(view.Node.Rect.Center))?.GetAbove<ScrollView>() != view;

    protected override void Update()
    {
        var input = Stage.Input;
        var end = GetDirection(input.WasPressed, Key.Home, Key.End);
        var pages = GetDirection(input.WasPressed, Key.PageUp, Key.PageDown) * PageShare * view.Node.Size.Y;
        var lines = GetDirection(input.IsDown, Key.Up, Key.Down) * Speed * Stage.Clock.UnscaledDelta;
        if ((end == 0 && pages + lines == 0) || IsCovered) return;
        if (end != 0) view.ScrollTo(new(0, end < 0 ? 1 : 0));
        else view.ScrollBy(new(0, pages + lines));
    }

    private static int GetDirection(Predicate<Key> isPressed, Key up, Key down) => (isPressed(down) ? 1 : 0) - (isPressed(up) ? 1 : 0);
}
