using Varnolo.Ui.Toolkit;

namespace Varnolo.LegacyBoard.Flow;

/// <summary>
/// What a game on the older board waits for: some seconds, or the end of what is shown. Nothing of it is heard any more
/// when the game is over or another one has begun.
/// </summary>
internal sealed class Waits(Func<bool> isPlaying)
{
    private readonly List<(double Time, Action Act)> _acts = [];
    private int _game, _shown;

    /// <summary>In seconds. It stands still between games.</summary>
    public double Now { get; private set; }

    public bool IsShowing => _shown > 0;

    public void Forget()
    {
        _game++;
        _shown = 0;
        _acts.Clear();
    }

    public void Wait(float seconds, Action next) => _acts.Add((Now + seconds, next));

    /// <summary>Counts as shown until it ends.</summary>
    public void Show(Callback shown, Action next)
    {
        _shown++;
        WhenShown(shown, () =>
        {
            _shown--;
            next();
        });
    }

    /// <summary>Goes on however the showing ends.</summary>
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
