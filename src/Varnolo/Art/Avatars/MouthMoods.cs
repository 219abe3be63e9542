using Varnolo.Avatars.Rig;

namespace Varnolo.Art.Avatars;

/// <summary>The positions of a mouth's corners and lips in each mood, from sad to delighted.</summary>
static class MouthMoods
{
    private static readonly (float Ratio, float Width, float Left, float Right, float Upper, float Lower)[] All =
    [
        (0, .118f, .262f, .262f, .206f, .206f),
        (.25f, .1f, .25f, .212f, .231f, .231f),
        (.5f, .092f, .218f, .218f, .25f, .25f),
        (.75f, .138f, .205f, .205f, .28f, .28f),
        (1, .166f, .196f, .196f, .204f, .358f),
    ];

    /// <param name="point">The index of the left corner, right corner, upper lip or lower lip, in this order.</param>
    public static IEnumerable<(string Motion, IEnumerable<(float Ratio, BlendEnd Pose)> Keys)> Of(int point, float width)
    {
        yield return (Gestures.Smile, All.Select(mood => (mood.Ratio, point switch
        {
            0 => At(-mood.Width * width, mood.Left),
            1 => At(mood.Width * width, mood.Right),
            2 => At(0, mood.Upper),
            _ => At(0, mood.Lower),
        })));
        // Moves the mouth to one side and raises the corner on that side.
        var riseOnRight = point switch { 0 => -.028f, 1 => .05f, _ => .01f };
        var riseOnLeft = point switch { 0 => .05f, 1 => -.028f, _ => .01f };
        yield return (Gestures.Crooked, [(0, At(-.045f, -riseOnLeft)), (.5f, BlendEnd.Normal), (1, At(.045f, -riseOnRight))]);
    }

    private static BlendEnd At(float x, float y) => BlendEnd.Flat(x * AvatarDrawList.Unit, -y * AvatarDrawList.Unit);
}
