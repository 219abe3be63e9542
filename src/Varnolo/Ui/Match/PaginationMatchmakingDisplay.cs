/*
 * Turns the matchmaking manager's notifications into showing or hiding the displays and starting
 * or stopping the counter. It listens from Start until OnDestroy, and the two must stay paired, or
 * the manager would keep notifying a destroyed object.
 */
using Stagix;
using Varnolo.Match.Online;
using Varnolo.Ui.Toolkit;

namespace Varnolo.Ui.Match;

/// <summary>While the game looks for an opponent, shows the given displays and runs the clock below this node.</summary>
public sealed class PaginationMatchmakingDisplay(MatchmakingManager matchmaking) : Stagelet, FindingMatchUpdatedListener
{
    public IReadOnlyList<AnimatedDisplayer> AnimatedDisplayers { get; init; } = [];

    /// <summary>
    /// Inactive nodes are searched too. A counter once found is kept, but a failed search is
    /// repeated on the next access.
    /// </summary>
    private TransientCounterDisplay? CounterDisplay => field ??= Node.AllBelow<TransientCounterDisplay>(onlyActive: false).FirstOrDefault();

    protected override void Start() => matchmaking.AddFindingMatchUpdatedListener(this);

    protected override void OnDestroy() => matchmaking.RemoveFindingMatchUpdatedListener(this);

    public void OnFindingMatchUpdated(bool isFindingMatch)
    {
        if (isFindingMatch) Show();
        else Hide();
    }

    private void Show()
    {
        CounterDisplay?.StartCounter();
        foreach (var display in AnimatedDisplayers) display.Show();
    }

    private void Hide()
    {
        CounterDisplay?.StopCounter();
        foreach (var display in AnimatedDisplayers) display.Hide();
    }
}
