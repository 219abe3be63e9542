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
    /// <param name="write">The change to the save, which has already been written.</param>
    public void UpdateFromSave(string player, DocumentWrite write)
    {
        if (write.Kind == WriteKind.Delete)
        {
            // Keep the trophies. Otherwise the player could start again and claim more.
            session.Execute("UPDATE cards SET card = NULL WHERE player = $0", player);
            return;
        }
        var concernsProfile = write.Kind == WriteKind.Set || write.Fields.Keys.Any(static field => field.Split('.')[0] == Profile);
        if (!concernsProfile) return;
        if (new DocumentTable(session).ReadField(write.Path, Profile, MaxSubmittedLength) is not IReadOnlyDictionary<string, object?> claimedProfile) return;
        // If the new card is invalid, the player keeps the previous one.
        if (PlayerCards.ReadFromSave(claimedProfile) is not { } card) return;

        var hasChosenName = claimedProfile.GetValueOrDefault(nameof(card.Name)) is string { Length: > 0 };
        if (hasChosenName) card.Name = MakePublicName(player, card.Name);
        var claimedTrophies = claimedProfile.GetValueOrDefault(Trophies) as long? ?? 0;
        Store(player, card, claimedTrophies);
    }

    public int GetTrophies(string player) => FindTrophies(player) ?? 0;

    /// <returns>The number of trophies, or null if the cloud has no card for the player yet.</returns>
    public int? FindTrophies(string player) =>
        session.Query("SELECT trophies FROM cards WHERE player = $0", static row => (int?)row.GetInt32(0), player).FirstOrDefault();

    /// <summary>
    /// Changes the player's trophies and returns the new number, which is never negative. Also called for duels against bots, whose results the cloud can't
    /// check; see <see cref="BotDuels"/>.
    /// </summary>
    public int AddTrophies(string player, int change) => session.Query("""
        INSERT INTO cards (player, country, trophies, version) VALUES ($0, '', $1, $2)
        ON CONFLICT (player) DO UPDATE SET trophies = CASE WHEN cards.trophies + $3 > 0 THEN cards.trophies + $3 ELSE 0 END, version = excluded.version
        RETURNING trophies
        """,
        static row => row.GetInt32(0), player, Math.Max(0, change), session.TakeVersion(), change)[0];

    /// <summary>Returns a document that only contains the card of the player whose id is the path's last name.</summary>
    public CloudDocument Read(CloudPath path) =>
        session.Query($"SELECT {Columns} FROM cards WHERE player = $0 AND {HasCard}", row => Read(row, path), path.Name).FirstOrDefault()
        ?? CloudDocument.Missing(path);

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

    /// <param name="cleanedName">The name that the player has chosen, without the characters that aren't allowed.</param>
    private static string MakePublicName(string player, string? cleanedName) =>
        string.IsNullOrEmpty(cleanedName) ? PlayerNames.MakeUp(player) : Profanity.Mask(cleanedName);

    /// <param name="claimedTrophies">The trophies in the player's save. They only count if the cloud doesn't know the player yet.</param>
    private void Store(string player, MultiplayerProfile card, long claimedTrophies)
    {
        // Don't store a card without a name. Games skip such players, so a leaderboard could end up empty.
        var cardText = string.IsNullOrEmpty(card.Name) ? null : StoredValue.Write(CloudValue.From(card), session.Now);
        var country = card.CountryName ?? "";
        // On the player's own machine, accept all trophies. Cheating there affects no other player, and if the
        // cloud was damaged, the save must be able to restore them.
        var maxTrophies = session.IsShared ? Leagues.Read(session).MaxStartingTrophies : DuelDocument.MaxTrophies;
        // The trophies of an existing card stay, because the cloud has counted them itself.
        session.Execute("""
            INSERT INTO cards (player, card, country, trophies, version, is_person) VALUES ($0, $1, $2, $3, $4, 1)
            ON CONFLICT (player) DO UPDATE
            SET card = excluded.card, country = excluded.country, version = excluded.version, is_person = excluded.is_person
            """,
            player, cardText, country, Math.Clamp(claimedTrophies, 0, maxTrophies), session.TakeVersion());
        GeneratedPlayers.RefreshBoards(session, country);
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
        // Replace the trophies that the player has claimed with those that the cloud has counted.
        card[Trophies] = (long)row.GetInt32(2);
        return new(path, new Dictionary<string, object?> { [Profile] = card }, row.GetInt64(3));
    }
}
