using Varnolo.Online.Cloud.Remote;
using Varnolo.Online.Referee;

namespace Varnolo.Online.Cloud.Backend;

/// <summary>Which accounts can read or write the documents at a path.</summary>
internal enum AccessGroup
{
    Nobody,

    /// <summary>The account that owns the {player} in the path.</summary>
    Owner,

    /// <summary>The owner, or any account if the {player} has no owner yet. The first one that writes becomes the owner.</summary>
    OwnerOrFirst,

    /// <summary>The accounts of the two players in the {match}.</summary>
    MatchPlayers,
}

/// <summary>What an account can read and write. Everything else is reserved for the cloud's own functions.</summary>
internal sealed class Access
{
    private sealed record Rule(string Path, AccessGroup Reads, AccessGroup Writes)
    {
        public PathPattern Pattern { get; } = new(Path);

        /// <summary>Whether other accounts can read and search the player's card, the public summary of their save, instead of the document.</summary>
        public bool ShowsCard { get; init; }

        /// <summary>The name of a field that works as a password: other accounts can find a document if they know the field's value.</summary>
        public string? Password { get; init; }

        /// <summary>An additional check that a write must pass.</summary>
        public Func<Access, DocumentWrite, bool> CanWrite { get; init; } = static (_, _) => true;

        /// <summary>The maximum total length of the document's path and text.</summary>
        public int MaxLength { get; init; } = DocumentTable.MaxDocumentLength;

        /// <summary>Called instead of writing the document.</summary>
        public Action<CloudSession, DocumentWrite>? InsteadOfWrite { get; init; }

        /// <summary>Called after the write, in the same transaction: if this fails, nothing is written.</summary>
        public Action<CloudSession, DocumentWrite>? AfterWrite { get; init; }
    }

    /// <summary>A document or collection that an account wants to access.</summary>
    /// <param name="Player">The player in the path. Null if the path has none, or is that of a collection with documents of many players.</param>
    /// <param name="Match">The match in the path. Null if the path has none, or is that of a collection with many matches.</param>
    private readonly record struct Place(Rule Rule, string? Player, string? Match);

    /// <summary>The limits for the sessions that a player stores. The game only reads today's, and real ones are half as long.</summary>
    private const int MaxSessions = 100, MaxSessionLength = 500;

    /// <summary>The maximum total length of an account's saves on a shared cloud: three times the length of the largest real save.</summary>
    internal const int MaxTotalSaveLength = 384 * 1024;

    // The first matching rule applies.
    private static readonly Rule[] Rules =
    [
        new("user_saves/{player}", Reads: AccessGroup.Owner, Writes: AccessGroup.OwnerOrFirst) { ShowsCard = true, AfterWrite = CheckSizeAndUpdateCard },
        new("player_cards/{player}", Reads: AccessGroup.Nobody, Writes: AccessGroup.Nobody) { ShowsCard = true },
        new("user_sessions/{player}/sessions/{session}", Reads: AccessGroup.Owner, Writes: AccessGroup.OwnerOrFirst)
        {
            MaxLength = MaxSessionLength, AfterWrite = ForgetOldSessions,
        },
        new("match_queue/{player}", Reads: AccessGroup.Owner, Writes: AccessGroup.OwnerOrFirst)
        {
            Password = MatchQueue.RoomCode,
            InsteadOfWrite = static (session, write) => MatchQueue.HandleWrite(session, write.Path.Names, write),
        },
        new("player_rewards/{player}", Reads: AccessGroup.Owner, Writes: AccessGroup.OwnerOrFirst) { CanWrite = OnlyRemoves },
        new("player_matches/{player}", Reads: AccessGroup.Owner, Writes: AccessGroup.OwnerOrFirst) { CanWrite = OnlyRemoves },
        new("active_games/{match}", Reads: AccessGroup.MatchPlayers, Writes: AccessGroup.MatchPlayers)
        {
            CanWrite = AnnouncesOwnState,
            InsteadOfWrite = static (session, write) => MatchCoordinator.HandleAnnouncement(session, write.Path.Names, write),
        },
        new("active_games/{match}/Actions/{move}", Reads: AccessGroup.MatchPlayers, Writes: AccessGroup.Nobody),
        new("active_games/{match}/{player}/{move}", Reads: AccessGroup.Nobody, Writes: AccessGroup.Owner)
        {
            InsteadOfWrite = static (session, write) => MatchCoordinator.HandleAction(session, write.Path.Names, write),
        },
    ];

