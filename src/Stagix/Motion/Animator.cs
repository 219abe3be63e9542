namespace Stagix;

/// <summary>A named state of an animator, and the clip that plays during it.</summary>
public sealed record AnimatorState(string Name, Clip Clip, float Speed = 1);

/// <summary>A transition from one state to another. Without a trigger or condition, it happens when the state's clip has ended.</summary>
/// <param name="From">The state to leave, or null for any state.</param>
/// <param name="Trigger">The trigger that causes the transition and is then reset.</param>
public sealed record AnimatorTransition(string? From, string? Trigger, string To, float Fade = 0)
{
    /// <summary>
    /// An additional condition, which can read the animator's flags. Without a trigger, it causes the transition by itself.
    /// </summary>
    public Func<Animator, bool>? Condition { get; init; }
}

/// <summary>
/// Switches between named states in response to triggers and flags, and plays each state's clip. Properties that the new state doesn't animate return to
/// their original values.
/// </summary>
public sealed class Animator : Stagelet
{
    private readonly HashSet<string> _triggers = [];
    private readonly Dictionary<string, float> _flags = [];
    private readonly Dictionary<(string Path, ClipProperty Property), float> _restValues = [];
    private AnimatorState? _current;
    private ClipPlay? _play;

    public required IReadOnlyList<AnimatorState> States { get; init; }
    public AnimatorTransition[] Transitions { get; init; } = [];

    /// <summary>Whether the animation continues while the game's time is stopped.</summary>
    public bool IsUnscaled { get; set; }

    /// <summary>Called with the old state, or null at the start, and the new one.</summary>
    public Action<string?, string>? StateChanged { get; set; }

    /// <summary>The name of the current state, which is initially the first one.</summary>
    public string CurrentState => (_current ?? States[0]).Name;

    /// <summary>How much of the state's clip has played, from 0 to 1.</summary>
    public float NormalizedTime => _play?.Progress ?? 0;

    /// <summary>Triggers a transition once. If the current state has no transition for the trigger, a later state can still use it.</summary>
    public void SetTrigger(string name)
    {
        _triggers.Add(name);
        if (IsRunning) FollowTransition();
    }

    public void ResetTrigger(string name) => _triggers.Remove(name);

    public void SetFlag(string name, float value) => _flags[name] = value;

    public void SetFlag(string name, bool value) => _flags[name] = value ? 1 : 0;

    public float GetFlag(string name) => _flags.GetValueOrDefault(name);

    /// <summary>Enters or restarts a state immediately. Its clip starts at the given point, from 0 to 1.</summary>
    public void Play(string state, float normalizedTime = 0)
    {
        Enter(FindState(state), fade: 0);
        if (normalizedTime == 0) return;
        _play!.GoTo(normalizedTime);
        _play.Apply();
    }

    protected override void OnEnable() => Enter(_current ?? States[0], fade: 0);

    protected override void Update()
    {
        if (_play is { IsOver: false } play)
        {
            play.Advance(Stage.Clock.GetDelta(IsUnscaled));
            play.Apply();
        }
        FollowTransition();
    }

    /// <summary>Enters the next state if a transition is due. Otherwise, nothing changes.</summary>
    private void FollowTransition()
    {
        foreach (var transition in Transitions)
        {
            if (!IsDue(transition)) continue;
            if (transition.Trigger != null) _triggers.Remove(transition.Trigger);
            Enter(FindState(transition.To), transition.Fade);
            return;
        }
    }

    private bool IsDue(AnimatorTransition transition)
    {
        if (transition.From != null && transition.From != CurrentState) return false;
        if (transition.Trigger != null)
            return _triggers.Contains(transition.Trigger) && (transition.Condition == null || transition.Condition(this));

        if (transition.Condition == null) return _play is { IsOver: true };

        // A condition may stay true, so it must not restart the current state every frame.
        return transition.To != CurrentState && transition.Condition(this);
    }

    private AnimatorState FindState(string name) => States.FirstOrDefault(state => state.Name == name)
        ?? throw new ArgumentException($"[Animator] '{Node.Name}' has no state '{name}'");

    private void Enter(AnimatorState state, float fade)
    {
        var before = _current?.Name;
        _current = state;
        _play = new ClipPlay(Node, AddRestValues(state.Clip), state.Speed, fade, previous: _play);
        _play.Apply();
        StateChanged?.Invoke(before, state.Name);
    }

    /// <summary>Returns the clip with additional tracks, which return everything that only earlier clips have animated to its original value.</summary>
    private Clip AddRestValues(Clip clip)
    {
        foreach (var track in clip.Tracks)
            if (track.FindTarget(Node) is { } target)
                _restValues.TryAdd((track.Path, track.Property), track.Property.Get(target));

        var tracks = new List<ClipTrack>();
        foreach (var ((path, property), value) in _restValues)
        {
            var isAnimated = clip.Tracks.Any(track => track.Path == path && track.Property == property);
            if (!isAnimated) tracks.Add(new ClipTrack(property, new Curve(new CurveKey(Time: 0, value)), path));
        }
        tracks.AddRange(clip.Tracks);
        return new Clip([.. tracks]) { Duration = clip.Duration, Loops = clip.Loops, Events = clip.Events };
    }
}
