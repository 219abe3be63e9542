/*
 * Plays the part of the player for buttons, lists, sliders, toggles and text fields, on a host
 * that the test drives itself. Each test shows its nodes in a scene, sends pointer or key input,
 * and lets time pass with Step or Run where controls need it to react. Callbacks collect what the
 * controls report, so that the number and order of reports can be checked too. Positions are
 * measured from the centre, with Y growing upwards.
 */
namespace Stagix.Tests;

public class ControlTests
{
    private static readonly TextStyle Plain = new(40);

    [Fact]
    public void A_button_grows_under_the_pointer_shrinks_when_pressed_and_accepts_taps_at_its_edge()
    {
        using var host = new HeadlessHost();
        var clicks = 0;
        var states = new List<ButtonState>();
        var button = new Button(() => clicks++) { StateChanged = states.Add };
        var node = new Stagenode("Button", Rect.Around(0, 0, 300, 100)) { button };
        host.Stage.Scenes.Show("Test", node);
        // This is 3 inside two edges of the button. The click must count there although the button
        // shrinks while it is pressed.
        host.Press(-147, 47);
        Assert.True(node.DrawScale < 1);
        host.Release(-147, 47);
        Assert.Equal(1, clicks);
        host.Run(.5f);
        Assert.True(node.DrawScale > 1);

        // The press begins on the button but ends 250 above its upper edge, so it doesn't click,
        // and the button returns to its normal size.
        host.Drag(new(0, 0), new(0, 300));
        host.Run(.5f);
        Assert.Equal(1, node.DrawScale);
        button.IsInteractable = false;
        host.Tap(node);
        Assert.Equal(1, clicks);
        // The first click gives Hovered, Pressed and Hovered, the drag Pressed and Normal, as it
        // ends outside. The tap on the disabled button adds nothing.
        Assert.Equal(
            [ButtonState.Normal, ButtonState.Hovered, ButtonState.Pressed, ButtonState.Hovered, ButtonState.Pressed, ButtonState.Normal, ButtonState.Disabled],
            states);
    }

    [Fact]
    public void Dragging_scrolls_a_list_without_clicking_its_buttons()
    {
        using var host = new HeadlessHost();
        var clicks = 0;
        var list = new Stagenode("Content", Rect.Around(0, 0, 400, 0)) { new VerticalGroup() };
        for (var i = 0; i < 20; i++) list.Add(new Stagenode("Button", Rect.Around(0, 0, 300, 100)) { new Button(() => clicks++) });
        var scroll = new ScrollView { Content = list };
        host.Stage.Scenes.Show("Test", new Stagenode("View", Rect.Around(0, 0, 400, 500)) { scroll, new Mask(), list });
        host.Step();
        // Y is 1 at the top of the list and 0 at its end.
        Assert.Equal(new(0, 1), scroll.NormalizedPosition);
        host.Tap(0, 0);
        Assert.Equal(1, clicks);

        host.Drag(new(0, -100), new(0, 140), frames: 5);
        var afterDrag = scroll.NormalizedPosition.Y;
        host.Step(10);
        Assert.True(scroll.NormalizedPosition.Y < afterDrag, "The list stopped at the end of the drag");
        // The list is still moving, so this tap only stops it. The next one clicks again.
        host.Tap(0, 0);
        Assert.Equal(1, clicks);
        Assert.Equal(default, scroll.Velocity);
        host.Tap(0, 0);
        Assert.Equal(2, clicks);

        // A list can be dragged slightly beyond its end, and then springs back.
        scroll.NormalizedPosition = new(0, 1);
        host.Press(0, 100);
        host.Stage.Input.Move(new(0, -1));
        host.Stage.Input.Move(new(0, -2));
        host.Step();
        // Above 1, the content has been pulled down from the top of the view. The range also
        // limits how far it gives way.
        Assert.InRange(scroll.NormalizedPosition.Y, 1.01f, 1.2f);
        host.Release(0, -200);
        host.Run(1);
        Assert.Equal(1, scroll.NormalizedPosition.Y);
    }

