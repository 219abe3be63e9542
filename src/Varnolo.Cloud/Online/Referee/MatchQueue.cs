using System.Security.Cryptography;
using Varnolo.Match.Duels;
using Varnolo.Match.Engine;
using Varnolo.Online.Cloud;
using Varnolo.Online.Cloud.Backend;

namespace Varnolo.Online.Referee;

/// <summary>
/// Brings two players together, and takes both out of the queue in the same transaction. Who searches meets at once
/// whoever waits there with about as many trophies; after a moment the nearest one will do. A friend's room is an entry
/// under a code.
/// </summary>
internal static class MatchQueue
{
    public const string RoomCode = "room_code";

    private const string Level = "level", Rules = "rules", Boosts = "boosts", Since = "waitsSince", RestsUntil = "restsUntil", Trophies = "trophies";
    private const int RoomCodeLength = 6, MostBoosts = 4;

    // Without letters and digits that look alike.
    private const string RoomCodeLetters = "ABCDEFGHJKLMNPQRSTUVWXYZ23456789";

    // Whoever waits longer is gone: his game would have taken the entry back.
    private static readonly TimeSpan SearchPatience = TimeSpan.FromSeconds(30), RoomPatience = TimeSpan.FromSeconds(180);

    /// <summary>So long somebody better may still come.</summary>
    private static readonly TimeSpan TimeToChoose = TimeSpan.FromSeconds(3);

    // About one step of the leagues.
    private const long Near = 120;

    private static readonly CloudPath Queue = CloudPath.Of(FirestoreConstants.MatchQueueCollectionName),
        Pointers = CloudPath.Of(FirestoreConstants.PlayerMatchesCollectionName);

    private sealed record Entry(string Player, string Code, long Rules, string[] Boosts, long Trophies, DateTime Since, DateTime RestsUntil)
    {
        public bool IsStale(DateTime now) => now - Since > (Code.Length == 0 ? SearchPatience : RoomPatience) || now < Since - RoomPatience;

        public bool CanMeet(Entry other, DateTime now) => other.Rules == Rules && now >= RestsUntil && now >= other.RestsUntil;

        public long DistanceTo(Entry other) => Math.Abs(other.Trophies - Trophies);
    }

    /// <summary>A player has written his entry, or taken it back.</summary>
    public static void Follow(CloudSession session, string[] names, DocumentWrite write)
    {
        if (write.Kind != WriteKind.Delete) Enter(session, names[1], new DocumentTable(session).Read(write.Path));
    }

    public static void Search(CloudSession session, string player, IReadOnlyDictionary<string, object?> request)
    {
        var entry = Queue.Child(player);
        new DocumentTable(session).Write(DocumentWrite.Set(entry, MakeEntry(request, FirebaseFunctionParameterConstants.QueueLevel, "")));
        Enter(session, player, new DocumentTable(session).Read(entry));
    }

    /// <summary>Opens a room: the player waits under a code that nobody else has.</summary>
    public static string OpenRoom(CloudSession session, string player, IReadOnlyDictionary<string, object?> request)
    {
        var documents = new DocumentTable(session);
        string code;
        do code = RandomNumberGenerator.GetString(RoomCodeLetters, RoomCodeLength);
        while (documents.Count(WithCode(code)) > 0);
        // The last match must not be taken for the one with the friend.
        documents.Write(DocumentWrite.Delete(Pointers.Child(player)));
        var place = Queue.Child(player);
        documents.Write(DocumentWrite.Set(place, MakeEntry(request, FirebaseFunctionParameterConstants.Level, code)));
        Wait(session, Read(session, documents.Read(place)));
        return code;
    }

    private static Dictionary<string, object?> MakeEntry(IReadOnlyDictionary<string, object?> request, string level, string code) => new()
    {
        [Level] = request.GetValueOrDefault(level),
        [RoomCode] = code,
        [Rules] = request.GetValueOrDefault(Rules) ?? (long)DuelTerms.CurrentRules,
        [Boosts] = request.GetValueOrDefault(Boosts) ?? Array.Empty<string>(),
    };

    private static DocumentQuery WithCode(string code) => new DocumentQuery(Queue).Where(RoomCode, Comparison.Equal, code);

    /// <summary>Brings those together who have waited long enough, the first one first. Call it every few seconds.</summary>
    public static bool PairPatient(CloudSession session)
    {
        var waiting = FindWaiting(session, "").OrderBy(static entry => entry.Since).ToList();
        while (waiting is [var first, .. var others] && session.Now.ToDateTime() - first.Since >= TimeToChoose)
        {
            waiting = others;
            if (FindNearest(session, others, first) is not { } opponent) continue;
            waiting.Remove(opponent);
            Begin(session, first, opponent);
        }
        return true;
    }

    /// <summary>Nobody has played in the room that led to this match: its owner waits there as before, unless he has gone on to something else.</summary>
    public static void Reopen(CloudSession session, CloudDocument match, DuelTerms terms)
    {
        if (!match.TryGet<IReadOnlyDictionary<string, object?>>(DuelDocument.Room, out var room)) return;
        var documents = new DocumentTable(session);
        var pointer = documents.Read(Pointers.Child(terms.Player1));
        if (!pointer.TryGet<string>($"{FirestoreConstants.PlayerActiveMatchDocumentName}.{FirestoreConstants.MatchDocumentIdFieldName}", out var latest)
                || latest != terms.MatchId)
            return;
        documents.Write(DocumentWrite.Delete(pointer.Path));
        var place = Queue.Child(terms.Player1);
        documents.Write(DocumentWrite.Set(place, room));
        Wait(session, Read(session, documents.Read(place)) with { Since = session.Now.ToDateTime() });
    }

