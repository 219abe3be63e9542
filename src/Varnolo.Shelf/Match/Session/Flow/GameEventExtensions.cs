namespace Varnolo.Match.Session.Flow;

/// <summary>A second name for a member of <see cref="GameEvent"/>.</summary>
public static class GameEventExtensions
{
    /// <summary>Continues after a won level: with the map or the next level. Doesn't claim or unlock anything for a tutorial.</summary>
    public static void ClaimTutorialUnlock(this GameEvent gameEvent) => gameEvent.ContinueAfterWin();
}
