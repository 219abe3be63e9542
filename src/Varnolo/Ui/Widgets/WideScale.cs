using Stagix;
using Varnolo.Art;

namespace Varnolo.Ui.Widgets;

/// <summary>Enlarges a popup in wide windows, as far as it fits. If necessary, moves it up or down for that. Its node must be in the middle of the canvas.</summary>
/// <param name="measure">Returns how far the popup reaches above and below the middle of its node.</param>
internal sealed class WideScale(Func<(float Above, float Below)> measure) : Layout
{
    private const float MaxScale = 1.3f, Room = Canvas.Height - 2 * Grid.Margin;

    /// <summary>The scale of most popups in this window.</summary>
    public static float Usual => Grid.IsWide(Stage.Current.View.Visible) ? MaxScale : 1;

    protected override void AddToHash(ref HashCode hash)
    {
        hash.Add(Grid.IsWide(Stage.View.Visible));
        hash.Add(measure());
    }

    protected override void Arrange()
    {
        var (above, below) = measure();
        var isWide = Grid.IsWide(Stage.View.Visible);
        var scale = isWide ? Math.Clamp(Room / (above + below), 1, MaxScale) : 1;
        var offset = isWide ? Math.Min(0, Room / 2 - scale * above) + Math.Max(0, scale * below - Room / 2) : 0;
        Node.AnchoredPosition = new(0, MathF.Round(offset));
        Node.Scale = new(scale);
        Node.ArtScale = scale;
    }
}
