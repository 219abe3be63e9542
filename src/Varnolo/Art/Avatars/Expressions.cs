/*
 * Defines how an avatar's face and body move for each expression, as the set that AvatarRig hands
 * to the ExpressionManager. Of turns a list of moves into an expression, and Hold writes the
 * common kind of move: go to a value, stay, return. Both rely on Gestures.Rest for the resting
 * values, and BuildTracksOfAllMotions turns the moves into one track per motion, addressed by the
 * path of its node in the rig. Choice groups variants of the same type, and Steaming adds a
 * component to a finished expression.
 */
using Stagix;
using Varnolo.Avatars.Rig;
using static Varnolo.Art.Avatars.Gestures;

namespace Varnolo.Art.Avatars;

/// <summary>
/// Facial expressions, which must be readable at the size of a thumbnail and without sound. The default one repeats. The others last one to three seconds.
/// </summary>
public static class Expressions
{
    /// <summary>
    /// The values are the types by which expressions are registered in All. The two for the versus
    /// screen contain a blank, so the name of the constant can't replace the value.
    /// </summary>
    public const string Default = "Default", Think = "Think", Taunt = "Taunt", Angry = "Angry", Cheer = "Cheer", Sad = "Sad", Poke = "Poke",
        Pleased = "Pleased", VersusPlayer = "Versus Player", VersusOpponent = "Versus Opponent";

    /// <summary>
    /// Lists the types by hand, so a new constant must be added here as well as to All. Seven of
    /// them have a single expression there, while Think, Taunt and Angry have a Choice with
    /// variants.
    /// </summary>
    public static readonly string[] Types = [Default, Think, Taunt, Angry, VersusPlayer, VersusOpponent, Cheer, Sad, Poke, Pleased];

