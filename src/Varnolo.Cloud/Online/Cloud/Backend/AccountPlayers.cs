using Varnolo.Online.Cloud.Remote;
using Varnolo.Online.Referee;

namespace Varnolo.Online.Cloud.Backend;

/// <summary>Who owns a player or plays in a match, as seen by the account that makes a request.</summary>
internal enum Ownership
{
    /// <summary>The account owns the player, or one of the players in the match.</summary>
    Own,

    /// <summary>Only other accounts do.</summary>
    Foreign,

    /// <summary>No account owns the player yet.</summary>
    NoOwner,

    /// <summary>The match doesn't exist.</summary>
    NoMatch,
}

/// <summary>The players that an account owns, and the matches that they play in.</summary>
internal sealed class AccountPlayers(CloudSession session, string account)
{
    /// <summary>An SQL expression for the account that owns the player $0.</summary>
    public static readonly string AccountOfPlayer = AccountOf("$0");

    /// <summary>The maximum number of players on a shared cloud. A few are enough, because an account gets its own player back if a save is lost.</summary>
    private const int MaxPlayers = 5;

    /// <summary>The maximum length of a player id, which is also part of opponents' requests and paths. The game's own ids are shorter.</summary>
    private const int MaxPlayerIdLength = 128;

    // Owners and matches never change once they are known. Players without an owner and missing matches aren't remembered.
    private readonly Dictionary<string, Ownership> _knownPlayers = new() { [account] = Ownership.Own };
    private readonly Dictionary<string, List<string>> _knownSides = [];

    /// <summary>Returns an SQL expression for the account that owns a player. Every account also owns the player with its own id.</summary>
    /// <param name="player">The SQL argument with the player's id, for example "$0".</param>
    public static string AccountOf(string player) => $"COALESCE((SELECT account FROM players WHERE id = {player}), {player})";

    /// <summary>Returns all players that belong to the same account as this one, including itself.</summary>
    public static List<string> FindAllOfSameAccount(CloudSession session, string player) =>
        session.Query($"SELECT id FROM players WHERE account = {AccountOfPlayer} UNION ALL SELECT {AccountOfPlayer}", static row => row.GetString(0), player);

    /// <summary>Returns all players that the account owns, oldest first. The first one has the account's own id.</summary>
    public IReadOnlyList<string> FindAll() =>
        [account, .. session.Query("SELECT id FROM players WHERE account = $0 ORDER BY rowid", static row => row.GetString(0), account)];

    public Ownership FindOwnership(string player)
    {
        if (_knownPlayers.TryGetValue(player, out var known)) return known;
        // Every account also owns the player with its own id.
        var owners = session.Query(
            "SELECT id FROM accounts WHERE id = $0 UNION ALL SELECT account FROM players WHERE id = $0", static row => row.GetString(0), player);
        if (owners.Count == 0) return Ownership.NoOwner;
        var ownership = owners[0] == account ? Ownership.Own : Ownership.Foreign;
        _knownPlayers[player] = ownership;
        return ownership;
    }

    public Ownership FindMatchOwnership(string matchId)
    {
        if (FindSides(matchId) is not { } sides) return Ownership.NoMatch;
        return sides.Count > 0 ? Ownership.Own : Ownership.Foreign;
    }

    /// <summary>Returns the sides that the account plays on: "player1", "player2" or both. Null if the match doesn't exist.</summary>
    public IReadOnlyList<string>? FindSides(string matchId)
    {
        if (_knownSides.TryGetValue(matchId, out var known)) return known;
        var match = new DocumentTable(session).Read(DuelDocument.GetPath(matchId));
        if (!match.Exists) return null;
        var sides = new List<string>();
        foreach (var side in DuelDocument.PlayerFields)
            if (match.TryGet<string>(side, out var player) && FindOwnership(player) == Ownership.Own) sides.Add(side);
        _knownSides[matchId] = sides;
        return sides;
    }

    /// <summary>Returns who owns the data that a lock protects. Locks for anything else have no owner.</summary>
    /// <param name="name">See <see cref="CloudLocks"/>.</param>
    public Ownership FindLockOwnership(string name) => CloudPath.Parse(name).Names switch
    {
        [FirestoreConstants.ActiveGamesCollectionName, var matchId, ..] => FindMatchOwnership(matchId),
        [_, var player, ..] => FindOwnership(player),
        _ => Ownership.NoOwner,
    };

    /// <summary>Checks that the account owns the player. If the player has no owner, the account becomes the owner.</summary>
    public void ActAs(string player)
    {
        var ownership = FindOwnership(player);
        if (ownership == Ownership.Foreign) throw new CloudException(CloudError.PermissionDenied, $"'{player}' belongs to another account");
        if (ownership == Ownership.NoOwner) Claim(player);
    }

    /// <summary>Makes the account the owner of a player who has none.</summary>
    public void Claim(string player)
    {
        if (GeneratedPlayers.IsGenerated(player)) throw InvalidId();
        // On their own machine, players can use any id, because they keep the one that a server has given them.
        if (session.IsShared)
        {
            if (IsReserved(player) || Uri.EscapeDataString(player).Length > MaxPlayerIdLength) throw InvalidId();
            var count = session.Query("SELECT count(*) FROM players WHERE account = $0", static row => row.GetInt64(0), account)[0];
            if (count >= MaxPlayers) throw new CloudException(CloudError.PermissionDenied, "This account has too many players");
        }
        if (!session.TryLock($"player {player}")) throw new CloudException(CloudError.Unavailable, $"Another account is claiming '{player}'");
        session.Execute("INSERT INTO players (id, account) VALUES ($0, $1)", player, account);

        CloudException InvalidId() => new(CloudError.PermissionDenied, $"'{player}' is not a valid player id");
    }

    /// <summary>
    /// Whether only another account can own the player, even if this server doesn't know it yet. Accounts have the same id on every server, and the player may
    /// still sign in here.
    /// </summary>
    private bool IsReserved(string player) => AccountKey.FindAccount(player) is { } owner && owner != account;
}
