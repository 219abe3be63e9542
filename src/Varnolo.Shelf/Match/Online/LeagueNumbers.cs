using Varnolo.Match.Duels;

namespace Varnolo.Match.Online;

/// <summary>A second name for the number of a league step.</summary>
internal static class LeagueNumbers
{
    extension(LeagueStep step)
    {
        /// <summary>The step's number. The table of leagues calls it "league" too.</summary>
        public int League => step.Number;
    }
}
