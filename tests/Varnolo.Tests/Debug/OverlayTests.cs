/*
 * Tests the debug overlay in a headless game that has a large button behind it and two pages
 * inside it. xUnit creates the class anew for each test, so the constructor builds a fresh scene
 * and steps once to start it. The tests then press keys and tap through the host, step again so
 * that the input takes effect, and look at the manager, the pages and the number of clicks.
 */
using ImGuiNET;
using Stagix;
using Varnolo.Debug.Overlay;

namespace Varnolo.Tests.Debug;

public sealed class OverlayTests : IDisposable
{
    private sealed class Page(string name) : DebugScreen
    {
        public bool Fails { get; set; }
        public int DrawCount { get; private set; }

        public override string GetName() => name;

        public override void DrawGUI(int width, int height)
        {
            ImGui.BeginTable("table", 2);
            ImGui.TableNextColumn();
            // Thrown while the table is still open, so the overlay also has to cope with
            // unbalanced ImGui calls. DrawCount rises only after a complete drawing.
            if (Fails) throw new InvalidOperationException("a page broke");
            ImGui.EndTable();
            DrawCount++;
        }
    }

    private readonly HeadlessHost _host = new();
    private readonly DebugScreenManager _manager = new();
    private readonly Page _page = new("QA/Page"), _otherPage = new("Audio");
    private readonly Button _button = new();
    private int _clicks;

    public OverlayTests()
    {
        _button.Clicked += () => _clicks++;
        // The button surrounds the centre of the screen, so a tap at (0, 0) hits it unless the
        // overlay takes the input.
        _host.Stage.Scenes.Show("Game", new Stagenode("Button", Rect.Around(0, 0, 400, 400)) { _button });
        _host.Stage.Scenes.Persistent.Add(new Stagenode("Overlay")
        {
            new GuiHost(),
            _manager,
            new DebugScreenManagerActivator { Manager = _manager },
            _page,
            _otherPage,
        });
        _host.Step();
    }

    public void Dispose() => _host.Dispose();

    /// <summary>
    /// Opens the overlay if it is closed and closes it if it is open, so callers must know its
    /// current state.
    /// </summary>
    private void PressShortcut()
    {
        _host.Stage.Input.PressKey(Key.F12, KeyModifiers.Control);
        _host.Step(2);
    }

    [Fact]
    public void The_overlay_receives_all_input_only_while_it_is_open()
    {
        // This test taps buttons drawn by ImGui, which needs a native library.
        Assert.SkipUnless(GuiHost.IsSupported.Value, "ImGui has no library for this system");
        _host.Tap(0, 0);
        PressShortcut();
        // The pages were added in the opposite order, so the list has to be sorted by name.
        Assert.Equal(["Audio", "QA/Page"], _manager.Screens.Select(static screen => screen.GetName()));
        _host.Tap(0, 0);
        Assert.True(_manager.IsVisible);
        // Still 1 from the tap before opening: the second tap went to the overlay.
        Assert.Equal(1, _clicks);

        // The first button of the menu, at the upper left.
        _host.Tap(-400, 840);
        _host.Step(2);
        Assert.Equal(_otherPage, _manager.ActiveScreen);
        Assert.True(_otherPage.IsRunning);
        Assert.False(_page.IsRunning);
        PressShortcut();
        _host.Tap(0, 0);
        Assert.False(_manager.IsVisible);
        Assert.Equal(2, _clicks);
        Assert.False(_otherPage.IsRunning);
    }

    [Fact]
    public void The_overlay_closes_when_unused_and_can_be_reopened_immediately()
    {
        PressShortcut();
        // The key press after 29 seconds restarts the idle time. Without that, the overlay would
        // be gone after 58 seconds. The last two seconds bring the time since the key to 31, which
        // is past the limit.
        _host.Run(29);
        _host.Stage.Input.PressKey(Key.A);
        _host.Run(29);
        Assert.True(_manager.IsVisible);
        _host.Run(2);
        Assert.False(_manager.IsVisible);
        PressShortcut();
        // The idle time from before must not count, or the overlay would close again at once.
        Assert.True(_manager.IsVisible);
    }

    [Fact]
    public void An_exception_in_one_screen_does_not_affect_the_others()
    {
        Assert.SkipUnless(GuiHost.IsSupported.Value, "ImGui has no library for this system");
        PressShortcut();
        _page.Fails = true;
        _manager.RequestFocus(_page);
        _host.Step(3);
        Assert.Equal(0, _page.DrawCount);
        _manager.SetNewScreen(_otherPage);
        _host.Step(3);
        // One drawing per step shows that the failure of the other page has left no trace in
        // ImGui's state.
        Assert.Equal(3, _otherPage.DrawCount);

        _page.Fails = false;
        _manager.SetNewScreen(_page);
        _host.Step(2);
        // The page no longer fails, but it stays stopped until the tester asks for another
        // attempt.
        Assert.Equal(0, _page.DrawCount);
        // The "Try again" button, below the bar and one line of text.
        _host.Tap(-480, 800);
        _host.Step(2);
        Assert.NotEqual(0, _page.DrawCount);
    }
}