    private readonly CloudSession _session;
    private readonly DocumentTable _documents;

    /// <param name="account">The signed-in account, or null if there is none.</param>
    public Access(CloudSession session, string? account)
    {
        _session = session;
        _documents = new(session);
        Players = new(session, account ?? "");
        if (session.Query("SELECT 1 FROM accounts WHERE id = $0", static _ => true, account ?? "").Count == 0)
            throw new CloudException(CloudError.Unauthenticated, "Nobody is signed in");
    }

    /// <summary>The players of the signed-in account.</summary>
    public AccountPlayers Players { get; }

    /// <summary>Whether this account can read the document regardless of its content.</summary>
    public bool CanAlwaysRead(CloudPath path) => CanRead(Find(path, isCollection: false));

    public CloudDocument Read(CloudPath path)
    {
        var place = Find(path, isCollection: false);
        var ownership = FindOwnership(place.Rule.Reads, place);
        if (ownership == Ownership.Own) return _documents.Read(path);
        if (place.Rule.ShowsCard) return new CardTable(_session).Read(path);
        if (ownership == Ownership.Foreign) throw Deny(path);

        // The player has no owner, or the match doesn't exist. Any account may find out that there is no document.
        var document = _documents.Read(path);
        // Check again whether this account is the owner. Any account may have claimed the player since the first check.
        if (document.Exists && !CanAlwaysRead(path)) throw Deny(path);
        return document;
    }

    /// <summary>Returns the document, or all documents in a collection, as text to send to a game.</summary>
    public IReadOnlyList<DocumentChange> ReadTexts(CloudPath path, bool isCollection)
    {
        if (isCollection) CheckCanReadAll(path);
        else if (!CanAlwaysRead(path)) return [CloudWire.ToChange(Read(path))];
        return _documents.ReadTexts(path, isCollection);
    }

    /// <summary>Returns the documents in a collection that have been written since the given version.</summary>
    public IReadOnlyList<CloudDocument> ReadSince(CloudPath collection, long version)
    {
        CheckCanReadAll(collection);
        return _documents.ReadSince(collection, version);
    }

    public IReadOnlyList<CloudDocument> Find(DocumentQuery query) => Find(query, static document => document);

    /// <inheritdoc cref="DocumentTable.Find{T}"/>
    public IReadOnlyList<T> Find<T>(DocumentQuery query, Func<CloudDocument, T> select) where T : class =>
        FindsOnlyCards(query) ? new CardTable(_session).Find(query, select) : _documents.Find(query, select);

    public int Count(DocumentQuery query) => FindsOnlyCards(query) ? new CardTable(_session).Count(query) : _documents.Count(query);

    /// <summary>Executes the writes if none of the documents that were read has changed since.</summary>
    /// <param name="reads">The documents that were read, with their versions at that time.</param>
    /// <returns>False if a document has changed.</returns>
    public bool TryWrite(IReadOnlyList<(CloudPath Path, long Version)> reads, IReadOnlyList<DocumentWrite> writes)
    {
        if (reads.Any(read => ReadVersion(read.Path) != read.Version)) return false;
        foreach (var write in writes)
        {
            // Limit the total size, because other transactions have to wait until everything is written.
            if (_session.Written > DocumentTable.MaxDocumentLength / 2)
                throw new CloudException(CloudError.InvalidArgument, "The changes are too large to be written together");
            Write(write);
        }
        return true;
    }

    /// <summary>Returns the document's version, but only to accounts that can read the document.</summary>
    private long ReadVersion(CloudPath path) => CanAlwaysRead(path) ? _documents.ReadVersion(path) : Read(path).Version;

