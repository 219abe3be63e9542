using Stagix;
using Varnolo.Core.Utilities;
using Varnolo.Sound;

namespace Varnolo.Ui.Toolkit;

/// <summary>
/// Plays clips on its node, forward or reversed, and answers a handle that fires when the clip's length has passed.
/// Speed changes the motion, never the handle. A play is cut short when its node is switched off: the node then takes
/// the pose at which the play would have ended.
/// </summary>
public class Animatable : GComponent
{
    /// <summary>For components above it that want to hear of animatables that are moved below them.</summary>
    public interface AnimatableAncestor { void OnAnimatableAttached(Animatable animatable); }

    private sealed record Run(Callback Handle, double Begin)
    {
        public Clip? Clip { get; set; }
        public int NextEvent { get; set; }

        /// <summary>The update in which it began; it ends in a later one, or a clip without length that plays itself again would never let go.</summary>
        public int Born { get; init; }
    }

    private readonly List<Run> _runs = [];
    private bool? _overrideReverse;
    private bool _activatedForPlay;
    private int _updates;
    private Clip? _shown;

    public Animatable() { }

    public Animatable(Clip clip) => AnimationClip = clip;

    /// <summary>What plays when nothing else is said; every play of another clip replaces it.</summary>
    public Clip? AnimationClip { get; set; }
    public float Delay { get; set; }

    /// <summary>How fast it plays by itself; <see cref="Speed"/> counts what others make of it too.</summary>
    public float OwnSpeed { get; set; } = 1;

    /// <summary>Setting it multiplies the own speed, as by a clock that runs slower.</summary>
    public float Speed { get => OverrideSpeed * OwnSpeed; set => OverrideSpeed = value; }

    public float OverrideSpeed { get; set; } = 1;

    /// <summary>With a loop the handle never fires.</summary>
    public WrapMode Repeat { get; set; }
    public bool PlayAtStart { get; set; }

    /// <summary>The node is switched on for a play, and off again when it ends.</summary>
    public bool EnableOnPlay { get; set; }

    /// <summary>The direction of plays that don't tell theirs.</summary>
    public bool OwnReverse { get; set; }

    /// <summary>Setting it counts for the next play only.</summary>
    public bool Reverse { get => _overrideReverse ?? OwnReverse; set => _overrideReverse = value; }

    private ClipPlayer Player => field ??= Node.Get<ClipPlayer>() ?? Node.Add<ClipPlayer>();

    public bool CanPlay() => EnableOnPlay || Node.IsSwitchedOn();

    public Callback Play() => Play(AnimationClip, Delay);

    public Callback Play(Clip? clip) => Play(clip, Delay);

    public Callback Play(Clip? clip, float delay)
    {
        if (CanPlay() && clip != null)
        {
            _activatedForPlay |= EnableOnPlay;
            Node.Active = true;
            if (Node.IsSwitchedOn() && Node.Stage is { } stage) return Begin(clip, delay, stage.Clock.Time);
        }
        _overrideReverse = null;
        return Callback.Instant;
    }

    public Callback PlayForward() => Play(AnimationClip, reverse: false);

    public Callback PlayForward(Clip? clip) => Play(clip, reverse: false);

    public Callback PlayReverse() => Play(AnimationClip, reverse: true);

    public Callback PlayReverse(Clip? clip) => Play(clip, reverse: true);

    public void SetFirstFrame() => SetFirstFrame(AnimationClip);

    public void SetFirstFrame(Clip? clip) => Pose(clip, atEnd: false);

    public void SetLastFrame() => SetLastFrame(AnimationClip);

    public void SetLastFrame(Clip? clip) => Pose(clip, atEnd: true);

    public void SetFrame(bool first) => Pose(AnimationClip, atEnd: !first);

    /// <summary>Takes the pose from which a play in this direction begins.</summary>
    public void PrepareFor(Clip? clip, bool reverse) => Pose(clip, atEnd: reverse);

