using Varnolo.Players.Profiles;

namespace Varnolo.LegacyBoard;

/// <summary>Counts the offers to continue that the player has received and accepted, over all games.</summary>
internal sealed class GameStatManager(GameStats stats)
{
    public void OnEndGameDisplayed() => stats.EGPStats.TimesShown++;

    public void OnEndGameDecided(bool isBought)
    {
        if (isBought) stats.EGPStats.TimesPurchased++;
    }
}
