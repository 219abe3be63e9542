/*
 * Tests small helpers for numbers, rectangles, vectors and chained modifiers, mainly where limits
 * are reversed, a divisor is zero, or fractions and absolute sizes are mixed.
 */
using System.Numerics;
using Stagix;
using Varnolo.Core.Utilities;

namespace Varnolo.Tests.Core;

public class NumberTests
{
    [Fact]
    public void Numbers_can_be_clamped_cycled_and_decomposed()
    {
        // This is 2^24 + 1, which a float can't represent, so a detour through float would change
        // it.
        Assert.Equal(16777217L, 16777217L.Above(0));
        Assert.Equal(4, (-1).Cycle(5));
        // Limits may be given in reverse order, here and in the range checks and Count below.
        Assert.Equal(0, CoreU.Clamp(-1, 10, 0));
        Assert.True(CoreU.IsIntersecting(new(0, 10), new(3, 4)));
        Assert.False(CoreU.IsIntersecting(new(5, 0), new(6, 7)));
        // 13 is 8 + 4 + 1, so bits 3, 2 and 0 are set, the highest first.
        Assert.Equal([3, 2, 0], CoreU.BinaryDecompose(13));
        Assert.Equal([2, 3, 4, 5], CoreU.Count(5, 2));
        Assert.Equal(.5f, CoreU.Asymptote(100));
        Assert.Equal(DayOfWeek.Friday, CoreU.CastArray<DayOfWeek>(new[] { 5 })[0]);
    }

    [Fact]
    public void Rectangles_can_be_clipped_inset_and_combined()
    {
        var rect = new Rect(0, 0, 100, 200);
        Assert.Equal(new(0, 50, 100, 100), rect.ClipV(.25f, .75f));
        Assert.Equal(new(0, 10, 100, 170), rect.ClipV(10, 20));
        // Fractions are positions and larger numbers are margins: the left edge moves to 25, and
        // the right one to 100 - 10 = 90.
        Assert.Equal(new(25, 0, 65, 200), rect.ClipH(.25f, 10));
        // Measured from the far edge: 200 - 10 - 30 = 160.
        Assert.Equal(new(0, 160, 100, 30), rect.SubVMax(30, 10));
        Assert.Equal(new(60, 0, 40, 200), rect.SubH(40, 1f));
        Assert.Equal(new(1, 2, 96, 194), rect.Inset(new Vector4(1, 2, 3, 4)));
        Assert.Equal(new(0, 0, 3, 4), new Rect[] { new(0, 0, 1, 1), new(2, 3, 1, 1) }.GetEnclosingRect());
        // Boxes extend by 1 to each side of their centres, so x runs from -1 to 4.
        Assert.Equal(new(-1, -1, 5, 3), new Box[] { new(new(0, 0, 0), Vector3.One), new(new(3, 1, 0), Vector3.One) }.GetRect());
    }

    [Fact]
    public void Vectors_are_clamped_and_divided_by_component()
    {
        Assert.Equal(Vector3.UnitX, new Vector3(5, -5, 0).Clamp(Vector3.One, Vector3.Zero));
        // Dividing by a zero component gives 0 instead of infinity.
        Assert.Equal(new(.5f, 0, 1), new Vector3(1, 2, 3).Divide(new Vector3(2, 0, 3)));
    }

    [Fact]
    public void Modifiers_are_applied_in_order()
    {
        var add = new Affect<float>(2, Affect<float>.Add);
        var triple = new Affect<float>(3, Affect<float>.Multiply);
        var set = new Affect<float>.Set(add, triple, add);
        // (1 + 2) * 3 + 2 = 11.
        Assert.Equal(11, set.Pass(1));
        set.RemoveAffect(add);
        // Only the first of the two equal entries was removed: 1 * 3 + 2 = 5.
        Assert.Equal(5, set.Pass(1));
        set.AddAffect(new(10, Affect<float>.Override));
        Assert.Equal(10, set.Pass(1));
        Assert.Null(new Affect<string>.Set(new Affect<string>("x", Affect<string>.Add)).Pass("y"));
    }
}
