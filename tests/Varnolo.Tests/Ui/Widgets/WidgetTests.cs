/*
 * Tests finished widgets the way a player meets them: each test shows one on a headless host,
 * sends taps, keys, text or window sizes, lets time pass and reads the resulting state. Most tests
 * get their host from `Show`; those that depend on the window's size create it themselves at 1080
 * by 1920. A test owns its host and disposes it, so tests share nothing.
 */
using System.Numerics;
using Stagix;
using Varnolo.Art;
using Varnolo.Art.Avatars;
using Varnolo.Avatars.Rig;
using Varnolo.Ui.Online;
using Varnolo.Ui.Widgets;
using Varnolo.Ui.Widgets.Touchables;

namespace Varnolo.Tests.Ui.Widgets;

public class WidgetTests
{
    /// <summary>
    /// A bare list element that only remembers the index it was last filled with.
    /// </summary>
    private sealed class Row : Stagelet
    {
        public int Index { get; set; }
    }

    /// <summary>
    /// Steps three times so that the layout has settled before the first tap or check. The caller
    /// has to dispose the host.
    /// </summary>
    private static HeadlessHost Show(params Stagenode[] nodes)
    {
        var host = new HeadlessHost();
        host.Stage.Scenes.Show("Test", nodes);
        host.Step(3);
        return host;
    }

    [Fact]
    public void A_price_button_is_blocked_by_an_unaffordable_price_or_a_cooldown()
    {
        var bought = 0;
        var refused = 0;
        var button = new PriceButton(Price.Gems(90), () => bought++) { Refused = () => refused++ };
        using var host = Show(button.In(Rect.Around(0, 0, 400, 88)));
        host.Tap(0, 0);
        button.IsAffordable = false;
        host.Tap(0, 0);
        Assert.Equal(1, bought);
        Assert.Equal(1, refused);

        button.IsAffordable = true;
        // The pauses of 4 s and 1.1 s lie just before and just after the end of the 5 s, so the
        // second tap is still blocked and the third one buys.
        button.CoolDown(TimeSpan.FromSeconds(5));
        host.Tap(0, 0);
        host.Run(4);
        host.Tap(0, 0);
        Assert.Equal(1, bought);
        host.Run(1.1f);
        host.Tap(0, 0);
        Assert.Equal(2, bought);
    }

    [Fact]
    public void The_text_of_a_lesson_stays_at_its_target_while_the_window_changes()
    {
        var hand = new GuidingHand();
        // The target is laid out by the window's size, so the resize below moves its centre. The
        // label must follow it, not stay where it was first placed.
        var target = new Stagenode("Target") { new FillsWindowBottom(upperEdge: 0) };
        using var host = Show(target, hand.Build());
        hand.Say(CombinedText.Untranslated("Click!"), target);
        host.Stage.View.Resize(540, 1200);
        host.Step();
        Assert.Equal(target.ToWorld(target.Rect.Center), hand.Node.GetBelow<Label>()!.Node.WorldPosition);
    }

    [Fact]
    public void Deactivating_a_widget_completes_its_animation()
    {
        var endCount = 0;
        var counter = new Counter(GemArt.Gem, 100);
        var bar = new ProgressBar(10, 2);
        var badge = new Badge(1);
        var screen = new Stagenode("Screen") { counter.At(40, 40), bar.At(40, 200), badge.At(40, 400) };
        using var host = Show(screen);
        counter.CountTo(5000);
        bar.FillTo(10, () => endCount++);
        badge.Count = 2;
        // The animations have to be under way here, or the checks after the deactivation would
        // prove nothing.
        host.Run(.1f);
        Assert.NotEqual("5,000", $"{counter.Text}");
        Assert.NotEqual(Vector2.One, badge.Node.Find("Face")!.Scale);

        screen.Active = false;
        // No frame runs between the deactivation and these checks, so the end values must be set
        // at once and not when the widget is next shown.
        Assert.Equal("5,000", $"{counter.Text}");
        Assert.Equal(Vector2.One, badge.Node.Find("Face")!.Scale);
        Assert.Equal(1, endCount);
        screen.Active = true;
        host.Run(2);
        Assert.Equal("5,000", $"{counter.Text}");
        // The callback already ran on deactivation and must not come a second time after the
        // screen is back.
        Assert.Equal(1, endCount);
    }

    [Fact]
    public void An_avatar_looks_at_a_stone_and_then_straight_ahead_again()
    {
        var face = new AvatarFrame(Palette.Player);
        face.Show(Cast.You.Outfit);
        using var host = Show(face);
        var eyes = face.Node.AllBelow<Blender>().First(static blender => blender.Name == Gestures.GazeX);
        // The point is far to the right, so the gaze goes to its limit of 1. The ratio .5 stands
        // for looking straight ahead.
        face.LookAt(new(9, 0));
        host.Run(1);
        Assert.Equal(1, eyes.Ratio, .05f);
        host.Run(1);
        Assert.Equal(.5f, eyes.Ratio, .05f);
    }

