namespace Varnolo.Match.Session.Flow;

public static class GameEventExtensions
{
    /// <inheritdoc cref="GameEvent.ContinueAfterWin"/>
    public static void ClaimTutorialUnlock(this GameEvent gameEvent) => gameEvent.ContinueAfterWin();
}
