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
    private const int RoomCodeLength = 6, LongestCode = 64;

    /// <summary>Where a match between friends says in which room they have met.</summary>
    private const string CodeOfRoom = $"{DuelDocument.Room}.{RoomCode}";

    // Without letters and digits that look alike.
    internal const string RoomCodeLetters = "ABCDEFGHJKLMNPQRSTUVWXYZ23456789";

    // Whoever waits longer is gone: his game would have taken the entry back.
    private static readonly TimeSpan SearchPatience = TimeSpan.FromSeconds(30), RoomPatience = TimeSpan.FromSeconds(180);

    /// <summary>So long somebody better may still come.</summary>
    private static readonly TimeSpan TimeToChoose = TimeSpan.FromSeconds(3);

    // About one step of the leagues.
    private const long Near = 120;

    private static readonly CloudPath Queue = CloudPath.Of(FirestoreConstants.MatchQueueCollectionName),
        Pointers = CloudPath.Of(FirestoreConstants.PlayerMatchesCollectionName);

    private sealed record Entry(
        string Player, long Level, string Code, long Rules, string[] Boosts, long Trophies, DateTime Since, DateTime RestsUntil)
    {
        public bool IsStale(DateTime now) => now - Since > (Code.Length == 0 ? SearchPatience : RoomPatience) || now < Since - RoomPatience;

        public bool CanMeet(Entry other, DateTime now) => other.Rules == Rules && DuelTerms.AreKnown(Rules) && now >= RestsUntil && now >= other.RestsUntil;

        public long DistanceTo(Entry other) => Math.Abs(other.Trophies - Trophies);
    }

    /// <summary>A player writes his entry, of which only what belongs there is kept, or takes it back.</summary>
    public static void Follow(CloudSession session, string[] names, DocumentWrite write)
    {
        if (write.Kind == WriteKind.Delete) new DocumentTable(session).Write(write);
        else Enter(session, names[1], write.Fields);
    }

    public static void Search(CloudSession session, string player, IReadOnlyDictionary<string, object?> request) =>
        Enter(session, player, MakeEntry(request, FirebaseFunctionParameterConstants.QueueLevel, ""));

    /// <summary>Opens a room: the player waits under a code that nobody else has.</summary>
    public static string OpenRoom(CloudSession session, string player, IReadOnlyDictionary<string, object?> request)
    {
        var documents = new DocumentTable(session);
        string code;
        do code = RandomNumberGenerator.GetString(RoomCodeLetters, RoomCodeLength);
        while (documents.Count(WithCode(code)) > 0);
        // The last match must not be taken for the one with the friend.
        documents.Write(DocumentWrite.Delete(Pointers.Child(player)));
        Wait(session, Read(session, player, MakeEntry(request, FirebaseFunctionParameterConstants.Level, code)));
        return code;
    }

    public static bool IsRoomCode(string code) => code.Length == RoomCodeLength && code.All(RoomCodeLetters.Contains);

    /// <summary>By which rules whoever waits there plays.</summary>
    public static int ReadRules(CloudDocument entry) => entry.TryGet<long>(Rules, out var rules) ? (int)rules : DuelTerms.FirstRules;

    private static Dictionary<string, object?> MakeEntry(IReadOnlyDictionary<string, object?> request, string level, string code) => new()
    {
        [Level] = request.GetValueOrDefault(level),
        [RoomCode] = code,
        [Rules] = request.GetValueOrDefault(Rules) ?? (long)DuelTerms.FirstRules,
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

    /// <summary>Whoever ended his game in a room left it there, and each search passes all that there are.</summary>
    public static int ForgetGone(CloudSession session) =>
        new DocumentTable(session).Forget(new DocumentQuery(Queue).Where(Since, Comparison.Less, session.Now.ToDateTime() - RoomPatience));

    /// <summary>Nobody has played in the room that led to this match: its owner waits there as before, unless he has gone on to something else.</summary>
    public static void Reopen(CloudSession session, CloudDocument match, DuelTerms terms)
    {
        if (!match.TryGet<IReadOnlyDictionary<string, object?>>(DuelDocument.Room, out var room) || !IsLast(session, terms.Player1, terms.MatchId)) return;
        new DocumentTable(session).Write(DocumentWrite.Delete(Pointers.Child(terms.Player1)));
        Wait(session, Read(session, terms.Player1, room));
    }

    /// <summary>The friend had gone again, but the owner does not wait any longer either, nor does he come to whoever has entered since.</summary>
    public static void CloseAgain(CloudSession session, CloudDocument match, string owner)
    {
        var documents = new DocumentTable(session);
        if (!match.TryGet<string>(CodeOfRoom, out var code)) return;
        if (documents.Read(Queue.Child(owner)).TryGet<string>(RoomCode, out var open) && open == code)
            documents.Write(DocumentWrite.Delete(Queue.Child(owner)));
        if (FindLast(session, owner) is { } last
                && documents.Read(DuelDocument.Of(last)) is var next
                && next.TryGet<string>(CodeOfRoom, out var again)
                && again == code
                && DuelDocument.FindAbsent(next).Contains(owner))
            documents.Write(DocumentWrite.Delete(Pointers.Child(owner)));
    }

    /// <summary>Whether the player was sent to that match, and neither has settled it since nor gone on to something else.</summary>
    public static bool IsLast(CloudSession session, string player, string match) => FindLast(session, player) == match;

    private static string? FindLast(CloudSession session, string player) =>
        new DocumentTable(session).Read(Pointers.Child(player))
            .TryGet<string>($"{FirestoreConstants.PlayerActiveMatchDocumentName}.{FirestoreConstants.MatchDocumentIdFieldName}", out var last)
            ? last
            : null;

    private static void Enter(CloudSession session, string player, IReadOnlyDictionary<string, object?> fields)
    {
        // What the player says of his trophies, his waiting and his rest does not count.
        var entry = Read(session, player, fields) with { Trophies = new CardTable(session).GetTrophies(player), Since = session.Now.ToDateTime() };
        CheckRules(entry);
        entry = entry with { RestsUntil = entry.Code.Length == 0 ? Rests.FindEnd(session, player) : default };
        if (entry.Code.Length is not (0 or RoomCodeLength) && !IsRematch(new(session), entry)) throw NoRoom();
        var others = FindWaiting(session, entry.Code).FindAll(other => other.Player != player);
        // Else one stranger could let several people wait in vain at once.
        if (entry.Code.Length == 0 && session.IsShared)
            foreach (var fellow in Rests.FindFellows(session, player))
                if (others.RemoveAll(other => other.Player == fellow) > 0) new DocumentTable(session).Write(DocumentWrite.Delete(Queue.Child(fellow)));
        if (entry.Code.Length > 0 && others.Exists(other => other.Rules != entry.Rules))
            throw new CloudException(CloudError.FailedPrecondition, "The other one plays by other rules");

        if (FindNearest(session, others, entry) is { } opponent && (entry.Code.Length > 0 || entry.DistanceTo(opponent) <= Near))
            Begin(session, opponent, entry);
        else if (entry.Code.Length != RoomCodeLength) Wait(session, entry);
        else throw NoRoom();

        static CloudException NoRoom() => new(CloudError.NotFound, "There is no such room");
    }

    /// <summary>
    /// Whoever plays by rules that nobody here can judge by has a bot at once, and waits for no one. He may open a room all the same: a friend
    /// who comes there reads whose game is older.
    /// </summary>
    private static void CheckRules(Entry entry)
    {
        if (DuelTerms.AreKnown(entry.Rules)) return;
        Log.Warning($"[MatchQueue] Somebody's game plays by rules {entry.Rules}, which this cloud does not know: one of the two needs an update");
        throw new CloudException(CloudError.FailedPrecondition, "The cloud plays by other rules");
    }

    private static Entry? FindNearest(CloudSession session, List<Entry> others, Entry entry) =>
        others.FindAll(other => other.CanMeet(entry, session.Now.ToDateTime())).MinBy(entry.DistanceTo);

    /// <summary>All who wait under a code. Those who must be gone are forgotten.</summary>
    private static List<Entry> FindWaiting(CloudSession session, string code)
    {
        var documents = new DocumentTable(session);
        var waiting = new List<Entry>();
        foreach (var document in documents.Find(WithCode(code)))
        {
            if (TryRead(session, document) is { } entry && !entry.IsStale(session.Now.ToDateTime())) waiting.Add(entry);
            else documents.Write(DocumentWrite.Delete(document.Path));
        }
        return waiting;
    }

    /// <summary>Those who have played a match may meet again under its id, and nobody else.</summary>
    private static bool IsRematch(DocumentTable documents, Entry entry)
    {
        var match = documents.Read(DuelDocument.Of(entry.Code));
        return Array.Exists(
            (string[])[FirestoreConstants.PlayerId1FieldName, FirestoreConstants.PlayerId2FieldName],
            side => match.TryGet<string>(side, out var player) && player == entry.Player);
    }

    private static void Wait(CloudSession session, Entry entry) =>
        new DocumentTable(session).Write(DocumentWrite.Set(Queue.Child(entry.Player), new Dictionary<string, object?>
        {
            [Level] = entry.Level,
            [RoomCode] = entry.Code,
            [Rules] = entry.Rules,
            [Boosts] = entry.Boosts,
            [Trophies] = entry.Trophies,
            [Since] = ServerTime.Now,
            [RestsUntil] = entry.RestsUntil,
        }));

    private static void Begin(CloudSession session, Entry first, Entry second)
    {
        var documents = new DocumentTable(session);
        // Those who want a rematch ask for it themselves once more.
        var room = first.Code.Length == RoomCodeLength ? documents.Read(Queue.Child(first.Player)).Fields : null;
        foreach (var player in (string[])[first.Player, second.Player]) documents.Write(DocumentWrite.Delete(Queue.Child(player)));
        var random = new System.Random(RandomNumberGenerator.GetInt32(int.MaxValue));
        var numbers = DuelNumbers.Read(session, isForOlderBoard: first.Rules < 0);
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
            TargetScore = numbers.TargetScore,
            TurnSeconds = numbers.TurnSeconds,
        };
        if (first.Code.Length == 0 && session.IsShared)
            foreach (var player in terms.Players.Order(StringComparer.Ordinal)) Rests.BeginMatch(session, player);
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

    private static Entry Read(CloudSession session, string player, IReadOnlyDictionary<string, object?> fields) =>
        TryRead(session, new(Queue.Child(player), fields, 0))
        ?? throw new CloudException(CloudError.InvalidArgument, "An entry in the queue has a room's code and at most four different boosts");

    /// <summary>What a player has written may be anything. Null for what is no entry.</summary>
    private static Entry? TryRead(CloudSession session, CloudDocument document)
    {
        document.TryGet<string>(RoomCode, out var code);
        var boosts = document.TryGet<IReadOnlyList<object?>>(Boosts, out var listed) ? listed : [];
        if (code is not { Length: <= LongestCode }
                || !code.All(char.IsAsciiLetterOrDigit)
                || boosts.Count > DuelTerms.MostBoosts
                || boosts.Distinct().Count() < boosts.Count
                || boosts.Any(static boost => BoostRule.Find(boost as string) == null))
            return null;
        return new(
            document.Id,
            document.TryGet<long>(Level, out var level) ? level : 0,
            code,
            ReadRules(document),
            [.. boosts.Cast<string>()],
            document.TryGet<long>(Trophies, out var trophies) ? trophies : new CardTable(session).GetTrophies(document.Id),
            document.TryGet<Timestamp>(Since, out var since) ? since.ToDateTime() : session.Now.ToDateTime(),
            document.TryGet<Timestamp>(RestsUntil, out var end) ? end.ToDateTime() : default);
    }
}
