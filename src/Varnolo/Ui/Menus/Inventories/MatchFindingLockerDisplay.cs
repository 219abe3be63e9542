using Varnolo.Match.Online;

namespace Varnolo.Ui.Menus.Inventories;

/// <summary>Locks a part of the menus while the game looks for an opponent.</summary>
public sealed class MatchFindingLockerDisplay(MatchmakingManager matchmaking) : LockerDisplay, FindingMatchUpdatedListener
{
    public void OnFindingMatchUpdated(bool isFindingMatch) => UpdateDisplay();

    protected override bool OnShouldLock() => matchmaking.IsFindingMatch;

    protected override void Start() => matchmaking.AddFindingMatchUpdatedListener(this);

    protected override void OnDestroy() => matchmaking.RemoveFindingMatchUpdatedListener(this);
}
