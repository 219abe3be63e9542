using System.Numerics;
using Stagix;
using Varnolo.Core.Utilities;

namespace Varnolo.Ui.Toolkit.Lists;

/// <summary>Hides elements that have left the scroll view above it, and can move their children to another node.</summary>
internal sealed class ScrollViewHider : Stagelet
{
    public enum Target { Self = 0, Children = 1, Specified = 2 }

    private readonly Dictionary<Stagenode, Stagenode[]> _hiddenChildren = [];
    private Stagenode[] _elements = [];
    private ScrollView? _view;

    /// <summary>The node to which the children of hidden elements are moved. If null, they stay where they are.</summary>
    public Stagenode? HiddenParent { get; init; }
    public Target HideTarget { get; init; }
    public IReadOnlyList<Stagenode> Targets { get; init; } = [];

    public IReadOnlyList<Stagenode> GetTargets() => HideTarget switch
    {
        Target.Self => [Node],
        Target.Children => [.. Node.Children],
        _ => Targets,
    };

    public void UpdateVisibility()
    {
        if (_view == null) return;
        foreach (var element in _elements)
        {
            if (element.IsDestroyed) continue;
            if (LayoutUtility.IsInViewport(element, _view.Node)) Show(element);
            else Hide(element);
        }
    }

    public void Show(Stagenode element)
    {
        if (_hiddenChildren.Remove(element, out var children))
        {
            foreach (var child in children)
            {
                if (!child.IsDestroyed) child.SetParent(element, keepWorldPlace: false);
            }
        }
        element.Active = true;
    }

    public void Hide(Stagenode element)
    {
        element.Active = false;
        if (HiddenParent == null || _hiddenChildren.ContainsKey(element)) return;
        Stagenode[] children = [.. element.Children];
        _hiddenChildren[element] = children;
        foreach (var child in children) child.SetParent(HiddenParent, keepWorldPlace: false);
    }

    protected override void Awake()
    {
        _view = this.GetComponentInParents<ScrollView>();
        _elements = [.. GetTargets()];
        if (_view != null) _view.Scrolled += OnScroll;
    }

    protected override void OnDestroy()
    {
        if (_view != null) _view.Scrolled -= OnScroll;
    }

    // Called by an event, because Update doesn't run while this component's own node is hidden.
    private void OnScroll(Vector2 position)
    {
        if (Enabled) UpdateVisibility();
    }
}
