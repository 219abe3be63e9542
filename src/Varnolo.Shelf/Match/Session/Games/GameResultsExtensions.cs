namespace Varnolo.Match.Session.Games;

/// <summary>Members of <see cref="GameResults"/> that the game doesn't use.</summary>
public static class GameResultsExtensions
{
    extension(GameResults results)
    {
        /// <summary>Returns how many more stones the winner had than the best loser.</summary>
        public float GetMinScoreDifference() => results.Winner.Score - results.Losers.Aggregate(0, static (most, loser) => Math.Max(most, loser.Score));
    }
}
