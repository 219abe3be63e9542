using System.Collections;
using Stagix;
using Varnolo.Core.Services;
using Varnolo.Core.Utilities;

namespace Varnolo.Core.Timing;

/// <summary>
/// Runs actions later on the main thread, with delays in scaled game time, and calls listeners on every frame and every
/// fixed step. The timer and its pending actions survive scene changes.
/// </summary>
public sealed class Timer : StageletSingleton<Timer>
{
    public interface UpdateListener { void OnUpdate(); }

    public interface FixedUpdateListener { void OnFixedUpdate(); }

    private sealed class RunAction(Action action, double due)
    {
        // Limits how often a run can be postponed, so that it eventually happens.
        private int _extensionsLeft = 100;

        public Action Action { get; } = action;

        public double Due { get; private set; } = due;

        public Stageroutine? Routine { get; set; }

        public void Extend(float delay)
        {
            if (_extensionsLeft == 0) return;
            _extensionsLeft--;
            Due += Math.Max(0, delay);
        }
    }

    private readonly Dictionary<string, RunAction> _runs = [];
    private readonly ListenerList<UpdateListener> _updateListeners = new(nameof(Timer));
    private readonly ListenerList<FixedUpdateListener> _fixedUpdateListeners = new(nameof(Timer));

    /// <summary>
    /// Runs an action after a delay in seconds, in the next frame at the earliest. Returns an id for <see cref="Extend"/> and <see cref="Abort"/>.
    /// </summary>
    public static string Run(Action action, float delay = 0)
    {
        ThrowIfNull(action);
        var id = CoreU.RandomString(12);
        var timer = Instance;
        var run = new RunAction(action, timer.Stage.Clock.Time + delay);
        timer._runs[id] = run;
        run.Routine = timer.StartRoutine(timer.RunLater(id, run));
        return id;
    }

    /// <summary>Runs an action on the main thread after a delay in seconds. Unlike <see cref="Run"/>, this can be called from any thread.</summary>
    public static void RunFromAnyThread(Action action, float delay = 0)
    {
        ThrowIfNull(action);
        Stage.Current.MainThread.Post(delay > 0 ? () => Run(action, delay) : action);
    }

    public static void AddUpdateListener(UpdateListener listener) => Instance._updateListeners.AddOnce(listener);

    public static void AddFixedUpdateListener(FixedUpdateListener listener) => Instance._fixedUpdateListeners.AddOnce(listener);

    // The following methods do nothing if there is no timer, and don't create one.

    /// <summary>Postpones a pending run.</summary>
    public static void Extend(string id, float delay) => Existing?._runs.GetValueOrDefault(id)?.Extend(delay);

    /// <summary>Cancels a pending run.</summary>
    public static void Abort(string? id)
    {
        var timer = Existing;
        if (id == null || timer == null) return;
        if (timer._runs.Remove(id, out var run)) run.Routine!.Stop();
    }

    public static void RemoveUpdateListener(UpdateListener listener) => Existing?._updateListeners.Remove(listener);

    public static void RemoveFixedUpdateListener(FixedUpdateListener listener) => Existing?._fixedUpdateListeners.Remove(listener);

    protected override void Update() => _updateListeners.Notify(static listener => listener.OnUpdate());

    protected override void FixedUpdate() => _fixedUpdateListeners.Notify(static listener => listener.OnFixedUpdate());

    private IEnumerator RunLater(string id, RunAction run)
    {
        yield return Wait.Until(() => Stage.Clock.Time >= run.Due);
        _runs.Remove(id);
        run.Action();
    }

    // Throw now, while the caller is still on the call stack.
    private static void ThrowIfNull(Action action)
    {
        if (action == null) throw new ArgumentNullException(nameof(action), "Registering a null action is not allowed");
    }
}
