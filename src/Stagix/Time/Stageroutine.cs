using System.Collections;

namespace Stagix;

/// <summary>
/// Work that spans several frames. It yields null to continue in the next frame, a <see cref="Wait"/> to continue later, or another enumerator to run that one
/// first. It ends when its component's node is deactivated or destroyed.
/// </summary>
public sealed class Stageroutine
{
    private enum State { Paused, AtEnd, Failed }

    private readonly Stagelet _owner;

    /// <summary>The running enumerator on top, and below it those that wait for it to end.</summary>
    private readonly Stack<IEnumerator> _steps = new();
    private Wait? _wait;

    /// <summary>The frame in which the routine paused last. It continues in a later one.</summary>
    private long _pausedFrame = -1;
    private bool _isAdvancing;

    internal Stageroutine(Stagelet owner, IEnumerator steps)
    {
        _owner = owner;
        _steps.Push(steps);
    }

    /// <summary>Raised once, when the routine ends for any reason. The argument is true if it ran to its end.</summary>
    public event Action<bool>? Ended;

    public bool IsDone { get; private set; }

    public bool RanToEnd { get; private set; }

    public void Stop() => Finish(ranToEnd: false);

    internal void Advance(Clock clock)
    {
        if (IsDone || _pausedFrame == clock.Frame) return;
        _isAdvancing = true;
        var state = RunToNextPause(clock);
        _isAdvancing = false;
        var hasStoppedItself = IsDone;
        if (hasStoppedItself) DisposeSteps();
        else if (state != State.Paused) Finish(ranToEnd: state == State.AtEnd);
    }

    /// <summary>Runs the routine to its next pause, unless it must still wait.</summary>
    private State RunToNextPause(Clock clock)
    {
        try
        {
            if (_wait != null && !_wait.IsOver(clock)) return State.Paused;
            _wait = null;
            while (!IsDone && _steps.TryPeek(out var steps))
            {
                if (!steps.MoveNext()) _steps.Pop();
                else if (steps.Current is IEnumerator inner) _steps.Push(inner);
                else
                {
                    _wait = steps.Current as Wait;
                    _wait?.Begin(clock);
                    _pausedFrame = clock.Frame;
                    return State.Paused;
                }
            }
            return State.AtEnd;
        }
        catch (Exception exception)
        {
            Log.Exception(exception, $"[Stageroutine] A routine started by {_owner.GetType().Name} failed");
            return State.Failed;
        }
    }

    private void Finish(bool ranToEnd)
    {
        if (IsDone) return;
        IsDone = true;
        RanToEnd = ranToEnd;
        // If the routine stops itself, it is still in the middle of a step, which can't be disposed yet.
        if (!_isAdvancing) DisposeSteps();
        _owner.Forget(this);
        Ended.Raise(ranToEnd, nameof(Stageroutine));
    }

    /// <summary>Runs the <c>finally</c> blocks of unfinished steps.</summary>
    private void DisposeSteps()
    {
        while (_steps.TryPop(out var steps))
        {
            try
            {
                (steps as IDisposable)?.Dispose();
            }
            catch (Exception exception)
            {
                Log.Exception(exception, $"[Stageroutine] Cleanup failed in a routine started by {_owner.GetType().Name}");
            }
        }
    }
}

/// <summary>Something that a routine can wait for.</summary>
public sealed class Wait
{
    private readonly Func<double, bool> _isOver;
    private readonly bool _isUnscaled;
    private double _startTime;

    /// <param name="isOver">Whether the wait is over after this many seconds.</param>
    private Wait(Func<double, bool> isOver, bool isUnscaled = false)
    {
        _isOver = isOver;
        _isUnscaled = isUnscaled;
    }

    public static Wait Seconds(float seconds) => new(elapsed => elapsed >= seconds);

    public static Wait RealSeconds(float seconds) => new(elapsed => elapsed >= seconds, isUnscaled: true);

    public static Wait Until(Func<bool> condition) => new(_ => condition());

    public static Wait For(Task task) => new(_ => task.IsCompleted);

    internal void Begin(Clock clock) => _startTime = GetTime(clock);

    internal bool IsOver(Clock clock) => _isOver(GetTime(clock) - _startTime);

    private double GetTime(Clock clock) => _isUnscaled ? clock.UnscaledTime : clock.Time;
}

/// <summary>The running routines of a stage, advanced once a frame after the updates.</summary>
internal sealed class Routines(Clock clock)
{
    private readonly List<Stageroutine> _running = [];

    /// <summary>Starts a routine and runs it to its first pause immediately.</summary>
    public void Start(Stageroutine routine)
    {
        routine.Advance(clock);
        if (!routine.IsDone) _running.Add(routine);
    }

    public void Advance()
    {
        var count = _running.Count;
        for (var i = 0; i < count; i++) _running[i].Advance(clock);
        _running.RemoveAll(static routine => routine.IsDone);
    }
}
