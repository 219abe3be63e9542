using Stagix;
using Varnolo.Core.Utilities;

namespace Varnolo.Ui.Toolkit.Displays;

/// <summary>Shows or hides its node depending on whether other nodes are visible. These need this component, too.</summary>
internal sealed class Visibility : Stagelet
{
    /// <summary>Which nodes are checked.</summary>
    public enum Targets
    {
        None = 0,

        /// <summary>
        /// This node and all nodes below it, at any depth. With <see cref="Mode.AllVisible"/>, a hidden node therefore stays hidden until other code shows it.
        /// </summary>
        Children = 1,

        /// <summary>The nodes in the <see cref="VisibilitySet"/>.</summary>
        List = 2,
    }

    /// <summary>When this node is shown.</summary>
    public enum Mode
    {
        /// <summary>If all checked nodes are visible.</summary>
        AllVisible = 0,

        /// <summary>If at least <see cref="MinVisibleCount"/> of them are visible.</summary>
        SomeVisible = 1,

        /// <summary>Turns this component off: it neither shows nor hides its node.</summary>
        NoVisible = 2,
    }

    /// <summary>The components that have this one in their list.</summary>
    private readonly List<Visibility> _attachedVisibilities = [];

    public Targets VisibilityTargets { get; init; }

    public IReadOnlyList<Visibility> VisibilitySet { get; init; } = [];
    public Mode VisibilityMode { get; init; }
    public int MinVisibleCount { get; init; }

    /// <summary>
    /// Shows or hides this node. Runs by itself when a node in the <see cref="VisibilitySet"/> changes. With <see cref="Targets.Children"/>, other code has to
    /// call it.
    /// </summary>
    public void UpdateVisibility()
    {
        Visibility[] targets = VisibilityTargets switch
        {
            Targets.Children => [.. Node.AllBelow<Visibility>(onlyActive: false)],
            Targets.List => [.. VisibilitySet],
            _ => [],
        };
        if (targets.Length == 0) return;
        var nodes = targets.Where(static other => !other.IsDestroyed).Select(static other => other.Node);
        switch (VisibilityMode)
        {
            case Mode.AllVisible: Node.Active = nodes.All(static node => node.Active); break;
            case Mode.SomeVisible: Node.Active = nodes.Count(static node => node.Active) >= MinVisibleCount; break;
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
