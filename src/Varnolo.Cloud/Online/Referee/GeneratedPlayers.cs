using Newtonsoft.Json.Linq;
using Varnolo.Online.Cloud.Backend;

namespace Varnolo.Online.Referee;

/// <summary>
/// Made-up players that fill a leaderboard while it has few real ones. Their trophies change a little every day. They
/// disappear as real players join.
/// </summary>
internal static class GeneratedPlayers
{
    /// <summary>How many made-up players a leaderboard has while there are no real ones.</summary>
    public const int InWorld = 300, InCountry = 20;

    private const string World = "", Prefix = "generated ";

    /// <summary>In the order of ids, comes after the world's made-up players ("generated :5") and before those of countries ("generated Spain:5").</summary>
    private const string StartOfCountries = $"{Prefix};";

    /// <summary>In the order of ids, comes after all made-up players.</summary>
    private const string EndOfCountries = "generated!";

    /// <summary>
    /// An SQL condition for the world leaderboard that excludes the made-up players of individual countries. Otherwise it would grow with each
    /// country that a player names. It's a range of ids, so that the database can use its index.
    /// </summary>
    public const string AreInWorld = $"NOT (player >= '{StartOfCountries}' AND player < '{EndOfCountries}')";

    // The distribution of trophies: only a few players have many, and the totals at the bottom of a leaderboard are close together.
    private const double MaxTrophies = 1850, Steepness = 2.2;

    /// <summary>How far the trophies of a made-up player move from their average.</summary>
    private const double MaxDeviation = 25;

    private static readonly Lazy<string[]> Names = new(static () =>
    {
        using var reader = new StreamReader(typeof(GeneratedPlayers).Assembly.GetManifestResourceStream("BotNames.json")!);
        return JObject.Parse(reader.ReadToEnd())["botNames"]!.ToObject<string[]>()!;
    });

    /// <summary>Whether this is the id of a made-up player. Real accounts can't have such ids.</summary>
    public static bool IsGenerated(string player) => player.StartsWith(Prefix, StringComparison.Ordinal);

    /// <summary>
    /// Updates the made-up players of the world and of one country, at most once a day. Called when a player from that country stores their card.
    /// </summary>
    public static void RefreshBoards(CloudSession session, string country)
    {
        // Invented countries don't get made-up players of their own.
        if (!Countries.Exists(country)) country = World;
        var day = session.Now.ToDateTime().Date.Ticks / TimeSpan.TicksPerDay;
        var filled = session.Query(
            "SELECT country FROM generated_boards WHERE day = $0 AND country IN ($1, $2)", static row => row.GetString(0), day, World, country);
        foreach (var board in ((string[])[World, country]).Distinct().Except(filled)) Fill(session, board, day);
    }

    private static void Fill(CloudSession session, string country, long day)
    {
        if (!TryBeginFilling(session, country, day)) return;
        // Find them by the start of their ids: in the order of ids, ";" follows ":". A search by country would also read the cards of all its real players,
        // and with SQLite, everybody would have to wait for that.
        session.Execute("DELETE FROM cards WHERE player >= $0 AND player < $1 AND is_person = 0", $"{Prefix}{country}:", $"{Prefix}{country};");
        var missingCount = GetPlayerCount(country) - CountRealPlayers(session, country);
        for (var i = 0; i < missingCount; i++)
        {
            var card = new Dictionary<string, object?> { ["Name"] = GetName(country, i), ["CountryName"] = country };
            session.Execute("""
                INSERT INTO cards (player, card, country, trophies, version, is_person) VALUES ($0, $1, $2, $3, $4, 0)
                ON CONFLICT (player) DO NOTHING
                """,
                $"{Prefix}{country}:{i}", StoredValue.Write(card, session.Now), country, GetTrophies(country, i, day), session.TakeVersion());
        }
    }

    /// <returns>False if another transaction is filling the leaderboard, or has already filled it today.</returns>
    private static bool TryBeginFilling(CloudSession session, string country, long day) =>
        session.TryLock($"board {country}") && session.Execute("""
            INSERT INTO generated_boards (country, day) VALUES ($0, $1)
            ON CONFLICT (country) DO UPDATE SET day = excluded.day WHERE generated_boards.day <> excluded.day
            """, country, day) > 0;

    /// <summary>Counts the real players of a country or the world. Stops at <see cref="InWorld"/>, because other transactions are waiting.</summary>
    private static long CountRealPlayers(CloudSession session, string country)
    {
        var condition = country == World ? "" : " AND country = $0";
        object[] arguments = country == World ? [] : [country];
        return session.Query(
            $"SELECT count(*) FROM (SELECT 1 FROM cards WHERE card IS NOT NULL AND is_person = 1{condition} LIMIT {InWorld}) people",
            static row => row.GetInt64(0), arguments)[0];
    }

    /// <summary>How many players a leaderboard has at least.</summary>
    private static int GetPlayerCount(string country) => country == World ? InWorld : InCountry;

    private static string GetName(string country, int number)
    {
        var names = Names.Value;
        // With a step of 37, neighbours on a leaderboard have different names, and hardly any name repeats before all have been used.
        var name = names[(Hash(country) + number * 37) % names.Length];
        // A third of the players have a two-digit number after their name.
        var hasNumber = Hash(name + country + number) % 3 == 0;
        return hasNumber ? $"{name}{Hash(name + number) % 90 + 10}" : name;
    }

    private static int GetTrophies(string country, int number, long day)
    {
        // From 0 for the best player to 1 for the last one.
        var rank = (number + .5) / GetPlayerCount(country);
        var average = MaxTrophies * Math.Pow(1 - rank, Steepness);
        // Some players' trophies rise and fall within weeks, others' within months.
        var pace = 3 + Hash(country + number) % 9;
        var change = MaxDeviation * Math.Sin((day + number) / (double)pace);
        return Math.Max(0, (int)(average + change));
    }

    /// <summary>Returns the same number for the same text in every process, unlike the runtime's own hash. This is FNV-1a without its lowest bit.</summary>
    private static int Hash(string text) => (int)(text.Aggregate(2166136261u, static (hash, letter) => (hash ^ letter) * 16777619u) >> 1);
}
