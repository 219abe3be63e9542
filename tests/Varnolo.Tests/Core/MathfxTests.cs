/*
 * Checks the interpolation, angle, sound and geometry functions against values that can be worked
 * out by hand.
 */
using System.Numerics;
using Varnolo.Core.Utilities;

namespace Varnolo.Tests.Core;

public class MathfxTests
{
    /// <summary>
    /// Clerp takes the short way round the circle, so halfway from 350 to 10 is 360 and not 180.
    /// Damp leaves .0625^.5 = .25 of the distance, which gives 7.5 of 10. Silence is limited to
    /// -144 decibels, as its logarithm would be infinite. With four sectors, each spans 90 degrees
    /// around its centre: -30 and 0 share sector 0, while the border at -45 belongs to sector 3.
    /// </summary>
    [Fact]
    public void Values_can_be_interpolated_damped_and_converted()
    {
        (float Expected, float Actual)[] cases =
        [
            (1.082f, Mathfx.Berp(0, 1, .6f)), (1, Mathfx.Berp(0, 1, 1)),
            (5, Mathfx.Hermite(0, 10, .5f)), (10, Mathfx.Sinerp(0, 10, 1)),
            (360, Mathfx.Clerp(350, 10, .5f)), (0, Mathfx.Clerp(10, 350, .5f)),
            (7.5f, Mathfx.Damp(0, 10, .0625f, .5f, 0)), (10, Mathfx.Damp(0, 10, 0, .01f, 0)),
            (-144, Mathfx.LinearToDecibel(0)), (1, Mathfx.DecibelToLinear(0)), (.2f, Mathfx.WrappedDelta01(.9f, .1f)),
            (0, Mathfx.GetRadialIndex(-30, 4)), (1, Mathfx.GetRadialIndex(100, 4)), (3, Mathfx.GetRadialIndex(-45, 4)),
        ];
        Assert.All(cases, pair => Assert.Equal(pair.Expected, pair.Actual, .001f));
    }

    [Fact]
    public void Geometry_functions_find_the_nearest_points()
    {
        Vector3[] path = [new(0, 0, 0), new(10, 0, 0), new(10, 0, 10)];
        // The point is nearest to the second segment, which has index 1.
        Assert.Equal(1, Mathfx.NearestPointPath(path, new(14, 0, 6), out var nearest));
        Assert.Equal(new(10, 0, 6), nearest);
        // The ray starts inside the sphere, so the distance is that to its exit.
        Assert.True(Mathfx.IntersectRayWithSphere(Vector3.Zero, Vector3.UnitX, Vector3.Zero, 3, out var exit));
        Assert.Equal(3, exit);
        Assert.Equal(2, Mathfx.DistanceBetweenVectors(Vector3.Zero, Vector3.UnitX, new(0, 2, 5), Vector3.UnitZ), .001f);

        List<Vector3> hull = [];
        // One added point lies inside the square and one on its edge, so only the four corners
        // remain.
        Mathfx.ConvexHull([.. path, new(0, 0, 10), new(5, 0, 5), new(5, 0, 0)], hull, 10);
        Assert.Equal(4, hull.Count);
        Assert.DoesNotContain(new(5, 0, 5), hull);

        var box = new Box(Vector3.Zero, new(2, 4, 4));
        // The second argument holds half sizes. From x = 1 the side at x = 2 is nearest, so a
        // point inside is moved outwards to it.
        Assert.Equal(new(2, 1, 1), box.ClosestPointOnSurface(new(1, 1, 1)));
        Assert.Equal(new(2, 0, 0), box.IntersectRayWithCenter(new(10, 0, 0)));
        // A box without depth must not spoil the result through a division of zero by zero.
        Assert.Equal(new(2, 0, 0), new Box(Vector3.Zero, new(2, 4, 0)).IntersectRayWithCenter(new(10, 0, 0)));
    }
}
