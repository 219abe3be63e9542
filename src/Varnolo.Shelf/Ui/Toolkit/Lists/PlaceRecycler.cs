using System.Numerics;
using Stagix;
using Varnolo.Ui.Toolkit.Pools;

namespace Varnolo.Ui.Toolkit.Lists;

/// <summary>Belongs on every node that a <see cref="PlaceRecycler"/> puts into its places.</summary>
internal class PlaceRecyclerElement : GComponent;

/// <summary>A place in scrolled content, which is only filled while it is visible.</summary>
internal sealed class PlaceRecyclerElementHolder : GComponent
{
    /// <summary>The mold to use instead of the recycler's default, or null.</summary>
    public Stagemold? Element { get; init; }

    public PlaceRecyclerElement? CurrentRecyclerElement { get; internal set; }
}

/// <summary>
/// Displays elements, such as the player's items, in the places below it. Each place has a mold, from which the node that displays its element is created.
/// Places that scroll out of view return their nodes to the pool.
/// </summary>
internal sealed class PlaceRecycler : Stagelet
{
    /// <summary>An element that has a place.</summary>
    private sealed class PlacedElement(Element element, PlaceRecyclerElementHolder place)
    {
        public Element Element => element;
        public PlaceRecyclerElementHolder Place => place;

        /// <summary>Whether the place currently contains a node that displays the element.</summary>
        public bool IsShown { get; set; }
    }

    /// <summary>What is displayed in one of the places, for example an item of the player.</summary>
    public interface Element
    {
        /// <summary>Whether nodes created by the mold can display this element.</summary>
        bool IsValidAdapterFor(Stagemold mold);

        /// <summary>Displays the element with a node that has just been put into its place.</summary>
        void OnDisplay(PlaceRecyclerElement instance);
    }

    /// <summary>Displays nothing but the node itself, centred in its place.</summary>
    public sealed class DefaultElement : Element
    {
        public bool IsValidAdapterFor(Stagemold mold) => true;

        public void OnDisplay(PlaceRecyclerElement instance)
        {
            instance.Node.Rotation = 0;
            instance.Node.Position = default;
            instance.Node.Scale = new(1);
        }
    }

    private readonly List<PlacedElement> _placedElements = [];
    private PlaceRecyclerElementHolder[] _places = [];
    private ScrollView? _scrollView;

    public required Stagemold DefaultMold { get; init; }

    /// <summary>Whether all places are filled automatically at the start.</summary>
    public bool RecycleWithDefaultAdapter { get; init; }

    /// <summary>Replaces the displayed elements. Each one gets the first free place whose mold suits it. If there is none, it isn't displayed.</summary>
    public void DisplayElements(IEnumerable<Element> elements)
    {
        foreach (var placed in _placedElements) Hide(placed);
        _placedElements.Clear();
        var freePlaces = _places.ToList();
        foreach (var element in elements)
        {
            var place = freePlaces.Find(candidate => element.IsValidAdapterFor(MoldOf(candidate)));
            if (place == null) continue;
            freePlaces.Remove(place);
            _placedElements.Add(new PlacedElement(element, place));
        }
        if (_scrollView != null) UpdateElements();
    }

    /// <summary>Returns the place of an element, or null if it has none.</summary>
    public PlaceRecyclerElementHolder? GetHolder(Element element) => _placedElements.Find(placed => placed.Element == element)?.Place;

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
        foreach (var placed in _placedElements)
        {
            var place = placed.Place;
            var isVisible = place.IfAlive() != null && LayoutUtility.IsInViewport(place.Node, _scrollView!.Node);
            if (isVisible && !placed.IsShown) Show(placed);
            else if (!isVisible) Hide(placed);
        }
    }

    private void Show(PlacedElement placed)
    {
        var place = placed.Place;
        var instance = Pooler.Instantiate<PlaceRecyclerElement>(MoldOf(place), place.Node)!;
        placed.Element.OnDisplay(instance);
        place.CurrentRecyclerElement = instance;
        placed.IsShown = true;
    }

    private static void Hide(PlacedElement placed)
    {
        if (!placed.IsShown) return;
        placed.IsShown = false;
        if (placed.Place.IfAlive()?.CurrentRecyclerElement is not { } instance) return;
        placed.Place.CurrentRecyclerElement = null;
        Pooler.Destroy(instance.Node);
    }

    private Stagemold MoldOf(PlaceRecyclerElementHolder place) => place.Element ?? DefaultMold;
}
