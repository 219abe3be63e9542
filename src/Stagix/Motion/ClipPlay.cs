namespace Stagix;

/// <summary>A single run of a clip on a node and its descendants: what it animates, and how far it has played.</summary>
internal sealed class ClipPlay
{
    private readonly record struct Animation(Stagenode Target, ClipProperty Property, Curve Curve, float StartValue);

    private readonly Clip _clip;
    private readonly Animation[] _animations;
    private readonly float _speed, _fadeSeconds;

    /// <summary>The previous run, while it fades out.</summary>
    private ClipPlay? _fadingOut;

    /// <summary>The seconds since the run began. Unlike <see cref="_playedSeconds"/>, doesn't depend on the speed.</summary>
    private float _secondsSinceStart;

    /// <summary>How many seconds of the clip have been played, forward or backward, including all earlier loops.</summary>
    private double _playedSeconds;

    // The next event to be raised: the loop in which it is due, and how many events of that loop come before it.
    private int _loop, _nextEvent;

    /// <param name="fade">How long the change from the previous run or pose to this run takes, in seconds.</param>
    /// <param name="previous">The previous run, which fades out while this one fades in.</param>
    public ClipPlay(Stagenode node, Clip clip, float speed = 1, float fade = 0, ClipPlay? previous = null)
    {
        _clip = clip;
        _speed = speed;
        _fadeSeconds = fade;
        if (fade > 0 && previous is { IsOver: false }) _fadingOut = previous;
        var animations = new List<Animation>(clip.Tracks.Count);
        foreach (var track in clip.Tracks)
        {
            var target = track.FindTarget(node);
            if (target == null) Log.Warning($"[ClipPlay] '{node.Name}' has no '{track.Path}' to animate");
            else animations.Add(new Animation(target, track.Property, track.Curve, StartValue: track.Property.Get(target)));
        }
        _animations = [.. animations];
    }

    /// <summary>Whether the node is still on its way from its earlier pose to this clip.</summary>
    public bool IsFading => _secondsSinceStart < _fadeSeconds;

    public bool IsOver => !IsFading && _playedSeconds >= _clip.Duration && !IsEndless;

    /// <summary>The fraction of the clip that has been played, forward or backward. For a looping clip, the fraction of the current loop.</summary>
    public float Progress => _clip.Duration > 0 ? PlayedInLoop / _clip.Duration : 1;

    /// <summary>The position in the clip, from 0 at its beginning to 1 at its end.</summary>
    public float NormalizedTime => IsBackward ? 1 - Progress : Progress;

    private bool IsEndless => _clip.Loops && _clip.Duration > 0;

    private bool IsBackward => _speed < 0;

    /// <summary>How many seconds of the clip have been played in the current loop.</summary>
    private float PlayedInLoop
    {
        get
        {
            if (_playedSeconds <= _clip.Duration) return (float)_playedSeconds;
            return IsEndless ? (float)(_playedSeconds % _clip.Duration) : _clip.Duration;
        }
    }

    /// <summary>Continues from a position in the clip, and skips the events before it.</summary>
    public void GoTo(float normalizedTime)
    {
        _playedSeconds = (IsBackward ? 1 - normalizedTime : normalizedTime) * _clip.Duration;
        _loop = 0;
        _nextEvent = 0;
        var hasSkippedEvent = true;
        while (hasSkippedEvent) hasSkippedEvent = TakeEvent(out _);
    }

    public void Advance(float seconds)
    {
        _secondsSinceStart += seconds;
        _playedSeconds += seconds * Math.Abs(_speed);
        if (IsFading) _fadingOut?.Advance(seconds);
        else _fadingOut = null;
    }

    public void Apply()
    {
        foreach (ref readonly var animation in _animations.AsSpan())
            if (!animation.Target.IsDestroyed) animation.Property.Set(animation.Target, GetValue(animation));
    }

    /// <summary>Takes the next event that has been reached, or returns false if there is none.</summary>
    public bool TakeEvent(out int number)
    {
        var events = _clip.Events;
        number = 0;
        if (events.Count == 0) return false;
        if (_nextEvent == events.Count)
        {
            if (!IsEndless) return false;
            _loop++;
            _nextEvent = 0;
        }

        // Backward, the last event comes first.
        var (time, next) = IsBackward ? events[events.Count - 1 - _nextEvent] : events[_nextEvent];
        var dueInLoop = IsBackward ? _clip.Duration - time : time;
        if ((double)_clip.Duration * _loop + dueInLoop > _playedSeconds) return false;
        _nextEvent++;
        number = next;
        return true;
    }

    private float GetValue(in Animation animation)
    {
        var value = animation.Curve.Evaluate(IsBackward ? _clip.Duration - PlayedInLoop : PlayedInLoop);
        if (!IsFading) return value;
        var previousValue = _fadingOut?.FindValue(animation) ?? animation.StartValue;
        return float.Lerp(previousValue, value, Curve.EaseInOut.Evaluate(_secondsSinceStart / _fadeSeconds));
    }

    /// <summary>Returns the value to which this run animates the same property, or null if it doesn't.</summary>
    private float? FindValue(in Animation sought)
    {
        foreach (ref readonly var animation in _animations.AsSpan())
            if (animation.Target == sought.Target && animation.Property == sought.Property) return GetValue(animation);
        return null;
    }
}
