using System.Numerics;

namespace Stagix;

/// <summary>Something that knows how large it would like to be.</summary>
public interface IPreferredSize
{
    Vector2 PreferredSize { get; }
}

/// <summary>What a node wishes of the group that it stands in.</summary>
public sealed class LayoutItem : Stagelet
{
    /// <summary>The group passes the node over.</summary>
    public bool IsIgnored { get; set; }

    public Vector2 MinimumSize { get; set; }

    /// <summary>In place of the size that the node came with or that its content asks for.</summary>
    public Vector2? Size { get; set; }

    /// <summary>The node's share of the room that is left along the group, or of what is missing.</summary>
    public float Flexible { get; set; }
}
