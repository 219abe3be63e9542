using System.Collections;
using Stagix;
using Varnolo.Core.Services;
using Varnolo.Debug.Overlay;

namespace Varnolo.Debug.Essentials;

/// <summary>Runs the routines of <see cref="Run"/>, and survives scene changes.</summary>
internal sealed class StageroutineHelper : StageletSingleton<StageroutineHelper>;

/// <summary>An event that can be raised without a null check.</summary>
internal sealed class SimpleEvent
{
    private Action _listeners = static () => { };

    public void Add(Action listener) => _listeners += listener;
    public void Remove(Action listener) => _listeners = (Action)Delegate.Remove(_listeners, listener)!;
    public void Run() => _listeners();
}

/// <summary>Delayed or repeated work, for code that isn't a component.</summary>
internal sealed class Run
{
    /// <summary>A pause, either in seconds or in frames.</summary>
    private readonly record struct Pause(float Seconds, int Frames)
    {
        public static readonly Pause None = new(Seconds: 0, Frames: 0);
        public static readonly Pause OneFrame = new(Seconds: 0, Frames: 1);

        /// <summary>Reads a positive number as seconds and a negative one as frames.</summary>
        public static Pause Of(float delay)
        {
            var isInSeconds = delay > 0;
            return isInSeconds ? new(Seconds: delay, Frames: 0) : new(Seconds: 0, Frames: (int)MathF.Round(-delay));
        }
    }

    private bool _isAborted;

    public bool IsDone { get; private set; }

    /// <summary>Lets a routine wait until the work is done.</summary>
    public Wait WaitFor => Wait.Until(() => IsDone);

    public static Run EachFrame(Action action) => Begin(run => Repeat(run, Pause.None, Pause.OneFrame, action));

    /// <summary>Repeats the action until the work is aborted. Positive delays are in seconds, and negative ones in frames.</summary>
    /// <param name="initialDelay">The time until the first call. With 0, it's immediate.</param>
    /// <param name="delay">The time between two calls: 3 for every three seconds, −3 for every third frame, or 0 for every frame.</param>
    public static Run Every(float initialDelay, float delay, Action action)
    {
        var initialPause = Pause.Of(initialDelay);
        var pause = Pause.Of(delay);
        // The action can't be called twice in the same frame.
        if (pause == Pause.None) pause = Pause.OneFrame;
        return Begin(run => Repeat(run, initialPause, pause, action));
    }

    /// <summary>Calls the action once after this many seconds, unless the work has been aborted by then.</summary>
    public static Run After(float delay, Action action) => Begin(run => Once(run, delay, action));

    /// <summary>Calls the action every frame with the progress, which reaches 1 at the end.</summary>
    public static Run Lerp(float duration, Action<float> action) => Begin(run => Rise(run, duration, action));

    /// <summary>Calls the action whenever the event is raised, until the work is aborted.</summary>
    public static Run OnDelegate(SimpleEvent source, Action action) => Begin(run => Listen(run, source, action));

    public static Run Stageroutine(IEnumerator steps) => Begin(_ => steps);

    /// <summary>Draws with the overlay's GUI for a number of seconds. If the duration is 0, draws until the work is aborted.</summary>
    public static Run OnGUI(float duration, Action draw) => Begin(run => Show(run, duration, draw));

    /// <summary>Opens a small movable window.</summary>
    public static CTempWindow CreateGUIWindow(Rect place, string title, Action<CTempWindow> draw) => new(place, title, draw);

    /// <summary>Prevents all further calls of the action. Work that has a fixed duration is still done only when that is over.</summary>
    public void Abort() => _isAborted = true;

    /// <summary>Runs another action when this work is done, even if it has been aborted.</summary>
    public Run ExecuteWhenDone(Action action) => Begin(_ => Follow(this, action));

    private static Run Begin(Func<Run, IEnumerator> work)
    {
        var run = new Run();
        StageroutineHelper.Instance.StartRoutine(RunToEnd(run, work(run)));
        return run;
    }

    private static IEnumerator RunToEnd(Run run, IEnumerator steps)
    {
        yield return steps;
        run.IsDone = true;
    }

    private static IEnumerator Repeat(Run run, Pause initialPause, Pause pause, Action action)
    {
        yield return Sleep(initialPause);
        while (!run._isAborted)
        {
            action();
            yield return Sleep(pause);
        }
    }

    private static IEnumerator Sleep(Pause pause)
    {
        if (pause.Seconds > 0) yield return Wait.Seconds(pause.Seconds);
        for (var frame = 0; frame < pause.Frames; frame++) yield return null;
    }

    private static IEnumerator Once(Run run, float delay, Action action)
    {
        yield return Wait.Seconds(delay);
        if (!run._isAborted) action();
    }

    private static IEnumerator Rise(Run run, float duration, Action<float> action)
    {
        var progress = 0f;
        while (progress < 1)
        {
            progress = duration <= 0 ? 1 : Math.Min(1, progress + Stage.Current.Clock.Delta / duration);
            if (!run._isAborted) action(progress);
            yield return null;
        }
    }

    private static IEnumerator Listen(Run run, SimpleEvent source, Action action)
    {
        source.Add(action);
        while (!run._isAborted) yield return null;
        source.Remove(action);
    }

    private static IEnumerator Show(Run run, float duration, Action draw)
    {
        using var window = Stage.Current.Scenes.FindFirst<GuiHost>()?.Add(new LooseWindow(draw));
        if (duration > 0)
        {
            yield return Wait.Seconds(duration);
            yield break;
        }
        while (!run._isAborted) yield return null;
    }

    private static IEnumerator Follow(Run previous, Action action)
    {
        yield return previous.WaitFor;
        action();
    }
}
