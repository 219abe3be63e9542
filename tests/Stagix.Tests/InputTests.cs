/*
 * Feeds presses, moves, keys and SDL events into the stage and compares what its stagelets
 * receive. Input goes in through the host's Tap, Press and Release, directly through Stage.Input,
 * or through WindowEvents; an input gate can hold it back. Target and Popup write what reaches
 * them into _log, which is then compared as a whole, so that missing, extra and misplaced
 * callbacks are all noticed. Pointer positions are in world units, a hundredth of the layout units
 * used for nodes.
 */
using System.Numerics;
using SDL;

namespace Stagix.Tests;

public class InputTests
{
    private sealed class Target(string name, List<string> log) : Stagelet, IPointerDown, IPointerUp, IPointerClick, IPointerDrag
    {
        public void OnPointerDown(Pointer pointer) => log.Add($"{name} down {pointer.Id}");
        public void OnPointerUp(Pointer pointer) => log.Add($"{name} up {pointer.Id}");
        public void OnPointerClick(Pointer pointer) => log.Add($"{name} click {pointer.Id}");
        /// <summary>
        /// Multiplied by 100, the movement is logged in layout units and without decimals, so
        /// rounding errors don't matter.
        /// </summary>
        public void OnDrag(Pointer pointer) => log.Add($"{name} drag {pointer.Delta.X * 100:F0}");
        public void OnDragEnd(Pointer pointer) => log.Add($"{name} dropped");
    }

    /// <summary>
    /// Closes itself by deactivating its node, so the next request to go back reaches whatever is
    /// then on top. Returning true says that the request was handled.
    /// </summary>
    private sealed class Popup(string name, List<string> log) : Stagelet, IBackTarget
    {
        public bool GoBack()
        {
            log.Add(name);
            Node.Active = false;
            return true;
        }
    }

    private readonly List<string> _log = [];

    [Fact]
    public void Nodes_scaled_to_zero_cannot_be_tapped()
    {
        using var host = new HeadlessHost();
        host.Stage.Scenes.Show("Test", Node("button"), new Stagenode("Hidden") { Node("hidden") });
        // The second root comes later and would otherwise lie on top of the button. Only the
        // parent is scaled to zero, so the scale has to be taken from the ancestors too.
        host.Stage.Scenes.All[0].Roots[1].Scale = default;
        host.Tap(0, 0);
        Assert.Equal(["button down 0", "button up 0", "button click 0"], _log);
    }

    [Fact]
    public void An_interrupted_press_ends_without_a_click()
    {
        using var host = new HeadlessHost();
        host.Stage.Scenes.Show("Test", Node("a"));
        host.Press(0, 0);
        // Losing the focus ends the press with an up but no click. The release after it then finds
        // no press to end, so there is no second up.
        host.Stage.HasFocus = false;
        host.Release(0, 0);
        Assert.Equal(["a down 0", "a up 0"], _log);

        _log.Clear();
        host.Press(0, 0);
        // The pointer is still down when this tap begins. The old press is ended without a click
        // before the new one starts.
        host.Tap(0, 0);
        Assert.Equal(["a down 0", "a up 0", "a down 0", "a up 0", "a click 0"], _log);
    }

    private sealed class Gate(Func<InputReport, bool> keeps) : IInputGate
    {
        public bool Keeps(in InputReport report) => keeps(report);
    }

    [Fact]
    public void Input_can_be_intercepted_before_it_reaches_the_game()
    {
        using var host = new HeadlessHost();
        host.Stage.Scenes.Show("Test", Node("a"));
        var reports = new List<InputReport>();
        host.Stage.Input.Gate = new Gate(report =>
        {
            reports.Add(report);
            // Returning true keeps the report from the game. Taps pass and are logged as usual,
            // while the key never counts as down.
            return report.Kind == InputKind.Key;
        });
        host.Tap(0, 0);
        host.Stage.Input.PressKey(Key.A, KeyModifiers.Control);
        host.Step();
        Assert.Equal([new(InputKind.Press), new(InputKind.Release), new(InputKind.Key) { Key = Key.A, Modifiers = KeyModifiers.Control }], reports);
        Assert.Equal(["a down 0", "a up 0", "a click 0"], _log);
        Assert.False(host.Stage.Input.IsDown(Key.A));
    }

    [Fact]
    public void Fingers_are_tracked_separately_and_their_moves_are_merged_per_frame()
    {
        using var host = new HeadlessHost();
        host.Stage.Scenes.Show("Test", Node("a"), Node("b", 300));
        host.Stage.Input.Press(default, 0);
        host.Stage.Input.Press(new(3, 0), 1);
        // These 50 moves of finger 0 go 50 units to the right. The first 11 are too short to start
        // a drag, the twelfth starts it with its own step of 1, and the remaining 38 arrive as a
        // single drag. Finger 1 hasn't moved, so it still clicks.
        for (var i = 1; i <= 50; i++) host.Stage.Input.Move(new Vector2(i / 100f, 0));
        host.Stage.Input.Release(new(3, 0), 1);
        host.Step();
        Assert.Equal(["a down 0", "b down 1", "a drag 1", "a drag 38", "b up 1", "b click 1"], _log);
    }

    [Fact]
    public unsafe void A_tap_reported_twice_counts_once_but_a_double_click_counts_twice()
    {
        using var host = new HeadlessHost();
        // The node is huge, so it is hit wherever the events are placed.
        host.Stage.Scenes.Show("Test", new Stagenode("Everywhere", Rect.Around(0, 0, 1e5f, 1e5f)) { new Target("a", _log) });
        var events = new WindowEvents(host.Stage, null);
        // The second tap comes 4 milliseconds after the first and is dropped as a duplicate; the
        // third comes 96 milliseconds later and counts. The click numbers go up for all three, so
        // only the time tells them apart. Timestamps are in nanoseconds.
        foreach (var (milliseconds, clicks) in new (ulong, byte)[] { (1000, 1), (1004, 2), (1100, 3) })
        {
            var button = new SDL_MouseButtonEvent { button = 1, clicks = clicks, timestamp = milliseconds * 1_000_000 };
            events.Handle(new() { button = button with { type = SDL_EventType.SDL_EVENT_MOUSE_BUTTON_DOWN } });
            events.Handle(new() { button = button with { type = SDL_EventType.SDL_EVENT_MOUSE_BUTTON_UP } });
        }
        host.Step();
        Assert.Equal(2, _log.Count("a click 0".Equals));
    }

    [Fact]
    public void Escape_closes_only_the_topmost_popup()
    {
        using var host = new HeadlessHost();
        host.Stage.Input.Back += () => _log.Add("nothing open");
        host.Stage.Scenes.Show("Test",
            new Stagenode("High") { Order = 5 },
            new Stagenode("Low") { new Popup("low", _log), new Stagenode("Inner") { new Popup("inner", _log) } });
        // High is the first root, but its order of 5 puts it above Low. Inner is closed before Low
        // because a child lies above its parent.
        host.Stage.Scenes.All[0].Roots[0].Add(new Popup("high", _log));
        for (var i = 0; i < 4; i++)
        {
            host.Stage.Input.PressKey(Key.Escape);
            // A held key repeats. If that counted, one round would close two popups.
            host.Stage.Input.PressKey(Key.Escape, isRepeat: true);
            host.Step();
        }
        Assert.Equal(["high", "inner", "low", "nothing open"], _log);
    }

    private Stagenode Node(string name, float x = 0) => new(name, Rect.Around(x, 0, 200, 200)) { new Target(name, _log) };
}
