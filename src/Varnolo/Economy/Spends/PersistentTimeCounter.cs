using Stagix;
using Varnolo.Core.Services;

namespace Varnolo.Economy.Spends;

/// <summary>Counts down to a wall-clock time, so it continues while the game is suspended.</summary>
public sealed class PersistentTimeCounter(string name, TimeProvider clock)
{
    /// <summary>Raised on every fixed update while counting, with the remaining whole seconds.</summary>
    public event Action<int>? CounterUpdated;

    public event Action? CounterFinished;

    public string Name { get; } = name;

    public bool IsCounting { get; private set; }

    /// <summary>In UTC. <see cref="DateTime.MinValue"/> if the countdown hasn't been started yet, or was stopped early.</summary>
    public DateTime TargetTime { get; private set; }

    /// <summary>In seconds. Negative after the end.</summary>
    public float RemainingTime => (float)RemainingTimeSpan.TotalSeconds;

    public int RemainingTimeInt => (int)RemainingTime;

    public TimeSpan RemainingTimeSpan => TargetTime - Now;

    /// <summary>Whether the time is over. Also true if the countdown hasn't been started.</summary>
    public bool IsCompleted => Now >= TargetTime;

    private DateTime Now => clock.GetUtcNow().UtcDateTime;

    public void StartCounter(float seconds) => StartCounterTo(Now.AddSeconds(seconds));

    /// <param name="target">In UTC.</param>
    public void StartCounterTo(DateTime target)
    {
        TargetTime = target;
        IsCounting = true;
    }

    /// <summary>Postpones the end, or starts the countdown if it isn't running.</summary>
    public void AddTime(float seconds)
    {
        if (!IsCounting)
        {
            StartCounter(seconds);
            return;
        }
        TargetTime = TargetTime.AddSeconds(seconds);
        CounterUpdated?.Invoke(RemainingTimeInt);
    }

    /// <summary>Stops the countdown without raising an event. If its time is already over, the next update still reports the end.</summary>
    public void Stop()
    {
        if (IsCompleted) return;
        TargetTime = default;
        IsCounting = false;
    }

    internal void Tick()
    {
        if (!IsCounting) return;
        CounterUpdated?.Invoke(RemainingTimeInt);
        // The handler may have stopped or extended the countdown.
        if (!IsCounting || !IsCompleted) return;
        IsCounting = false;
        CounterFinished?.Invoke();
    }
}

/// <summary>Provides counters by name and updates them.</summary>
internal sealed partial class PersistentTimeCounterManager(TimeProvider? clock = null) : BaseService(autoInitialize: true)
{
    private readonly Dictionary<string, PersistentTimeCounter> _counters = [];

    [Injected] private partial IStagixHooksProvider Hooks { get; }

    public IReadOnlyCollection<PersistentTimeCounter> Counters => _counters.Values;

    public PersistentTimeCounter GetCounter(string name)
    {
        if (!_counters.TryGetValue(name, out var counter))
        {
            counter = new PersistentTimeCounter(name, clock ?? GameClock.Instance);
            _counters.Add(name, counter);
        }
        return counter;
    }

    protected override Task OnInitialize()
    {
        Hooks.OnFixedUpdate += Tick;
        Hooks.OnApplicationFocusChanged += OnFocusChanged;
        Own(new Subscription(() => Hooks.OnFixedUpdate -= Tick), new Subscription(() => Hooks.OnApplicationFocusChanged -= OnFocusChanged));
        return Task.CompletedTask;
    }

    /// <summary>Raises the events of counters that ended while the game was in the background, before the player can tap anything.</summary>
    private void OnFocusChanged(bool hasFocus)
    {
        if (hasFocus) Tick(0);
    }

    private void Tick(float seconds)
    {
        foreach (var counter in _counters.Values.ToArray()) counter.Tick();
    }
}
