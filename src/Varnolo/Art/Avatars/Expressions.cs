using Stagix;
using Varnolo.Avatars.Rig;

namespace Varnolo.Art.Avatars;

/// <summary>
/// Facial expressions, which must be readable at the size of a thumbnail and without sound. The default one repeats. The others last one to three seconds.
/// </summary>
public static class Expressions
{
    public const string Default = "Default", Think = "Think", Taunt = "Taunt", Angry = "Angry", VersusPlayer = "Versus Player", VersusOpponent = "Versus Opponent", Cheer = "Cheer", Sad = "Sad", Poke = "Poke", Pleased = "Pleased";

    public static readonly string[] Types = [Default, Think, Taunt, Angry, VersusPlayer, VersusOpponent, Cheer, Sad, Poke, Pleased];

    public static readonly ExpressionSet All = new()
    {
        Expressions =
        [
            new(Default) { ClipName = "Blink", FadeInTime = .3f, AnimationType = Expression.AnimationTypes.Loop, AnimationClip = Blinking },
            Of(VersusPlayer, "Lean", 1.5f, (Gestures.Lean, [(0, .5f), (.25f, 1), (1.1f, 1), (1.5f, .5f)]), (Gestures.Brows, [(0, .5f), (.25f, .12f), (1.1f, .12f), (1.5f, .5f)]), (Gestures.Smile, [(0, .75f), (.25f, .9f), (1.1f, .9f), (1.5f, .75f)]), (Gestures.GazeX, [(0, .5f), (.2f, 1), (1.1f, 1), (1.5f, .5f)])),
            Of(VersusOpponent, "Lean", 1.5f, (Gestures.Lean, [(0, .5f), (.25f, 0), (1.1f, 0), (1.5f, .5f)]), (Gestures.Brows, [(0, .5f), (.25f, .12f), (1.1f, .12f), (1.5f, .5f)]), (Gestures.Smile, [(0, .75f), (.25f, .9f), (1.1f, .9f), (1.5f, .75f)]), (Gestures.GazeX, [(0, .5f), (.2f, 0), (1.1f, 0), (1.5f, .5f)])),
            Of(Cheer, "Leap", 2.2f,
                (Gestures.Squash, [(0, .5f), (.12f, 0), (.24f, 1), (.5f, .5f), (.68f, 0), (.82f, .5f), (.92f, 0), (1.04f, 1), (1.3f, .5f), (1.48f, .05f), (1.7f, .5f)]),
                (Gestures.Hop, [(0, 0), (.14f, 0), (.42f, 1), (.66f, 0), (.94f, 0), (1.2f, .72f), (1.46f, 0)]),
                (Gestures.Smile, [(0, .75f), (.12f, 1), (2, 1), (2.2f, .75f)]), (Gestures.Joy, [(0, 0), (.2f, 0), (.3f, 1), (1.8f, 1), (2, 0)]), (Gestures.Tilt, [(0, .5f), (.42f, .2f), (.7f, .5f), (1.2f, .8f), (1.6f, .5f)])),
            Of(Sad, "Hang", 2.6f,
                (Gestures.Smile, [(0, .75f), (.35f, 0), (2.3f, 0), (2.6f, .75f)]), (Gestures.HeadY, [(0, .5f), (.5f, 0), (2.2f, 0), (2.6f, .5f)]), (Gestures.Tilt, [(0, .5f), (.5f, .3f), (2.2f, .3f), (2.6f, .5f)]),
                (Gestures.GazeY, [(0, .5f), (.4f, 0), (2.2f, 0), (2.6f, .5f)]), (Gestures.Blink, [(0, 0), (1, 0), (1.15f, .9f), (1.4f, .9f), (1.55f, 0)]), (Gestures.Squash, [(0, .5f), (.5f, .3f), (2.2f, .3f), (2.6f, .5f)])),
            Of(Pleased, "Look down", 1.1f, (Gestures.Smile, [(0, .75f), (.15f, 1), (.9f, 1), (1.1f, .75f)]), (Gestures.GazeY, [(0, .5f), (.12f, 0), (.45f, 0), (.6f, .5f)]), (Gestures.Squash, [(0, .5f), (.12f, .25f), (.3f, .8f), (.5f, .5f)]), (Gestures.Tilt, [(0, .5f), (.3f, .75f), (.8f, .5f)])),
            Of(Poke, "Giggle", .95f,
                (Gestures.Joy, [(0, 0), (.08f, 1), (.8f, 1), (.92f, 0)]), (Gestures.Smile, [(0, .75f), (.1f, 1), (.8f, 1), (.95f, .75f)]),
                (Gestures.Squash, [(0, .5f), (.08f, .1f), (.2f, .9f), (.32f, .2f), (.44f, .8f), (.56f, .3f), (.7f, .5f)]), (Gestures.Tilt, [(0, .5f), (.15f, .75f), (.35f, .3f), (.55f, .7f), (.8f, .5f)])),
        ],
        Sources =
        [
            Choice(Think,
                Of(Think, "Look up right", 1.5f, (Gestures.GazeX, [(0, .5f), (.2f, 1), (1.2f, 1), (1.5f, .5f)]), (Gestures.GazeY, [(0, .5f), (.2f, 1), (1.2f, 1), (1.5f, .5f)]), (Gestures.Tilt, [(0, .5f), (.3f, .85f), (1.2f, .85f), (1.5f, .5f)]), (Gestures.Smile, [(0, .75f), (.2f, .3f), (1.2f, .3f), (1.5f, .75f)]), (Gestures.Crooked, [(0, .5f), (.25f, 1), (.7f, .15f), (1.2f, 1), (1.5f, .5f)])),
                Of(Think, "Look up left", 1.5f, (Gestures.GazeX, [(0, .5f), (.2f, 0), (1.2f, 0), (1.5f, .5f)]), (Gestures.GazeY, [(0, .5f), (.2f, 1), (1.2f, 1), (1.5f, .5f)]), (Gestures.Tilt, [(0, .5f), (.3f, .15f), (1.2f, .15f), (1.5f, .5f)]), (Gestures.Smile, [(0, .75f), (.2f, .45f), (1.2f, .45f), (1.5f, .75f)]), (Gestures.Crooked, [(0, .5f), (.25f, 0), (1.2f, 0), (1.5f, .5f)]), (Gestures.Brows, [(0, .5f), (.3f, .8f), (1.2f, .8f), (1.5f, .5f)]))),
            Choice(Taunt,
                Of(Taunt, "Nod", 1.3f, (Gestures.Smile, [(0, .75f), (.15f, 1), (1.1f, 1), (1.3f, .75f)]), (Gestures.HeadY, [(0, .5f), (.18f, 1), (.36f, .15f), (.54f, 1), (.72f, .15f), (1, .5f)]), (Gestures.Brows, [(0, .5f), (.2f, 1), (1, 1), (1.3f, .5f)])),
                Of(Taunt, "Sway", 1.3f, (Gestures.Smile, [(0, .75f), (.15f, .95f), (1.1f, .95f), (1.3f, .75f)]), (Gestures.Tilt, [(0, .5f), (.2f, .9f), (.45f, .1f), (.7f, .9f), (1, .5f)]), (Gestures.Joy, [(0, 0), (.1f, 1), (1, 1), (1.1f, 0)])),
                Of(Taunt, "Wink", 1.3f, (Gestures.Smile, [(0, .75f), (.15f, 1), (1.1f, 1), (1.3f, .75f)]), (Gestures.Lean, [(0, .5f), (.25f, .2f), (1, .2f), (1.3f, .5f)]), (Gestures.Brows, [(0, .5f), (.2f, .1f), (.4f, 1), (.6f, .1f), (.8f, 1), (1.1f, .5f)]))),
            Choice(Angry,
                Steaming(Of(Angry, "Frown", 1.6f, (Gestures.Brows, [(0, .5f), (.12f, 0), (1.3f, 0), (1.6f, .5f)]), (Gestures.Smile, [(0, .75f), (.15f, .05f), (1.3f, .05f), (1.6f, .75f)]), (Gestures.Flush, [(0, 0), (.35f, 1), (1.1f, 1), (1.5f, 0)]), (Gestures.Steam, [(0, 0), (.25f, 0), (1.2f, 1)]), (Gestures.HeadX, [(0, .5f), (.2f, .35f), (.3f, .65f), (.4f, .35f), (.5f, .65f), (.6f, .35f), (.7f, .65f), (.85f, .5f)]))),
                Steaming(Of(Angry, "Burst", 1.6f, (Gestures.Brows, [(0, .5f), (.12f, 0), (1.3f, 0), (1.6f, .5f)]), (Gestures.Smile, [(0, .75f), (.15f, 0), (1.3f, 0), (1.6f, .75f)]), (Gestures.Flush, [(0, 0), (.4f, 1), (1.2f, 1), (1.5f, 0)]), (Gestures.Steam, [(0, 0), (.35f, 0), (1.3f, 1)]), (Gestures.Squash, [(0, .5f), (.35f, 0), (.5f, 1), (.8f, .5f)]))),
                Steaming(Of(Angry, "Turn away", 1.6f, (Gestures.Brows, [(0, .5f), (.12f, .05f), (1.3f, .05f), (1.6f, .5f)]), (Gestures.Smile, [(0, .75f), (.15f, .1f), (1.3f, .1f), (1.6f, .75f)]), (Gestures.Flush, [(0, 0), (.4f, .9f), (1.1f, .9f), (1.5f, 0)]), (Gestures.Steam, [(0, 0), (.3f, 0), (1.2f, 1)]), (Gestures.Tilt, [(0, .5f), (.3f, .9f), (1.2f, .9f), (1.6f, .5f)]), (Gestures.GazeX, [(0, .5f), (.25f, 1), (1.2f, 1), (1.5f, .5f)])))),
        ],
    };