    /// <summary>Takes the pose of the clip's current time again.</summary>
    public void Preview() => Preview(AnimationClip);

    public void Preview(Clip? clip)
    {
        if (clip != null && clip == _shown) Player.NormalizedTime = Player.NormalizedTime;
        else SetFirstFrame(clip);
    }

    public void Refresh()
    {
        if (_shown != null) Preview(_shown);
    }

    public void Clear() => SetFirstFrame();

    public void Clear(Clip? clip) => SetFirstFrame(clip);

    /// <summary>Ends the motion and goes back to the beginning. The handle still fires in its time.</summary>
    public void Stop() => Clear();

    /// <summary>Ends the motion where it is.</summary>
    public void Pause() => Player.Stop();

    public bool IsAtFirstFrame() => _shown != null && Player.NormalizedTime == 0;

    public bool IsAtLastFrame() => _shown != null && Player.NormalizedTime == 1;

    protected override void OnEnable()
    {
        Refresh();
        if (PlayAtStart) Play();
    }

    protected override void OnDisable()
    {
        if (_runs.Count == 0) return;
        SetFrame(first: Reverse);
        Run[] runs = [.. _runs];
        _runs.Clear();
        _overrideReverse = null;
        _activatedForPlay = false;
        foreach (var run in runs) run.Handle.Settle();
    }

    protected override void OnParentChanged() => this.GetComponentInParents<AnimatableAncestor>()?.OnAnimatableAttached(this);

    // After all updates, so that the last pose stands when the handle fires.
    protected override void LateUpdate()
    {
        _updates++;
        for (var i = 0; i < _runs.Count; i++)
        {
            var run = _runs[i];
            if (run.Born == _updates || !Advance(run, Stage.Clock.Time - run.Begin)) continue;
            // What follows may have ended any of them.
            if (_runs.Remove(run)) Finish(run);
            i = -1;
        }
    }

    private Callback Play(Clip? clip, bool reverse)
    {
        Reverse = reverse;
        return Play(clip, Delay);
    }

    private Callback Begin(Clip clip, float delay, double now)
    {
        AnimationClip = clip;
        var run = new Run(new(), now + delay) { Born = _updates };
        _runs.Add(run);
        if (delay <= 0) PlayAnimation(run);
        return run.Handle;
    }

    private void PlayAnimation(Run run)
    {
        run.Clip = _shown = AnimationClip;
        var speed = Math.Abs(Speed);
        Player.Play(WrappedClip.Of(run.Clip!, Repeat), Reverse ? -speed : speed);
        Node.Get<NoiseEffect>()?.Play();
        Tell(CallType.Start, run.Clip);
    }

    /// <summary>Answers whether the play is over.</summary>
    private bool Advance(Run run, double age)
    {
        if (age < 0) return false;
        if (run.Clip == null) PlayAnimation(run);
        var clip = run.Clip!;
        while (run.NextEvent < clip.Events.Count && clip.Events[run.NextEvent].Time <= age) run.Handle.CallEvent(run.NextEvent++);
        return age >= clip.Duration && !WrappedClip.IsEndless(clip, Repeat);
    }

    private void Finish(Run run)
    {
        // An earlier play must not switch off, or turn round, the one that has taken over.
        if (_runs.Count == 0)
        {
            _overrideReverse = null;
            if (_activatedForPlay)
            {
                _activatedForPlay = false;
                Node.Active = false;
            }
        }
        Tell(CallType.Finish, run.Clip);
        run.Handle.Call();
    }

    private void Pose(Clip? clip, bool atEnd)
    {
        if (clip == null) return;
        _shown = clip;
        Player.Pose(clip, atEnd);
    }

    private void Tell(CallType type, Clip? clip)
    {
        foreach (var call in Node.GetAll<Call>().ToArray())
            if (call.CallType == type) call.CallOut(clip);
    }
}
