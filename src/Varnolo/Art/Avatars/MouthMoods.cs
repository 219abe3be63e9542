using Varnolo.Avatars.Rig;

namespace Varnolo.Art.Avatars;

/// <summary>The movable points of a mouth.</summary>
enum MouthPoint { LeftCorner, RightCorner, UpperLip, LowerLip }

/// <summary>The positions of a mouth's corners and lips in each mood, from sad to delighted.</summary>
static class MouthMoods
{
    /// <summary>For each mood: how far the corners are from the middle, and how far below the middle of the face each point is.</summary>
    private static readonly (float Ratio, float Width, float LeftCorner, float RightCorner, float UpperLip, float LowerLip)[] All =
    [
        (0, .118f, .262f, .262f, .206f, .206f),
        (.25f, .1f, .25f, .212f, .231f, .231f),
        (.5f, .092f, .218f, .218f, .25f, .25f),
        (.75f, .138f, .205f, .205f, .28f, .28f),
        (1, .166f, .196f, .196f, .204f, .358f),
    ];

    /// <summary>Returns the motions that move a point, with its position at each ratio.</summary>
    /// <param name="width">The width of the mouth relative to the default one.</param>
    public static IEnumerable<(string Motion, IEnumerable<(float Ratio, BlendEnd Pose)> Keys)> Of(MouthPoint point, float width)
    {
        yield return (Gestures.Smile, All.Select(mood => (mood.Ratio, point switch
        {
            MouthPoint.LeftCorner => At(-mood.Width * width, mood.LeftCorner),
            MouthPoint.RightCorner => At(mood.Width * width, mood.RightCorner),
            MouthPoint.UpperLip => At(0, mood.UpperLip),
            _ => At(0, mood.LowerLip),
        })));

        // Moves the mouth to one side and raises the corner on that side.
        const float raised = .05f, lowered = -.028f, lip = .01f;
        var (riseOnLeft, riseOnRight) = point switch
        {
            MouthPoint.LeftCorner => (raised, lowered),
            MouthPoint.RightCorner => (lowered, raised),
            _ => (lip, lip),
        };
        yield return (Gestures.Crooked, [(0, At(-.045f, -riseOnLeft)), (.5f, BlendEnd.Normal), (1, At(.045f, -riseOnRight))]);
    }

    private static BlendEnd At(float x, float y) => BlendEnd.Flat(x * AvatarDrawList.Unit, -y * AvatarDrawList.Unit);
}
