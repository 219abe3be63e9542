namespace Stagix;

/// <summary>
/// Plays clips on its node: forward, backward, one after the other, or fading from one into the next. Every play
/// reports its end exactly once, with whether it came to its end, also when another one takes over or the node goes.
/// </summary>
public sealed class ClipPlayer : Stagelet
{
    private sealed class Playing(Clip clip, Stagenode?[] targets, float speed, float fade, Action<bool>? ended)
    {
        public Clip Clip { get; } = clip;
        public Stagenode?[] Targets { get; } = targets;
        public float Speed { get; } = speed;
        public float Fade { get; } = fade;
        public float Time { get; set; } = speed < 0 ? clip.Duration : 0;
        public float Age { get; set; }

        public void End(bool isWhole) => ended?.Invoke(isWhole);
    }

    private readonly Queue<(Clip Clip, float Speed, Action<bool>? Ended)> _queue = new();
    private Playing? _current, _fading;

    public ClipPlayer() { }

    public ClipPlayer(Clip clip) => Clip = clip;

    /// <summary>What plays when nothing else is said.</summary>
    public Clip? Clip { get; set; }

    public bool PlaysOnEnable { get; set; }

    /// <summary>Goes on while the game's time stands still.</summary>
    public bool IsUnscaled { get; set; }

    public Action<int>? EventReached { get; set; }

    public bool IsPlaying => _current != null;

    /// <summary>0 at the beginning of the clip, 1 at its end.</summary>
    public float NormalizedTime => _current is { Clip.Duration: > 0 } playing ? playing.Time / playing.Clip.Duration : 1;

    /// <param name="speed">Negative to play backward.</param>
    /// <param name="fade">Seconds in which the last clip gives way.</param>
    public void Play(Clip? clip = null, float speed = 1, float fade = 0, Action<bool>? ended = null)
    {
        clip ??= Clip ?? throw new InvalidOperationException($"[ClipPlayer] '{Node.Name}' has no clip to play");
        var last = _current;
        _current = new(clip, FindTargets(clip), speed, fade, ended);
        _fading = fade > 0 ? last : null;
        last?.End(isWhole: false);
        if (fade <= 0) Apply(_current, 1);
    }

    /// <summary>Plays the clip once those before it have ended.</summary>
    public void Enqueue(Clip clip, float speed = 1, Action<bool>? ended = null)
    {
        if (_current == null) Play(clip, speed, ended: ended);
        else _queue.Enqueue((clip, speed, ended));
    }

    /// <summary>Leaves everything where it is now.</summary>
    public void Stop()
    {
        var (last, waiting) = (_current, _queue.ToArray());
        (_current, _fading) = (null, null);
        _queue.Clear();
        last?.End(isWhole: false);
        foreach (var (_, _, ended) in waiting) ended?.Invoke(false);
    }

    /// <summary>Takes the clip's first or last pose at once.</summary>
    public void Pose(Clip? clip = null, bool atEnd = false)
    {
        Stop();
        clip ??= Clip;
        if (clip != null) Apply(new(clip, FindTargets(clip), atEnd ? -1 : 1, 0, null), 1);
    }

    protected override void OnEnable()
    {
        if (PlaysOnEnable) Play();
    }

    protected override void OnDisable() => Stop();

    protected override void Update()
    {
        if (_current is not { } playing) return;
        var seconds = IsUnscaled ? Stage.Clock.UnscaledDelta : Stage.Clock.Delta;
        if (_fading != null)
        {
            Advance(_fading, seconds);
            Apply(_fading, 1);
        }

        var before = playing.Time;
        var isOver = Advance(playing, seconds);
        Apply(playing, playing.Fade > 0 ? Math.Min(1, playing.Age / playing.Fade) : 1);
        if (playing.Age >= playing.Fade) _fading = null;
        RaiseEvents(playing, before);
        if (!isOver || _current != playing) return;

        _current = null;
        if (_queue.TryDequeue(out var next)) Play(next.Clip, next.Speed, ended: next.Ended);
        playing.End(isWhole: true);
    }

    private static bool Advance(Playing playing, float seconds)
    {
        playing.Age += seconds;
        playing.Time += seconds * playing.Speed;
        var duration = playing.Clip.Duration;
        if (playing.Time >= 0 && playing.Time < duration) return false;
        if (playing.Clip.Loops && duration > 0)
        {
            playing.Time -= MathF.Floor(playing.Time / duration) * duration;
            return false;
        }
        playing.Time = Math.Clamp(playing.Time, 0, duration);
        return playing.Speed != 0;
    }

    private static void Apply(Playing playing, float weight)
    {
        var tracks = playing.Clip.Tracks;
        for (var i = 0; i < tracks.Count; i++)
        {
            if (playing.Targets[i] is not { IsDestroyed: false } target) continue;
            var value = tracks[i].Curve.Evaluate(playing.Time);
            if (weight < 1) value = float.Lerp(tracks[i].Property.Get(target), value, weight);
            tracks[i].Property.Set(target, value);
        }
    }

    private void RaiseEvents(Playing playing, float before)
    {
        if (playing.Clip.Events.Count == 0 || EventReached == null) return;
        foreach (var (time, number) in playing.Clip.Events)
        {
            var isPassed = playing.Speed >= 0
                ? playing.Time >= before ? time > before && time <= playing.Time || time == 0 && before == 0 : time > before || time <= playing.Time
                : playing.Time <= before ? time < before && time >= playing.Time : time < before || time >= playing.Time;
            if (isPassed) EventReached(number);
        }
    }

    private Stagenode?[] FindTargets(Clip clip)
    {
        var targets = new Stagenode?[clip.Tracks.Count];
        for (var i = 0; i < targets.Length; i++)
        {
            var path = clip.Tracks[i].Path;
            targets[i] = path.Length == 0 ? Node : Node.Find(path);
            if (targets[i] == null) Log.Warning($"[ClipPlayer] '{Node.Name}' has no '{path}' to move");
        }
        return targets;
    }
}
