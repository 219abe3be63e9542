using System.Numerics;

namespace Stagix;

/// <summary>Something that knows how large it would like to be.</summary>
public interface IPreferredSize
{
    Vector2 PreferredSize { get; }
}

/// <summary>What a node wishes of the group that it stands in.</summary>
public sealed class LayoutItem : Stagelet, IPreferredSize
{
    /// <summary>The group passes the node over.</summary>
    public bool IsIgnored { get; set; }

    public Vector2 MinimumSize { get; set; }

    /// <summary>In place of what the node's content asks for.</summary>
    public Vector2? Size { get; set; }

    /// <summary>The node's share of the room that is left, along the group.</summary>
    public float Flexible { get; set; }

    public Vector2 PreferredSize => Vector2.Max(MinimumSize, Size ?? Layouts.ContentSize(Node, this));
}