    private static void Enter(CloudSession session, string player, CloudDocument document)
    {
        // What the player says of his trophies and his waiting does not count.
        var entry = Read(session, document) with { Trophies = new CardTable(session).GetTrophies(player), Since = session.Now.ToDateTime() };
        if (entry.Code.Length == 0) entry = entry with { RestsUntil = Rests.FindEnd(session, player) };
        var others = FindWaiting(session, entry.Code).FindAll(other => other.Player != player);
        if (entry.Code.Length > 0 && others.Exists(other => other.Rules != entry.Rules))
            throw new CloudException(CloudError.FailedPrecondition, "The other one plays by other rules");

        if (FindNearest(session, others, entry) is { } opponent && (entry.Code.Length > 0 || entry.DistanceTo(opponent) <= Near)) Begin(session, opponent, entry);
        else if (entry.Code.Length == 0 || IsRematch(new(session), entry)) Wait(session, entry);
        else throw new CloudException(CloudError.NotFound, "There is no such room");
    }

    private static Entry? FindNearest(CloudSession session, List<Entry> others, Entry entry) =>
        others.FindAll(other => other.CanMeet(entry, session.Now.ToDateTime())).MinBy(entry.DistanceTo);

    /// <summary>All who wait under a code. Those who must be gone are forgotten.</summary>
    private static List<Entry> FindWaiting(CloudSession session, string code)
    {
        var documents = new DocumentTable(session);
        var entries = documents.Find(WithCode(code)).Select(waiting => Read(session, waiting)).ToLookup(waiting => waiting.IsStale(session.Now.ToDateTime()));
        foreach (var stale in entries[true]) documents.Write(DocumentWrite.Delete(Queue.Child(stale.Player)));
        return [.. entries[false]];
    }

    /// <summary>Whoever has played a match may wait for the same opponent under its id.</summary>
    private static bool IsRematch(DocumentTable documents, Entry entry) =>
        documents.Read(DuelDocument.Of(entry.Code)) is { Exists: true } match && DuelDocument.ReadTerms(match).IsPlayer(entry.Player);

    private static void Wait(CloudSession session, Entry entry) =>
        new DocumentTable(session).Write(DocumentWrite.Merge(Queue.Child(entry.Player), new Dictionary<string, object?>
        {
            [Since] = ServerTime.Now, [RestsUntil] = entry.RestsUntil, [Trophies] = entry.Trophies,
        }));

    private static void Begin(CloudSession session, Entry first, Entry second)
    {
        var documents = new DocumentTable(session);
        // Those who want a rematch ask for it themselves once more.
        var room = first.Code.Length == RoomCodeLength ? documents.Read(Queue.Child(first.Player)).Fields : null;
        foreach (var player in (string[])[first.Player, second.Player]) documents.Write(DocumentWrite.Delete(Queue.Child(player)));
        var random = new System.Random(RandomNumberGenerator.GetInt32(int.MaxValue));
        var terms = new DuelTerms
        {
            MatchId = $"{Guid.NewGuid():N}",
            Player1 = first.Player,
            Player2 = second.Player,
            StartingPlayer = random.Next(2) == 0 ? first.Player : second.Player,
            Rules = (int)first.Rules,
            Board = DuelTerms.DrawBoard(random),
            AfterDraw = DuelTerms.DrawAddition(random),
            Boosts1 = first.Boosts,
            Boosts2 = second.Boosts,
        };
        MatchDesk.Open(session, terms, isFriendMatch: first.Code.Length > 0, room, (int)first.Trophies, (int)second.Trophies);
        foreach (var player in terms.Players)
            documents.Write(DocumentWrite.Set(Pointers.Child(player), new Dictionary<string, object?>
            {
                [FirestoreConstants.PlayerActiveMatchDocumentName] = new Dictionary<string, object?>
                {
                    [FirestoreConstants.MatchDocumentIdFieldName] = terms.MatchId,
                    [FirestoreConstants.MatchDocumentOpponentIdFieldName] = terms.OtherOf(player),
                    ["startingPlayerId"] = terms.StartingPlayer,
                    ["slotDesign"] = player == terms.Player1 ? terms.Board : Seat.Turn(terms.Board),
                    ["createdAt"] = ServerTime.Now,
                },
            }));
    }

    /// <summary>What a player has written may be anything.</summary>
    private static Entry Read(CloudSession session, CloudDocument document)
    {
        document.TryGet<string>(RoomCode, out var code);
        var boosts = document.TryGet<IReadOnlyList<object?>>(Boosts, out var listed) ? listed : [];
        if (code is not { Length: <= 64 }
                || boosts.Count > MostBoosts
                || boosts.Distinct().Count() < boosts.Count
                || boosts.Any(static boost => BoostRule.Find(boost as string) == null))
            throw new CloudException(CloudError.InvalidArgument, "An entry in the queue has a room's code and at most four different boosts");
        return new(
            document.Id,
            code,
            document.TryGet<long>(Rules, out var rules) ? rules : DuelTerms.CurrentRules,
            [.. boosts.Cast<string>()],
            document.TryGet<long>(Trophies, out var trophies) ? trophies : new CardTable(session).GetTrophies(document.Id),
            document.TryGet<Timestamp>(Since, out var since) ? since.ToDateTime() : session.Now.ToDateTime(),
            document.TryGet<Timestamp>(RestsUntil, out var end) ? end.ToDateTime() : default);
    }
}
