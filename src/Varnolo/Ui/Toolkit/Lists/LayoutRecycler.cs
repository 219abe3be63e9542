using System.Numerics;
using Stagix;
using Varnolo.Ui.Toolkit.Values;
using static Varnolo.Ui.Toolkit.Lists.LayoutUtility;
using Padding = Varnolo.Ui.Toolkit.Lists.LayoutUtility.Padding;

namespace Varnolo.Ui.Toolkit.Lists;

/// <summary>
/// A long list in the scroll view on its node or below it. Only visible elements have a node. Nodes that leave at one end are reused at the other, so
/// <see cref="OnBindElement"/> must set everything that differs between elements.
/// </summary>
public abstract class LayoutRecycler<TElement> : Stagelet
{
    /// <summary>An element's position along the list, with and without its own padding, and the node that shows it, if it is visible.</summary>
    private record struct Placement(float Start, float Length, float OuterStart, float OuterEnd, Stagenode? Instance);

    private readonly Stack<Stagenode> _unusedNodes = new();
    private Placement[] _placements = [];
    private ScrollView _view = null!;
    private Vector2 _templateSize;
    private int _firstVisible, _visibleEnd;
    private SmoothScroll? _smoothScroll;

    public Padding Padding { get; set; }

    /// <summary>Builds the node of an element.</summary>
    public Stagemold? ElementStagemold { get; init; }

    public IReadOnlyList<TElement> Elements { get; set; } = [];
    public Axis Axis { get; init; }

    /// <summary>Whether the list begins at the lower or right end.</summary>
    public bool Reverse { get; init; }
    public float Spacing { get; init; }

    /// <summary>The duration and curve of <see cref="SmoothScrollToIndex"/>.</summary>
    public CurvedApproacher SmoothScroller { get; init; } = new() { Time = .35f };

    /// <summary>The length of the whole list.</summary>
    public float TotalDistance { get; private set; }

    /// <summary>Whether the list begins at the end with the highest coordinates: the upper or the right one.</summary>
    private bool StartsHigh => Axis == Axis.Vertical ? !Reverse : Reverse;

    private float ViewLength => GetAxis(Axis, _view.Node.Size);

    /// <summary>Reads the elements again and rebinds all visible ones.</summary>
    public void Refresh()
    {
        if (IsRunning) Build();
    }

    /// <param name="viewportRatio">Where in the view to place the element: 0 for the side on which the list begins, 1 for the other side.</param>
    public void ScrollToIndex(int index, float viewportRatio)
    {
        _smoothScroll = null;
        SetNormalizedPosition(_view, Axis, FindScrollPosition(index, viewportRatio));
    }

    public void SmoothScrollToIndex(int index, float viewportRatio) =>
        _smoothScroll = new SmoothScroll(_view, Axis, target: FindScrollPosition(index, viewportRatio), SmoothScroller);

    /// <summary>Returns 0 if the element has a node, −1 if it is before the visible part and 1 if it is after it.</summary>
    public int GetIndexViewportDirection(int index)
    {
        if (_placements[index].Instance != null) return 0;
        return index < _firstVisible ? -1 : 1;
    }

    protected virtual IReadOnlyList<TElement> OnGetElements() => Elements;

    protected virtual Stagenode OnMakeElement() =>
        ElementStagemold?.Instantiate() ?? throw new InvalidOperationException($"[{GetType().Name}] '{Node.Name}' has no mold for its elements");

    protected virtual float OnGetElementHeight(int index, TElement element) => _templateSize.Y;

    protected virtual float OnGetElementWidth(int index, TElement element) => _templateSize.X;

    /// <summary>Extra space before and after this element.</summary>
    protected virtual Padding OnGetElementPadding(int index, TElement element) => default;

    protected abstract void OnBindElement(int index, TElement element, Stagenode instance);

    protected virtual void OnSmoothScrollComplete() { }

    protected virtual void OnScroll() { }

    protected override void Awake()
    {
        _view = Node.GetBelow<ScrollView>() ?? throw new InvalidOperationException($"[{GetType().Name}] '{Node.Name}' has no scroll view");
        _view.Scrolled += OnScrolled;
        _unusedNodes.Push(MakeInstance());
        _templateSize = _unusedNodes.Peek().Size;
    }

    protected override void OnEnable() => Build();

    protected override void OnDisable() => _smoothScroll = null;

    protected override void OnDestroy() => _view.Scrolled -= OnScrolled;

    protected override void Update()
    {
        if (_smoothScroll is not { } scroll) return;
        if (scroll.IsInterrupted)
        {
            _smoothScroll = null;
            return;
        }
        scroll.Step();
        _smoothScroll = scroll.IsOver ? null : scroll;
        if (_smoothScroll == null) OnSmoothScrollComplete();
    }

