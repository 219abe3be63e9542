using System.Numerics;

namespace Stagix;

/// <summary>Something that has a preferred size.</summary>
public interface IPreferredSize
{
    Vector2 PreferredSize { get; }
}

/// <summary>A node's settings for the layout of its group.</summary>
public sealed class LayoutItem : Stagelet
{
    /// <summary>Whether the group skips the node.</summary>
    public bool IsIgnored { get; set; }

    public Vector2 MinimumSize { get; set; }

    /// <summary>Replaces the node's original size and the one that its content prefers.</summary>
    public Vector2? Size { get; set; }

    /// <summary>The node's share of the extra or missing space along the group.</summary>
    public float Flexible { get; set; }
}
