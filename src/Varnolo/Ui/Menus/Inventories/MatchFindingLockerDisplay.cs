using Varnolo.Match.Online;

namespace Varnolo.Ui.Menus.Inventories;

/// <summary>Closes a part of the menus while an opponent is looked for.</summary>
public sealed class MatchFindingLockerDisplay(MatchmakingManager matchmaking) : LockerDisplay, FindingMatchUpdatedListener
{
    public void OnFindingMatchUpdated(bool isFindingMatch) => UpdateDisplay();

    protected override bool OnShouldLock() => matchmaking.IsFindingMatch;

    protected override void Start() => matchmaking.AddFindingMatchUpdatedListener(this);

    protected override void OnDestroy() => matchmaking.RemoveFindingMatchUpdatedListener(this);
}
