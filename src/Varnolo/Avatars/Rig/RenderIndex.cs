using Stagix;

namespace Varnolo.Avatars.Rig;

/// <summary>
/// The order in which an avatar's spaces are drawn, from back to front. Each space has its own range of sorting orders: numbers by which shapes and groups are
/// sorted.
/// </summary>
public sealed class RenderIndexSet(params IEnumerable<string> spaces) : Stageasset
{
    private readonly List<string> _spaces = [.. spaces];

    /// <summary>The set that determines how avatars are drawn.</summary>
    public static RenderIndexSet? Instance { get; private set; }

    /// <summary>The number of sorting orders in each range.</summary>
    public int IndexInterval { get; init; } = 10;

    /// <summary>Makes all avatars use this order.</summary>
    public void Initialize() => Instance = this;

    /// <summary>Returns the sorting order for a space: the middle of its range.</summary>
    public int GetSortingIndex(string space)
    {
        var position = _spaces.FindIndex(other => other.Equals(space, StringComparison.OrdinalIgnoreCase));
        if (position < 0) throw new ArgumentException($"Unimplemented space: {space}");
        return position * IndexInterval + IndexInterval / 2;
    }

    public List<string> GetIndexSpaces() => [.. _spaces];

    public void AddSpace(string space) => _spaces.Add(space);
}

/// <summary>Draws all shapes below its node with its own sorting order.</summary>
public sealed class SortingGroup : RigStagelet
{
    public int Order { get; set; }
}

/// <summary>
/// Gives the shape or group on its node the sorting order of its component's space. The node keeps it even when another component displays it.
/// </summary>
/// <param name="space">The space to use instead of the component's, or empty.</param>
public sealed class RenderIndex(string space = "") : RigStagelet
{
    public string Space { get; } = space;

    public void UpdateSortingOrder()
    {
        var space = Space.Length > 0 ? Space : Node.GetAbove<AvatarComponent>()?.Space;
        if (space == null || RenderIndexSet.Instance is not { } spaces) return;
        SetOrder(Node, spaces.GetSortingIndex(space));
    }

    internal static void SetOrder(Stagenode node, int order)
    {
        node.Get<SortingGroup>()?.Order = order;
        node.Get<AvatarShape>()?.Order = order;
    }

    protected override void OnCreated() => UpdateSortingOrder();
}
