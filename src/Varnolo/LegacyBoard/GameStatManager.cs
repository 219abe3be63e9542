using Varnolo.Players.Profiles;

namespace Varnolo.LegacyBoard;

/// <summary>
/// Counts the offers to continue a lost game that the player has received and accepted, over all games. The statistics call them end-game purchases (EGP).
/// </summary>
internal sealed class GameStatManager(GameStats stats)
{
    public void OnEndGameDisplayed() => stats.EGPStats.TimesShown++;

    public void OnEndGameDecided(bool isBought)
    {
        if (isBought) stats.EGPStats.TimesPurchased++;
    }
}