    /// <summary>Blinks every few seconds. It doesn't control the gaze, so the eyes can still follow something.</summary>
    private static Clip Blinking => new([.. Tracks((Gestures.Blink, [(0, 0), (2.1f, 0), (2.17f, 1), (2.28f, 0), (4.6f, 0), (4.67f, 1), (4.78f, 0), (4.86f, 0), (4.93f, 1), (5.04f, 0), (6, 0)])).Where(static track => !track.Path.Contains("Gaze"))]) { Loops = true };

    private static ExpressionSelector Choice(string type, params List<Expression> expressions) => new(type) { Rotation = ExpressionSelector.RotationType.NonRepeatingRandom, Expressions = expressions };

    private static Expression Of(string type, string name, float seconds, params (string Motion, (float Time, float Value)[] Keys)[] moves) =>
        new(type) { ClipName = name, FadeInTime = .12f, AnimationClip = new(Tracks(moves)) { Duration = seconds } };

    private static Expression Steaming(Expression expression) => new(expression.Type) { ClipName = expression.ClipName, FadeInTime = expression.FadeInTime, AnimationClip = expression.AnimationClip, ExpressionComponents = [Steam.Template] };

    /// <summary>Returns tracks for all motions. A motion without a track would keep its value from the previous expression.</summary>
    private static ClipTrack[] Tracks(params (string Motion, (float Time, float Value)[] Keys)[] moves) =>
    [
        .. from motion in Gestures.Rest
           let keys = moves.FirstOrDefault(move => move.Motion == motion.Key).Keys
           select new ClipTrack(Blender.RatioProperty, keys == null ? new(new CurveKey(0, motion.Value)) : new Curve([.. keys.Select(static key => new CurveKey(key.Time, key.Value))]), $"Motions/{motion.Key}"),
    ];
}
