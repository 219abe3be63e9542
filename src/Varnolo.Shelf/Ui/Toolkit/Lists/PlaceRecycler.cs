using System.Numerics;
using Stagix;
using Varnolo.Ui.Toolkit.Pools;

namespace Varnolo.Ui.Toolkit.Lists;

// For example, a shelf with 100 places shows the player's 80 trophies:
// - Each place is a node with a PlaceRecyclerElementHolder.
// - Each trophy is a PlaceRecycler.Element, which some members call an adapter. It has a place all the time.
// - Only the places in view contain a node that displays their trophy. It has a PlaceRecyclerElement, and returns to the pool when its place leaves the view.

/// <summary>Marks a node that displays an element.</summary>
internal class PlaceRecyclerElement : GComponent;

/// <summary>Marks a place for an element.</summary>
internal sealed class PlaceRecyclerElementHolder : GComponent
{
    /// <summary>Creates the node that displays the element. If null, the recycler's default mold does.</summary>
    public Stagemold? Mold { get; init; }

    /// <summary>The element that belongs in this place, or null while the place is free.</summary>
    public PlaceRecycler.Element? Element { get; internal set; }

    /// <summary>The node that displays the element, or null while the place isn't in view.</summary>
    public PlaceRecyclerElement? CurrentRecyclerElement { get; internal set; }
}

/// <summary>Displays elements in the places below it, but only creates nodes for those that are in view.</summary>
internal sealed class PlaceRecycler : Stagelet
{
    /// <summary>Something to display, for example an item of the player.</summary>
    public interface Element
    {
        /// <summary>Whether nodes from this mold can display the element.</summary>
        bool IsValidAdapterFor(Stagemold mold);

        /// <summary>Makes a node display the element.</summary>
        void OnDisplay(PlaceRecyclerElement node);
    }

    /// <summary>An element without data, for places that only show a node from their mold.</summary>
    public sealed class DefaultElement : Element
    {
        public bool IsValidAdapterFor(Stagemold mold) => true;

        public void OnDisplay(PlaceRecyclerElement node)
        {
            node.Node.Rotation = 0;
            node.Node.Position = default;
            node.Node.Scale = new(1);
        }
    }

    private PlaceRecyclerElementHolder[] _places = [];

    /// <summary>The places that have an element, in the order of the elements.</summary>
    private readonly List<PlaceRecyclerElementHolder> _takenPlaces = [];
    private ScrollView? _scrollView;

    public required Stagemold DefaultMold { get; init; }

    /// <summary>Whether all places get a <see cref="DefaultElement"/> at the start.</summary>
    public bool RecycleWithDefaultAdapter { get; init; }

    /// <summary>Replaces the displayed elements. Each one gets the first free place whose mold suits it. If there is none, it isn't displayed.</summary>
    public void DisplayElements(IEnumerable<Element> elements)
    {
        foreach (var place in _takenPlaces)
        {
            Hide(place);
            place.Element = null;
        }
        _takenPlaces.Clear();
        foreach (var element in elements)
        {
            var place = Array.Find(_places, place => place.Element == null && element.IsValidAdapterFor(MoldOf(place)));
            if (place == null) continue;
            place.Element = element;
            _takenPlaces.Add(place);
        }
        if (_scrollView != null) UpdateElements();
    }

    /// <summary>Returns the place of an element, or null if it has none.</summary>
    public PlaceRecyclerElementHolder? GetHolder(Element element) => _takenPlaces.Find(place => place.Element == element);

    protected override void Awake() => _places = [.. Node.AllBelow<PlaceRecyclerElementHolder>()];

    protected override void Start()
    {
        _scrollView = Node.GetAbove<ScrollView>() ?? throw new InvalidOperationException($"[{nameof(PlaceRecycler)}] '{Node.Name}' is not in a scroll view");
        _scrollView.Scrolled += OnScroll;
        if (RecycleWithDefaultAdapter) DisplayElements(_places.Select(static _ => new DefaultElement()));
        else UpdateElements();
    }

    protected override void OnDestroy()
    {
        if (_scrollView != null) _scrollView.Scrolled -= OnScroll;
    }

    private void OnScroll(Vector2 position)
    {
        if (Enabled) UpdateElements();
    }

    private void UpdateElements()
    {
        foreach (var place in _takenPlaces)
        {
            var isInView = place.IfAlive() != null && LayoutUtility.IsInViewport(place.Node, _scrollView!.Node);
            if (!isInView) Hide(place);
            else if (place.CurrentRecyclerElement == null) Show(place);
        }
    }

    /// <summary>Creates the node that displays the place's element.</summary>
    private void Show(PlaceRecyclerElementHolder place)
    {
        var display = Pooler.Instantiate<PlaceRecyclerElement>(MoldOf(place), place.Node)!;
        place.Element!.OnDisplay(display);
        place.CurrentRecyclerElement = display;
    }

    /// <summary>Returns the node that displays the place's element to the pool.</summary>
    private static void Hide(PlaceRecyclerElementHolder place)
    {
        if (place.IfAlive()?.CurrentRecyclerElement is not { } display) return;
        place.CurrentRecyclerElement = null;
        Pooler.Destroy(display.Node);
    }

    private Stagemold MoldOf(PlaceRecyclerElementHolder place) => place.Mold ?? DefaultMold;
}