    [Fact]
    public void A_padlock_opens_and_can_be_locked_again()
    {
        var padlock = new LockDisplay();
        var opened = 0;
        using var host = Show(padlock);
        var panel = padlock.Node.Children[0];
        padlock.ShowLocked();
        padlock.Unlock().Then(() => opened++);
        host.Run(1.1f);
        // The panel disappears first and `Then` runs only a little later, between 1.1 and 1.3 s,
        // so both moments are checked separately.
        Assert.False(panel.Active);
        Assert.Equal(0, opened);
        host.Run(.2f);
        Assert.Equal(1, opened);
        padlock.SetLocked(true);
        host.Run(.1f);
        Assert.True(panel.Active);
        // The unlocking has played on this same panel before, so locking has to restore its scale
        // as well as show it.
        Assert.Equal(1, panel.Scale.X);
    }

    [Fact]
    public void A_long_list_creates_only_the_visible_rows()
    {
        var rows = new List<Row>();
        // The factory records each row it makes, so `rows.Count` shows how many were created in
        // total, while the second callback only refills rows.
        var list = new ScrollList<Row>(100, () => { var row = new Row(); rows.Add(row); return row; }, static (row, index) => row.Index = index)
        {
            Count = 1000,
        };
        using var host = Show(list.In(Rect.Around(0, 0, 800, 1000)));
        // Ten rows of 100 fill the height of 1000; the range leaves room for rows cut off at the
        // edges.
        Assert.InRange(rows.Count, 9, 12);

        list.ScrollTo(500);
        host.Run(2);
        // Still the same number after a jump of hundreds of rows: the existing ones were reused.
        Assert.InRange(rows.Count, 9, 12);
        var visible = FindVisible();
        Assert.All(Enumerable.Range(498, 5), index => Assert.Contains(index, visible));

        // If the list grows at its lower edge, it shows more rows below the same first one.
        list.Node.OffsetMin -= new Vector2(0, 500);
        host.Step();
        Assert.Equal(visible[0], FindVisible()[0]);
        // The list is now 500 higher, which is five rows. It can be four new ones if a row was
        // already partly visible at the edge.
        Assert.InRange(FindVisible().Length, visible.Length + 4, visible.Length + 5);

        // The list stands near row 500 when all but three rows vanish, so it has to scroll back to
        // the top by itself.
        list.Count = 3;
        host.Run(1);
        Assert.Equal([0, 1, 2], FindVisible());

        // Rows are recorded in the order of their creation, which says nothing about their index
        // once they are reused, hence the sorting.
        int[] FindVisible() => [.. rows.Where(static row => row.Node.Active).Select(static row => row.Index).Order()];
    }

    [Fact]
    public void Keys_only_scroll_a_list_that_nothing_covers()
    {
        var shown = new List<int>();
        // The second callback runs when a row is filled, so 99 turns up in `shown` only if the
        // list really reached its end.
        var list = new ScrollList<Row>(100, static () => new Row(), (_, index) => shown.Add(index)) { Count = 100 };
        // The picture catches input and covers the middle of the list, which is enough to keep the
        // keys from it.
        var popup = new Stagenode("Popup", Rect.Around(0, 0, 600, 600)) { new Picture(GemArt.Gem) { CatchesInput = true } };
        using var host = Show(list.In(Rect.Around(0, 0, 800, 1000)), popup);
        Press(Key.End);
        Assert.DoesNotContain(99, shown);
        popup.Active = false;
        Press(Key.End);
        Assert.Contains(99, shown);

        void Press(Key key)
        {
            host.Stage.Input.PressKey(key);
            host.Run(2);
        }
    }

    [Fact]
    public void A_code_can_be_corrected_letter_by_letter_or_replaced_at_once()
    {
        var code = new CodeBox(6) { Text = "ABCXYZ" };
        using var host = Show(code.In(Rect.Around(0, 0, 888, 160)));
        // Six boxes share a width of 888 around the centre, 148 each, so −400 hits the first and
        // 400 the last.
        host.Tap(-400, 0);
        host.Stage.Input.Type("2");
        host.Stage.Input.PressKey(Key.Backspace);
        host.Step();
        // The "2" replaces the A and moves on to the second box, where Backspace removes the B.
        // The gap stays as a space, so the other letters keep their places.
        Assert.Equal("2 CXYZ", code.Text);
        host.Tap(400, 0);
        // The tap was on the last box, but the letter goes into the gap and the Z stays. Small
        // letters become capitals.
        host.Stage.Input.Type("b");
        host.Step();
        Assert.Equal("2BCXYZ", code.Text);
        // Pasting replaces the whole code and drops the spaces and the line break.
        host.Stage.Input.Clipboard.Text = " pqg 92g\n";
        host.Stage.Input.PressKey(Key.V, KeyModifiers.Control);
        host.Step();
        Assert.Equal("PQG92G", code.Text);
        // Home and End select the first and the last box, and typing there overwrites just that
        // letter.
        host.Stage.Input.PressKey(Key.Home);
        host.Stage.Input.Type("A");
        host.Stage.Input.PressKey(Key.End);
        host.Stage.Input.Type("Z");
        host.Step();
        Assert.Equal("AQG92Z", code.Text);
        // Players who have got a new code may tap any of the boxes before they type it.
        host.Tap(0, 0);
        // The six letters replace the whole code from the first box on, although the tap hit the
        // middle.
        foreach (var letter in "r2m9ks") host.Stage.Input.Type($"{letter}");
        host.Step();
        Assert.Equal("R2M9KS", code.Text);
    }

