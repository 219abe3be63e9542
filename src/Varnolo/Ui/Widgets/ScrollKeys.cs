using Stagix;

namespace Varnolo.Ui.Widgets;

/// <summary>Scrolls a view with the keyboard: the arrow keys, Page Up and Page Down, Home and End.</summary>
public sealed class ScrollKeys(ScrollView view) : Stagelet
{
    private const float Speed = 1400, PageShare = .85f;

    protected override void Update()
    {
        var input = Stage.Input;
        if (input.WasPressed(Key.Home)) view.ScrollTo(new(0, 1));
        else if (input.WasPressed(Key.End)) view.ScrollTo(default);
        var pages = GetDirection(input.WasPressed, Key.PageUp, Key.PageDown) * PageShare * view.Node.Size.Y;
        var lines = GetDirection(input.IsDown, Key.Up, Key.Down) * Speed * Stage.Clock.UnscaledDelta;
        if (pages + lines != 0) view.ScrollBy(new(0, pages + lines));
    }

    private static int GetDirection(Predicate<Key> isPressed, Key up, Key down) => (isPressed(down) ? 1 : 0) - (isPressed(up) ? 1 : 0);
}
