using Stagix;
using Varnolo.Match.Online;
using Varnolo.Ui.Toolkit;

namespace Varnolo.Ui.Match;

/// <summary>Shows animated displays and a running clock while the game looks for an opponent.</summary>
public sealed class PaginationMatchmakingDisplay(MatchmakingManager matchmaking) : Stagelet, FindingMatchUpdatedListener
{
    public IReadOnlyList<AnimatedDisplayer> AnimatedDisplayers { get; init; } = [];

    private TransientCounterDisplay? CounterDisplay => field ??= Node.AllBelow<TransientCounterDisplay>(onlyActive: false).FirstOrDefault();

    public void OnFindingMatchUpdated(bool isFindingMatch)
    {
        if (isFindingMatch) CounterDisplay?.StartCounter();
        else CounterDisplay?.StopCounter();
        foreach (var part in AnimatedDisplayers)
        {
            if (isFindingMatch) part.Show();
            else part.Hide();
        }
    }

    protected override void Start() => matchmaking.AddFindingMatchUpdatedListener(this);

    protected override void OnDestroy() => matchmaking.RemoveFindingMatchUpdatedListener(this);
}
