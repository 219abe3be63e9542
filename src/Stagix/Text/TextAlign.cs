using System.Numerics;

namespace Stagix;

/// <summary>The position of text in its rectangle.</summary>
public enum TextAlign { TopLeft, Top, TopRight, Left, Center, Right, BottomLeft, Bottom, BottomRight }

internal static class TextAligns
{
    /// <summary>Swaps left and right.</summary>
    public static TextAlign Mirrored(this TextAlign align) => align + 2 - 2 * ((int)align % 3);

    /// <summary>Returns how much of the free space is to the left of the text and above it, from 0 to 1.</summary>
    public static Vector2 Share(this TextAlign align) => new((int)align % 3 / 2f, (int)align / 3 / 2f);
}
