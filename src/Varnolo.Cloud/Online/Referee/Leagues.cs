using Varnolo.Match.Duels;
using Varnolo.Online.Cloud.Backend;

namespace Varnolo.Online.Referee;

/// <summary>The leagues that determine how many trophies the cloud books.</summary>
internal static class Leagues
{
    private static readonly SharedTable<LeagueTable> Table = new("Leagues.json", "leagues", LeagueTable.Read);

    public static LeagueTable Read(CloudSession session) => Table.Read(session);

    extension(LeagueTable table)
    {
        /// <summary>The maximum number of trophies that new players can bring from their earlier games against bots.</summary>
        public int MaxStartingTrophies => Math.Max(0, table.Steps[table.Steps.Count / 2].MaxTrophies);

        /// <summary>Whether this many trophies are enough for the highest league, where wins against bots no longer earn any.</summary>
        public bool IsHighest(int trophies)
        {
            var lastStepBelow = table.Steps[^1].Number - LeagueTable.StepsPerLeague;
            return table.Find(trophies).Number > lastStepBelow;
        }
    }
}
