using Varnolo.Avatars.Rig;

namespace Varnolo.Art.Avatars;

/// <summary>The movable points of a mouth.</summary>
enum MouthPoint { LeftCorner, RightCorner, UpperLip, LowerLip }

/// <summary>The positions of a mouth's corners and lips in each mood, from sad to delighted.</summary>
static class MouthMoods
{
    private static readonly Mood Sad = new(HalfWidth: .118f, LeftCorner: .262f, RightCorner: .262f, UpperLip: .206f, LowerLip: .206f);
    private static readonly Mood Doubtful = new(HalfWidth: .1f, LeftCorner: .25f, RightCorner: .212f, UpperLip: .231f, LowerLip: .231f);
    private static readonly Mood Calm = new(HalfWidth: .092f, LeftCorner: .218f, RightCorner: .218f, UpperLip: .25f, LowerLip: .25f);
    private static readonly Mood Friendly = new(HalfWidth: .138f, LeftCorner: .205f, RightCorner: .205f, UpperLip: .28f, LowerLip: .28f);
    private static readonly Mood Delighted = new(HalfWidth: .166f, LeftCorner: .196f, RightCorner: .196f, UpperLip: .204f, LowerLip: .358f);

    /// <summary>Returns the position of a point in each mood, from sad (0) to delighted (1).</summary>
    /// <param name="width">The width of the mouth relative to the default one.</param>
    public static IEnumerable<(float Ratio, BlendEnd Pose)> Smile(MouthPoint point, float width)
    {
        return [(0, In(Sad)), (.25f, In(Doubtful)), (.5f, In(Calm)), (.75f, In(Friendly)), (1, In(Delighted))];

        BlendEnd In(Mood mood) => point switch
        {
            MouthPoint.LeftCorner => Move(-mood.HalfWidth * width, up: -mood.LeftCorner),
            MouthPoint.RightCorner => Move(mood.HalfWidth * width, up: -mood.RightCorner),
            MouthPoint.UpperLip => Move(0, up: -mood.UpperLip),
            _ => Move(0, up: -mood.LowerLip),
        };
    }

    /// <summary>
    /// Returns how far a point moves from its position when the mouth becomes crooked, from left (0) to right (1). The corner on that side rises, the other one
    /// sinks, and the lips rise slightly.
    /// </summary>
    public static IEnumerable<(float Ratio, BlendEnd Pose)> Crooked(MouthPoint point)
    {
        const float sideways = .045f, raised = .05f, lowered = -.028f, slightlyRaised = .01f;
        var (upAtLeft, upAtRight) = point switch
        {
            MouthPoint.LeftCorner => (raised, lowered),
            MouthPoint.RightCorner => (lowered, raised),
            _ => (slightlyRaised, slightlyRaised),
        };
        return [(0, Move(-sideways, upAtLeft)), (.5f, BlendEnd.Normal), (1, Move(sideways, upAtRight))];
    }

    private static BlendEnd Move(float x, float up) => BlendEnd.Flat(x * AvatarDrawList.Unit, up * AvatarDrawList.Unit);

    /// <summary>How far the corners are from the middle of the mouth, and how far below the middle of the face each point is.</summary>
    private sealed record Mood(float HalfWidth, float LeftCorner, float RightCorner, float UpperLip, float LowerLip);
}
