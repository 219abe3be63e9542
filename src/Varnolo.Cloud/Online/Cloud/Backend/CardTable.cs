using System.Data.Common;
using Varnolo.Online.Referee;

namespace Varnolo.Online.Cloud.Backend;

/// <summary>
/// Stores what others can see of each player, and the player's trophies as counted by the cloud. Leaderboards only read these cards, because reading whole
/// saves would take a hundred times as long.
/// </summary>
internal sealed class CardTable(CloudSession session)
{
    private const string Profile = FirestoreConstants.MultiplayerProfileFieldName, Trophies = "Trophies", CountryName = "CountryName";

    /// <summary>The fields by which cards can be searched.</summary>
    private const string TrophiesField = $"{Profile}.{Trophies}", CountryField = $"{Profile}.{CountryName}";

    private const string Columns = "player, card, trophies, version", HasCard = "card IS NOT NULL";

    internal const int MaxAtOnce = 200;

    /// <summary>The maximum length of a card that is sent to a game.</summary>
    internal const int LongestShown = 6 * 1024;

    /// <summary>The maximum length of a submitted card: several times that of the longest valid one.</summary>
    private const int MaxSubmittedLength = 16 * 1024;

    /// <summary>Updates the card from the player's save. The trophies in the save only count when the card is created, and only up to a limit.</summary>
    public static void UpdateFromSave(CloudSession session, string[] names, DocumentWrite write)
    {
        var player = names[1];
        if (write.Kind == WriteKind.Delete)
        {
            // Keep the trophies. Otherwise the player could start again and claim more.
            session.Execute("UPDATE cards SET card = NULL WHERE player = $0", player);
            return;
        }
        if (write.Kind != WriteKind.Set && !write.Fields.Keys.Any(static field => field.Split('.')[0] == Profile)) return;
        if (new DocumentTable(session).ReadField(write.Path, Profile, MaxSubmittedLength) is not IReadOnlyDictionary<string, object?> claimedProfile) return;
        // If the new card is invalid, the player keeps the previous one.
        if (PlayerCards.Read(claimedProfile) is not { } card) return;
        if (claimedProfile.GetValueOrDefault(nameof(card.Name)) is string { Length: > 0 })
            card.Name = card.Name is { Length: > 0 } name ? Profanity.Mask(name) : PlayerNames.MakeUp(player);
        // Don't store a card without a name. Games skip such players, so a leaderboard could end up empty.
        var cardText = card.Name is { Length: > 0 } ? StoredValue.Write(CloudValue.From(card), session.Now) : null;
        var country = card.CountryName ?? "";
        // On the player's own machine, accept all trophies: cheating harms nobody there, and the save must be able to restore them if the cloud was damaged.
        var maxTrophies = session.IsShared ? Leagues.Read(session).MaxStartingTrophies : DuelDocument.MaxTrophies;
        var trophies = Math.Clamp(claimedProfile.GetValueOrDefault(Trophies) as long? ?? 0, 0, maxTrophies);
        session.Execute("""
            INSERT INTO cards (player, card, country, trophies, version) VALUES ($0, $1, $2, $3, $4)
            ON CONFLICT (player) DO UPDATE SET card = excluded.card, country = excluded.country, version = excluded.version, is_person = 1
            """,
            player, cardText, country, trophies, session.TakeVersion());
        GeneratedPlayers.RefreshBoards(session, country);
    }

    public int GetTrophies(string player) => FindTrophies(player) ?? 0;

    /// <returns>The number of trophies, or null if the cloud has no card for the player yet.</returns>
    public int? FindTrophies(string player) =>
        session.Query("SELECT trophies FROM cards WHERE player = $0", static row => (int?)row.GetInt32(0), player).FirstOrDefault();

    /// <summary>Changes the player's trophies and returns the new number, which is never negative.</summary>
    public int Book(string player, int change) => session.Query("""
        INSERT INTO cards (player, country, trophies, version) VALUES ($0, '', $1, $2)
        ON CONFLICT (player) DO UPDATE SET trophies = CASE WHEN cards.trophies + $3 > 0 THEN cards.trophies + $3 ELSE 0 END, version = excluded.version
        RETURNING trophies
        """,
        static row => row.GetInt32(0), player, Math.Max(0, change), session.TakeVersion(), change)[0];

    /// <summary>Returns a document that only contains the player's card.</summary>
    public CloudDocument Read(CloudPath path, string player) =>
        session.Query($"SELECT {Columns} FROM cards WHERE player = $0 AND {HasCard}", row => Read(row, path), player).FirstOrDefault() ?? new(path, null, 0);

    /// <inheritdoc cref="DocumentTable.Find{T}"/>
    public List<T> Find<T>(DocumentQuery query, Func<CloudDocument, T> select) where T : class
    {
        var conditions = Filter(query);
        // Reject any other order. There are hundreds of thousands of cards, and only their trophies have an index.
        if (query.Order != null && FindColumn(query.Order) != "trophies")
            throw new CloudException(CloudError.InvalidArgument, "Cards can only be sorted by trophies");
        var direction = query.IsDescending ? "DESC" : "ASC";
        var order = query.Order == null ? "" : $"trophies {direction}, ";
        return session.Find(
            $"SELECT {Columns} FROM cards WHERE {conditions} ORDER BY {order}player {direction} LIMIT {Math.Min(query.Limit ?? MaxAtOnce, MaxAtOnce)}",
            row => select(Read(row, query.Collection.Child(row.GetString(0)))), conditions.Arguments);
    }

    public int Count(DocumentQuery query)
    {
        var conditions = Filter(query);
        return (int)session.Query($"SELECT count(*) FROM cards WHERE {conditions}", static row => row.GetInt64(0), conditions.Arguments)[0];
    }

    private static SqlConditions Filter(DocumentQuery query)
    {
        var conditions = new SqlConditions();
        conditions.Add(HasCard);
        var isForCountry = query.Filters.Any(static filter => filter.Field == CountryField);
        if (!isForCountry) conditions.Add(GeneratedPlayers.AreInWorld);
        foreach (var filter in query.Filters)
        {
            var column = FindColumn(filter.Field);
            var isComparable = filter.Field == CountryField ? filter.Value is string : filter.Value is long;
            if (!isComparable) throw new CloudException(CloudError.InvalidArgument, $"{filter.Field} does not support this comparison");
            conditions.Add($"{column} {DocumentTable.ToSql(filter.Comparison)} {conditions.AddArgument(filter.Value)}");
        }
        return conditions;
    }

    private static string FindColumn(string field) => field switch
    {
        TrophiesField => "trophies",
        CountryField => "country",
        _ => throw new CloudException(CloudError.PermissionDenied, $"Cards cannot be searched by {field}"),
    };

    private static CloudDocument Read(DbDataReader row, CloudPath path)
    {
        var card = ((IReadOnlyDictionary<string, object?>)StoredValue.Read(row.GetString(1))!).ToDictionary();
        card[Trophies] = (long)row.GetInt32(2);
        return new(path, new Dictionary<string, object?> { [Profile] = card }, row.GetInt64(3));
    }
}
