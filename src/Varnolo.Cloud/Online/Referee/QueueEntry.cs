using Varnolo.Match.Duels;
using Varnolo.Match.Engine;
using Varnolo.Online.Cloud;
using Varnolo.Online.Cloud.Backend;

namespace Varnolo.Online.Referee;

/// <summary>Whom a waiting player is searching for.</summary>
internal enum SearchKind
{
    Stranger,

    /// <summary>A friend who knows the code of the player's room.</summary>
    Room,

    /// <summary>The opponent of the last match, whose id is the code. Games only offer a rematch to friends.</summary>
    Rematch,
}

/// <summary>A player who waits for an opponent in the <see cref="MatchQueue"/>.</summary>
/// <param name="Code">Empty if the player waits for a stranger. Two players with the same code want to play against each other.</param>
internal sealed record QueueEntry(
    string Player, long Level, string Code, long Rules, string[] Boosts, long Trophies, DateTime Since, DateTime PausedUntil)
{
    public static readonly CloudPath Collection = CloudPath.Of(FirestoreConstants.MatchQueueCollectionName);

    public const string
        LevelField = "level", RulesField = "rules", BoostsField = "boosts", TrophiesField = "trophies",
        SinceField = "waitsSince", PausedUntilField = "restsUntil";

    // How old an entry can be. A game that is still running would have removed any older one.
    private static readonly TimeSpan SearchTimeout = TimeSpan.FromSeconds(30), RoomTimeout = TimeSpan.FromSeconds(180);

    public SearchKind Kind
    {
        get
        {
            if (Code == "") return SearchKind.Stranger;
            // The code for a rematch is the id of a match, which is longer than the code of a room.
            return Code.Length == MatchQueue.RoomCodeLength ? SearchKind.Room : SearchKind.Rematch;
        }
    }

    public bool IsForOlderBoard => DuelTerms.AreForOlderBoard(Rules);

    public static CloudPath GetPath(string player) => Collection.Child(player);

    /// <summary>Returns a query for the entries that are too old, whomever their players wait for.</summary>
    public static DocumentQuery FindStale(DateTime now) => new DocumentQuery(Collection).Where(SinceField, Comparison.Less, now - RoomTimeout);

    /// <summary>Returns the fields of an entry for a player who calls a function of the cloud to search.</summary>
    /// <param name="levelParameter">The name under which the request contains the player's level.</param>
    public static Dictionary<string, object?> CreateFields(IReadOnlyDictionary<string, object?> request, string levelParameter, string code) => new()
    {
        [LevelField] = request.GetValueOrDefault(levelParameter),
        [MatchQueue.RoomCode] = code,
        [RulesField] = request.GetValueOrDefault(RulesField) ?? (long)DuelTerms.FirstRules,
        [BoostsField] = request.GetValueOrDefault(BoostsField) ?? Array.Empty<string>(),
    };

    /// <summary>Reads an entry from fields that come from a player.</summary>
    public static QueueEntry Read(CloudSession session, string player, IReadOnlyDictionary<string, object?> fields) =>
        TryRead(session, new(GetPath(player), fields, 0))
        ?? throw new CloudException(CloudError.InvalidArgument, "Invalid queue entry: it needs a room code and at most four different boosts");

    /// <returns>Null if the entry is invalid.</returns>
    public static QueueEntry? TryRead(CloudSession session, CloudDocument document)
    {
        if (!document.TryGet<string>(MatchQueue.RoomCode, out var code)) return null;
        // For a rematch, the code is the id of the last match.
        if (code.Length > DuelDocument.MaxIdLength || !code.All(char.IsAsciiLetterOrDigit)) return null;
        var boosts = document.TryGet<IReadOnlyList<object?>>(BoostsField, out var storedBoosts) ? storedBoosts : [];
        if (boosts.Count > DuelTerms.MaxBoosts) return null;
        var hasDuplicates = boosts.Distinct().Count() < boosts.Count;
        var hasUnknown = boosts.Any(static boost => BoostRule.Find(boost as string) == null);
        if (hasDuplicates || hasUnknown) return null;
        return new(
            Player: document.Id,
            Level: document.TryGet<long>(LevelField, out var level) ? level : 0,
            Code: code,
            Rules: ReadRules(document),
            Boosts: [.. boosts.Cast<string>()],
            Trophies: document.TryGet<long>(TrophiesField, out var trophies) ? trophies : new CardTable(session).GetTrophies(document.Id),
            Since: document.TryGet<Timestamp>(SinceField, out var since) ? since.ToDateTime() : session.Now.ToDateTime(),
            PausedUntil: document.TryGet<Timestamp>(PausedUntilField, out var pausedUntil) ? pausedUntil.ToDateTime() : default);
    }

    /// <summary>The version of the rules that the waiting player uses.</summary>
    public static int ReadRules(CloudDocument entry) => entry.TryGet<long>(RulesField, out var rules) ? (int)rules : DuelTerms.FirstRules;

    /// <summary>Returns the fields to store for a player who begins to wait now.</summary>
    public Dictionary<string, object?> ToFields() => new()
    {
        [LevelField] = Level,
        [MatchQueue.RoomCode] = Code,
        [RulesField] = Rules,
        [BoostsField] = Boosts,
        [TrophiesField] = Trophies,
        [SinceField] = ServerTime.Now,
        [PausedUntilField] = PausedUntil,
    };

    public bool IsStale(DateTime now)
    {
        var timeout = Kind == SearchKind.Stranger ? SearchTimeout : RoomTimeout;
        // If the player seems to have begun to wait in the future, the cloud's clock has been set back.
        return now - Since > timeout || Since - now > RoomTimeout;
    }

    public bool CanMeet(QueueEntry other, DateTime now) =>
        other.Rules == Rules && DuelTerms.AreRulesSupported(Rules) && now >= PausedUntil && now >= other.PausedUntil;

    public long DistanceTo(QueueEntry other) => Math.Abs(other.Trophies - Trophies);
}
