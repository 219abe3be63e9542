using Varnolo.Online.Cloud.Remote;
using Varnolo.Online.Referee;

namespace Varnolo.Online.Cloud.Backend;

internal enum AccessGroup
{
    Nobody,
    Everybody,

    /// <summary>The account that owns the {player} in the path. If the player has no owner yet, the first account to write as them becomes the owner.</summary>
    Owner,

    /// <summary>The accounts of the two players in the {match}.</summary>
    Players,
}

/// <summary>What an account can read and write. Everything else is reserved for the cloud's own functions.</summary>
internal sealed class Access
{
    private delegate void Work(CloudSession session, string[] names, DocumentWrite write);

    private sealed record Rule(string Path, AccessGroup Reads, AccessGroup Writes)
    {
        private readonly PathPattern _pattern = new(Path);

        /// <summary>Whether other accounts can read and search the player's card, the public summary of their save, instead of the document.</summary>
        public bool ShowsCard { get; init; }

        /// <summary>The name of a field that works as a password: other accounts can find a document if they know the field's value.</summary>
        public string? Password { get; init; }

        /// <summary>An additional check that a write must pass.</summary>
        public Func<Access, string[], DocumentWrite, bool>? CanWrite { get; init; }

        /// <summary>Whether writing such a document makes the account the owner of a player who has none.</summary>
        public bool TakesNewPlayers { get; init; } = true;

        /// <summary>The maximum total length of the document's path and text.</summary>
        public int MaxLength { get; init; } = DocumentTable.MaxDocumentLength;

        /// <summary>Called instead of writing the document.</summary>
        public Work? InsteadOfWrite { get; init; }

        /// <summary>Called after the write, in the same transaction: if this fails, nothing is written.</summary>
        public Work? AfterWrite { get; init; }

        public int PlayerPosition => _pattern.Find("{player}");

        public bool Fits(string[] names) => _pattern.Fits(names);
    }

    /// <summary>
    /// How much an account can store on a shared cloud, which otherwise keeps everything forever. A few players are enough, because an account gets its own
    /// player back if a save is lost. The oldest sessions are deleted, because the game only reads today's. Real sessions are half as long as allowed.
    /// </summary>
    private const int MaxPlayers = 5, MaxSessions = 100, MaxSessionLength = 500;

    /// <summary>The maximum total length of an account's saves: three times the length of the largest real save.</summary>
    internal const int MaxTotalSaveLength = 384 * 1024;

    /// <summary>The maximum length of a player id, which is also part of opponents' requests and paths. The game's own ids are shorter.</summary>
    private const int MaxPlayerIdLength = 128;

    // The first matching rule applies.
    private static readonly Rule[] Rules =
    [
        new("user_saves/{player}", Reads: AccessGroup.Owner, Writes: AccessGroup.Owner) { ShowsCard = true, AfterWrite = CheckSizeAndUpdateCard },
        new("player_cards/{player}", Reads: AccessGroup.Nobody, Writes: AccessGroup.Nobody) { ShowsCard = true },
        new("user_sessions/{player}/sessions/{session}", Reads: AccessGroup.Owner, Writes: AccessGroup.Owner)
        {
            MaxLength = MaxSessionLength, AfterWrite = ForgetOldSessions,
        },
        new("match_queue/{player}", Reads: AccessGroup.Owner, Writes: AccessGroup.Owner)
        {
            Password = MatchQueue.RoomCode, InsteadOfWrite = MatchQueue.HandleWrite,
        },
        new("player_rewards/{player}", Reads: AccessGroup.Owner, Writes: AccessGroup.Owner) { CanWrite = OnlyRemoves },
        new("player_matches/{player}", Reads: AccessGroup.Owner, Writes: AccessGroup.Owner) { CanWrite = OnlyRemoves },
        new("active_games/{match}", Reads: AccessGroup.Players, Writes: AccessGroup.Players)
        {
            CanWrite = AnnouncesOwnState, InsteadOfWrite = MatchCoordinator.HandleAnnouncement,
        },
        new("active_games/{match}/Actions/{move}", Reads: AccessGroup.Players, Writes: AccessGroup.Nobody),
        new("active_games/{match}/{player}/{move}", Reads: AccessGroup.Nobody, Writes: AccessGroup.Owner)
        {
            TakesNewPlayers = false, InsteadOfWrite = MatchCoordinator.HandleAction,
        },
    ];

    private readonly CloudSession _session;
    private readonly DocumentTable _documents;
    private readonly string _account;

    /// <summary>Caches which players belong to this account, and which sides it plays on in each match. Neither ever changes once it is known.</summary>
    private readonly Dictionary<string, bool> _ownership = [];
    private readonly Dictionary<string, List<string>> _sidesByMatch = [];