    // The pairs of numbers are times in seconds and values of the motion, as defined in Gestures.
    public static readonly ExpressionSet All = new()
    {
        Expressions =
        [
            new(Default) { ClipName = "Blink", FadeInTime = .3f, AnimationType = Expression.AnimationTypes.Loop, AnimationClip = Blinking },
            Of(VersusPlayer, "Lean", seconds: 1.5f,
                Hold(Lean, 1, from: .25f, until: 1.1f, end: 1.5f),
                Hold(Brows, .12f, from: .25f, until: 1.1f, end: 1.5f),
                Hold(Smile, .9f, from: .25f, until: 1.1f, end: 1.5f),
                Hold(GazeX, 1, from: .2f, until: 1.1f, end: 1.5f)),
            Of(VersusOpponent, "Lean", seconds: 1.5f,
                Hold(Lean, 0, from: .25f, until: 1.1f, end: 1.5f),
                Hold(Brows, .12f, from: .25f, until: 1.1f, end: 1.5f),
                Hold(Smile, .9f, from: .25f, until: 1.1f, end: 1.5f),
                Hold(GazeX, 0, from: .2f, until: 1.1f, end: 1.5f)),
            Of(Cheer, "Leap", seconds: 2.2f,
                (Squash, [(0, .5f), (.12f, 0), (.24f, 1), (.5f, .5f), (.68f, 0), (.82f, .5f), (.92f, 0), (1.04f, 1), (1.3f, .5f), (1.48f, .05f), (1.7f, .5f)]),
                (Hop, [(0, 0), (.14f, 0), (.42f, 1), (.66f, 0), (.94f, 0), (1.2f, .72f), (1.46f, 0)]),
                Hold(Smile, 1, from: .12f, until: 2, end: 2.2f),
                (Joy, [(0, 0), (.2f, 0), (.3f, 1), (1.8f, 1), (2, 0)]),
                (Tilt, [(0, .5f), (.42f, .2f), (.7f, .5f), (1.2f, .8f), (1.6f, .5f)])),
            Of(Sad, "Hang", seconds: 2.6f,
                Hold(Smile, 0, from: .35f, until: 2.3f, end: 2.6f),
                Hold(HeadY, 0, from: .5f, until: 2.2f, end: 2.6f),
                Hold(Tilt, .3f, from: .5f, until: 2.2f, end: 2.6f),
                Hold(GazeY, 0, from: .4f, until: 2.2f, end: 2.6f),
                (Blink, [(0, 0), (1, 0), (1.15f, .9f), (1.4f, .9f), (1.55f, 0)]),
                Hold(Squash, .3f, from: .5f, until: 2.2f, end: 2.6f)),
            Of(Pleased, "Look down", seconds: 1.1f,
                Hold(Smile, 1, from: .15f, until: .9f, end: 1.1f),
                Hold(GazeY, 0, from: .12f, until: .45f, end: .6f),
                (Squash, [(0, .5f), (.12f, .25f), (.3f, .8f), (.5f, .5f)]),
                (Tilt, [(0, .5f), (.3f, .75f), (.8f, .5f)])),
            Of(Poke, "Giggle", seconds: .95f,
                Hold(Joy, 1, from: .08f, until: .8f, end: .92f),
                Hold(Smile, 1, from: .1f, until: .8f, end: .95f),
                (Squash, [(0, .5f), (.08f, .1f), (.2f, .9f), (.32f, .2f), (.44f, .8f), (.56f, .3f), (.7f, .5f)]),
                (Tilt, [(0, .5f), (.15f, .75f), (.35f, .3f), (.55f, .7f), (.8f, .5f)])),
        ],
        Sources =
        [
            Choice(Think,
                Of(Think, "Look up right", seconds: 1.5f,
                    Hold(GazeX, 1, from: .2f, until: 1.2f, end: 1.5f),
                    Hold(GazeY, 1, from: .2f, until: 1.2f, end: 1.5f),
                    Hold(Tilt, .85f, from: .3f, until: 1.2f, end: 1.5f),
                    Hold(Smile, .3f, from: .2f, until: 1.2f, end: 1.5f),
                    (Crooked, [(0, .5f), (.25f, 1), (.7f, .15f), (1.2f, 1), (1.5f, .5f)])),
                Of(Think, "Look up left", seconds: 1.5f,
                    Hold(GazeX, 0, from: .2f, until: 1.2f, end: 1.5f),
                    Hold(GazeY, 1, from: .2f, until: 1.2f, end: 1.5f),
                    Hold(Tilt, .15f, from: .3f, until: 1.2f, end: 1.5f),
                    Hold(Smile, .45f, from: .2f, until: 1.2f, end: 1.5f),
                    Hold(Crooked, 0, from: .25f, until: 1.2f, end: 1.5f),
                    Hold(Brows, .8f, from: .3f, until: 1.2f, end: 1.5f))),
            Choice(Taunt,
                Of(Taunt, "Nod", seconds: 1.3f,
                    Hold(Smile, 1, from: .15f, until: 1.1f, end: 1.3f),
                    (HeadY, [(0, .5f), (.18f, 1), (.36f, .15f), (.54f, 1), (.72f, .15f), (1, .5f)]),
                    Hold(Brows, 1, from: .2f, until: 1, end: 1.3f)),
                Of(Taunt, "Sway", seconds: 1.3f,
                    Hold(Smile, .95f, from: .15f, until: 1.1f, end: 1.3f),
                    (Tilt, [(0, .5f), (.2f, .9f), (.45f, .1f), (.7f, .9f), (1, .5f)]),
                    Hold(Joy, 1, from: .1f, until: 1, end: 1.1f)),
                Of(Taunt, "Wink", seconds: 1.3f,
                    Hold(Smile, 1, from: .15f, until: 1.1f, end: 1.3f),
                    Hold(Lean, .2f, from: .25f, until: 1, end: 1.3f),
                    (Brows, [(0, .5f), (.2f, .1f), (.4f, 1), (.6f, .1f), (.8f, 1), (1.1f, .5f)]))),
            Choice(Angry,
                Steaming(Of(Angry, "Frown", seconds: 1.6f,
                    Hold(Brows, 0, from: .12f, until: 1.3f, end: 1.6f),
                    Hold(Smile, .05f, from: .15f, until: 1.3f, end: 1.6f),
                    Hold(Flush, 1, from: .35f, until: 1.1f, end: 1.5f),
                    (Gestures.Steam, [(0, 0), (.25f, 0), (1.2f, 1)]),
                    (HeadX, [(0, .5f), (.2f, .35f), (.3f, .65f), (.4f, .35f), (.5f, .65f), (.6f, .35f), (.7f, .65f), (.85f, .5f)]))),
                Steaming(Of(Angry, "Burst", seconds: 1.6f,
                    Hold(Brows, 0, from: .12f, until: 1.3f, end: 1.6f),
                    Hold(Smile, 0, from: .15f, until: 1.3f, end: 1.6f),
                    Hold(Flush, 1, from: .4f, until: 1.2f, end: 1.5f),
                    (Gestures.Steam, [(0, 0), (.35f, 0), (1.3f, 1)]),
                    (Squash, [(0, .5f), (.35f, 0), (.5f, 1), (.8f, .5f)]))),
                Steaming(Of(Angry, "Turn away", seconds: 1.6f,
                    Hold(Brows, .05f, from: .12f, until: 1.3f, end: 1.6f),
                    Hold(Smile, .1f, from: .15f, until: 1.3f, end: 1.6f),
                    Hold(Flush, .9f, from: .4f, until: 1.1f, end: 1.5f),
                    (Gestures.Steam, [(0, 0), (.3f, 0), (1.2f, 1)]),
                    Hold(Tilt, .9f, from: .3f, until: 1.2f, end: 1.6f),
                    Hold(GazeX, 1, from: .25f, until: 1.2f, end: 1.5f)))),
        ],
    };

