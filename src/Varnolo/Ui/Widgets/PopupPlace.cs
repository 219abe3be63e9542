using Stagix;
using Varnolo.Art;

namespace Varnolo.Ui.Widgets;

/// <summary>Shows a popup in the middle of wide windows, and enlarges it as far as it fits. Its node must be in the middle of the canvas.</summary>
/// <param name="measure">Returns how far the popup reaches above and below the middle of its node.</param>
internal sealed class PopupPlace(Func<(float Above, float Below)> measure) : WideLayout
{
    private const float MaxScale = 1.3f, Room = Canvas.Height - 2 * Grid.Margin;

    /// <summary>How far the buttons on the upper corners reach beyond the panel.</summary>
    public const float CornerOverhang = 32;

    /// <summary>The scale of most popups in this window.</summary>
    public static float UsualScale => Stage.Current.View.Visible.IsWide ? MaxScale : 1;

    protected override WidePlace FindPlace(Rect wideWindow)
    {
        var (above, below) = measure();
        var width = Node.Size.X + 2 * CornerOverhang;
        var scale = Math.Min(Room / (above + below), (wideWindow.Width - 2 * Grid.Margin) / width);
        return new(From: new(0, (above - below) / 2), To: default, Math.Min(MaxScale, scale));
    }
}
