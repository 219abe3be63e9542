using System.Numerics;
using Stagix;
using Varnolo.Ui.Toolkit.Pools;

namespace Varnolo.Ui.Toolkit.Lists;

/// <summary>Belongs on every node that a <see cref="PlaceRecycler"/> puts into its places. The nodes are created from molds.</summary>
internal class PlaceRecyclerElement : GComponent;

/// <summary>A place in scrolled content, which is only filled while it is visible.</summary>
internal sealed class PlaceRecyclerElementHolder : GComponent
{
    /// <summary>The mold to use instead of the recycler's default, or null.</summary>
    public Stagemold? Element { get; init; }

    public PlaceRecyclerElement? CurrentRecyclerElement { get; internal set; }
}

/// <summary>
/// Fills the places below it with nodes from the pool while they are visible, and clears them when they scroll out of view.
/// </summary>
internal sealed class PlaceRecycler : Stagelet
{
    /// <summary>An element and its place.</summary>
    private sealed class ElementHolderPair(Element element, PlaceRecyclerElementHolder holder)
    {
        public Element Element => element;
        public PlaceRecyclerElementHolder Holder => holder;

        /// <summary>Whether the place currently contains a node that displays the element.</summary>
        public bool IsActive { get; set; }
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

    private readonly List<ElementHolderPair> _elementHolderPairs = [];
    private PlaceRecyclerElementHolder[] _holders = [];
    private ScrollView? _scrollView;

    public required Stagemold DefaultMold { get; init; }

    /// <summary>Whether all places are filled automatically at the start.</summary>
    public bool RecycleWithDefaultAdapter { get; init; }

    /// <summary>Replaces the displayed elements. Each one gets the first free place that is valid for it.</summary>
    public void DisplayElements(IEnumerable<Element> elements)
    {
        foreach (var pair in _elementHolderPairs) Hide(pair);
        _elementHolderPairs.Clear();
        var freeHolders = _holders.ToList();
        foreach (var element in elements)
        {
            if (freeHolders.Find(holder => element.IsValidAdapterFor(MoldOf(holder))) is not { } holder) continue;
            freeHolders.Remove(holder);
            _elementHolderPairs.Add(new(element, holder));
        }
        if (_scrollView != null) UpdateElements();
    }

    /// <summary>Returns the place of an element, or null if it has none.</summary>
    public PlaceRecyclerElementHolder? GetHolder(Element element) => _elementHolderPairs.Find(pair => pair.Element == element)?.Holder;

    protected override void Awake() => _holders = [.. Node.AllBelow<PlaceRecyclerElementHolder>()];

    protected override void Start()
    {
        _scrollView = Node.GetAbove<ScrollView>() ?? throw new InvalidOperationException($"[{nameof(PlaceRecycler)}] '{Node.Name}' is not in a scroll view");
        _scrollView.Scrolled += OnScroll;
        if (RecycleWithDefaultAdapter) DisplayElements(_holders.Select(static _ => new DefaultElement()));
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
        foreach (var pair in _elementHolderPairs)
        {
            var isVisible = pair.Holder.IfAlive() != null && LayoutUtility.IsInViewport(pair.Holder.Node, _scrollView!.Node);
            if (isVisible && !pair.IsActive) Show(pair);
            else if (!isVisible) Hide(pair);
        }
    }

    private void Show(ElementHolderPair pair)
    {
        var instance = Pooler.Instantiate<PlaceRecyclerElement>(MoldOf(pair.Holder), pair.Holder.Node)!;
        pair.Element.OnDisplay(instance);
        pair.Holder.CurrentRecyclerElement = instance;
        pair.IsActive = true;
    }

    private static void Hide(ElementHolderPair pair)
    {
        if (!pair.IsActive) return;
        pair.IsActive = false;
        if (pair.Holder.IfAlive()?.CurrentRecyclerElement is not { } instance) return;
        pair.Holder.CurrentRecyclerElement = null;
        Pooler.Destroy(instance.Node);
    }

    private Stagemold MoldOf(PlaceRecyclerElementHolder holder) => holder.Element ?? DefaultMold;
}
