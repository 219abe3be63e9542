using Stagix;
using Varnolo.Core.Utilities;

namespace Varnolo.Ui.Toolkit.Displays;

/// <summary>Shows or hides its node depending on whether other nodes are visible. These need this component, too.</summary>
internal sealed class Visibility : Stagelet
{
    public enum Targets { None = 0, Children = 1, List = 2 }

    /// <summary>How many of the checked nodes must be visible. With <see cref="NoVisible"/>, the node doesn't depend on them and stays as it is.</summary>
    public enum Mode { AllVisible = 0, SomeVisible = 1, NoVisible = 2 }

    /// <summary>The components that have this one in their list.</summary>
    private readonly List<Visibility> _attachedVisibilities = [];

    /// <summary>
    /// Which components are checked: those on this node and below it, or those in the list. As this node counts as one of its own children, it can't reappear
    /// by itself with <see cref="Mode.AllVisible"/>: other code must show it again.
    /// </summary>
    public Targets VisibilityTargets { get; init; }

    /// <summary>The list for <see cref="Targets.List"/>.</summary>
    public IReadOnlyList<Visibility> VisibilitySet { get; init; } = [];
    public Mode VisibilityMode { get; init; }

    /// <summary>The minimum number of visible nodes for <see cref="Mode.SomeVisible"/>.</summary>
    public int MinVisibleCount { get; init; }

    public void UpdateVisibility()
    {
        Visibility[] targets = VisibilityTargets switch
        {
            Targets.Children => [.. Node.AllBelow<Visibility>(onlyActive: false)],
            Targets.List => [.. VisibilitySet],
            _ => [],
        };
        if (targets.Length == 0) return;
        switch (VisibilityMode)
        {
            case Mode.SomeVisible:
                Node.Active = targets.Count(static other => !other.IsDestroyed && other.Node.Active) >= MinVisibleCount;
                break;
            case Mode.AllVisible:
                Node.Active = targets.All(static other => other.IsDestroyed || other.Node.Active);
                break;
        }
    }

    /// <summary>Updates the nodes that depend on this one.</summary>
    public void UpdateAttachedVisibility()
    {
        foreach (var attached in _attachedVisibilities.ToArray())
            if (!attached.IsDestroyed) attached.UpdateVisibility();
    }

    protected override void Awake()
    {
        foreach (var other in VisibilitySet) other._attachedVisibilities.AddUnique(this);
    }

    protected override void OnEnable() => UpdateAttachedVisibility();

    protected override void OnDisable() => UpdateAttachedVisibility();

    protected override void OnChildrenChanged() => UpdateAttachedVisibility();
}
