/*
 * Builds a bar from a backdrop and the given buttons, and leaves their widths and horizontal
 * positions to a nested layout. That layout hashes the visible window and each button's active
 * state, the inputs its arrangement depends on. Inactive buttons stay in the list but take up no
 * room.
 */
using System.Numerics;
using Stagix;
using Varnolo.Art;

namespace Varnolo.Ui.Widgets;

/// <summary>The bar below every menu. Its buttons are centred.</summary>
public sealed class PlaceBar(params IReadOnlyList<Stagenode> places) : Widget
{
    public override Vector2 PreferredSize => new(Canvas.Width, Canvas.Height - Grid.Bar);

    /// <summary>Returns the bar at the bottom of the canvas.</summary>
    public Stagenode AtBottom() => At(0, Grid.Bar);

    protected override void Build()
    {
        var slab = new Picture(SlabArt.Slab(ColorScheme.Frame, corner: 48, depth: 0)) { CatchesInput = true };
        Node.Add(new Stagenode("Slab") { new FillsWindowBottom(upperEdge: 88), slab });
        Node.Add(places);
        Node.Add(new RtlLayout());
        Node.Add(new SpacesPlaces(places));
    }

    /// <summary>Spaces the visible buttons evenly.</summary>
    private sealed class SpacesPlaces(IReadOnlyList<Stagenode> places) : Layout
    {
        private const float Margin = 24;

        private int VisibleCount => places.Count(static place => place.Active);

        protected override void AddToHash(ref HashCode hash)
        {
            hash.Add(Stage.View.Visible);
            foreach (var place in places) hash.Add(place.Active);
        }

        protected override void Arrange()
        {
            var window = Stage.View.Visible;
            var (width, maxStep) = window.IsWide ? (window.Width, NavigationPlace.MaxWidthInWideWindows) : (Canvas.Width, NavigationPlace.MaxWidth);
            // Buttons share the width less the margin, up to the largest step. Max avoids dividing
            // by zero when none is visible.
            var step = Math.Min(maxStep, (width - Margin) / Math.Max(1, VisibleCount));
            // Centre of the first button, so that the row is centred on 0: three buttons with step
            // 200 sit at -200, 0 and 200.
            var x = (1 - VisibleCount) * step / 2;
            foreach (var place in places.Where(static place => place.Active))
            {
                place.Size = place.Size with { X = step };
                place.Position = new(x, 0);
                x += step;
            }
        }
    }
}