    /// <summary>
    /// Blinks every few seconds. It doesn't control the gaze, so the eyes can still follow something. It sets all other motions in every frame, even those that
    /// it doesn't change.
    /// </summary>
    private static Clip Blinking
    {
        // Builds a new clip at each access. All reads it once, while it is being initialised.
        get
        {
            // The eyes close within .07 seconds and open again within .11. One blink peaks at 2.17
            // seconds, and a double one at 4.67 and 4.93. The last key, at 6 seconds, has the same
            // value as the first, so the loop restarts without a jump.
            var tracksOfAllMotions = BuildTracksOfAllMotions((Blink,
                [(0, 0), (2.1f, 0), (2.17f, 1), (2.28f, 0), (4.6f, 0), (4.67f, 1), (4.78f, 0), (4.86f, 0), (4.93f, 1), (5.04f, 0), (6, 0)]));
            // The test is on the path, "Motions/" and the name of the motion, so a new motion with
            // "Gaze" in its name would be left out too. Because this clip doesn't reset the gaze,
            // expressions that move it must bring it back themselves, as Hold does with its last
            // key.
            var tracksWithoutGaze = tracksOfAllMotions.Where(static track => !track.Path.Contains("Gaze"));
            // The clip has its own loop setting besides the AnimationType of the expression. The
            // filter above runs only here, when its result is copied into the array.
            return new([.. tracksWithoutGaze]) { Loops = true };
        }
    }

    /// <summary>
    /// The type is stated for the selector and again for each variant, and the caller must pass the
    /// same one to both. The variants differ in their clip names.
    /// </summary>
    private static ExpressionSelector Choice(string type, params List<Expression> expressions) =>
        new(type) { Rotation = ExpressionSelector.RotationType.NonRepeatingRandom, Expressions = expressions };

    /// <summary>
    /// The duration is set explicitly because the moves can end earlier: the giggle lasts .95
    /// seconds, but its last key for Squash is at .7. No key should lie after the duration. Moves
    /// written without Hold need their own final key at the resting value, such as .5 for Tilt.
    /// </summary>
    private static Expression Of(string type, string name, float seconds, params (string Motion, (float Time, float Value)[] Keys)[] moves) =>
        new(type) { ClipName = name, FadeInTime = .12f, AnimationClip = new(BuildTracksOfAllMotions(moves)) { Duration = seconds } };

    /// <summary>Adds steam from the ears to an expression.</summary>
    private static Expression Steaming(Expression expression) => new(expression.Type)
    {
        ClipName = expression.ClipName,
        FadeInTime = expression.FadeInTime,
        AnimationClip = expression.AnimationClip,
        ExpressionComponents = [Steam.Template],
    };

    /// <summary>Moves a part of the face to a value, keeps it there from one time until another, and is back at rest at the end.</summary>
    private static (string Motion, (float Time, float Value)[] Keys) Hold(string motion, float value, float from, float until, float end) =>
        (motion, [(0, Rest[motion]), (from, value), (until, value), (end, Rest[motion])]);

    /// <summary>Returns a track for every motion, because a motion without a track would keep its value from the previous expression.</summary>
    private static ClipTrack[] BuildTracksOfAllMotions(params (string Motion, (float Time, float Value)[] Keys)[] moves)
    {
        // Rest determines which tracks exist, not the moves. The path must match the tree that
        // AvatarRig builds, where the node "Motions" has a child with a Blender for each entry of
        // Rest. Renaming a node there without changing the path here would leave the track without
        // its target.
        return [.. Rest.Select(motion => new ClipTrack(Blender.RatioProperty, BuildCurve(motion.Key, motion.Value), $"Motions/{motion.Key}"))];

        // Returns the keys that the caller gave for this motion, or a curve that stays at rest.
        Curve BuildCurve(string motion, float restingValue)
        {
            // The moves are value tuples, so a motion that isn't among them yields a default tuple
            // whose Keys are null, and the single resting key takes over. The giggle, for example,
            // has no move for Brows, which therefore gets one key at time 0. If a motion occurs
            // twice, the first move counts.
            var keys = moves.FirstOrDefault(move => move.Motion == motion).Keys ?? [(0, restingValue)];
            // Nothing sorts the keys here, so moves must list them by ascending time. For Hold
            // this means 0 < from < until < end.
            return new([.. keys.Select(static key => new CurveKey(key.Time, key.Value))]);
        }
    }
}
