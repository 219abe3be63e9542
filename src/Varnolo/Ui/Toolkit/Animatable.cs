using Stagix;
using Varnolo.Core.Utilities;
using Varnolo.Sound;

namespace Varnolo.Ui.Toolkit;

/// <summary>
/// Plays clips on its node, forward or reversed. <see cref="Play()"/> returns a callback that is called after the clip's length, whatever the speed. If the
/// node is switched off before that, it takes the clip's final pose and the callback is never called.
/// </summary>
public class Animatable : GComponent
{
    /// <summary>Notified when an animatable is attached below it.</summary>
    public interface AnimatableAncestor { void OnAnimatableAttached(Animatable animatable); }

    /// <summary>One playback of a clip.</summary>
    /// <param name="Handle">The callback that the caller has received.</param>
    /// <param name="StartTime">The time at which the delay is over and the clip starts.</param>
    private sealed record Run(Callback Handle, double StartTime)
    {
        /// <summary>The clip that is playing. Null until it starts.</summary>
        public Clip? Clip { get; set; }

        /// <summary>The index of the next event to call.</summary>
        public int NextEvent { get; set; }
    }

    private readonly List<Run> _runs = [];

    /// <summary>The direction of the current or next playback, or null to use <see cref="OwnReverse"/>.</summary>
    private bool? _reverseOnce;

    private bool _switchesOffAfterPlay;

    /// <summary>The clip that defines the node's present pose. <see cref="AnimationClip"/> may already be the next one.</summary>
    private Clip? _shownClip;

    public Animatable() { }

    public Animatable(Clip clip) => AnimationClip = clip;

    /// <summary>The clip for methods that are called without one. Playing another clip replaces it.</summary>
    public Clip? AnimationClip { get; set; }

    /// <summary>How long playbacks wait before they start, in seconds.</summary>
    public float Delay { get; set; }

    /// <summary>The speed that this animation was designed with.</summary>
    public float OwnSpeed { get; set; } = 1;

    /// <summary>A factor for <see cref="OwnSpeed"/> that others set, such as a clock that runs slower for part of the screen.</summary>
    public float OverrideSpeed { get; set; } = 1;

    /// <summary>The speed at which clips play: <see cref="OwnSpeed"/> times <see cref="OverrideSpeed"/>. Setting it only sets the second factor.</summary>
    public float Speed { get => OwnSpeed * OverrideSpeed; set => OverrideSpeed = value; }

    /// <summary>What happens at the end of the clip. If the clip loops, the returned callback is never called.</summary>
    public WrapMode Repeat { get; set; }
    public bool PlayAtStart { get; set; }

    /// <summary>Whether to switch the node on while a clip plays, and off afterwards.</summary>
    public bool EnableOnPlay { get; set; }

    /// <summary>Whether clips play in reverse by default.</summary>
    public bool OwnReverse { get; set; }

    /// <summary>Whether the next clip plays in reverse. When it has ended, <see cref="OwnReverse"/> applies again.</summary>
    public bool Reverse { get => _reverseOnce ?? OwnReverse; set => _reverseOnce = value; }

    private ClipPlayer Player => field ??= Node.Get<ClipPlayer>() ?? Node.Add<ClipPlayer>();

    public bool CanPlay() => EnableOnPlay || Node.IsSwitchedOn();

    public Callback Play() => Play(AnimationClip, Delay);

    public Callback Play(Clip? clip) => Play(clip, Delay);

    public Callback Play(Clip? clip, float delay)
    {
        if (clip == null || !CanPlay()) return SkipPlayback();
        if (EnableOnPlay)
        {
            _switchesOffAfterPlay = true;
            Node.Active = true;
        }
        // A node above this one may still be switched off.
        if (!Node.IsSwitchedOn() || Node.Stage == null) return SkipPlayback();
        return Begin(clip, delay);
    }

    public Callback PlayForward() => Play(AnimationClip, reverse: false);

    public Callback PlayForward(Clip? clip) => Play(clip, reverse: false);

    public Callback PlayReverse() => Play(AnimationClip, reverse: true);

    public Callback PlayReverse(Clip? clip) => Play(clip, reverse: true);

    // The following methods set the node's pose without playing a clip.

    public void SetFirstFrame() => Pose(AnimationClip, atEnd: false);

    public void SetFirstFrame(Clip? clip) => Pose(clip, atEnd: false);

    public void SetLastFrame() => Pose(AnimationClip, atEnd: true);

    public void SetLastFrame(Clip? clip) => Pose(clip, atEnd: true);

    public void SetFrame(bool first) => Pose(AnimationClip, atEnd: !first);

    /// <summary>Sets the pose from which the clip starts when it is played in the given direction.</summary>
    public void PrepareFor(Clip? clip, bool reverse) => Pose(clip, atEnd: reverse);

    // Clear and Stop do the same as SetFirstFrame. Callers that wait for a playback are still notified at the usual time.
    public void Clear() => SetFirstFrame();
    public void Clear(Clip? clip) => SetFirstFrame(clip);
    public void Stop() => SetFirstFrame();

    public void Preview() => Preview(AnimationClip);

