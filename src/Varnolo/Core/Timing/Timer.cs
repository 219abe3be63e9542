using System.Collections;
using Stagix;
using Varnolo.Core.Services;
using Varnolo.Core.Utilities;

namespace Varnolo.Core.Timing;

/// <summary>
/// Runs things later on the main thread, told in scaled game time, and calls listeners with every frame and every
/// fixed step. It outlives all scenes, and so does the work that waits in it.
/// </summary>
public sealed class Timer : StageletSingleton<Timer>
{
    public interface UpdateListener { void OnUpdate(); }

    public interface FixedUpdateListener { void OnFixedUpdate(); }

    private sealed class RunAction(double due)
    {
        // Whoever extends a run for ever does not keep it from happening for ever.
        private int _extensionsLeft = 100;

        public double Due { get; private set; } = due;

        public Stageroutine? Routine { get; set; }

        public void Extend(float delay)
        {
            if (_extensionsLeft-- > 0) Due += Math.Max(0, delay);
        }
    }

    private readonly Dictionary<string, RunAction> _runs = [];
    private readonly ListenerList<UpdateListener> _updateListeners = new(nameof(Timer));
    private readonly ListenerList<FixedUpdateListener> _fixedUpdateListeners = new(nameof(Timer));

    /// <summary>Runs the action after some seconds, at the earliest in the next frame, and answers the run's id.</summary>
    public static string Run(Action action, float delay = 0)
    {
        Check(action);
        var id = CoreU.RandomString(12);
        var timer = Instance;
        var run = timer._runs[id] = new(timer.Stage.Clock.Time + delay);
        run.Routine = timer.StartRoutine(timer.RunLater(id, run, action));
        return id;
    }

    /// <summary>The same for callers on any thread, who cannot look back at the run.</summary>
    public static void SavedRun(Action action, float delay = 0)
    {
        Check(action);
        Stage.Current.MainThread.Post(delay > 0 ? () => Run(action, delay) : action);
    }

    /// <summary>Lets a waiting run wait longer.</summary>
    public static void Extend(string id, float delay) => Existing?._runs.GetValueOrDefault(id)?.Extend(delay);

    /// <summary>Calls a waiting run off.</summary>
    public static void Abort(string? id)
    {
        if (id != null && Existing is { } timer && timer._runs.Remove(id, out var run)) run.Routine!.Stop();
    }

    public static void AddUpdateListener(UpdateListener listener) => Instance._updateListeners.AddOnce(listener);

    public static void RemoveUpdateListener(UpdateListener listener) => Existing?._updateListeners.Remove(listener);

    public static void AddFixedUpdateListener(FixedUpdateListener listener) => Instance._fixedUpdateListeners.AddOnce(listener);

    public static void RemoveFixedUpdateListener(FixedUpdateListener listener) => Existing?._fixedUpdateListeners.Remove(listener);

    protected override void Update() => _updateListeners.Tell(0, static (listener, _) => listener.OnUpdate());

    protected override void FixedUpdate() => _fixedUpdateListeners.Tell(0, static (listener, _) => listener.OnFixedUpdate());

    private IEnumerator RunLater(string id, RunAction run, Action action)
    {
        yield return Wait.Until(() => Stage.Clock.Time >= run.Due);
        _runs.Remove(id);
        action();
    }

    // Said at once, while the caller can still be seen.
    private static void Check(Action action)
    {
        if (action == null) throw new ArgumentNullException(nameof(action), "Registering a null action is not allowed");
    }
}
