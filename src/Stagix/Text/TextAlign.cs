using System.Numerics;

namespace Stagix;

/// <summary>Where text lies in its rectangle.</summary>
public enum TextAlign { TopLeft, Top, TopRight, Left, Center, Right, BottomLeft, Bottom, BottomRight }

internal static class TextAligns
{
    /// <summary>Left in place of right, and right in place of left.</summary>
    public static TextAlign Mirrored(this TextAlign align) => align + 2 - 2 * ((int)align % 3);

    /// <summary>The share of the free room that stays to the left and above.</summary>
    public static Vector2 Share(this TextAlign align) => new((int)align % 3 / 2f, (int)align / 3 / 2f);
}
