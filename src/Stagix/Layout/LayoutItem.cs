using System.Numerics;

namespace Stagix;

/// <summary>A component whose content has a preferred size.</summary>
public interface IPreferredSize
{
    Vector2 PreferredSize { get; }
}

/// <summary>Settings that tell a node's group how to arrange it.</summary>
public sealed class LayoutItem : Stagelet
{
    /// <summary>Whether the group skips the node.</summary>
    public bool IsIgnored { get; set; }

    public Vector2 MinimumSize { get; set; }

    /// <summary>Overrides the node's original size and the preferred size of its content.</summary>
    public Vector2? Size { get; set; }

    /// <summary>The node's weight when the group distributes extra or missing space.</summary>
    public float Flexible { get; set; }
}
