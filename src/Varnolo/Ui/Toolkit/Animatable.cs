using Stagix;
using Varnolo.Core.Utilities;
using Varnolo.Sound;

namespace Varnolo.Ui.Toolkit;

/// <summary>
/// Plays clips on its node, forward or reversed. <see cref="Play()"/> returns a callback that is called after the clip's length, whatever the speed. If the
/// node is switched off before that, it takes the clip's final pose and the callback is never called.
/// </summary>
/// <remarks>The node shows only the latest clip. But everyone who has started one is notified when their own is over.</remarks>
public class Animatable : GComponent
{
    /// <summary>Notified when an animatable is attached below it.</summary>
    public interface AnimatableAncestor { void OnAnimatableAttached(Animatable animatable); }

    /// <summary>A caller that has started a clip and waits for its events and its end.</summary>
    /// <param name="startTime">The time at which the delay is over and the clip starts.</param>
    private sealed class Waiter(double startTime)
    {
        private int _nextEvent;

        public double StartTime => startTime;
        public Callback Callback { get; } = new();

        /// <summary>The clip, or null during the delay.</summary>
        public Clip? Clip { get; set; }

        public void CallEventsUntil(double time)
        {
            var events = Clip!.Events;
            while (_nextEvent < events.Count && events[_nextEvent].Time <= time)
            {
                var reachedEvent = _nextEvent;
                _nextEvent++;
                Callback.CallEvent(reachedEvent);
            }
        }
    }

    private readonly List<Waiter> _waiters = [];

    /// <summary>The direction that was set for the current or next clip only, or null to use <see cref="OwnReverse"/>.</summary>
    private bool? _reverseOnce;

    private bool _switchesOffAfterPlay;

    public Animatable() { }

    public Animatable(Clip clip) => AnimationClip = clip;

    /// <summary>The clip for methods that are called without one. Playing another clip replaces it.</summary>
    public Clip? AnimationClip { get; set; }

    /// <summary>How long to wait before a clip starts, in seconds.</summary>
    public float Delay { get; set; }

    /// <summary>The speed that this animation was designed with.</summary>
    public float OwnSpeed { get; set; } = 1;

    /// <summary>A factor for <see cref="OwnSpeed"/> that others set, such as a clock that runs slower for part of the screen.</summary>
    public float OverrideSpeed { get; set; } = 1;

    /// <summary>What happens at the end of the clip. If the clip loops, the returned callback is never called.</summary>
    public WrapMode Repeat { get; set; }
    public bool PlayAtStart { get; set; }

    /// <summary>Whether to switch the node on while a clip plays, and off afterwards.</summary>
    public bool EnableOnPlay { get; set; }

    /// <summary>Whether clips play in reverse by default.</summary>
    public bool OwnReverse { get; set; }

    /// <summary>Whether the next clip plays in reverse. When it has ended, <see cref="OwnReverse"/> applies again.</summary>
    public bool Reverse { get => _reverseOnce ?? OwnReverse; set => _reverseOnce = value; }

    /// <summary>The clip that the node shows. <see cref="AnimationClip"/> may already be the next one.</summary>
    internal Clip? ShownClip { get; private set; }

    internal ClipPlayer Player => field ??= Node.Get<ClipPlayer>() ?? Node.Add<ClipPlayer>();

    public bool CanPlay() => EnableOnPlay || Node.IsSwitchedOn();

    public Callback Play() => Play(AnimationClip, Delay);

    public Callback Play(Clip? clip) => Play(clip, Delay);

    public Callback Play(Clip? clip, float delay)
    {
        if (clip == null || !CanPlay()) return SkipClip();
        if (EnableOnPlay)
        {
            _switchesOffAfterPlay = true;
            Node.Active = true;
        }
        // A node above this one may still be switched off.
        if (!Node.IsSwitchedOn() || Node.Stage == null) return SkipClip();

        AnimationClip = clip;
        var waiter = new Waiter(startTime: Stage.Clock.Time + delay);
        _waiters.Add(waiter);
        if (delay <= 0) StartClip(waiter);
        return waiter.Callback;
    }

    public Callback PlayForward() => PlayForward(AnimationClip);

    public Callback PlayForward(Clip? clip)
    {
        Reverse = false;
        return Play(clip);
    }

    public Callback PlayReverse() => PlayReverse(AnimationClip);

