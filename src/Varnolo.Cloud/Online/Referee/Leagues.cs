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
        /// <summary>The most trophies that a player can have when they first connect. They have won them against bots.</summary>
        public int MaxStartingTrophies => Math.Max(0, table.Steps[table.Steps.Count / 2].MaxTrophies);

        /// <summary>Whether this is in the highest league. Wins against bots lead up to it, but no further within it.</summary>
        public bool IsHighest(int trophies) => table.Find(trophies).League > table.Steps[^1].League - LeagueTable.StepsPerLeague;
    }
}
