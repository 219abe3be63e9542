using Stagix;
using Varnolo.Core.Services;

namespace Varnolo.Core.Timing;

/// <summary>
/// Runs things later on the main thread, told in scaled game time. Work may be handed in from any thread; it waits
/// in one queue of the application, so no scene takes it along when it goes.
/// </summary>
public sealed class Timer : StageletSingleton<Timer>
{
    public interface UpdateListener { void OnUpdate(); }

    public interface FixedUpdateListener { void OnFixedUpdate(); }

    private sealed class RunAction(string id, Action action, float delay)
    {
        public string Id { get; } = id;
        public Action Action { get; } = action;
        public float Left { get; set; } = delay;
    }

    private static readonly Lock Guard = new();
    private static readonly List<RunAction> Waiting = [];

    private readonly List<RunAction> _due = [];
    private readonly List<UpdateListener> _updateListeners = [];
    private readonly List<FixedUpdateListener> _fixedUpdateListeners = [];

    /// <summary>Runs the action after some seconds, at the earliest in the next frame, and answers the run's id.</summary>
    public static string Run(Action action, float delay = 0)
    {
        if (action == null) throw new ArgumentNullException(nameof(action), "Registering a null action is not allowed");
        var id = Guid.NewGuid().ToString("N")[..12];
        lock (Guard) Waiting.Add(new(id, action, delay));
        Stage.Current.MainThread.Post(static () => _ = Instance);
        return id;
    }

    /// <summary>The form for callers who never look back.</summary>
    public static void SavedRun(Action action, float delay = 0) => Run(action, delay);

    /// <summary>Lets a waiting run wait longer.</summary>
    public static void Extend(string id, float delay)
    {
        lock (Guard)
            if (Waiting.Find(run => run.Id == id) is { } run) run.Left += delay;
    }

    public static void Abort(string id)
    {
        lock (Guard) Waiting.RemoveAll(run => run.Id == id);
    }

    public static void AddUpdateListener(UpdateListener listener) => Add(Instance._updateListeners, listener);

    public static void RemoveUpdateListener(UpdateListener listener) => Instance._updateListeners.Remove(listener);

    public static void AddFixedUpdateListener(FixedUpdateListener listener) => Add(Instance._fixedUpdateListeners, listener);

    public static void RemoveFixedUpdateListener(FixedUpdateListener listener) => Instance._fixedUpdateListeners.Remove(listener);

    protected override void Update()
    {
        TakeDue(Stage.Clock.Delta);
        foreach (var run in _due) Safely(run.Action);
        _due.Clear();
        foreach (var listener in _updateListeners.ToArray()) Safely(listener.OnUpdate);
    }

    protected override void FixedUpdate()
    {
        foreach (var listener in _fixedUpdateListeners.ToArray()) Safely(listener.OnFixedUpdate);
    }

    private void TakeDue(float seconds)
    {
        lock (Guard)
        {
            for (var i = 0; i < Waiting.Count; i++)
            {
                Waiting[i].Left -= seconds;
                if (Waiting[i].Left <= 0) _due.Add(Waiting[i]);
            }
            if (_due.Count > 0) Waiting.RemoveAll(static run => run.Left <= 0);
        }
    }

    private static void Add<T>(List<T> listeners, T listener)
    {
        if (!listeners.Contains(listener)) listeners.Add(listener);
    }

    private static void Safely(Action action)
    {
        try
        {
            action();
        }
        catch (Exception exception)
        {
            Log.Exception(exception, "[Timer] Delayed work failed");
        }
    }
}
