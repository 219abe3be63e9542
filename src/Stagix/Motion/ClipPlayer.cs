namespace Stagix;

/// <summary>
/// Plays clips on its node: forward, backward, one after another, or with a fade from one to the next. The callback passed with a clip runs exactly once. It
/// gets true if the clip ended by itself, and false if the clip was interrupted or couldn't be played.
/// </summary>
public sealed class ClipPlayer : Stagelet
{
    private readonly Queue<(Clip Clip, float Speed, Action<bool>? Ended)> _waiting = new();

    /// <summary>The current or last run of a clip.</summary>
    private ClipPlay? _play;

    /// <summary>The callback of the current clip.</summary>
    private Action<bool>? _ended;

    public ClipPlayer() { }

    public ClipPlayer(Clip clip) => Clip = clip;

    /// <summary>The default clip, used if a method is called without one.</summary>
    public Clip? Clip { get; set; }

    public bool PlaysOnEnable { get; set; }

    /// <summary>Whether clips continue while the game's time is stopped.</summary>
    public bool IsUnscaled { get; set; }

    /// <summary>Multiplies the speed of every clip.</summary>
    public float Speed { get; set; } = 1;

    public Action<int>? EventReached { get; set; }

    public bool IsPlaying { get; private set; }

    /// <summary>Whether the current clip is still fading in.</summary>
    public bool IsFading => IsPlaying && _play!.IsFading;

    /// <summary>The position in the current or last clip, from 0 at its beginning to 1 at its end. Setting it applies that pose immediately.</summary>
    public float NormalizedTime
    {
        get => _play?.NormalizedTime ?? 0;
        set
        {
            if (_play == null) Pose();
            _play!.GoTo(value);
            _play.Apply();
        }
    }

    /// <summary>
    /// Plays a clip and cancels everything that is playing or queued. On a disabled node, the clip isn't played, and the callback gets false in the next frame.
    /// </summary>
    /// <param name="speed">Negative to play backward.</param>
    /// <param name="fade">How long the previous clip takes to fade out, in seconds.</param>
    public void Play(Clip? clip = null, float speed = 1, float fade = 0, Action<bool>? ended = null)
    {
        if (CanPlay)
        {
            var previous = IsPlaying ? _play : null;
            TakeOver(new ClipPlay(Node, Choose(clip), speed, fade, previous), ended);
        }
        else if (ended != null) ReportNotPlayed(ended);
    }

    /// <summary>Plays a clip after all earlier ones have ended.</summary>
    public void Enqueue(Clip clip, float speed = 1, Action<bool>? ended = null)
    {
        if (IsPlaying || _waiting.Count > 0) _waiting.Enqueue((clip, speed, ended));
        else Play(clip, speed, ended: ended);
    }

    /// <summary>Stops playing and leaves all properties as they are.</summary>
    public void Stop() => TakeOver(next: null, ended: null);

    /// <summary>Applies the clip's first or last pose immediately.</summary>
    public void Pose(Clip? clip = null, bool atEnd = false)
    {
        Stop();
        // A run that hasn't advanced yet shows the beginning of the clip or, backward, its end.
        _play = new ClipPlay(Node, Choose(clip), speed: atEnd ? -1 : 1);
        _play.Apply();
    }

    protected override void OnEnable()
    {
        if (PlaysOnEnable) Play();
    }

    protected override void OnDisable() => Stop();

    // Stop again, because a callback that ran when the node was disabled may have started another clip.
    protected override void OnDestroy() => Stop();

    protected override void Update()
    {
        if (!IsPlaying) return;
        var play = _play!;
        play.Advance(Stage.Clock.GetDelta(IsUnscaled) * Speed);
        if (play.IsOver) Finish(play);
        else Show(play);
    }

    /// <summary>Applies the pose that a clip has reached, and reports its events until a handler starts another clip.</summary>
    private void Show(ClipPlay play)
    {
        play.Apply();
        while (_play == play && play.TakeEvent(out var number)) Notify(EventReached, number);
    }

    /// <summary>Shows the end of a clip, begins the next one and reports that the clip has ended.</summary>
    private void Finish(ClipPlay play)
    {
        // Mark the clip as ended first. Its last pose may disable this node, which would otherwise count as an interruption.
        var ended = _ended;
        _ended = null;
        IsPlaying = false;
        Show(play);

        var hasHandlerStartedOther = IsPlaying;
        if (!hasHandlerStartedOther && _waiting.TryDequeue(out var next)) Begin(new ClipPlay(Node, next.Clip, next.Speed), next.Ended);
        Notify(ended, true);
    }

    // Doesn't check IsRunning, because a parent that is waking may play clips on nodes that haven't woken yet.
    private bool CanPlay => Enabled && !IsDestroyed && Node.IsSwitchedOn();

    // Call back in the next frame, because a callback that starts another clip would otherwise recurse endlessly.
    private void ReportNotPlayed(Action<bool> ended)
    {
        if (Node.Stage is { } stage) stage.MainThread.Post(() => Notify(ended, false));
        else Notify(ended, false);
    }

    private Clip Choose(Clip? clip) => clip ?? Clip ?? throw new InvalidOperationException($"[ClipPlayer] '{Node.Name}' has no clip to play");

    /// <summary>Begins the next clip, if any, and only then reports that the current and all queued ones were interrupted.</summary>
    private void TakeOver(ClipPlay? next, Action<bool>? ended)
    {
        var interrupted = _ended;
        var cancelled = _waiting.Count == 0 ? [] : _waiting.ToArray();
        _waiting.Clear();
        IsPlaying = false;
        _ended = null;
        if (next != null) Begin(next, ended);
        Notify(interrupted, false);
        foreach (var clip in cancelled) Notify(clip.Ended, false);
    }

    private void Begin(ClipPlay play, Action<bool>? ended)
    {
        _play = play;
        _ended = ended;
        IsPlaying = true;
        play.Apply();
    }

    // If a callback throws, the others must still run.
    private void Notify<T>(Action<T>? callback, T argument)
    {
        try
        {
            callback?.Invoke(argument);
        }
        catch (Exception exception)
        {
            Log.Exception(exception, $"[ClipPlayer] The callback after a clip of '{Node.Name}' failed");
        }
    }
}
