using Varnolo.Ui.Toolkit;

namespace Varnolo.LegacyBoard.Flow;

/// <summary>
/// The delays and animations that a game on the older board waits for. Callbacks are dropped when the game is over or
/// another one has begun.
/// </summary>
internal sealed class Waits(Func<bool> isPlaying)
{
    private readonly List<(double Time, Action Act)> _acts = [];
    private int _game, _shown;

    /// <summary>In seconds. The time doesn't advance between games.</summary>
    public double Now { get; private set; }

    public bool IsShowing => _shown > 0;

    public void Forget()
    {
        _game++;
        _shown = 0;
        _acts.Clear();
    }

    public void Wait(float seconds, Action next) => _acts.Add((Now + seconds, next));

    /// <summary>Runs the next action when the animation has ended. Until then, <see cref="IsShowing"/> is true.</summary>
    public void Show(Callback shown, Action next)
    {
        _shown++;
        WhenShown(shown, () =>
        {
            _shown--;
            next();
        });
    }

    /// <summary>Runs the next action when the animation has ended or was cut short.</summary>
    public void WhenShown(Callback shown, Action next)
    {
        var game = _game;
        shown.WhenSettled(() =>
        {
            if (game == _game && isPlaying()) next();
        });
    }

    public void Update(float seconds)
    {
        if (!isPlaying()) return;
        Now += seconds;
        for (var i = 0; i < _acts.Count && isPlaying(); i++)
        {
            if (_acts[i].Time > Now) continue;
            var act = _acts[i].Act;
            _acts.RemoveAt(i--);
            act();
        }
    }
}