    /// <param name="account">The signed-in account, or null if there is none.</param>
    public Access(CloudSession session, string? account)
    {
        _session = session;
        _documents = new(session);
        _account = account ?? "";
        _ownership[_account] = true;
        if (session.Query("SELECT 1 FROM accounts WHERE id = $0", static _ => true, _account).Count == 0)
            throw new CloudException(CloudError.Unauthenticated, "Nobody is signed in");
    }

    public CloudDocument Read(CloudPath path)
    {
        var (rule, names) = Find(path);
        var isAllowed = IsInGroup(rule.Reads, rule, names);
        if (isAllowed != true && rule.ShowsCard) return new CardTable(_session).Read(path, names[rule.PlayerPosition]);
        var document = _documents.Read(path);
        // Check the owner again. If the player had none when the rule was checked, another account may have claimed them since.
        return isAllowed == true || isAllowed == null && (!document.Exists || IsInGroup(rule.Reads, rule, names) == true) ? document : throw Deny(path);
    }

    /// <summary>Returns the document, or all documents in a collection, as text to send to a game.</summary>
    public IReadOnlyList<DocumentChange> ReadTexts(CloudPath path, bool isCollection)
    {
        if (isCollection ? MayReadAll(path, out _) : CanAlwaysRead(path)) return _documents.ReadTexts(path, isCollection);
        return isCollection ? throw Deny(path) : [CloudWire.ToChange(Read(path))];
    }

    /// <summary>Whether this account can read the document regardless of its content.</summary>
    public bool CanAlwaysRead(CloudPath path) => Find(path) is var (rule, names) && IsInGroup(rule.Reads, rule, names) == true;

    /// <summary>Returns the documents in a collection that have been written since the given version.</summary>
    public IReadOnlyList<CloudDocument> ReadSince(CloudPath collection, long version) =>
        MayReadAll(collection, out _) ? _documents.ReadSince(collection, version) : throw Deny(collection);

    public IReadOnlyList<CloudDocument> Find(DocumentQuery query) => Find(query, static document => document);

    /// <inheritdoc cref="DocumentTable.Find{T}"/>
    public IReadOnlyList<T> Find<T>(DocumentQuery query, Func<CloudDocument, T> select) where T : class
    {
        if (MayReadAll(query.Collection, out var rule) || KnowsPassword(rule, query)) return _documents.Find(query, select);
        return rule.ShowsCard ? new CardTable(_session).Find(query, select) : throw Deny(query.Collection);
    }

    public int Count(DocumentQuery query)
    {
        if (MayReadAll(query.Collection, out var rule) || KnowsPassword(rule, query)) return _documents.Count(query);
        return rule.ShowsCard ? new CardTable(_session).Count(query) : throw Deny(query.Collection);
    }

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

    /// <summary>Returns the players that this account owns, oldest first. The first one has the account's own id.</summary>
    public IReadOnlyList<string> FindPlayers() =>
        [_account, .. _session.Query("SELECT id FROM players WHERE account = $0 ORDER BY rowid", static row => row.GetString(0), _account)];

    /// <summary>
    /// Whether a lock protects one of the account's players or a match that the account plays in. Null if the player has no owner yet, if the match doesn't
    /// exist, or if the lock is for something else.
    /// </summary>
    public bool? OwnsLock(string name) => CloudPath.Parse(name).Names switch
    {
        [FirestoreConstants.ActiveGamesCollectionName, _, ..] names => PlaysIn(names),
        [_, var player, ..] => Owns(player),
        _ => null,
    };

    /// <summary>Checks that the calling account owns the player. If the player has no owner, the account becomes the owner.</summary>
    public void ActAs(string player)
    {
        if (Owns(player) is not { } isOwn) Claim(player);
        else if (!isOwn) throw new CloudException(CloudError.PermissionDenied, $"'{player}' belongs to another account");
    }

    /// <summary>Returns the document's version, but only to accounts that can read the document.</summary>
    private long ReadVersion(CloudPath path) => CanAlwaysRead(path) ? _documents.ReadVersion(path) : Read(path).Version;

    private void Write(DocumentWrite write)
    {
        var (rule, names) = Find(write.Path);
        var isAllowed = IsInGroup(rule.Writes, rule, names);
        var isNew = isAllowed == null && rule.Writes == AccessGroup.Owner && rule.TakesNewPlayers;
        if (isAllowed != true && !isNew || rule.CanWrite?.Invoke(this, names, write) == false) throw Deny(write.Path);
        if (isNew) Claim(names[rule.PlayerPosition]);
        if (rule.InsteadOfWrite != null) rule.InsteadOfWrite(_session, names, write);
        else _documents.Write(write, rule.MaxLength);
        rule.AfterWrite?.Invoke(_session, names, write);
    }

