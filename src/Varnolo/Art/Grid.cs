using Stagix;

namespace Varnolo.Art;

/// <summary>The grid of every screen: a canvas of 1080 by 1920, measured from its upper left corner as designers do.</summary>
public static class Grid
{
    /// <summary>Margin: beside the screen's contents. Gap: between neighbours, and inside a card. Inset: inside a panel.</summary>
    public const float Margin = 40, Gap = 24, Inset = 56;

    /// <summary>Where contents begin below the wallet, and where the navigation bar begins.</summary>
    public const float Top = 160, Bar = 1744;

    /// <summary>One of several equal columns, on the whole screen or between two other edges.</summary>
    public static (float Left, float Width) Column(int index, int count, float left = Margin, float right = 1080 - Margin)
    {
        var width = (right - left - (count - 1) * Gap) / count;
        return (MathF.Round(left + index * (width + Gap)), MathF.Round(width));
    }

    /// <summary>A place on the canvas, as nodes count it: from the middle and upward.</summary>
    public static Rect Box(float left, float top, float width, float height) => Rect.Around(left + width / 2 - 540, 960 - top - height / 2, width, height);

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
