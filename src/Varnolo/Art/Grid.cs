using Stagix;

namespace Varnolo.Art;

/// <summary>The layout grid for all screens. Positions are measured from the upper left corner of the canvas.</summary>
public static class Grid
{
    /// <summary>Margin: between the content and the edge of the screen. Gap: between neighbours, and inside a card. Inset: inside a panel.</summary>
    public const float Margin = 40, Gap = 24, Inset = 56;

    /// <summary>The width of the content between both margins.</summary>
    public const float Width = Canvas.Width - 2 * Margin;

    /// <summary>The top of the content below the wallet, and the top of the navigation bar.</summary>
    public const float Top = 160, Bar = 1744;

    /// <summary>Returns one of several columns of equal width, across the whole screen or between two given edges.</summary>
    public static (float Left, float Width) Column(int index, int count, float left = Margin, float right = Canvas.Width - Margin)
    {
        var width = (right - left - (count - 1) * Gap) / count;
        return (MathF.Round(left + index * (width + Gap)), MathF.Round(width));
    }

    /// <summary>Converts a position on the canvas into node coordinates, which start at the centre and point up.</summary>
    public static Rect Box(float left, float top, float width, float height) =>
        Rect.Around(left + width / 2 - Canvas.Width / 2, Canvas.Height / 2 - top - height / 2, width, height);

    public static Stagenode At(string name, float left, float top, float width, float height, params ReadOnlySpan<Stagelet> stagelets)
    {
        var node = new Stagenode(name, Box(left, top, width, height));
        foreach (var stagelet in stagelets) node.Add(stagelet);
        return node;
    }

    /// <param name="degrees">Clockwise.</param>
    public static Stagenode Turned(this Stagenode node, float degrees)
    {
        node.Rotation = -degrees;
        return node;
    }
}