    private void OnScrolled(Vector2 position)
    {
        if (!IsRunning) return;
        UpdateViewportVisibility();
        OnScroll();
    }

    private void Build()
    {
        for (var i = _firstVisible; i < _visibleEnd; i++) Release(i);
        _firstVisible = 0;
        _visibleEnd = 0;
        Elements = OnGetElements();
        CalculateElementRanges();
        _view.Content.Size = SetAxis(Axis, _view.Content.Size, TotalDistance);
        UpdateViewportVisibility();
    }

    private void CalculateElementRanges()
    {
        if (_placements.Length != Elements.Count) _placements = new Placement[Elements.Count];
        var position = 0f;
        for (var i = 0; i < _placements.Length; i++)
        {
            var element = Elements[i];
            var length = Axis == Axis.Vertical ? OnGetElementHeight(i, element) : OnGetElementWidth(i, element);
            var padding = OnGetElementPadding(i, element);
            var spaceBefore = i == 0 ? Padding.Start : Spacing / 2;
            var spaceAfter = i == _placements.Length - 1 ? Padding.End : Spacing / 2;

            var outerStart = position + spaceBefore;
            var start = outerStart + padding.Start;
            var outerEnd = start + length + padding.End;
            _placements[i] = new Placement(start, length, outerStart, outerEnd, Instance: null);
            position = outerEnd + spaceAfter;
        }
        TotalDistance = position;
    }

    private void UpdateViewportVisibility()
    {
        var scrolledShare = CountFromBeginning(GetNormalizedPosition(_view, Axis));
        var viewStart = (GetAxis(Axis, _view.Content.Size) - ViewLength) * scrolledShare;
        var viewEnd = viewStart + ViewLength;
        var first = FindFirstVisible(viewStart);
        var end = first;
        while (end < _placements.Length && _placements[end].OuterStart <= viewEnd) end++;

        // Release nodes before binding elements, so that they can be reused immediately. The remaining ones are switched off at the end.
        for (var i = _firstVisible; i < _visibleEnd; i++)
        {
            var isStillVisible = i >= first && i < end;
            if (!isStillVisible) Release(i);
        }
        _firstVisible = first;
        _visibleEnd = end;
        for (var i = first; i < end; i++)
        {
            if (_placements[i].Instance == null) Show(i);
            // Elements can stick out. Always draw them in order, whichever nodes they have.
            _placements[i].Instance!.SiblingIndex = _view.Content.Children.Count;
        }
        foreach (var unusedNode in _unusedNodes) unusedNode.Active = false;
    }

    /// <summary>Returns the index of the first element that ends within or after the view. Searches by halves, because lists can be long.</summary>
    private int FindFirstVisible(float viewStart)
    {
        var low = 0;
        var high = _placements.Length;
        while (low < high)
        {
            var middle = (low + high) / 2;
            if (_placements[middle].OuterEnd < viewStart) low = middle + 1;
            else high = middle;
        }
        return low;
    }

    private void Show(int index)
    {
        var instance = _unusedNodes.TryPop(out var unusedNode) ? unusedNode : MakeInstance();
        _placements[index].Instance = instance;

        // The node is anchored to the end of the content where the list begins, and centred across it.
        var element = _placements[index];
        var pivot = CountFromBeginning(GetAxis(Axis, instance.Pivot));
        var distance = element.Start + element.Length * pivot;
        instance.Anchor = SetAxis(Axis, new Vector2(.5f), CountFromBeginning(0));
        instance.Size = SetAxis(Axis, instance.Size, element.Length);
        instance.AnchoredPosition = SetAxis(Axis, Vector2.Zero, StartsHigh ? -distance : distance);
        instance.Active = true;
        OnBindElement(index, Elements[index], instance);
    }

    private void Release(int index)
    {
        if (_placements[index].Instance is { } instance) _unusedNodes.Push(instance);
        _placements[index].Instance = null;
    }

    private Stagenode MakeInstance()
    {
        var instance = OnMakeElement();
        _view.Content.Add(instance);
        return instance;
    }

    private float FindScrollPosition(int index, float viewportRatio)
    {
        var element = _placements[index];
        var centre = element.Start + element.Length / 2;
        return CountFromBeginning(FindScrolledShare(TotalDistance, ViewLength, viewportRatio, centre));
    }

    /// <summary>
    /// Converts a share of a length, such as a normalised scroll position or a pivot. Elsewhere, shares are counted from the left or lower end, but here from
    /// the end where the list begins. The same method converts them back.
    /// </summary>
    private float CountFromBeginning(float share) => StartsHigh ? 1 - share : share;
}