    [Fact]
    public void Scrolling_is_smooth_and_reports_every_change()
    {
        using var host = new HeadlessHost();
        var positions = new List<float>();
        var scroll = new ScrollView
        {
            Content = new("Content", Rect.Around(0, 0, 3000, 300)),
            Horizontal = true,
            Vertical = false,
            Scrolled = position => positions.Add(position.X),
        };
        host.Stage.Scenes.Show("Test", new Stagenode("View", Rect.Around(0, 0, 500, 300)) { scroll, scroll.Content });
        host.Step();
        // A vertical turn of the wheel also has to move a list that scrolls only horizontally.
        host.Stage.Input.Wheel(default, new(0, -1));
        host.Run(1);
        Assert.Equal(0, positions[0]);
        // Several reports show that the list didn't jump to its goal, and their ascending order
        // that it never moved back on the way.
        Assert.True(positions.Count > 5);
        Assert.Equal(positions.Order(), positions);

        scroll.ScrollTo(new(.5f, 0));
        host.Run(1);
        Assert.Equal(.5f, positions[^1], 3);
        // The left edge of the view is at -250, so content placed there is at its start. Such a
        // move is reported although it bypasses the scroll view.
        scroll.Content.Position = new(-250, 0);
        host.Step();
        Assert.Equal(0, positions[^1]);
        var count = positions.Count;
        host.Step(5);
        Assert.Equal(count, positions.Count);
    }

    [Fact]
    public void Resizing_the_window_keeps_the_scroll_position()
    {
        using var host = new HeadlessHost(540, 960);
        var scroll = new ScrollView { Content = new("Content") { new LowerInWideWindows() } };
        host.Stage.Scenes.Show("Test", new Stagenode("View", Rect.Around(0, 0, 400, 500)) { scroll, scroll.Content });
        host.Step();
        scroll.NormalizedPosition = new(0, .25f);
        host.Step();
        // The content exceeds the view by 2500 in the narrow window and by 500 in the wide one. To
        // stay at .25, the part below the view has to change from 625 to 125 and back.
        foreach (var width in (int[])[1920, 540])
        {
            host.Stage.View.Resize(width, 960);
            host.Step(2);
            Assert.Equal(.25f, scroll.NormalizedPosition.Y, 3);
        }
    }

