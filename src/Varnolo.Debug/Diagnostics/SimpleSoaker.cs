using System.Collections;
using System.Numerics;
using SkiaSharp;
using Stagix;
using Varnolo.Debug.Overlay;

namespace Varnolo.Debug.Diagnostics;

/// <summary>
/// Presses random visible buttons. In each frame, it either starts a series of clicks or, less often, pauses for a while. Several series can therefore overlap.
/// It logs its random seed; the same seed repeats the same presses.
/// </summary>
internal sealed class SimpleSoaker : Graphic
{
    private const float MarkSize = 40, PauseChance = .2f;

    private static readonly Sprite Mark = new(static (canvas, area) => canvas.DrawRect(area, new() { Color = SKColors.Red }));

    private readonly List<(Vector2 Place, double Until)> _marks = [];
    private readonly List<Stagenode> _buttons = [];
    private System.Random _random = new();
    private float _waitTimer;

    public int Seed { get; init; } = Environment.TickCount;

    /// <summary>The time between the clicks of one series, in seconds.</summary>
    public float ClickInterval { get; set; } = .5f;

    /// <summary>The maximum number of clicks in a series.</summary>
    public int MaxClicksPerUpdate { get; set; } = 2;

    /// <summary>The minimum length of a pause, in seconds.</summary>
    public float MinWaitTime { get; set; } = .1f;
    public float MaxWaitTime { get; set; } = 1;
    public float ClickVisualizationDuration { get; set; } = .5f;

    /// <summary>Finds everything that would respond to a tap on its centre: inside the window, enabled and not covered.</summary>
    public static void ScanForOnScreenButtons(Stage stage, List<Stagenode> found)
    {
        found.Clear();
        foreach (var root in stage.Scenes.Roots)
        {
            foreach (var target in root.AllBelow<IPointerClick>())
            {
                if (target is not Stagelet { IsRunning: true } component) continue;
                var isDisabled = component is Button { IsInteractable: false };
                if (!isDisabled && IsOnScreen(stage, component.Node)) found.Add(component.Node);
            }
        }
    }

    protected override void Start()
    {
        _random = new(Seed);
        Log.Info($"[SimpleSoaker] Pressing random buttons with seed {Seed}");
    }

    protected override void Update()
    {
        _marks.RemoveAll(mark => mark.Until < Stage.Clock.UnscaledTime);
        // Don't press anything while the debug overlay is open. Its buttons could do more harm than a player can.
        if (Node.Get<DebugScreenManager>()?.IsVisible == true) return;
        _waitTimer -= Stage.Clock.Delta;
        if (_waitTimer > 0) return;
        ScanForOnScreenButtons(Stage, _buttons);
        if (_buttons.Count == 0) return;
        if (_random.NextSingle() < PauseChance) _waitTimer = MinWaitTime + _random.NextSingle() * (MaxWaitTime - MinWaitTime);
        else StartRoutine(ClickOnRandomButtons());
    }

    protected override void Draw(DrawList list)
    {
        foreach (var (place, _) in _marks) list.Sprite(Mark, Rect.Around(place, new(MarkSize)), Color.White);
    }

    private static bool IsOnScreen(Stage stage, Stagenode node)
    {
        // Add two pixels, so that rounding errors don't exclude nodes that end exactly at the window's edge.
        var rect = node.Rect;
        var window = Rect.Around(default, stage.View.Visible.Size + new Vector2(2));
        Vector2[] corners = [new(rect.XMin, rect.YMin), new(rect.XMax, rect.YMin), new(rect.XMin, rect.YMax), new(rect.XMax, rect.YMax)];
        if (!Array.TrueForAll(corners, corner => window.Contains(node.ToWorld(corner) * Canvas.PixelsPerUnit))) return false;

        // A node isn't covered if the frontmost node at its centre is the node itself or belongs to it.
        for (var at = stage.Input.FindNode(node.ToWorld(rect.Center)); at != null; at = at.Parent)
            if (at == node) return true;
        return false;
    }

    private IEnumerator ClickOnRandomButtons()
    {
        var clicks = _random.Next(1, MaxClicksPerUpdate + 1);
        for (var i = 0; i < clicks && _buttons.Count > 0; i++)
        {
            Click(_buttons[_random.Next(_buttons.Count)]);
            yield return Wait.Seconds(ClickInterval);
        }
    }

    private void Click(Stagenode button)
    {
        if (button is not { IsDestroyed: false, ActiveInTree: true }) return;
        var place = button.ToWorld(button.Rect.Center);
        Stage.Input.Press(place);
        Stage.Input.Release(place);
        Log.Info($"Simulated mouse click at: ({place.X:F2}, {place.Y:F2}) on button: {button.Name}");
        _marks.Add((place * Canvas.PixelsPerUnit, Stage.Clock.UnscaledTime + ClickVisualizationDuration));
    }
}

/// <summary>Clicks repeatedly at the pointer's position.</summary>
internal sealed class RapidClicker : Stagelet
{
    private float _clickTimer;

    public float ClickInterval { get; set; } = .1f;

    protected override void Update()
    {
        _clickTimer -= Stage.Clock.Delta;
        if (_clickTimer > 0) return;
        _clickTimer = ClickInterval;
        var place = Stage.Input.Pointer.Position;
        Stage.Input.Press(place);
        Stage.Input.Release(place);
        Log.Info($"Simulated click at: ({place.X:F2}, {place.Y:F2})");
    }
}