    [Theory]
    [InlineData("pqg")]
    [InlineData("ｐｑｇ")]
    public void Letters_of_a_code_that_a_Chinese_or_Japanese_keyboard_is_still_composing_are_kept(string composed)
    {
        var code = new CodeBox(6);
        using var host = Show(code.In(Rect.Around(0, 0, 888, 160)));
        host.Tap(0, 0);
        // The letters are not committed yet when the tap below, outside the box, takes the focus
        // away. They must be kept, and full-width letters must become plain ones.
        host.Stage.Input.Compose(composed);
        host.Step();
        host.Tap(0, 600);
        Assert.Equal("PQG", code.Text);
    }

    /// <summary>
    /// 112 is the height of one line and 229 that of two. "KEEP PLAYING?" can break at its space;
    /// "STERNENRENNEN" can't, so it shrinks and stays on one line.
    /// </summary>
    [Theory]
    [InlineData("LEVEL 12", 112)]
    [InlineData("STERNENRENNEN", 112)]
    [InlineData("KEEP PLAYING?", 229)]
    public void A_long_headline_takes_two_lines_but_a_long_word_shrinks(string text, float height)
    {
        using var host = new HeadlessHost(1080, 1920);
        var popup = new PopupFrame(CombinedText.Untranslated(text)).In(Rect.Around(0, 0, PopupFrame.Width, 0));
        host.Stage.Scenes.Show("Popup", [popup]);
        host.Step(3);
        Assert.Equal(height, popup.Find("Headline")!.Size.Y, 3f);
    }

    /// <summary>
    /// Two rows of 240 fit into any of the windows and keep one column. Five rows take 1200, more
    /// than the 1080 of the wide window, so there they are split into two columns.
    /// </summary>
    [Theory]
    [InlineData(2, 880, 880)]
    [InlineData(5, 880, 1704)]
    public void High_popups_have_two_columns_while_the_window_is_wide(int rows, float uprightWidth, float wideWidth)
    {
        using var host = new HeadlessHost(1080, 1920);
        Stagenode popup = new PopupFrame(CombinedText.Untranslated("LEVEL 12"))
        {
            Body = [.. Enumerable.Range(0, rows).Select(static _ => new Stagenode("Row", Rect.Around(0, 0, PopupFrame.ContentWidth, 240)))],
        };
        host.Stage.Scenes.Show("Popup", [popup]);
        // The last size has the shape of the first at half the scale. It comes after the wide one
        // to show that the popup returns to one column and its normal scale.
        foreach (var (width, height, expectedWidth, expectedScale) in new[] { (1080, 1920, uprightWidth, 1), (1920, 1080, wideWidth, 1.3f), (540, 960, uprightWidth, 1) })
        {
            host.Stage.View.Resize(width, height);
            host.Step();
            Assert.Equal((expectedWidth, expectedScale), (popup.Size.X, popup.Scale.X));
        }
    }

    /// <summary>
    /// Ten million is not reached by the second case, which is still written in full. 12.55 million
    /// becomes 12.5M, so further decimals are cut off, not rounded up.
    /// </summary>
    [Theory]
    [InlineData(1_250, "1,250")]
    [InlineData(9_999_999, "9,999,999")]
    [InlineData(12_550_000, "12.5M")]
    [InlineData(-40, "-40")]
    public void Large_numbers_are_abbreviated(long number, string text) => Assert.Equal(text, $"{Numbers.Write(number)}");

    /// <summary>
    /// Parts of a second count as a whole one, so .2 s gives 00:01 and 3599.5 s a full hour.
    /// 102,600 s are 28.5 hours: one day and 4 hours, or 28 h in the short form, which changes to
    /// days by 48 hours. Negative times are shown as zero.
    /// </summary>
    [Theory]
    [InlineData(.2, "00:01", "00:01")]
    [InlineData(3599.5, "1:00:00", "1 h")]
    [InlineData(102_600, "1d 04h", "28 h")]
    [InlineData(172_800, "2d 00h", "2 days")]
    [InlineData(-5, "00:00", "00:00")]
    public void Times_show_only_their_largest_units(double seconds, string text, string shortText)
    {
        var time = TimeSpan.FromSeconds(seconds);
        Assert.Equal(text, $"{Numbers.Write(time)}");
        Assert.Equal(shortText, $"{Numbers.WriteShort(time)}");
    }
}
