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
        // Sad
        (0, .118f, .262f, .262f, .206f, .206f),
        // Doubtful, with one corner raised
        (.25f, .1f, .25f, .212f, .231f, .231f),
        // Calm
        (.5f, .092f, .218f, .218f, .25f, .25f),
        // Friendly
        (.75f, .138f, .205f, .205f, .28f, .28f),
        // Delighted, with an open mouth
        (1, .166f, .196f, .196f, .204f, .358f),
    ];

    /// <summary>Returns the motions that move a point. The first one places it, and the second one shifts it from there.</summary>
    /// <param name="width">The width of the mouth relative to the default one.</param>
    public static IEnumerable<(string Motion, IEnumerable<(float Ratio, BlendEnd Pose)> Keys)> Of(MouthPoint point, float width)
    {
        yield return (Gestures.Smile, All.Select(mood => (mood.Ratio, point switch
        {
            MouthPoint.LeftCorner => Place(-mood.Width * width, mood.LeftCorner),
            MouthPoint.RightCorner => Place(mood.Width * width, mood.RightCorner),
            MouthPoint.UpperLip => Place(0, mood.UpperLip),
            _ => Place(0, mood.LowerLip),
        })));

        // A crooked mouth moves to one side. The corner on that side rises, the other one sinks, and the lips rise slightly.
        const float sideways = .045f, raised = .05f, lowered = -.028f, slightlyRaised = .01f;
        var (riseToLeft, riseToRight) = point switch
        {
            MouthPoint.LeftCorner => (raised, lowered),
            MouthPoint.RightCorner => (lowered, raised),
            _ => (slightlyRaised, slightlyRaised),
        };
        yield return (Gestures.Crooked, [(0, Shift(-sideways, riseToLeft)), (.5f, BlendEnd.Normal), (1, Shift(sideways, riseToRight))]);
    }

    /// <param name="depth">The distance below the middle of the face.</param>
    private static BlendEnd Place(float x, float depth) => Shift(x, -depth);

    private static BlendEnd Shift(float x, float rise) => BlendEnd.Flat(x * AvatarDrawList.Unit, rise * AvatarDrawList.Unit);
}