    [Fact]
    public void Sliders_and_toggles_report_changes_but_not_initial_values()
    {
        using var host = new HeadlessHost();
        var changes = new List<object>();
        // Value is set after Changed but before the limits. It must neither be reported nor be
        // clamped to limits that aren't final.
        var slider = new Slider
        {
            Changed = value => changes.Add(value), Value = 30, HasWholeNumbers = true, Minimum = 10, Maximum = 50, Direction = FillDirection.Up,
        };
        var group = new ToggleGroup();
        var first = new Toggle { Changed = isOn => changes.Add(isOn), IsOn = true, Group = group };
        var second = new Toggle { Group = group };
        host.Stage.Scenes.Show("Test", new Stagenode("Slider", Rect.Around(0, 0, 100, 400)) { slider },
            new Stagenode("First", Rect.Around(300, 0, 100, 100)) { first }, new Stagenode("Second", Rect.Around(300, 200, 100, 100)) { second });
        host.Step();
        Assert.Equal(30, slider.Value);
        Assert.Empty(changes);

        // The slider is 400 high and runs from 10 to 50, so its centre means 30. At 103 above
        // that, the value is 10 + 303 / 400 * 40 = 40.3, rounded to 40.
        host.Drag(new(0, 0), new(0, 103), frames: 1);
        host.Tap(second.Node);
        // The first tap has also switched off the other toggle of the group, hence the false. This
        // one changes nothing, as it would leave none on.
        host.Tap(second.Node);
        Assert.Equal([40f, false], changes);
        Assert.True(second.IsOn);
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
        // The emoji takes two of the six characters, so xyz no longer fits. Backspace then removes
        // both halves of it at once.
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
    public void Text_that_is_still_being_composed_is_shown_at_the_caret()
    {
        using var host = new HeadlessHost();
        var label = new Label("", Plain) { Align = TextAlign.Left };
        var field = new TextField { Label = label, Caret = new("Caret", Rect.Around(0, 0, 4, 40)) };
        host.Stage.Scenes.Show("Test", new Stagenode("Field", Rect.Around(0, 0, 400, 80)) { label, field, field.Caret });
        host.Tap(0, 0);
        host.Stage.Input.Type("Mira");
        host.Stage.Input.PressKey(Key.Home);
        Check(input => input.Compose("たな"), "Mira", "たなMira");
        // Typed text enters the field at the caret, while the unfinished text is only shown behind
        // it.
        Check(input => input.Type("棚"), "棚Mira", "棚たなMira");
        Check(input => input.Compose(""), "棚Mira", "棚Mira");
        // It replaces the selected text. It is lost if the player switches to another window, but not if they leave the field.
        Check(input => input.Compose("か"), "棚Mira", "棚かMira");
        Check(_ => host.Stage.HasFocus = false, "棚Mira", "棚Mira");
        host.Stage.Input.PressKey(Key.A, KeyModifiers.Control);
        Check(input => input.Compose("か"), "", "か");
        Check(input => input.Focus = null, "か", "か");

        // The field's text excludes what is still being composed, while the label includes it.
        void Check(Action<Input> act, string text, string shown)
        {
            act(host.Stage.Input);
            host.Step();
            Assert.Equal((text, shown), (field.Text, label.Text));
        }
    }

    [Fact]
    public void Selected_text_can_be_copied_cut_and_replaced()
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

        // Caret positions are relative to the label, but the host expects units of the canvas. The
        // drag ends beyond the text and so selects everything after the fourth letter.
        var start = label.Node.ToWorld(label.GetCaret(4)) * Canvas.PixelsPerUnit;
        host.Drag(start, new(start.X + 600, start.Y));
        Press(Key.X, KeyModifiers.Control);
        Assert.Equal(("Mira", "<b>Mira"), (field.Text, host.Stage.Input.Clipboard.Text));
        Assert.Equal(label.GetCaret(4).X, label.Node.ToLocal(field.Caret.WorldPosition).X, 2);

        // Pasting a text without usable characters doesn't delete the selection.
        host.Stage.Input.Clipboard.Text = "\u2028";
        Press(Key.A, KeyModifiers.Control);
        Press(Key.V, KeyModifiers.Control);
        Assert.Equal("Mira", field.Text);

        // In right-to-left text, the last letter is the leftmost.
        host.Stage.Input.Type("سارة");
        // After typing, the caret is at the left end. One step to the right puts it before the
        // last letter in reading order, so Backspace deletes the third of the four.
        Press(Key.Right);
        Press(Key.Backspace);
        Assert.Equal("ساة", field.Text);

        void Press(Key key, KeyModifiers modifiers = KeyModifiers.None, int times = 1)
        {
            for (var i = 0; i < times; i++) host.Stage.Input.PressKey(key, modifiers);
            host.Step();
        }
    }

    [Fact]
    public void The_caret_follows_the_text_onto_the_next_line()
    {
        using var host = new HeadlessHost();
        var label = new Label("", Plain) { Align = TextAlign.Left, Fit = TextFit.WrapAndShrink };
        var field = new TextField { Label = label, Caret = new("Caret", Rect.Around(0, 0, 4, 40)) };
        host.Stage.Scenes.Show("Test", new Stagenode("Field", Rect.Around(0, 0, 300, 200)) { label, field, field.Caret });
        host.Tap(0, 0);
        host.Stage.Input.Type("I would like more levels");
        host.Step();
        // The text has 24 characters, so the second position is its end. On a lower line, Y is
        // smaller.
        var (first, last) = (label.GetCaret(3), label.GetCaret(24));
        Assert.True(last.Y < first.Y - 30);
        Assert.Equal(last.Y, label.Node.ToLocal(field.Caret.WorldPosition).Y, 2);
        // GetIndex has to undo GetCaret on the first line as well as on a wrapped one.
        Assert.Equal((3, 20), (label.GetIndex(first), label.GetIndex(label.GetCaret(20))));
    }

    /// <summary>Makes its node lower in wide windows, like a list with several columns.</summary>
    private sealed class LowerInWideWindows : Layout
    {
        private float Height => Stage.View.Visible.Width > Canvas.Width ? 1000 : 3000;

        /// <summary>
        /// The height is the only thing in Arrange that can change, so nothing else has to be
        /// hashed.
        /// </summary>
        protected override void AddToHash(ref HashCode hash) => hash.Add(Height);

        protected override void Arrange() => Node.Size = new(400, Height);
    }
}
