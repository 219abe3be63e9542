namespace Stagix;

/// <summary>A single run of a clip on a node and its descendants: what it animates, and how far it has played.</summary>
internal sealed class ClipPlay
{
    private readonly record struct Animation(Stagenode Target, ClipProperty Property, Curve Curve, float StartValue);

    private readonly Clip _clip;
    private readonly Animation[] _animations;
    private readonly float _speed, _fade;
    private ClipPlay? _last;

    /// <summary>The seconds since the run began. Unlike <see cref="_played"/>, doesn't depend on the speed.</summary>
    private float _age;

    /// <summary>How many seconds of the clip have been played, forward or backward, including all earlier loops.</summary>
    private double _played;

    // The next event to be raised: the loop in which it is due, and how many events of that loop come before it.
    private int _loop, _nextEvent;

    /// <param name="last">The previous run, which fades out while this one fades in.</param>
    public ClipPlay(Stagenode node, Clip clip, float speed = 1, float fade = 0, ClipPlay? last = null)
    {
        _clip = clip;
        _speed = speed;
        _fade = fade;
        _last = fade > 0 && last is { IsOver: false } ? last : null;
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
    public bool IsFading => _age < _fade;

    public bool IsOver => !IsFading && _played >= _clip.Duration && !IsEndless;

    /// <summary>The fraction of the clip that has been played, forward or backward. For a looping clip, the fraction of the current loop.</summary>
    public float Progress => _clip.Duration > 0 ? PlayedInLoop / _clip.Duration : 1;

    /// <summary>The position in the clip, from 0 at its beginning to 1 at its end. Setting it skips the events before the new position.</summary>
    public float NormalizedTime
    {
        get => IsBackward ? 1 - Progress : Progress;
        set
        {
            _played = (IsBackward ? 1 - value : value) * _clip.Duration;
            _loop = 0;
            _nextEvent = 0;
            while (TakeEvent(out _)) { }
        }
    }

    private bool IsEndless => _clip.Loops && _clip.Duration > 0;

    private bool IsBackward => _speed < 0;

    /// <summary>How many seconds of the clip have been played in the current loop.</summary>
    private float PlayedInLoop
    {
        get
        {
            if (_played <= _clip.Duration) return (float)_played;
            return IsEndless ? (float)(_played % _clip.Duration) : _clip.Duration;
        }
    }

    public void Advance(float seconds)
    {
        _age += seconds;
        _played += seconds * Math.Abs(_speed);
        if (_age >= _fade) _last = null;
        else _last?.Advance(seconds);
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
        if ((double)_clip.Duration * _loop + dueInLoop > _played) return false;
        _nextEvent++;
        number = next;
        return true;
    }

    private float GetValue(in Animation animation)
    {
        var value = animation.Curve.Evaluate(IsBackward ? _clip.Duration - PlayedInLoop : PlayedInLoop);
        if (_age >= _fade) return value;
        var lastValue = _last?.FindValue(animation) ?? animation.StartValue;
        return float.Lerp(lastValue, value, Curve.EaseInOut.Evaluate(_age / _fade));
    }

    /// <summary>Returns the value to which this run animates the same property, or null if it doesn't.</summary>
    private float? FindValue(in Animation sought)
    {
        foreach (ref readonly var animation in _animations.AsSpan())
            if (animation.Target == sought.Target && animation.Property == sought.Property) return GetValue(animation);
        return null;
    }
}
