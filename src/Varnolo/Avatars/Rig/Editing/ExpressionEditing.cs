using Stagix;
using Varnolo.Core.Containers;

namespace Varnolo.Avatars.Rig;

// Only stored for avatar editors, which aren't part of this repository.

public sealed partial class Expression
{
    public enum AnimationTypes { OneTime = 0, Loop = 1 }

    /// <summary>In the game, the clip itself says whether it repeats.</summary>
    public AnimationTypes AnimationType { get; init; }
    public Enablable<Clip>? StartClip { get; init; }
    public Clip? LoopClip { get; init; }
    public Enablable<Clip>? EndClip { get; init; }
}

// In the game, pieces disappear without an animation.
public sealed partial class ExpressionComponent
{
    public float AbortTime { get; init; }
    public ClipPlayer? ExitAnimation { get; init; }
    public Clip? ExitAnimationClip { get; init; }
}
