using Stagix;

namespace Varnolo.Ui.Widgets;

/// <summary>Catches every tap in the window, even beside the canvas, so that none reaches what is behind it.</summary>
public sealed class Cover(Action tapped) : Stagelet, IPointerClick
{
    public static Stagenode Build(Action tapped) => new("Cover") { new FillsWindow(), new Cover(tapped) };

    public void OnPointerClick(Pointer pointer) => tapped();
}