    public Callback PlayReverse(Clip? clip)
    {
        Reverse = true;
        return Play(clip);
    }

    // The following methods set the node's pose without playing a clip. Callers that wait for a clip are still notified at the usual time.

    public void SetFirstFrame() => SetFirstFrame(AnimationClip);

    public void SetFirstFrame(Clip? clip) => Pose(clip, atEnd: false);

    public void SetLastFrame() => SetLastFrame(AnimationClip);

    public void SetLastFrame(Clip? clip) => Pose(clip, atEnd: true);

    /// <summary>Sets the pose from which the clip starts when it is played in the given direction.</summary>
    public void PrepareFor(Clip? clip, bool reverse) => Pose(clip, atEnd: reverse);

    /// <summary>Applies the current frame again, in case other code has changed the node meanwhile.</summary>
    public void Refresh()
    {
        if (ShownClip == null) return;
        // Setting the time applies the frame, even if the time stays the same.
        var currentTime = Player.NormalizedTime;
        Player.NormalizedTime = currentTime;
    }

    protected override void OnEnable()
    {
        Refresh();
        if (PlayAtStart) Play();
    }

    protected override void OnDisable()
    {
        if (_waiters.Count > 0) CutShort();
    }

    protected override void OnParentChanged() => this.GetComponentInParents<AnimatableAncestor>()?.OnAnimatableAttached(this);

    // Runs after all updates, so that the final pose is set when the callback is called.
    protected override void LateUpdate()
    {
        if (_waiters.Count == 0) return;
        // Events and callbacks can remove waiters and add others. New ones wait for the next update, or an empty clip could restart forever.
        foreach (var waiter in _waiters.ToArray())
        {
            if (_waiters.Contains(waiter)) Advance(waiter);
        }
    }

    /// <summary>Returns the callback for a clip that can't be played, and forgets the direction that was set for it.</summary>
    private Callback SkipClip()
    {
        _reverseOnce = null;
        return Callback.Instant;
    }

    private void Advance(Waiter waiter)
    {
        var time = Stage.Clock.Time - waiter.StartTime;
        if (time < 0) return;
        if (waiter.Clip == null) StartClip(waiter);
        waiter.CallEventsUntil(time);
        var isOver = time >= waiter.Clip!.Duration && !WrappedClip.IsEndless(waiter.Clip, Repeat);
        if (isOver && _waiters.Remove(waiter)) Finish(waiter);
    }

    private void StartClip(Waiter waiter)
    {
        // If another clip was requested during the delay, it replaces the original one.
        var clip = AnimationClip!;
        waiter.Clip = clip;
        ShownClip = clip;
        var speed = Math.Abs(OwnSpeed * OverrideSpeed);
        Player.Play(WrappedClip.Of(clip, Repeat), Reverse ? -speed : speed);
        Node.Get<NoiseEffect>()?.Play();
        RunActions(CallType.Start, clip);
    }

    private void Finish(Waiter waiter)
    {
        // If another clip was started meanwhile, the node must stay on, and the direction is that of the new clip.
        if (_waiters.Count == 0) EndPlayback();
        RunActions(CallType.Finish, waiter.Clip);
        waiter.Callback.Call();
    }

    private void EndPlayback()
    {
        _reverseOnce = null;
        if (!_switchesOffAfterPlay) return;
        _switchesOffAfterPlay = false;
        Node.Active = false;
    }

    /// <summary>Ends all clips at once, in the final pose of the latest one. Their callbacks are settled, but never called.</summary>
    private void CutShort()
    {
        // A reversed clip ends with its first frame.
        Pose(AnimationClip, atEnd: !Reverse);
        // Forget the clips first, because those who have waited for them may start others.
        Waiter[] waiters = [.. _waiters];
        _waiters.Clear();
        _reverseOnce = null;
        _switchesOffAfterPlay = false;
        foreach (var waiter in waiters) waiter.Callback.Settle();
    }

    private void Pose(Clip? clip, bool atEnd)
    {
        if (clip == null) return;
        ShownClip = clip;
        Player.Pose(clip, atEnd);
    }

    /// <summary>Runs the actions that are attached to the node with <see cref="Call"/> components.</summary>
    private void RunActions(CallType type, Clip? clip)
    {
        foreach (var call in Node.GetAll<Call>().ToArray())
            if (call.CallType == type) call.CallOut(clip);
    }
}
