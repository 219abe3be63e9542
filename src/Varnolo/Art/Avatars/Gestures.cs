using Varnolo.Avatars.Rig;

namespace Varnolo.Art.Avatars;

/// <summary>
/// Defines how each motion moves the joints of a face. Motions run from 0 to 1, and those that go in two directions
/// rest at 0.5. Only the smile rests at 0.75, because avatars look friendly by default. Positions are fractions of half a frame, and y points up.
/// </summary>
static class Gestures
{
    public const string Smile = "Smile", Crooked = "Crooked", Blink = "Blink", Joy = "Joy", Brows = "Brows", Flush = "Flush", Steam = "Steam",
        GazeX = "Gaze Horizontal", GazeY = "Gaze Vertical", HeadX = "Head Horizontal", HeadY = "Head Vertical",
        Tilt = "Tilt", Lean = "Lean", Hop = "Hop", Squash = "Squash";

    /// <summary>All motions with their resting values.</summary>
    public static readonly IReadOnlyDictionary<string, float> Rest = new Dictionary<string, float>
    {
        [Smile] = .75f, [Crooked] = .5f, [Blink] = 0, [Joy] = 0, [Brows] = .5f, [Flush] = 0, [Steam] = 0,
        [GazeX] = .5f, [GazeY] = .5f, [HeadX] = .5f, [HeadY] = .5f, [Tilt] = .5f, [Lean] = .5f, [Hop] = 0, [Squash] = .5f,
    };

    private static readonly BlendEnd Still = BlendEnd.Normal, Hidden = Size(0, 0);

    /// <summary>Joy closes the eyes up to the first ratio. From the second one on, the "joy" joints are shown instead.</summary>
    private const float EyesClosed = .5f, EyesReplaced = .51f;

    /// <summary>The poses of each joint at certain ratios of a motion. The joints of both sides get −1 for the left and 1 for the right.</summary>
    private static readonly (string Joint, string Motion, (float Ratio, BlendEnd Pose)[] Keys)[] All =
    [
        .. Both("eye", Blink, _ => [(0, Still), (1, Size(1.08f, .09f))]),
        .. Both("eye", Joy, _ => [(0, Still), (EyesClosed, Size(1, .05f)), (EyesReplaced, Hidden), (1, Hidden)]),
        .. Both("joy", Joy, _ => [(0, Hidden), (EyesClosed, Hidden), (EyesReplaced, Size(1, .3f)), (1, Still)]),
        .. Both("gaze", GazeX, _ => [(0, Move(-.028f)), (1, Move(.028f))]),
        .. Both("gaze", GazeY, _ => [(0, Move(y: -.03f)), (1, Move(y: .03f))]),
        .. Both("eye", GazeX, _ => [(0, Move(-.02f)), (1, Move(.02f))]),
        .. Both("eye", GazeY, _ => [(0, Move(y: -.018f)), (1, Move(y: .018f))]),
        .. Both("brow", Brows, side => [(0, Turn(side * 20, y: -.035f)), (.5f, Still), (1, Turn(side * -4, y: .055f))]),
        .. Both("brow", Smile, side =>
        [
            (0, Turn(side * -20, y: .012f)),
            // One brow is lower when in doubt.
            (.25f, side > 0 ? Turn(14, y: -.01f) : Turn(-10, y: .012f)),
            (.5f, Still), (.75f, Still), (1, Move(y: .022f)),
        ]),
        .. Both("brow", Crooked, side => [(0, Move(y: side > 0 ? -.012f : .035f)), (.5f, Still), (1, Move(y: side > 0 ? .035f : -.012f))]),
        ("Flush", Flush, [(0, Still), (1, Move(y: .4f))]),
        ("Head", HeadX, [(0, Turn(2.5f, -.09f)), (1, Turn(-2.5f, .09f))]),
        ("Head", HeadY, [(0, Move(y: -.085f)), (1, Move(y: .07f))]),
        ("Head", Tilt, [(0, Turn(15)), (1, Turn(-15))]),
        ("Torso", Lean, [(0, Turn(11, -.04f)), (1, Turn(-11, .04f))]),
        ("Torso", Hop, [(0, Still), (1, Move(y: .55f))]),
        ("Torso", Squash, [(0, Size(1.07f, .9f)), (1, Size(.95f, 1.08f))]),
    ];

    public static float SmileOf(Mood mood) => (int)mood / 4f;

    /// <summary>Returns the motions that move a joint.</summary>
    public static IEnumerable<(string Motion, (float Ratio, BlendEnd Pose)[] Keys)> Of(string joint) =>
        All.Where(gesture => gesture.Joint == joint).Select(static gesture => (gesture.Motion, gesture.Keys));

    private static IEnumerable<(string, string, (float, BlendEnd)[])> Both(string joint, string motion, Func<int, (float, BlendEnd)[]> keys) =>
        [($"Left {joint}", motion, keys(-1)), ($"Right {joint}", motion, keys(1))];

    private static BlendEnd Move(float x = 0, float y = 0) => Turn(0, x, y);

    private static BlendEnd Turn(float degrees, float x = 0, float y = 0) => BlendEnd.Flat(x * AvatarDrawList.Unit, y * AvatarDrawList.Unit, degrees);

    private static BlendEnd Size(float scaleX, float scaleY) => BlendEnd.Flat(scaleX: scaleX, scaleY: scaleY);
}
