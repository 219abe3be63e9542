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

    /// <summary>The node that displays the element, or null while the place isn't in view.</summary>
    public PlaceRecyclerElement? CurrentRecyclerElement { get; internal set; }
}

/// <summary>Displays elements in the places below it, but only creates nodes for those that are in view.</summary>
internal sealed class PlaceRecycler : Stagelet
{
    /// <summary>An element and its place.</summary>
    private sealed class Assignment(Element element, PlaceRecyclerElementHolder place)
    {
        public Element Element => element;
        public PlaceRecyclerElementHolder Place => place;

        /// <summary>Whether the place currently contains a node that displays the element.</summary>
        public bool IsShown { get; set; }
    }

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

    private readonly List<Assignment> _assignments = [];
    private PlaceRecyclerElementHolder[] _places = [];
    private ScrollView? _scrollView;

    public required Stagemold DefaultMold { get; init; }

    /// <summary>Whether all places get a <see cref="DefaultElement"/> at the start.</summary>
    public bool RecycleWithDefaultAdapter { get; init; }

    /// <summary>Replaces the displayed elements. Each one gets the first free place whose mold suits it. If there is none, it isn't displayed.</summary>
    public void DisplayElements(IEnumerable<Element> elements)
    {
        foreach (var assignment in _assignments) Hide(assignment);
        _assignments.Clear();
        var freePlaces = _places.ToList();
        foreach (var element in elements)
        {
            var place = freePlaces.Find(candidate => element.IsValidAdapterFor(MoldOf(candidate)));
            if (place == null) continue;
            freePlaces.Remove(place);
            _assignments.Add(new Assignment(element, place));
        }
        if (_scrollView != null) UpdateElements();
    }

    /// <summary>Returns the place of an element, or null if it has none.</summary>
    public PlaceRecyclerElementHolder? GetHolder(Element element) => _assignments.Find(assignment => assignment.Element == element)?.Place;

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
        foreach (var assignment in _assignments)
        {
            var place = assignment.Place;
            var isVisible = place.IfAlive() != null && LayoutUtility.IsInViewport(place.Node, _scrollView!.Node);
            if (isVisible && !assignment.IsShown) Show(assignment);
            else if (!isVisible) Hide(assignment);
        }
    }

    /// <summary>Creates a node in the element's place that displays it.</summary>
    private void Show(Assignment assignment)
    {
        var place = assignment.Place;
        var display = Pooler.Instantiate<PlaceRecyclerElement>(MoldOf(place), place.Node)!;
        assignment.Element.OnDisplay(display);
        place.CurrentRecyclerElement = display;
        assignment.IsShown = true;
    }

    /// <summary>Returns the node that displays the element to the pool. The element keeps its place.</summary>
    private static void Hide(Assignment assignment)
    {
        if (!assignment.IsShown) return;
        assignment.IsShown = false;
        if (assignment.Place.IfAlive()?.CurrentRecyclerElement is not { } display) return;
        assignment.Place.CurrentRecyclerElement = null;
        Pooler.Destroy(display.Node);
    }

    private Stagemold MoldOf(PlaceRecyclerElementHolder place) => place.Mold ?? DefaultMold;
}