    /// <summary>Applies the clip's current frame again, or its first frame if another clip has been shown since.</summary>
    public void Preview(Clip? clip)
    {
        if (clip != null && clip == _shownClip) ApplyCurrentFrame();
        else SetFirstFrame(clip);
    }

    /// <summary>Applies the current frame again, in case other code has changed the node meanwhile.</summary>
    public void Refresh()
    {
        if (_shownClip != null) ApplyCurrentFrame();
    }

    /// <summary>Stays at the current frame. Callers that wait for the playback are still notified at the usual time.</summary>
    public void Pause() => Player.Stop();

    public bool IsAtFirstFrame() => _shownClip != null && Player.NormalizedTime == 0;

    public bool IsAtLastFrame() => _shownClip != null && Player.NormalizedTime == 1;

    protected override void OnEnable()
    {
        Refresh();
        if (PlayAtStart) Play();
    }

    protected override void OnDisable()
    {
        if (_runs.Count == 0) return;
        // A reversed clip ends with its first frame.
        SetFrame(first: Reverse);
        Run[] runs = [.. _runs];
        _runs.Clear();
        _reverseOnce = null;
        _switchesOffAfterPlay = false;
        foreach (var run in runs) run.Handle.Settle();
    }

    protected override void OnParentChanged() => this.GetComponentInParents<AnimatableAncestor>()?.OnAnimatableAttached(this);

    // Runs after all updates, so that the final pose is set when the callback is called.
    protected override void LateUpdate()
    {
        if (_runs.Count == 0) return;
        // Events and callbacks can end runs and begin others. New ones wait for the next update, or an empty clip could restart forever.
        foreach (var run in _runs.ToArray())
        {
            if (!_runs.Contains(run)) continue;
            var hasEnded = Advance(run);
            if (hasEnded && _runs.Remove(run)) Finish(run);
        }
    }

    private Callback Play(Clip? clip, bool reverse)
    {
        Reverse = reverse;
        return Play(clip, Delay);
    }

    /// <summary>Returns the callback for a clip that can't be played, and forgets the direction that was set for it.</summary>
    private Callback SkipPlayback()
    {
        _reverseOnce = null;
        return Callback.Instant;
    }

    private Callback Begin(Clip clip, float delay)
    {
        AnimationClip = clip;
        var run = new Run(new Callback(), StartTime: Stage.Clock.Time + delay);
        _runs.Add(run);
        if (delay <= 0) StartClip(run);
        return run.Handle;
    }

    private Clip StartClip(Run run)
    {
        // If another clip was requested during the delay, it replaces the one of this run.
        var clip = AnimationClip!;
        run.Clip = clip;
        _shownClip = clip;
        var speed = Math.Abs(Speed);
        Player.Play(WrappedClip.Of(clip, Repeat), Reverse ? -speed : speed);
        Node.Get<NoiseEffect>()?.Play();
        RunActions(CallType.Start, clip);
        return clip;
    }

    /// <summary>Starts a run when its delay is over, and calls the events that it has reached. Returns whether it has ended.</summary>
    private bool Advance(Run run)
    {
        var age = Stage.Clock.Time - run.StartTime;
        if (age < 0) return false;
        var clip = run.Clip ?? StartClip(run);
        CallEvents(run, clip, age);
        return age >= clip.Duration && !WrappedClip.IsEndless(clip, Repeat);
    }

    /// <summary>Calls the events that the run has reached since the last update.</summary>
    private static void CallEvents(Run run, Clip clip, double age)
    {
        var events = clip.Events;
        while (run.NextEvent < events.Count && events[run.NextEvent].Time <= age)
        {
            var reachedEvent = run.NextEvent;
            run.NextEvent++;
            run.Handle.CallEvent(reachedEvent);
        }
    }

    private void Finish(Run run)
    {
        // If another run has begun meanwhile, the node must stay on, and the direction is now that of the new run.
        var wasLastRun = _runs.Count == 0;
        if (wasLastRun) EndPlayback();
        RunActions(CallType.Finish, run.Clip);
        // Notify the caller that started the clip.
        run.Handle.Call();
    }

    /// <summary>Forgets the direction that was set for the playback, and switches the node off if <see cref="EnableOnPlay"/> was set.</summary>
    private void EndPlayback()
    {
        _reverseOnce = null;
        if (!_switchesOffAfterPlay) return;
        _switchesOffAfterPlay = false;
        Node.Active = false;
    }

    private void Pose(Clip? clip, bool atEnd)
    {
        if (clip == null) return;
        _shownClip = clip;
        Player.Pose(clip, atEnd);
    }

    private void ApplyCurrentFrame()
    {
        // Setting the time applies the frame, even if the time stays the same.
        var currentTime = Player.NormalizedTime;
        Player.NormalizedTime = currentTime;
    }

    /// <summary>Runs the actions that are attached to the node with <see cref="Call"/> components.</summary>
    private void RunActions(CallType type, Clip? clip)
    {
        foreach (var call in Node.GetAll<Call>().ToArray())
            if (call.CallType == type) call.CallOut(clip);
    }
}
