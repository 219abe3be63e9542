/*
 * Measures one node against another through their axis-aligned scene bounds, so a rotated node
 * counts as its enclosing box.
 */
using Stagix;

namespace Varnolo.Core.Utilities;

public static partial class CoreU
{
    /// <summary>Returns the child's rectangle inside the parent, as fractions of the parent's size.</summary>
    public static Rect GetRangeWithinRectTransform(Stagenode parent, Stagenode child)
    {
        var outer = parent.GetWorldBounds();
        var inner = child.GetWorldBounds();
        var (x, width) = GetFractions(outer.X, outer.Width, inner.X, inner.Width);
        var (y, height) = GetFractions(outer.Y, outer.Height, inner.Y, inner.Height);
        return new(x, y, width, height);

        // Outer 100 with length 200 and inner 150 with length 50 give (0.25, 0.25). A zero outer
        // length gives (0, 0) instead of NaN or infinity.
        static (float From, float Length) GetFractions(float outer, float outerLength, float inner, float innerLength) =>
            outerLength == 0 ? default : ((inner - outer) / outerLength, innerLength / outerLength);
    }
}
