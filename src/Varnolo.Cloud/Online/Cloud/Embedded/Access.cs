namespace Varnolo.Online.Cloud.Embedded;

internal enum Who
{
    Nobody,
    Everybody,

    /// <summary>The account that the {player} of the path belongs to. Who first writes in a player's name owns it.</summary>
    Owner,

    /// <summary>The two players of the {match}.</summary>
    Players,
}

/// <summary>What the players of one account may see and change. All else is left to the cloud's own functions.</summary>
internal sealed class Access
{
    private sealed record Rule(string Path, Who Reads, Who Writes)
    {
        private readonly PathPattern _pattern = new(Path);

        /// <summary>The only field that others see, and can search by.</summary>
        public string? PublicField { get; init; }

        /// <summary>Further limits to what may be written.</summary>
        public Func<Access, string[], DocumentWrite, bool>? Only { get; init; }

        public int PlayerPosition => _pattern.Find("{player}");

        public bool Fits(string[] names) => _pattern.Fits(names);
    }

    // The first that fits counts.
    private static readonly Rule[] Rules =
    [
        new("user_saves/{player}", Reads: Who.Owner, Writes: Who.Owner) { PublicField = FirestoreConstants.MultiplayerProfileFieldName },
        new("user_sessions/{player}/**", Reads: Who.Owner, Writes: Who.Owner),
        new("match_queue/{player}", Reads: Who.Everybody, Writes: Who.Owner),
        new("player_rewards/{player}", Reads: Who.Owner, Writes: Who.Owner) { Only = TakesAway },
        new("player_matches/{player}", Reads: Who.Owner, Writes: Who.Owner) { Only = TakesAway },
        new("active_games/{match}", Reads: Who.Players, Writes: Who.Players) { Only = TellsOwnPresence },
        new("active_games/{match}/Actions/{move}", Reads: Who.Players, Writes: Who.Nobody),
        new("active_games/{match}/{player}/{move}", Reads: Who.Players, Writes: Who.Owner) { Only = static (access, names, _) => access.FindSides(names) is { Count: > 0 } },
    ];

    private readonly CloudSession _session;
    private readonly DocumentTable _documents;
    private readonly string _account;

    public Access(CloudSession session, string? account)
    {
        (_session, _documents, _account) = (session, new(session), account ?? "");
        if (session.Query("SELECT 1 FROM accounts WHERE id = $0", static _ => true, _account).Count == 0)
            throw new CloudException(CloudError.Unauthenticated, "Nobody is signed in");
    }

    public CloudDocument Read(CloudPath path)
    {
        var (rule, names) = Find(path);
        var document = _documents.Read(path);
        return Is(rule.Reads, rule, names) switch
        {
            true => document,
            null when !document.Exists => document,
            _ when rule.PublicField != null => Hide(document, rule.PublicField),
            _ => throw Deny(path),
        };
    }

    public IReadOnlyList<CloudDocument> Find(DocumentQuery query)
    {
        // Any name will do for the documents, since the question is about all of them.
        var (rule, names) = Find(query.Collection.Child("*"));
        var isAboutOnePlayer = rule.PlayerPosition >= 0 && rule.PlayerPosition < names.Length - 1;
        if (rule.Reads == Who.Everybody || (isAboutOnePlayer || rule.Reads == Who.Players) && Is(rule.Reads, rule, names) == true) return _documents.Find(query);

        var fields = query.Filters.Select(static filter => filter.Field).Append(query.Order).OfType<string>();
        if (rule.PublicField == null || fields.Any(field => field.Split('.')[0] != rule.PublicField)) throw Deny(query.Collection);
        return [.. _documents.Find(query).Select(document => Owns(document.Id) == true ? document : Hide(document, rule.PublicField))];
    }

    public void Write(DocumentWrite write)
    {
        var (rule, names) = Find(write.Path);
        var isAllowed = Is(rule.Writes, rule, names);
        if (isAllowed == false || isAllowed == null && rule.Writes != Who.Owner || rule.Only?.Invoke(this, names, write) == false) throw Deny(write.Path);
        if (isAllowed == null) Claim(names[rule.PlayerPosition]);
        _documents.Write(write);
        ServerFunctions.Follow(_session, names, write);
    }

    /// <summary>The players that this account owns, in the order in which they came to it; its own name first.</summary>
    public IReadOnlyList<string> FindPlayers() => [_account, .. _session.Query("SELECT id FROM players WHERE account = $0 ORDER BY rowid", static row => row.GetString(0), _account)];

    /// <summary>Makes sure that a function works for the player who called it.</summary>
    public void ActAs(string player)
    {
        if (Owns(player) is not { } isOwn) Claim(player);
        else if (!isOwn) throw new CloudException(CloudError.PermissionDenied, $"'{player}' is somebody else");
    }

    private static bool TakesAway(Access access, string[] names, DocumentWrite write) =>
        write.Kind == WriteKind.Delete
        || write.Kind != WriteKind.Set && write.Fields is { Count: 1 } fields && fields.TryGetValue(FirestoreConstants.PlayerActiveMatchDocumentName, out var match) && match == null;

    private static bool TellsOwnPresence(Access access, string[] names, DocumentWrite write) =>
        write is { Kind: WriteKind.Update, Fields.Count: 1 } && write.Fields.First() is { Value: bool } presence
        && access.FindSides(names)!.Exists(side => presence.Key == $"{side}Present");

    private static (Rule Rule, string[] Names) Find(CloudPath path)
    {
        var names = path.Names;
        return (Array.Find(Rules, rule => rule.Fits(names)) ?? throw Deny(path), names);
    }

    /// <summary>Null while there is nobody yet of whom that could be said.</summary>
    private bool? Is(Who who, Rule rule, string[] names) => who switch
    {
        Who.Everybody => true,
        Who.Owner => Owns(names[rule.PlayerPosition]),
        Who.Players => FindSides(names) is { } sides ? sides.Count > 0 : null,
        _ => false,
    };

    /// <summary>An account owns its own name too. Null while nobody has written in the player's name.</summary>
    private bool? Owns(string player)
    {
        var owners = _session.Query("SELECT id FROM accounts WHERE id = $0 UNION ALL SELECT account FROM players WHERE id = $0", static row => row.GetString(0), player);
        return owners is [var owner, ..] ? owner == _account : null;
    }

    /// <summary>"player1", "player2" or both, if this account plays there; null where there is no such match.</summary>
    private List<string>? FindSides(string[] names)
    {
        var match = _documents.Read(CloudPath.Of(names[0], names[1]));
        return match.Exists
            ? new List<string> { FirestoreConstants.PlayerId1FieldName, FirestoreConstants.PlayerId2FieldName }.FindAll(side => match.TryGet<string>(side, out var player) && Owns(player) == true)
            : null;
    }

    private void Claim(string player) => _session.Execute("INSERT INTO players (id, account) VALUES ($0, $1)", player, _account);

    private static CloudDocument Hide(CloudDocument document, string publicField) =>
        document.Fields == null ? document : document with { Fields = document.Fields.Where(field => field.Key == publicField).ToDictionary() };

    private static CloudException Deny(CloudPath path) => new(CloudError.PermissionDenied, $"This account may not do that with {path}");
}
