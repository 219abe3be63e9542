namespace Stagix;

/// <summary>A single run of a clip on a node and its descendants: what it animates, and how far it has played.</summary>
internal sealed class ClipPlay
{
    private readonly record struct Move(Stagenode Target, ClipProperty Property, Curve Curve, float Before);

    private readonly Clip _clip;
    private readonly Move[] _moves;
    private readonly float _speed, _fade;
    private ClipPlay? _last;
    private float _age;

    // Seconds of the clip in the direction of play, including all earlier loops.
    private double _played;
    private int _turn, _nextEvent;

    /// <param name="last">The previous run, which fades out while this one fades in.</param>
    public ClipPlay(Stagenode node, Clip clip, float speed = 1, float fade = 0, ClipPlay? last = null)
    {
        _clip = clip;
        _speed = speed;
        _fade = fade;
        _last = fade > 0 && last is { IsOver: false } ? last : null;
        var moves = new List<Move>(clip.Tracks.Count);
        foreach (var track in clip.Tracks)
        {
            if (track.FindTarget(node) is { } target) moves.Add(new(target, track.Property, track.Curve, track.Property.Get(target)));
            else Log.Warning($"[ClipPlay] '{node.Name}' has no '{track.Path}' to move");
        }
        _moves = [.. moves];
    }

    public bool IsOver => _age >= _fade && _played >= _clip.Duration && !IsEndless;

    /// <summary>
    /// The share of the clip that has been played, in either direction. For a looping clip, the share of the current loop.
    /// </summary>
    public float Progress => _clip.Duration > 0 ? Way / _clip.Duration : 1;

    /// <summary>0 at the clip's beginning, 1 at its end. Setting it skips the events before the new position.</summary>
    public float NormalizedTime
    {
        get => _speed < 0 ? 1 - Progress : Progress;
        set
        {
            _played = (_speed < 0 ? 1 - value : value) * _clip.Duration;
            _turn = 0;
            _nextEvent = 0;
            while (TakeEvent(out _)) { }
        }
    }

    private bool IsEndless => _clip.Loops && _clip.Duration > 0;

    private float Way => _played <= _clip.Duration ? (float)_played : IsEndless ? (float)(_played % _clip.Duration) : _clip.Duration;

    public void Advance(float seconds)
    {
        _age += seconds;
        _played += seconds * Math.Abs(_speed);
        if (_age >= _fade) _last = null;
        else _last?.Advance(seconds);
    }

    public void Apply()
    {
        foreach (ref readonly var move in _moves.AsSpan())
            if (!move.Target.IsDestroyed)
                move.Property.Set(move.Target, GetValue(move));
    }

    /// <summary>Takes the next event that has been reached, or returns false if there is none.</summary>
    public bool TakeEvent(out int number)
    {
        var events = _clip.Events;
        var duration = _clip.Duration;
        number = 0;
        if (events.Count == 0) return false;
        if (_nextEvent == events.Count)
        {
            if (!IsEndless) return false;
            _turn++;
            _nextEvent = 0;
        }

        var (time, next) = events[_speed < 0 ? events.Count - 1 - _nextEvent : _nextEvent];
        if ((double)duration * _turn + (_speed < 0 ? duration - time : time) > _played) return false;
        _nextEvent++;
        number = next;
        return true;
    }

    private float GetValue(in Move move)
    {
        var value = move.Curve.Evaluate(_speed < 0 ? _clip.Duration - Way : Way);
        return _age >= _fade ? value : float.Lerp(_last?.FindValue(move) ?? move.Before, value, Curve.EaseInOut.Evaluate(_age / _fade));
    }

    private float? FindValue(in Move sought)
    {
        foreach (ref readonly var move in _moves.AsSpan())
            if (move.Target == sought.Target && move.Property == sought.Property)
                return GetValue(move);
        return null;
    }
}
