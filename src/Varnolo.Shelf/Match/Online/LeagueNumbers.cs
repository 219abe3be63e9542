using Varnolo.Match.Duels;

namespace Varnolo.Match.Online;

internal static class LeagueNumbers
{
    extension(LeagueStep step)
    {
        /// <summary>The step's number, under the name that it has in the table of leagues.</summary>
        public int League => step.Number;
    }
}
