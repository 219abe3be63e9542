using Newtonsoft.Json.Linq;
using Varnolo.Online.Cloud.Backend;

namespace Varnolo.Online.Referee;

/// <summary>
/// Company for the first players on a leaderboard: made-up ones, whose trophies move a little every day. They leave a
/// board as people fill it.
/// </summary>
internal static class GeneratedPlayers
{
    /// <summary>So many a board has as long as there is nobody else.</summary>
    public const int InWorld = 300, InCountry = 20;

    private const string World = "", Prefix = "generated ";

    /// <summary>
    /// Leaves out those of single countries, else the world's board would grow with each country that somebody names. In
    /// order, their ids lie between those of the world's and all others, so that an index is enough to tell.
    /// </summary>
    public const string AreInWorld = $"NOT (player >= '{Prefix};' AND player < 'generated!')";

    // Few have many: the last ones of a board are close together.
    private const double MostTrophies = 1850, Steepness = 2.2;

    private static readonly Lazy<string[]> Names = new(static () =>
    {
        using var reader = new StreamReader(typeof(GeneratedPlayers).Assembly.GetManifestResourceStream("BotNames.json")!);
        return JObject.Parse(reader.ReadToEnd())["botNames"]!.ToObject<string[]>()!;
    });

    /// <summary>Whether that is the id of one, in whose name nobody may write.</summary>
    public static bool IsOne(string player) => player.StartsWith(Prefix, StringComparison.Ordinal);

    /// <summary>Somebody of that country shows himself: his boards and the world's have company by today's state.</summary>
    public static void Join(CloudSession session, string country)
    {
        // A made-up country would bring made-up players with it, and so would the next one.
        if (!Countries.Exists(country)) country = World;
        var day = session.Now.ToDateTime().Date.Ticks / TimeSpan.TicksPerDay;
        var filled = session.Query(
            "SELECT country FROM generated_boards WHERE day = $0 AND country IN ($1, $2)", static row => row.GetString(0), day, World, country);
        foreach (var board in ((string[])[World, country]).Distinct().Except(filled)) Fill(session, board, day);
    }

    private static void Fill(CloudSession session, string country, long day)
    {
        // Others may be filling it just now, or have done so since the question.
        var isMine = session.TryLock($"board {country}") && session.Execute("""
            INSERT INTO generated_boards (country, day) VALUES ($0, $1)
            ON CONFLICT (country) DO UPDATE SET day = excluded.day WHERE generated_boards.day <> excluded.day
            """, country, day) > 0;
        if (!isMine) return;
        // All who write wait for this, so it looks at few of the players that there are.
        session.Execute("DELETE FROM cards WHERE card IS NOT NULL AND is_person = 0 AND country = $0", country);
        var (place, arguments) = country == World ? ("", (object[])[]) : (" AND country = $0", [country]);
        var people = session.Query(
            $"SELECT count(*) FROM (SELECT 1 FROM cards WHERE card IS NOT NULL AND is_person = 1{place} LIMIT {InWorld}) people",
            static row => row.GetInt64(0), arguments)[0];
        var wanted = (country == World ? InWorld : InCountry) - people;
        for (var i = 0; i < wanted; i++)
        {
            var card = new Dictionary<string, object?> { ["Name"] = GetName(country, i), ["CountryName"] = country };
            session.Execute("""
                INSERT INTO cards (player, card, country, trophies, version, is_person) VALUES ($0, $1, $2, $3, $4, 0)
                ON CONFLICT (player) DO NOTHING
                """,
                $"{Prefix}{country}:{i}", StoredValue.Write(card, session.Now), country, GetTrophies(country, i, day), session.TakeVersion());
        }
    }

    private static string GetName(string country, int number)
    {
        var names = Names.Value;
        // By steps that share no factor with most lengths of the list, so that neighbours of a board are called differently.
        var name = names[(Shuffle(country) + number * 37) % names.Length];
        return Shuffle(name + country + number) % 3 == 0 ? $"{name}{Shuffle(name + number) % 90 + 10}" : name;
    }

    private static int GetTrophies(string country, int number, long day)
    {
        var rank = (number + .5) / (country == World ? InWorld : InCountry);
        var pace = 3 + Shuffle(country + number) % 9;
        return Math.Max(0, (int)(MostTrophies * Math.Pow(1 - rank, Steepness) + 25 * Math.Sin((day + number) / (double)pace)));
    }

    /// <summary>The same number for the same text in every process.</summary>
    private static int Shuffle(string text) => (int)(text.Aggregate(2166136261u, static (hash, letter) => (hash ^ letter) * 16777619u) >> 1);
}
