using Varnolo.Players.Profiles;

namespace Varnolo.LegacyBoard;

/// <summary>Counts, over all that the player has ever played here, how often he could buy a way to go on, and did.</summary>
internal sealed class GameStatManager(GameStats stats)
{
    public void OnEndGameDisplayed() => stats.EGPStats.TimesShown++;

    public void OnEndGameDecided(bool isBought)
    {
        if (isBought) stats.EGPStats.TimesPurchased++;
    }
}
