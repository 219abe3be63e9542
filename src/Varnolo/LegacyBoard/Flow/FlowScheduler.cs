using Varnolo.Ui.Toolkit;

namespace Varnolo.LegacyBoard.Flow;

/// <summary>
/// Runs the actions of a game on the older board after a delay or an animation. They're dropped when the game is over or
/// another one has begun.
/// </summary>
internal sealed class FlowScheduler(Func<bool> isPlaying)
{
    private readonly List<(double Time, Action Action)> _delayedActions = [];
    private int _gameNumber, _runningAnimations;

    /// <summary>In seconds. The time doesn't advance between games.</summary>
    public double Now { get; private set; }

    public bool IsAnimating => _runningAnimations > 0;

    public void Clear()
    {
        _gameNumber++;
        _runningAnimations = 0;
        _delayedActions.Clear();
    }

    public void Wait(float seconds, Action next) => _delayedActions.Add((Now + seconds, next));

    /// <summary>Runs the next action when the animation has ended. Until then, <see cref="IsAnimating"/> is true.</summary>
    public void Show(Callback animation, Action next)
    {
        _runningAnimations++;
        WhenShown(animation, () =>
        {
            _runningAnimations--;
            next();
        });
    }

    /// <summary>Runs the next action when the animation has ended or was cut short.</summary>
    public void WhenShown(Callback animation, Action next)
    {
        var gameNumber = _gameNumber;
        animation.WhenSettled(() =>
        {
            if (gameNumber == _gameNumber && isPlaying()) next();
        });
    }

    public void Update(float seconds)
    {
        if (!isPlaying()) return;
        Now += seconds;
        var i = 0;
        while (i < _delayedActions.Count && isPlaying())
        {
            var (time, action) = _delayedActions[i];
            if (time > Now)
            {
                i++;
                continue;
            }
            _delayedActions.RemoveAt(i);
            action();
        }
    }
}
