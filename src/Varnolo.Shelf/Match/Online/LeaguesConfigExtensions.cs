using Varnolo.Match.Duels;

namespace Varnolo.Match.Online;

/// <summary>Members of <see cref="LeaguesConfig"/> that the game doesn't use.</summary>
internal static class LeaguesConfigExtensions
{
    extension(LeaguesConfig)
    {
        /// <summary>The trophies won or lost, by the number of steps between the players.</summary>
        public static IReadOnlyDictionary<int, TrophiesWonOrLost> LeagueDifferenceTrophiesWonOrLost =>
            LeaguesConfig.Instance.Data.Differences.ToDictionary(static row => row.LeagueTrophiesDifference);
    }
}
