using Stagix;

namespace Varnolo.Ui.Widgets;

/// <summary>Scrolls a long text with the keyboard: with the arrow keys while they are held, by pages, and to both ends.</summary>
public sealed class ScrollKeys(ScrollView view) : Stagelet
{
    private const float Speed = 1400, PageShare = .85f;

    protected override void Update()
    {
        var input = Stage.Input;
        if (input.WasPressed(Key.Home)) view.ScrollTo(new(0, 1));
        else if (input.WasPressed(Key.End)) view.ScrollTo(default);
        var pages = Way(input.WasPressed, Key.PageUp, Key.PageDown) * PageShare * view.Node.Size.Y;
        var lines = Way(input.IsDown, Key.Up, Key.Down) * Speed * Stage.Clock.UnscaledDelta;
        if (pages + lines != 0) view.ScrollBy(new(0, pages + lines));
    }

    private static int Way(Predicate<Key> isMeant, Key up, Key down) => (isMeant(down) ? 1 : 0) - (isMeant(up) ? 1 : 0);
}
