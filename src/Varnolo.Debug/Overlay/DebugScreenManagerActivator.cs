using System.Numerics;
using Stagix;
using Varnolo.Core;

namespace Varnolo.Debug.Overlay;

/// <summary>
/// Opens and closes the overlay with Ctrl+F12, Ctrl+right click, or a tap with a second finger while the first holds the lower left corner.
/// </summary>
internal sealed class DebugScreenManagerActivator : Stagelet
{
    private const float CornerPixels = 200;

    public required DebugScreenManager Manager { get; init; }

    public bool EnableTouchActivator { get; set; } = true;

    protected override void Start() => Node.Get<GuiHost>()!.Shortcut = TryToggle;

    private bool TryToggle(InputReport report)
    {
        var isShortcut = report.Kind switch
        {
            InputKind.Key => report is { Key: Key.F12, IsRepeat: false } && report.Modifiers.HasFlag(KeyModifiers.Control),
            InputKind.SideButton => report.Modifiers.HasFlag(KeyModifiers.Control),
            InputKind.SecondFinger => EnableTouchActivator && IsInCorner(report.Position),
            _ => false,
        };
        if (!isShortcut) return false;
        if (Manager.IsVisible) Manager.Close();
        else Manager.Open();
        return true;
    }

    private bool IsInCorner(Vector2 world) => Vector2.Distance(Stage.View.ToPixel(world), new(0, Stage.View.PixelHeight)) < CornerPixels;
}

/// <summary>Creates the overlay in tester builds.</summary>
internal sealed class DebugScreenInitializer : Stagelet
{
    public required Stagemold DebugScreenManagerStagemold { get; init; }

    protected override void Awake()
    {
        if (TesterBuild.IsOn) DebugScreenManagerStagemold.Instantiate(Node);
    }
}
