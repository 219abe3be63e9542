using System.Numerics;

namespace Stagix;

/// <summary>The position of text in its rectangle.</summary>
public enum TextAlign { TopLeft, Top, TopRight, Left, Center, Right, BottomLeft, Bottom, BottomRight }

internal static class TextAligns
{
    /// <summary>Swaps left and right.</summary>
    public static TextAlign Mirrored(this TextAlign align) => align switch
    {
        TextAlign.TopLeft => TextAlign.TopRight,
        TextAlign.TopRight => TextAlign.TopLeft,
        TextAlign.Left => TextAlign.Right,
        TextAlign.Right => TextAlign.Left,
        TextAlign.BottomLeft => TextAlign.BottomRight,
        TextAlign.BottomRight => TextAlign.BottomLeft,
        _ => align,
    };

    /// <summary>Returns how much of the free space is to the left of the text and above it, from 0 to 1.</summary>
    public static Vector2 Share(this TextAlign align)
    {
        // The values are in rows of three, from top left to bottom right.
        var column = (int)align % 3;
        var row = (int)align / 3;
        return new Vector2(column, row) / 2;
    }
}