    private static void CheckSizeAndUpdateCard(CloudSession session, string[] names, DocumentWrite write)
    {
        if (session.IsShared
                && new DocumentTable(session).Measure(MatchmakingBans.FindAccountPlayers(session, names[1]).Select(write.Path.Parent.Child)) > MaxTotalSaveLength)
            throw new CloudException(CloudError.InvalidArgument, "This account's saves would be too large");
        CardTable.UpdateFromSave(session, names, write);
    }

    private static void ForgetOldSessions(CloudSession session, string[] names, DocumentWrite write) =>
        new DocumentTable(session).KeepNewest(write.Path.Parent, MaxSessions);

    private static bool OnlyRemoves(Access access, string[] names, DocumentWrite write) =>
        write.Kind == WriteKind.Delete
        || write.Kind != WriteKind.Set
            && write.Fields is { Count: 1 } fields
            && fields.TryGetValue(FirestoreConstants.PlayerActiveMatchDocumentName, out var match)
            && match == null;

    private static bool AnnouncesOwnState(Access access, string[] names, DocumentWrite write) =>
        write is { Kind: WriteKind.Update, Fields.Count: 1 } && write.Fields.First() is { Value: bool } field
        && access.FindSides(names)!.Exists(side => field.Key == side + DuelDocument.Present || field.Key == side + DuelDocument.Rematch);

    private static (Rule Rule, string[] Names) Find(CloudPath path)
    {
        var names = path.Names;
        return (Array.Find(Rules, rule => rule.Fits(names)) ?? throw Deny(path), names);
    }

    private bool MayReadAll(CloudPath collection, out Rule rule)
    {
        // Any document name will do, because the query covers the whole collection.
        (rule, var names) = Find(collection.Child("*"));
        var isAboutOnePlayer = rule.PlayerPosition >= 0 && rule.PlayerPosition < names.Length - 1;
        return rule.Reads == AccessGroup.Everybody || (isAboutOnePlayer || rule.Reads == AccessGroup.Players) && IsInGroup(rule.Reads, rule, names) == true;
    }

    private static bool KnowsPassword(Rule rule, DocumentQuery query) =>
        rule.Password != null
        && query.Filters.Any(filter => filter.Field == rule.Password && filter is { Comparison: Comparison.Equal, Value: string { Length: > 0 } });

    /// <summary>Whether this account is in the group. Null if the player has no owner yet, or if the match doesn't exist.</summary>
    private bool? IsInGroup(AccessGroup group, Rule rule, string[] names) => group switch
    {
        AccessGroup.Everybody => true,
        AccessGroup.Owner => Owns(names[rule.PlayerPosition]),
        AccessGroup.Players => PlaysIn(names),
        _ => false,
    };

    /// <summary>Whether the player belongs to this account. The player with the account's own id always does. Null if the player has no owner yet.</summary>
    private bool? Owns(string player)
    {
        if (_ownership.TryGetValue(player, out var isOwn)) return isOwn;
        var owners = _session.Query(
            "SELECT id FROM accounts WHERE id = $0 UNION ALL SELECT account FROM players WHERE id = $0", static row => row.GetString(0), player);
        return owners is [var owner, ..] ? _ownership[player] = owner == _account : null;
    }

    private bool? PlaysIn(string[] names) => FindSides(names) is { } sides ? sides.Count > 0 : null;

    /// <summary>Returns the sides that this account plays on: "player1", "player2" or both. Null if the match doesn't exist.</summary>
    private List<string>? FindSides(string[] names)
    {
        if (_sidesByMatch.TryGetValue(names[1], out var sides)) return sides;
        var match = _documents.Read(CloudPath.Of(names[0], names[1]));
        return match.Exists
            ? _sidesByMatch[names[1]] = new List<string> { FirestoreConstants.PlayerId1FieldName, FirestoreConstants.PlayerId2FieldName }
                .FindAll(side => match.TryGet<string>(side, out var player) && Owns(player) == true)
            : null;
    }

    private void Claim(string player)
    {
        // Reject the id of another account, even if this server doesn't know it yet: accounts have the same id on every server, and its owner may still sign in
        // here.
        var isTaken = AccountKey.FindAccount(player) is { } owner && owner != _account;
        if (GeneratedPlayers.IsGenerated(player) || _session.IsShared && (isTaken || Uri.EscapeDataString(player).Length > MaxPlayerIdLength))
            throw new CloudException(CloudError.PermissionDenied, $"'{player}' is not a valid player id");
        if (_session.IsShared
                && _session.Query("SELECT count(*) FROM players WHERE account = $0", static row => row.GetInt64(0), _account)[0] >= MaxPlayers)
            throw new CloudException(CloudError.PermissionDenied, "This account has too many players");
        if (!_session.TryLock($"player {player}")) throw new CloudException(CloudError.Unavailable, $"Another account is claiming '{player}'");
        _session.Execute("INSERT INTO players (id, account) VALUES ($0, $1)", player, _account);
    }

    private static CloudException Deny(CloudPath path) => new(CloudError.PermissionDenied, $"Access to {path} denied");
}
