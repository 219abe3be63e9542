using Varnolo.Core.Services;

namespace Varnolo.Match.Session.Games;

/// <summary>What online games are worth.</summary>
public interface ILeagues : IService
{
    /// <summary>How many trophies a player wins or, below 0, loses.</summary>
    int GetTrophyEarnedResult(bool isWon, int trophies, int opponentTrophies);

    /// <summary>The coins for a win in the league of so many trophies.</summary>
    int GetCoinRewardForLeague(int trophies);
}
