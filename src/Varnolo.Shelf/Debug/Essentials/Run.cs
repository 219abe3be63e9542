using System.Collections;
using Stagix;
using Varnolo.Core.Services;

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

/// <summary>Delayed or repeated work, for code that isn't a component. Delays are in seconds.</summary>
internal sealed class Run
{
    public bool IsDone { get; private set; }

    /// <summary>Lets a routine wait until the work is done.</summary>
    public Wait WaitFor => Wait.Until(() => IsDone);

    internal bool IsAborted { get; private set; }

    public static Run EachFrame(Action action) => Every(initialDelay: 0, delay: 0, action);

    /// <summary>Calls the action after the first delay, and then after each further one, until the work is aborted. Negative delays are in frames.</summary>
    public static Run Every(float initialDelay, float delay, Action action) => Begin(run => run.Repeat(initialDelay, delay, action));

    /// <summary>Calls the action once after this many seconds, unless the work has been aborted by then.</summary>
    public static Run After(float delay, Action action) => Begin(run => run.Once(delay, action));

    /// <summary>Calls the action every frame with the progress, which reaches 1 at the end.</summary>
    public static Run Lerp(float duration, Action<float> action) => Begin(run => run.Rise(duration, action));

    /// <summary>Calls the action whenever the event is raised, until the work is aborted.</summary>
    public static Run OnDelegate(SimpleEvent source, Action action) => Begin(run => run.Listen(source, action));

    public static Run Stageroutine(IEnumerator steps) => Begin(_ => steps);

    /// <summary>Prevents all further calls of the action. Work that has a fixed duration is still done only when that is over.</summary>
    public void Abort() => IsAborted = true;

    /// <summary>Runs another action when this work is done, even if it has been aborted.</summary>
    public Run ExecuteWhenDone(Action action) => Begin(_ => Follow(action));

    internal static Run Begin(Func<Run, IEnumerator> work)
    {
        var run = new Run();
        StageroutineHelper.Instance.StartRoutine(run.RunToEnd(work(run)));
        return run;
    }

    /// <summary>Waits for a number of seconds or, if the number is negative, of frames.</summary>
    private static IEnumerator Sleep(float delay)
    {
        if (delay > 0) yield return Wait.Seconds(delay);
        for (var frame = 0; frame < MathF.Round(-delay); frame++) yield return null;
    }

    private IEnumerator RunToEnd(IEnumerator steps)
    {
        yield return steps;
        IsDone = true;
    }

    private IEnumerator Repeat(float initialDelay, float delay, Action action)
    {
        yield return Sleep(initialDelay);
        while (!IsAborted)
        {
            action();
            // Wait for at least one frame.
            yield return Sleep(delay is > 0 or < -1 ? delay : -1);
        }
    }

    private IEnumerator Once(float delay, Action action)
    {
        yield return Wait.Seconds(delay);
        if (!IsAborted) action();
    }

    private IEnumerator Rise(float duration, Action<float> action)
    {
        var progress = 0f;
        while (progress < 1)
        {
            progress = duration <= 0 ? 1 : Math.Min(1, progress + Stage.Current.Clock.Delta / duration);
            if (!IsAborted) action(progress);
            yield return null;
        }
    }

    private IEnumerator Listen(SimpleEvent source, Action action)
    {
        source.Add(action);
        while (!IsAborted) yield return null;
        source.Remove(action);
    }

    private IEnumerator Follow(Action action)
    {
        yield return WaitFor;
        action();
    }
}
