using System.Numerics;
using Stagix;

namespace Varnolo.Core.Utilities;

public static partial class CoreU
{
    public static void Kill(Stagenode node) => node.Destroy();

    /// <summary>Every component of this kind in the active scene.</summary>
    public static List<T> GetAllComponentsInScene<T>(bool includeInactive = false) where T : class =>
        [.. ActiveRoots.SelectMany(root => root.AllBelow<T>(onlyActive: !includeInactive))];

    /// <summary>The window's pixel at a place in the world, counted from the upper left corner.</summary>
    public static Vector2 WorldPositionToGUIPosition(Vector2 position) => Stage.Current.View.ToPixel(position);

    public static Rect RectFromCenter(Vector2 center, Vector2 size) => Rect.Around(center, size);

    /// <summary>The child's place in the parent, in shares of the parent's size.</summary>
    public static Rect GetRangeWithinRectTransform(Stagenode parent, Stagenode child)
    {
        var outer = parent.GetWorldBounds();
        var inner = child.GetWorldBounds();
        var (x, width) = Share(outer.X, outer.Width, inner.X, inner.Width);
        var (y, height) = Share(outer.Y, outer.Height, inner.Y, inner.Height);
        return new(x, y, width, height);

        static (float From, float Length) Share(float outer, float outerLength, float inner, float innerLength) =>
            outerLength == 0 ? default : ((inner - outer) / outerLength, innerLength / outerLength);
    }

    /// <summary>Lets the child lie at these shares of its parent, whatever size the parent takes.</summary>
    public static void ApplyRangeWithinRectTransform(Stagenode child, Rect range)
    {
        child.AnchorMin = new(range.XMin, range.YMin);
        child.AnchorMax = new(range.XMax, range.YMax);
        child.AnchoredPosition = Vector2.Zero;
        child.SizeDelta = Vector2.Zero;
    }

    private static IReadOnlyList<Stagenode> ActiveRoots => Stage.Current.Scenes.Active?.Roots ?? [];
}
