using Stagix;

namespace Varnolo.Ui.Widgets;

/// <summary>Takes every tap in the window, also beside the canvas, so that none reaches what lies behind.</summary>
public sealed class Cover(Action tapped) : Stagelet, IPointerClick
{
    public static Stagenode Build(Action tapped) => new("Cover") { new FillsWindow(), new Cover(tapped) };

    public void OnPointerClick(Pointer pointer) => tapped();
}
