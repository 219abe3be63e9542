namespace Stagix;

/// <summary>A named state of an animator: what plays while it lasts.</summary>
public sealed record AnimatorState(string Name, Clip Clip, float Speed = 1);

/// <summary>A way from one state to another.</summary>
/// <param name="From">Null for any state.</param>
/// <param name="Trigger">The trigger that opens it; null for one that opens by itself when the state has played.</param>
public sealed record AnimatorTransition(string? From, string? Trigger, string To, float Fade = 0)
{
    /// <summary>What else must hold, read from the animator's flags.</summary>
    public Func<Animator, bool>? Condition { get; init; }
}

/// <summary>Moves between named states by triggers and flags, and plays what belongs to each.</summary>
public sealed class Animator : Stagelet
{
    private readonly HashSet<string> _triggers = [];
    private readonly Dictionary<string, float> _flags = [];
    private readonly ClipPlayer _player = new();
    private AnimatorState? _current;
    private bool _isWhole;

    public required IReadOnlyList<AnimatorState> States { get; init; }
    public AnimatorTransition[] Transitions { get; init; } = [];

    /// <summary>Told the old state, if any, and the new one.</summary>
    public Action<string?, string>? StateChanged { get; set; }

    /// <summary>The name of the state; the first one before anything else happens.</summary>
    public string CurrentState => (_current ?? States[0]).Name;

    /// <summary>How much of the state has played: 1 when all.</summary>
    public float NormalizedTime => _isWhole ? 1 : _player.NormalizedTime;

    /// <summary>Opens a way once; without such a way it waits until there is one.</summary>
    public void SetTrigger(string name)
    {
        _triggers.Add(name);
        if (IsRunning) TakeWay();
    }

    public void ResetTrigger(string name) => _triggers.Remove(name);

    public void SetFlag(string name, float value) => _flags[name] = value;

    public void SetFlag(string name, bool value) => _flags[name] = value ? 1 : 0;

    public float GetFlag(string name) => _flags.GetValueOrDefault(name);

    protected override void Awake() => Node.Add(_player);

    protected override void OnEnable() => Enter(_current ?? States[0], 0);

    protected override void Update() => TakeWay();

    private void TakeWay()
    {
        foreach (var way in Transitions)
        {
            if (way.From != null && way.From != CurrentState) continue;
            if (way.Trigger == null ? !_isWhole : !_triggers.Contains(way.Trigger)) continue;
            if (way.Condition?.Invoke(this) == false) continue;
            if (way.Trigger != null) _triggers.Remove(way.Trigger);
            Enter(FindState(way.To), way.Fade);
            return;
        }
    }

    private AnimatorState FindState(string name) => States.First(state => state.Name == name);

    private void Enter(AnimatorState state, float fade)
    {
        var before = _current?.Name;
        (_current, _isWhole) = (state, false);
        _player.Play(state.Clip, state.Speed, fade, isWhole => { if (_current == state) _isWhole |= isWhole; });
        StateChanged?.Invoke(before, state.Name);
    }
}
