using SkiaSharp;
using Stagix;

namespace Varnolo.Ui.Toolkit.Pages;

/// <summary>Darkens the whole window behind popups and blocks all taps there.</summary>
public static class Backdrop
{
    private const string Shade = "Shade";

    // While the backdrop is hidden, it stays at the start of the clip. The shade is switched off there, so that it doesn't block taps.
    private static readonly Curve ActiveAfterStart = new(
        new CurveKey(Time: 0, Value: 0, InSlope: 100, OutSlope: 100),
        new CurveKey(Time: .01f, Value: 1));

    private static readonly Clip Dim = new(
        new ClipTrack(ClipProperty.Opacity, Curve.Between(0, .72f, .2f), Shade),
        new ClipTrack(ClipProperty.Active, ActiveAfterStart, Shade));

    /// <summary>Builds a node whose <see cref="Animatable"/> can be used as <see cref="PopupBook.BackCast"/>.</summary>
    public static Stagenode Build() => new Stagenode("Backdrop")
    {
        new Animatable(Dim),
        new Stagenode(Shade) { new Darkness(), new FillsWindow(), new Button { Springs = false } }.Fill(),
    }.Fill();

    private sealed class Darkness : Graphic
    {
        private static readonly Painting Dark = static (canvas, color) => canvas.DrawColor(color, SKBlendMode.SrcOver);

        public Darkness()
        {
            Color = (Color)Art.Palette.Night with { A = 0 };
            CatchesInput = true;
        }

        protected override void Draw(DrawList list) => list.Paint(Dark, 0, Color);
    }
}
