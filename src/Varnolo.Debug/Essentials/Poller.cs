using Varnolo.Core.Services;
using Varnolo.Core.Utilities;

namespace Varnolo.Debug.Essentials;

/// <summary>Calls back once a condition is true, checking it every frame or at an interval. A poll that throws is removed.</summary>
public sealed class Poller : StageletSingleton<Poller>
{
    private sealed record Entry(string Id, Caller Caller, Func<bool> Condition, Action Callback);

    /// <summary>Its polls are only checked when the owner calls <see cref="Call"/>.</summary>
    public sealed class Caller
    {
        public void Call()
        {
            // This is a copy, because callbacks can add and stop polls. An added poll is first checked in the next call.
            var ownPolls = Polls.FindAll(poll => poll.Caller == this);
            foreach (var poll in ownPolls)
            {
                var wasStopped = !Polls.Contains(poll);
                if (!wasStopped && TryFinish(poll)) Polls.Remove(poll);
            }
        }
    }

    /// <summary>The polls of all callers that are neither finished nor stopped.</summary>
    private static readonly List<Entry> Polls = [];

    private readonly Caller _defaultCaller = new();

    /// <summary>Checks the condition every frame, or whenever the given caller is called.</summary>
    public static string Poll(Func<bool> condition, Action callback, Caller? caller = null)
    {
        var poll = new Entry(CoreU.RandomString(10), caller ?? Instance._defaultCaller, condition, callback);
        Polls.Add(poll);
        return poll.Id;
    }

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
    public static void StopPoll(string id) => Polls.RemoveAll(poll => poll.Id == id);

    protected override void Update() => _defaultCaller.Call();

    /// <summary>Checks a poll, and calls back if its condition is true. Returns whether the poll is over.</summary>
    private static bool TryFinish(Entry poll)
    {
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
