namespace Stagix;

/// <summary>
/// Plays clips on its node: forward, backward, one after the other, or fading from one into the next. Every play
/// reports its end exactly once, with whether it came to its end, also when another one takes over or the node goes.
/// </summary>
public sealed class ClipPlayer : Stagelet
{
    private readonly Queue<(Clip Clip, float Speed, Action<bool>? Ended)> _waiting = new();
    private ClipPlay? _play;
    private Action<bool>? _ended;

    public ClipPlayer() { }

    public ClipPlayer(Clip clip) => Clip = clip;

    /// <summary>What plays when nothing else is said.</summary>
    public Clip? Clip { get; set; }

    public bool PlaysOnEnable { get; set; }

    /// <summary>Goes on while the game's time stands still.</summary>
    public bool IsUnscaled { get; set; }

    /// <summary>How fast its time passes, whatever it plays.</summary>
    public float Speed { get; set; } = 1;

    public Action<int>? EventReached { get; set; }

    public bool IsPlaying { get; private set; }

    /// <summary>0 at the beginning of the clip that plays or was shown last, 1 at its end. Setting it takes that pose at once.</summary>
    public float NormalizedTime
    {
        get => _play?.NormalizedTime ?? 0;
        set
        {
            if (_play == null) Pose();
            _play!.NormalizedTime = value;
            _play.Apply();
        }
    }

    /// <summary>Plays in place of everything before. On a node that is switched off the play ends at once, and nothing moves.</summary>
    /// <param name="speed">Negative to play backward.</param>
    /// <param name="fade">Seconds in which the last clip gives way.</param>
    public void Play(Clip? clip = null, float speed = 1, float fade = 0, Action<bool>? ended = null)
    {
        if (CanPlay) TakeOver(new(Node, Choose(clip), speed, fade, IsPlaying ? _play : null), ended);
        else if (ended != null) Refuse(ended);
    }

    /// <summary>Plays the clip once those before it have ended.</summary>
    public void Enqueue(Clip clip, float speed = 1, Action<bool>? ended = null)
    {
        if (IsPlaying || _waiting.Count > 0) _waiting.Enqueue((clip, speed, ended));
        else Play(clip, speed, ended: ended);
    }

    /// <summary>Leaves everything where it is now.</summary>
    public void Stop() => TakeOver(null, null);

    /// <summary>Takes the clip's first or last pose at once.</summary>
    public void Pose(Clip? clip = null, bool atEnd = false)
    {
        Stop();
        _play = new(Node, Choose(clip), atEnd ? -1 : 1);
        _play.Apply();
    }

    protected override void OnEnable()
    {
        if (PlaysOnEnable) Play();
    }

    protected override void OnDisable() => Stop();

    // Who heard of the end while the node was going may have begun another play.
    protected override void OnDestroy() => Stop();

    protected override void Update()
    {
        if (!IsPlaying) return;
        var play = _play!;
        var ended = _ended;
        play.Advance(Stage.Clock.GetDelta(IsUnscaled) * Speed);
        var isOver = play.IsOver;

        // The last pose may switch this very node off; the clip has played to its end all the same.
        if (isOver)
        {
            IsPlaying = false;
            _ended = null;
        }
        play.Apply();
        while (_play == play && play.TakeEvent(out var number)) Tell(EventReached, number);
        if (!isOver) return;

        if (!IsPlaying && _waiting.TryDequeue(out var next)) Begin(new(Node, next.Clip, next.Speed), next.Ended);
        Tell(ended, true);
    }

    // A parent that is just waking may play what lies below it.
    private bool CanPlay => Enabled && !IsDestroyed && Node.IsSwitchedOn();

    // Later, because whoever answers an end with the next play would never come back from here.
    private void Refuse(Action<bool> ended)
    {
        if (Node.Stage is { } stage) stage.MainThread.Post(() => Tell(ended, false));
        else Tell(ended, false);
    }

    private Clip Choose(Clip? clip) => clip ?? Clip ?? throw new InvalidOperationException($"[ClipPlayer] '{Node.Name}' has no clip to play");

    private void TakeOver(ClipPlay? next, Action<bool>? ended)
    {
        var last = _ended;
        var waiting = _waiting.Count == 0 ? [] : _waiting.ToArray();
        _waiting.Clear();
        IsPlaying = false;
        _ended = null;
        if (next != null) Begin(next, ended);
        Tell(last, false);
        foreach (var play in waiting) Tell(play.Ended, false);
    }

    private void Begin(ClipPlay play, Action<bool>? ended)
    {
        _play = play;
        _ended = ended;
        IsPlaying = true;
        play.Apply();
    }

    // Whoever fails on hearing it must not keep it from the others.
    private void Tell<T>(Action<T>? listener, T what)
    {
        try
        {
            listener?.Invoke(what);
        }
        catch (Exception exception)
        {
            Log.Exception(exception, $"[ClipPlayer] What follows a clip of '{Node.Name}' failed");
        }
    }
}
