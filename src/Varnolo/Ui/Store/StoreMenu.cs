using Stagix;
using Varnolo.Art;
using Varnolo.Core.Services;
using Varnolo.Economy.Offers;
using Varnolo.Ui.Navigation;
using Varnolo.Ui.Parts;
using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Store;

/// <summary>The store. It is rebuilt whenever the player opens it.</summary>
internal sealed partial class StoreMenu : PlaceMenu
{
    /// <summary>The height at which cards disappear behind the wallet.</summary>
    private const float Edge = 112;

    private const int MaxShelvesInRow = 3;

    private readonly StoreDisplay _display = new();
    private readonly ScrollView _scroll;

    [Injected] private partial StoreChests Chests { get; }

    public StoreMenu()
    {
        // Ignore taps while the shop is still appearing, because they could buy something.
        SecondsToSettle = 0;
        var shelves = new Stagenode("Shelves")
        {
            new RtlLayout(),
            new ShelfGroup
            {
                Padding = new(Grid.Margin, Grid.Top - Edge, Grid.Margin, 3 * Grid.Gap), Spacing = 2 * Grid.Gap, Align = new(.5f, 0), MaxRowLength = MaxShelvesInRow,
            },
            _display,
        };
        // Keep the first shelves in place when the page changes its height.
        shelves.Anchor = new(.5f, 1);
        _scroll = new() { Content = shelves };
        var page = new Stagenode("Larger")
        {
            PagePart.Around(0),
            new Stagenode("Page", Grid.Box((1 - MaxShelvesInRow) * Canvas.Width / 2, Edge, MaxShelvesInRow * Canvas.Width, Grid.Bar - Edge))
            {
                new ReachesBar(), shelves, _scroll, new ScrollKeys(_scroll),
            },
        }.Fill();
        Content = new Stagenode("Store") { BuildEvening(), page, new Stagenode("Above") { new FillsWindow(), new SkyAbove(page) } }.Fill();
    }

    public override GameMenu ViewType => GameMenu.Store;

    partial void OnResolved(ServiceDependencyResolver dependencyResolver) => _display.ResolveDependencies(dependencyResolver);

    protected override void EnableView()
    {
        base.EnableView();
        _display.Display();
        Chests.ReportCosmeticChests();
        _scroll.NormalizedPosition = new(0, 1);
        Content!.Get<Curtain>()?.Lower();
    }

    protected override void UpdateView()
    {
        if (!Chests.IsCosmeticChestWanted) return;
        Chests.IsCosmeticChestWanted = false;
        if (_display.CosmeticChests is { } chests) ScrollTo(_scroll, chests);
    }

    internal static void ScrollTo(ScrollView scroll, Stagenode shelf)
    {
        var distanceFromTop = -shelf.Position.Y - shelf.Size.Y / 2;
        var scrollRange = scroll.Content.Size.Y - scroll.Node.Size.Y;
        scroll.ScrollTo(new(0, 1 - Math.Clamp(distanceFromTop / Math.Max(scrollRange, 1), 0, 1)));
    }

    /// <summary>Shows the sky that covers the shelves as they scroll behind the wallet.</summary>
    private sealed class SkyAbove(Stagenode page) : Layout
    {
        private readonly Picture _sky = new();

        /// <summary>In wide windows, the page has another size, and the sky must end above the tags of the first shelves.</summary>
        private (float Top, float Bottom) Fade => Stage.View.Visible.IsWide ? (Edge * page.Scale.X, (Grid.Top - 32) * page.Scale.X) : (110, 150);

        protected override void Awake() => Node.Add(_sky);

        protected override void AddToHash(ref HashCode hash) => hash.Add(Fade);

        protected override void Arrange() => _sky.Sprite = BackdropArt.DuskAbove(Fade);
    }
}
