using Varnolo.Players.Profiles;

namespace Varnolo.LegacyBoard;

/// <summary>Counts how often the player was offered a continuation and how often they bought it, over all their games.</summary>
internal sealed class GameStatManager(GameStats stats)
{
    public void OnEndGameDisplayed() => stats.EGPStats.TimesShown++;

    public void OnEndGameDecided(bool isBought)
    {
        if (isBought) stats.EGPStats.TimesPurchased++;
    }
}
