using System.Numerics;

namespace Stagix.Tests;

public class ControlTests
{
    private static readonly TextStyle Plain = new(40);

    [Fact]
    public void A_drag_that_begins_on_a_button_scrolls_and_does_not_click()
    {
        using var host = new HeadlessHost();
        var clicks = 0;
        var content = new Stagenode("Content", Rect.Around(0, 0, 400, 2000)) { Pivot = new(.5f, 1) };
        var button = new Stagenode("Button", Rect.Around(0, 900, 300, 100)) { new Button(() => clicks++) };
        content.Add(button);
        var scroll = new ScrollView { Content = content };
        host.Stage.Scenes.Show("Test", new Stagenode("View", Rect.Around(0, 0, 400, 500)) { scroll, new Mask(), content });
        scroll.NormalizedPosition = new(0, 1);
        host.Tap(button);
        Assert.Equal(1, clicks);

        host.Drag(new(0, 100), new(0, 240), frames: 5);
        Assert.Equal(1, clicks);
        var afterDrag = scroll.NormalizedPosition.Y;
        host.Step(10);
        Assert.True(scroll.NormalizedPosition.Y < afterDrag, "It glides on");
        host.Run(3);
        Assert.InRange(scroll.NormalizedPosition.Y, 0, 1);
        Assert.Equal(default, scroll.Velocity);
    }

    [Fact]
    public void Typing_goes_to_the_field_that_was_tapped()
    {
        using var host = new HeadlessHost();
        var label = new Label("", Plain);
        var caret = new Stagenode("Caret", Rect.Around(0, 0, 4, 40));
        var field = new TextField { Label = label, Caret = caret, MaxLength = 6 };
        host.Stage.Scenes.Show("Test", new Stagenode("Field", Rect.Around(0, 0, 400, 80)) { label, field, caret });
        host.Stage.Input.Type("lost");
        host.Step();
        host.Tap(0, 0);
        host.Stage.Input.Type("Mira🙂xyz");
        host.Stage.Input.PressKey(Key.Backspace);
        host.Step();
        Assert.Equal("Mira", field.Text);
        host.Stage.Input.PressKey(Key.Escape);
        host.Stage.Input.Type("!");
        host.Step();
        Assert.Equal("Mira", label.Text);
    }

    [Fact]
    public void Selected_text_is_replaced_copied_and_pasted()
    {
        using var host = new HeadlessHost();
        var label = new Label("", Plain) { Align = TextAlign.Left };
        var field = new TextField { Label = label, Caret = new("Caret", Rect.Around(0, 0, 4, 40)), MaxLength = 12 };
        host.Stage.Scenes.Show("Test", new Stagenode("Field", Rect.Around(0, 0, 400, 80)) { label, field, field.Caret });
        host.Tap(0, 0);
        host.Stage.Input.Type("<b>Mira");
        Press(Key.Left, KeyModifiers.Shift, 4);
        Press(Key.C, KeyModifiers.Control);
        Press(Key.Home);
        Press(Key.V, KeyModifiers.Control);
        Assert.Equal("Mira<b>Mira", field.Text);

        var start = label.Node.ToWorld(label.GetCaret(4)) * Canvas.PixelsPerUnit;
        host.Drag(start, new(start.X + 600, start.Y));
        Press(Key.X, KeyModifiers.Control);
        Assert.Equal(("Mira", "<b>Mira"), (field.Text, host.Stage.Input.Clipboard.Text));
        Assert.Equal(label.GetCaret(4).X, label.Node.ToLocal(field.Caret.WorldPosition).X, 2);

        void Press(Key key, KeyModifiers modifiers = KeyModifiers.None, int times = 1)
        {
            for (var i = 0; i < times; i++) host.Stage.Input.PressKey(key, modifiers);
            host.Step();
        }
    }
}
