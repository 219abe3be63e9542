using Varnolo.Players.Profiles;

namespace Varnolo.LegacyBoard;

/// <summary>Counts, over all of the player's games, how often they were offered a continuation and how often they bought it.</summary>
internal sealed class GameStatManager(GameStats stats)
{
    public void OnEndGameDisplayed() => stats.EGPStats.TimesShown++;

    public void OnEndGameDecided(bool isBought)
    {
        if (isBought) stats.EGPStats.TimesPurchased++;
    }
}
