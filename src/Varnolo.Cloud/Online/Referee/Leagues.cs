using Varnolo.Match.Duels;
using Varnolo.Online.Cloud.Backend;

namespace Varnolo.Online.Referee;

/// <summary>The leagues by which the cloud books: those that the games have too, unless the cloud gives them others.</summary>
internal static class Leagues
{
    private const string RemoteKey = "leagues";

    private static readonly Lazy<LeagueTable> Shipped = new(static () =>
    {
        using var reader = new StreamReader(typeof(Leagues).Assembly.GetManifestResourceStream("Leagues.json")!);
        return LeagueTable.Read(reader.ReadToEnd());
    });

    private static (string Text, LeagueTable Table)? _remote;

    public static LeagueTable Read(CloudSession session)
    {
        if (session.Query("SELECT text FROM remote_values WHERE key = $0", static row => row.GetString(0), RemoteKey) is not [var text]) return Shipped.Value;
        if (_remote is { } known && known.Text == text) return known.Table;
        try
        {
            _remote = (text, LeagueTable.Read(text));
        }
        catch (Exception exception)
        {
            // Whatever is wrong with it: no save and no duel could do without one.
            Log.Error($"[Leagues] The cloud's own table cannot be used: {exception.Message}");
            _remote = (text, Shipped.Value);
        }
        return _remote.Value.Table;
    }

    extension(LeagueTable table)
    {
        /// <summary>So many trophies a player may have at his first visit: he has won them against bots.</summary>
        public int MostToBringAlong => Math.Max(0, table.Steps[table.Steps.Count / 2].MaxTrophies);

        /// <summary>Bots lead up to the highest league, but not on in it.</summary>
        public bool IsHighest(int trophies) => table.Find(trophies).League > table.Steps[^1].League - LeagueTable.StepsPerLeague;
    }
}
