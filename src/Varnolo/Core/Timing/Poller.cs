using Stagix;
using Varnolo.Core.Services;

namespace Varnolo.Core.Timing;

/// <summary>Calls back once a condition holds, looking every frame or at an interval.</summary>
public sealed class Poller : StageletSingleton<Poller>
{
    /// <summary>A list of polls that its owner looks after, by calling <see cref="Call"/>.</summary>
    public sealed class Caller
    {
        private readonly Dictionary<string, Func<bool>> _calls = [];

        internal void Add(string id, Func<bool> isOver) => _calls.Add(id, isOver);

        internal bool Remove(string id) => _calls.Remove(id);

        public void Call()
        {
            if (_calls.Count == 0) return;
            foreach (var (id, isOver) in _calls.ToArray())
                if (_calls.ContainsKey(id) && isOver()) _calls.Remove(id);
        }
    }

    private readonly Caller _defaultCaller = new();

    /// <summary>Looks every frame, or whenever the given caller is called.</summary>
    public static string Poll(Func<bool> condition, Action callback, Caller? caller = null) =>
        Add(caller ?? Instance._defaultCaller, () => Fire(condition, callback));

    /// <summary>Looks for the first time after one interval, in seconds.</summary>
    public static string Poll(Func<bool> condition, Action callback, float interval)
    {
        var clock = Instance.Stage.Clock;
        var next = clock.Time + interval;
        return Add(Instance._defaultCaller, () =>
        {
            if (clock.Time < next) return false;
            next = clock.Time + interval;
            return Fire(condition, callback);
        });
    }

    public static void StopPoll(string id, Caller? caller = null) => (caller ?? Instance._defaultCaller).Remove(id);

    protected override void Update() => _defaultCaller.Call();

    private static string Add(Caller caller, Func<bool> isOver)
    {
        var id = Guid.NewGuid().ToString("N")[..10];
        caller.Add(id, isOver);
        return id;
    }

    private static bool Fire(Func<bool> condition, Action callback)
    {
        if (!condition()) return false;
        callback();
        return true;
    }
}
