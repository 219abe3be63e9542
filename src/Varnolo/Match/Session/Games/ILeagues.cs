using Varnolo.Core.Services;

namespace Varnolo.Match.Session.Games;

/// <summary>Provides the trophies and coins for online games.</summary>
public interface ILeagues : IService
{
    /// <summary>Returns the change in the player's trophies, which is negative for a loss.</summary>
    int GetTrophyEarnedResult(bool isWon, int trophies, int opponentTrophies);

    /// <summary>Returns the coins for a win in the league that these trophies belong to.</summary>
    int GetCoinRewardForLeague(int trophies);
}