    private void Write(DocumentWrite write)
    {
        var place = Find(write.Path, isCollection: false);
        var rule = place.Rule;
        var ownership = FindOwnership(rule.Writes, place);
        var becomesOwner = ownership == Ownership.NoOwner && rule.Writes == AccessGroup.OwnerOrFirst;
        if (ownership != Ownership.Own && !becomesOwner) throw Deny(write.Path);
        if (!rule.CanWrite(this, write)) throw Deny(write.Path);

        if (becomesOwner) Players.Claim(place.Player!);
        if (rule.InsteadOfWrite != null) rule.InsteadOfWrite(_session, write);
        else _documents.Write(write, rule.MaxLength);
        rule.AfterWrite?.Invoke(_session, write);
    }

    private static void CheckSizeAndUpdateCard(CloudSession session, DocumentWrite write)
    {
        var player = write.Path.Name!;
        if (session.IsShared)
        {
            var accountSaves = MatchmakingBans.FindAccountPlayers(session, player).Select(write.Path.Parent.Child);
            if (new DocumentTable(session).Measure(accountSaves) > MaxTotalSaveLength)
                throw new CloudException(CloudError.InvalidArgument, "This account's saves would be too large");
        }
        new CardTable(session).UpdateFromSave(player, write);
    }

    private static void ForgetOldSessions(CloudSession session, DocumentWrite write) =>
        new DocumentTable(session).KeepNewest(write.Path.Parent, MaxSessions);

    /// <summary>Whether the write only deletes the document, or the reference to the player's match in it.</summary>
    private static bool OnlyRemoves(Access access, DocumentWrite write)
    {
        if (write.Kind == WriteKind.Delete) return true;
        return write.Kind != WriteKind.Set
            && write.Fields.Count == 1
            && write.Fields.TryGetValue(FirestoreConstants.PlayerActiveMatchDocumentName, out var match)
            && match == null;
    }

    /// <summary>Whether the write only changes whether one of the account's own players is present or wants a rematch.</summary>
    private static bool AnnouncesOwnState(Access access, DocumentWrite write)
    {
        if (write is not { Kind: WriteKind.Update, Fields.Count: 1 }) return false;
        var (field, value) = write.Fields.First();
        var ownSides = access.Players.FindSides(write.Path.Name!) ?? [];
        return value is bool && ownSides.Any(side => field == side + DuelDocument.Present || field == side + DuelDocument.Rematch);
    }

    /// <param name="isCollection">Whether the path is that of a collection instead of a document.</param>
    private static Place Find(CloudPath path, bool isCollection)
    {
        var names = path.Names;
        var rule = Array.Find(Rules, rule => rule.Pattern.Fits(names, isCollection)) ?? throw Deny(path);
        return new(rule, rule.Pattern.Find("{player}", names), rule.Pattern.Find("{match}", names));
    }

    private Ownership FindOwnership(AccessGroup group, Place place) => group switch
    {
        AccessGroup.Owner or AccessGroup.OwnerOrFirst when place.Player != null => Players.FindOwnership(place.Player),
        AccessGroup.MatchPlayers when place.Match != null => Players.FindMatchOwnership(place.Match),
        // Nobody has access, or the collection contains the data of many players.
        _ => Ownership.Foreign,
    };

    private bool CanRead(Place place) => FindOwnership(place.Rule.Reads, place) == Ownership.Own;

    private void CheckCanReadAll(CloudPath collection)
    {
        if (!CanRead(Find(collection, isCollection: true))) throw Deny(collection);
    }

    /// <summary>Whether a search only finds players' cards, because the account can't read the documents.</summary>
    /// <exception cref="CloudException">The account can't search the collection at all.</exception>
    private bool FindsOnlyCards(DocumentQuery query)
    {
        var place = Find(query.Collection, isCollection: true);
        if (CanRead(place) || KnowsPassword(place.Rule, query)) return false;
        if (!place.Rule.ShowsCard) throw Deny(query.Collection);
        return true;
    }

    private static bool KnowsPassword(Rule rule, DocumentQuery query) =>
        rule.Password != null
        && query.Filters.Any(filter => filter.Field == rule.Password && filter is { Comparison: Comparison.Equal, Value: string { Length: > 0 } });

    private static CloudException Deny(CloudPath path) => new(CloudError.PermissionDenied, $"Access to {path} denied");
}
