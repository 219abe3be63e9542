using Varnolo.Core.Services;
using Varnolo.Core.Utilities;

namespace Varnolo.Debug.Essentials;

/// <summary>Calls back once a condition is true, checking it every frame or at an interval. A poll that throws is removed.</summary>
public sealed class Poller : StageletSingleton<Poller>
{
    private sealed record Entry(string Id, Func<bool> Condition, Action Callback);

    /// <summary>A list of polls that are only checked when the owner calls <see cref="Call"/>.</summary>
    public sealed class Caller
    {
        // Replace the array instead of modifying it. A poll added during a call is then first checked in the next call.
        private Entry[] _polls = [];

        public void Call()
        {
            foreach (var poll in _polls)
                if (TryFinish(poll)) _polls = [.. _polls.Where(other => other != poll)];
        }

        internal string Add(Func<bool> condition, Action callback)
        {
            var poll = new Entry(CoreU.RandomString(10), condition, callback);
            _polls = [.. _polls, poll];
            return poll.Id;
        }
    }

    /// <summary>
    /// The ids of stopped polls that are still in the list of a <see cref="Caller"/>. An id doesn't tell which list that is, so each caller removes its own
    /// stopped polls the next time it is called.
    /// </summary>
    private static readonly HashSet<string> StoppedPolls = [];

    private readonly Caller _defaultCaller = new();

    /// <summary>Checks the condition every frame, or whenever the given caller is called.</summary>
    public static string Poll(Func<bool> condition, Action callback, Caller? caller = null) =>
        (caller ?? Instance._defaultCaller).Add(condition, callback);

    /// <summary>Checks the condition at an interval in seconds. The first check is after one interval.</summary>
    public static string Poll(Func<bool> condition, Action callback, float interval)
    {
        var clock = Instance.Stage.Clock;
        var nextCheck = clock.Time + interval;
        return Poll(() =>
        {
            if (clock.Time < nextCheck) return false;
            nextCheck = clock.Time + interval;
            return condition();
        }, callback);
    }

    /// <summary>Ends a poll before its next check, whichever caller it belongs to.</summary>
    public static void StopPoll(string id) => StoppedPolls.Add(id);

    protected override void Update() => _defaultCaller.Call();

    /// <summary>Checks a poll, and calls back if its condition is true. Returns whether the poll is over.</summary>
    private static bool TryFinish(Entry poll)
    {
        var wasStopped = StoppedPolls.Remove(poll.Id);
        if (wasStopped) return true;
        try
        {
            if (!poll.Condition()) return false;
            poll.Callback();
        }
        catch (Exception exception)
        {
            Log.Exception(exception, "[Poller] A poll failed");
        }
        return true;
    }
}
