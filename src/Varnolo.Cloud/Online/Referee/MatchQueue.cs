using System.Security.Cryptography;
using Varnolo.Match.Duels;
using Varnolo.Match.Engine;
using Varnolo.Online.Cloud;
using Varnolo.Online.Cloud.Backend;

namespace Varnolo.Online.Referee;

/// <summary>
/// Matches waiting players. Players first meet only opponents with a similar number of trophies, and after a few seconds the nearest one
/// available. A room for friends is a queue entry with a code. Each match is created, and its players removed from the queue, in one transaction.
/// </summary>
internal static class MatchQueue
{
    public const string RoomCode = "room_code";

    private const string Level = "level", Rules = "rules", Boosts = "boosts", Since = "waitsSince", BannedUntil = "restsUntil", Trophies = "trophies";
    private const int RoomCodeLength = 6;

    /// <summary>The field in which a match between friends stores the code of their room.</summary>
    private const string RoomCodePath = $"{DuelDocument.Room}.{RoomCode}";

    // Excludes letters and digits that look alike.
    internal const string RoomCodeLetters = "ABCDEFGHJKLMNPQRSTUVWXYZ23456789";

    // How old an entry can be. A game that is still running would have removed any older one.
    private static readonly TimeSpan SearchTimeout = TimeSpan.FromSeconds(30), RoomTimeout = TimeSpan.FromSeconds(180);

    /// <summary>How long players wait for an opponent of similar strength before they accept anyone.</summary>
    private static readonly TimeSpan TimeToChoose = TimeSpan.FromSeconds(3);

    // The largest difference in trophies for an immediate match, about one step of the leagues.
    private const long MaxTrophyDifference = 120;

    private static readonly CloudPath Queue = CloudPath.Of(FirestoreConstants.MatchQueueCollectionName);

    /// <summary>Contains a document for each player that sends their game to their latest match. The game deletes it when it has finished with the match.</summary>
    private static readonly CloudPath Invitations = CloudPath.Of(FirestoreConstants.PlayerMatchesCollectionName);

    /// <summary>Whom a waiting player wants to play against.</summary>
    private enum Goal
    {
        Stranger,

        /// <summary>A friend who knows the room's code.</summary>
        Room,

        /// <summary>The opponent of the last match, whose id is the code. Games only offer a rematch to friends.</summary>
        Rematch,
    }

    private sealed record Entry(
        string Player, long Level, string Code, long Rules, string[] Boosts, long Trophies, DateTime Since, DateTime BannedUntil)
    {
        public Goal Goal => Code.Length switch
        {
            0 => Goal.Stranger,
            RoomCodeLength => Goal.Room,
            _ => Goal.Rematch,
        };

        public bool IsForOlderBoard => DuelTerms.AreForOlderBoard(Rules);

        public bool IsStale(DateTime now)
        {
            var timeout = Goal == Goal.Stranger ? SearchTimeout : RoomTimeout;
            // If the player seems to have begun to wait in the future, the cloud's clock has been set back.
            return now - Since > timeout || Since - now > RoomTimeout;
        }

        public bool CanMeet(Entry other, DateTime now) =>
            other.Rules == Rules && DuelTerms.AreRulesSupported(Rules) && now >= BannedUntil && now >= other.BannedUntil;

        public long DistanceTo(Entry other) => Math.Abs(other.Trophies - Trophies);
    }

    /// <summary>Handles a player's write to their own entry. Only valid fields are stored.</summary>
    public static void HandleWrite(CloudSession session, DocumentWrite write)
    {
        if (write.Kind == WriteKind.Delete) new DocumentTable(session).Write(write);
        else Enter(session, player: write.Path.Name!, write.Fields);
    }

    public static void Search(CloudSession session, string player, IReadOnlyDictionary<string, object?> request) =>
        Enter(session, player, MakeEntry(request, FirebaseFunctionParameterConstants.QueueLevel, code: ""));

    /// <summary>Opens a room, in which the player waits under a unique code.</summary>
    public static string OpenRoom(CloudSession session, string player, IReadOnlyDictionary<string, object?> request)
    {
        var documents = new DocumentTable(session);
        string code;
        do code = RandomNumberGenerator.GetString(RoomCodeLetters, RoomCodeLength);
        while (documents.Count(WithCode(code)) > 0);
        // Delete the invitation to the player's last match, or the game would mistake it for the match with the friend.
        documents.Write(DocumentWrite.Delete(Invitations.Child(player)));
        Enqueue(session, Read(session, player, MakeEntry(request, FirebaseFunctionParameterConstants.Level, code)));
        return code;
    }

    public static bool IsRoomCode(string code) => code.Length == RoomCodeLength && code.All(RoomCodeLetters.Contains);

    /// <summary>The version of the rules that the waiting player uses.</summary>
    public static int ReadRules(CloudDocument entry) => entry.TryGet<long>(Rules, out var rules) ? (int)rules : DuelTerms.FirstRules;

    private static Dictionary<string, object?> MakeEntry(IReadOnlyDictionary<string, object?> request, string levelField, string code) => new()
    {
        [Level] = request.GetValueOrDefault(levelField),
        [RoomCode] = code,
        [Rules] = request.GetValueOrDefault(Rules) ?? (long)DuelTerms.FirstRules,
        [Boosts] = request.GetValueOrDefault(Boosts) ?? Array.Empty<string>(),
    };

    private static DocumentQuery WithCode(string code) => new DocumentQuery(Queue).Where(RoomCode, Comparison.Equal, code);

    /// <summary>Matches players who have waited long enough, the longest-waiting one first. Call it every few seconds.</summary>
    /// <returns>The number of new matches.</returns>
    public static int PairWaiting(CloudSession session)
    {
        var matchCount = 0;
        var waiting = DeleteStaleAndFindWaiting(session, code: "").OrderBy(static entry => entry.Since).ToList();
        while (waiting.Count > 0)
        {
            var first = waiting[0];
            if (session.Now.ToDateTime() - first.Since < TimeToChoose) break;
            waiting.RemoveAt(0);
            if (FindNearest(session, waiting, first) is not { } opponent) continue;
            waiting.Remove(opponent);
            StartMatch(session, first, opponent);
            matchCount++;
        }
        return matchCount;
    }

    /// <summary>Deletes the entries of players who quit the game while waiting for an opponent. Until then, every search has to skip them.</summary>
    public static int DeleteStaleEntries(CloudSession session) =>
        new DocumentTable(session).Forget(new DocumentQuery(Queue).Where(Since, Comparison.Less, session.Now.ToDateTime() - RoomTimeout));

    /// <summary>Reopens the room of a match that wasn't played, so that its owner can wait there again. Does nothing if the owner has been invited to a newer match.</summary>
    public static void Reopen(CloudSession session, CloudMatch match)
    {
        var owner = match.Terms.Player1;
        if (!match.Document.TryGet<IReadOnlyDictionary<string, object?>>(DuelDocument.Room, out var room)) return;
        if (!IsInvited(session, owner, match.Terms.MatchId)) return;
        new DocumentTable(session).Write(DocumentWrite.Delete(Invitations.Child(owner)));
        Enqueue(session, Read(session, owner, room));
    }

    /// <summary>
    /// Closes a room that was reopened although its owner had stopped waiting. If a friend has already entered it, the owner isn't sent to their match.
    /// </summary>
    public static void CloseAgain(CloudSession session, CloudMatch match)
    {
        if (!match.Document.TryGet<string>(RoomCodePath, out var code)) return;
        var documents = new DocumentTable(session);
        var owner = match.Terms.Player1;
        var isStillOpen = documents.Read(Queue.Child(owner)).TryGet<string>(RoomCode, out var openCode) && openCode == code;
        if (isStillOpen) documents.Write(DocumentWrite.Delete(Queue.Child(owner)));
        if (IsInvitedByFriend(session, owner, code)) documents.Write(DocumentWrite.Delete(Invitations.Child(owner)));
    }

    /// <summary>Whether a friend has entered the room with this code, but its owner hasn't joined their match.</summary>
    private static bool IsInvitedByFriend(CloudSession session, string owner, string code)
    {
        if (FindInvitingMatch(session, owner) is not { } matchId) return false;
        var match = new DocumentTable(session).Read(DuelDocument.GetPath(matchId));
        var isFromThisRoom = match.TryGet<string>(RoomCodePath, out var codeOfMatch) && codeOfMatch == code;
        return isFromThisRoom && DuelDocument.FindAbsent(match).Contains(owner);
    }

    /// <summary>Whether the player's game still has an invitation to this match.</summary>
    public static bool IsInvited(CloudSession session, string player, string matchId) => FindInvitingMatch(session, player) == matchId;

    private static string? FindInvitingMatch(CloudSession session, string player)
    {
        const string IdPath = $"{FirestoreConstants.PlayerActiveMatchDocumentName}.{FirestoreConstants.MatchDocumentIdFieldName}";
        var invitation = new DocumentTable(session).Read(Invitations.Child(player));
        return invitation.TryGet<string>(IdPath, out var matchId) ? matchId : null;
    }

    private static void Enter(CloudSession session, string player, IReadOnlyDictionary<string, object?> fields)
    {
        // Ignore the trophies, waiting time and ban that the player claims.
        var entry = Read(session, player, fields) with
        {
            Trophies = new CardTable(session).GetTrophies(player),
            Since = session.Now.ToDateTime(),
            BannedUntil = default,
        };
        RequireSupportedRules(entry);
        switch (entry.Goal)
        {
            case Goal.Stranger:
                MeetStranger(session, entry with { BannedUntil = MatchmakingBans.FindEnd(session, player) });
                break;
            case Goal.Room:
                if (!TryMeetFriend(session, entry)) throw NoRoom();
                break;
            case Goal.Rematch:
                if (!IsRematch(new(session), entry)) throw NoRoom();
                if (!TryMeetFriend(session, entry)) Enqueue(session, entry);
                break;
        }

        static CloudException NoRoom() => new(CloudError.NotFound, "Room not found");
    }

    /// <summary>Starts a match with a stranger of similar strength, or lets the player wait.</summary>
    private static void MeetStranger(CloudSession session, Entry entry)
    {
        var others = DeleteStaleAndFindWaiting(session, entry.Code).FindAll(other => other.Player != entry.Player);
        if (session.IsShared)
        {
            // Remove other entries of the same account. Otherwise one person could keep several strangers waiting.
            foreach (var accountPlayer in AccountPlayers.FindAllOfSameAccount(session, entry.Player))
            {
                var wasWaiting = others.RemoveAll(other => other.Player == accountPlayer) > 0;
                if (wasWaiting) new DocumentTable(session).Write(DocumentWrite.Delete(Queue.Child(accountPlayer)));
            }
        }

        var opponent = FindNearest(session, others, entry);
        if (opponent != null && entry.DistanceTo(opponent) <= MaxTrophyDifference) StartMatch(session, opponent, entry);
        else Enqueue(session, entry);
    }

    /// <summary>Starts a match with the friend who waits under the same code. Returns false if there is none.</summary>
    private static bool TryMeetFriend(CloudSession session, Entry entry)
    {
        var others = DeleteStaleAndFindWaiting(session, entry.Code).FindAll(other => other.Player != entry.Player);
        if (others.Exists(other => other.Rules != entry.Rules))
            throw new CloudException(CloudError.FailedPrecondition, "The opponent uses a different version of the rules");
        if (FindNearest(session, others, entry) is not { } friend) return false;
        StartMatch(session, friend, entry);
        return true;
    }

    /// <summary>
    /// Throws if this server can't referee the player's version of the rules. The player then gets a bot immediately. Such players can still
    /// open a room: a friend who enters it sees whose game is older.
    /// </summary>
    private static void RequireSupportedRules(Entry entry)
    {
        if (DuelTerms.AreRulesSupported(entry.Rules)) return;
        Log.Warning($"[MatchQueue] A game uses version {entry.Rules} of the rules, which this server does not support. Update the game or the server");
        throw new CloudException(CloudError.FailedPrecondition, "The server uses a different version of the rules");
    }

    private static Entry? FindNearest(CloudSession session, List<Entry> others, Entry entry) =>
        others.FindAll(other => other.CanMeet(entry, session.Now.ToDateTime())).MinBy(entry.DistanceTo);

    /// <summary>Deletes the stale entries with this code, and returns the others. Players who wait for a stranger have an empty code.</summary>
    private static List<Entry> DeleteStaleAndFindWaiting(CloudSession session, string code)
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

    /// <summary>Whether the entry's code is the id of a match that the player took part in. Players use it to find each other for a rematch.</summary>
    private static bool IsRematch(DocumentTable documents, Entry entry)
    {
        var match = documents.Read(DuelDocument.GetPath(entry.Code));
        return DuelDocument.PlayerFields.Any(field => match.TryGet<string>(field, out var player) && player == entry.Player);
    }

    private static void Enqueue(CloudSession session, Entry entry) =>
        new DocumentTable(session).Write(DocumentWrite.Set(Queue.Child(entry.Player), new Dictionary<string, object?>
        {
            [Level] = entry.Level,
            [RoomCode] = entry.Code,
            [Rules] = entry.Rules,
            [Boosts] = entry.Boosts,
            [Trophies] = entry.Trophies,
            [Since] = ServerTime.Now,
            [BannedUntil] = entry.BannedUntil,
        }));

    private static void StartMatch(CloudSession session, Entry first, Entry second)
    {
        var documents = new DocumentTable(session);
        var isFriendMatch = first.Goal != Goal.Stranger;
        // Keep the entry of a room, so that the room can be reopened. Players who want a rematch request it again themselves.
        var room = first.Goal == Goal.Room ? documents.Read(Queue.Child(first.Player)).Fields : null;
        foreach (var player in (string[])[first.Player, second.Player]) documents.Write(DocumentWrite.Delete(Queue.Child(player)));
        var terms = CreateTerms(first, second, DuelSettings.Read(session, first.IsForOlderBoard));
        if (!isFriendMatch && session.IsShared)
            foreach (var player in terms.Players.Order(StringComparer.Ordinal)) MatchmakingBans.BlockDuringMatch(session, player);
        MatchCoordinator.Open(session, terms, isFriendMatch, room, (int)first.Trophies, (int)second.Trophies);
        foreach (var player in terms.Players) documents.Write(CreateInvitationWrite(player, terms));
    }

    private static DuelTerms CreateTerms(Entry first, Entry second, DuelSettings settings)
    {
        var random = new System.Random(RandomNumberGenerator.GetInt32(int.MaxValue));
        return new()
        {
            MatchId = $"{Guid.NewGuid():N}",
            Player1 = first.Player,
            Player2 = second.Player,
            StartingPlayer = random.Next(2) == 0 ? first.Player : second.Player,
            Rules = (int)first.Rules,
            Board = DuelTerms.CreateRandomBoard(random),
            AfterDraw = DuelTerms.CreateStonesAfterDraw(random),
            Boosts1 = first.Boosts,
            Boosts2 = second.Boosts,
            TargetScore = settings.TargetScore,
            TurnSeconds = settings.TurnSeconds,
        };
    }

    /// <summary>Returns the write that tells a waiting game which match it has.</summary>
    private static DocumentWrite CreateInvitationWrite(string player, DuelTerms terms) =>
        DocumentWrite.Set(Invitations.Child(player), new Dictionary<string, object?>
        {
            [FirestoreConstants.PlayerActiveMatchDocumentName] = new Dictionary<string, object?>
            {
                [FirestoreConstants.MatchDocumentIdFieldName] = terms.MatchId,
                [FirestoreConstants.MatchDocumentOpponentIdFieldName] = terms.GetOpponent(player),
                ["startingPlayerId"] = terms.StartingPlayer,
                ["slotDesign"] = player == terms.Player1 ? terms.Board : Seat.Rotate(terms.Board),
                ["createdAt"] = ServerTime.Now,
            },
        });

    private static Entry Read(CloudSession session, string player, IReadOnlyDictionary<string, object?> fields) =>
        TryRead(session, new(Queue.Child(player), fields, 0))
        ?? throw new CloudException(CloudError.InvalidArgument, "Invalid queue entry: it needs a room code and at most four different boosts");

    /// <summary>Reads an entry, whose fields come from a player. Returns null if it's invalid.</summary>
    private static Entry? TryRead(CloudSession session, CloudDocument document)
    {
        // For a rematch, the code is the id of the last match.
        if (!document.TryGet<string>(RoomCode, out var code) || code.Length > DuelDocument.MaxIdLength || !code.All(char.IsAsciiLetterOrDigit)) return null;
        var boosts = document.TryGet<IReadOnlyList<object?>>(Boosts, out var storedBoosts) ? storedBoosts : [];
        if (boosts.Count > DuelTerms.MaxBoosts) return null;
        var hasDuplicates = boosts.Distinct().Count() < boosts.Count;
        var hasUnknown = boosts.Any(static boost => BoostRule.Find(boost as string) == null);
        if (hasDuplicates || hasUnknown) return null;
        return new(
            Player: document.Id,
            Level: document.TryGet<long>(Level, out var level) ? level : 0,
            Code: code,
            Rules: ReadRules(document),
            Boosts: [.. boosts.Cast<string>()],
            Trophies: document.TryGet<long>(Trophies, out var trophies) ? trophies : new CardTable(session).GetTrophies(document.Id),
            Since: document.TryGet<Timestamp>(Since, out var since) ? since.ToDateTime() : session.Now.ToDateTime(),
            BannedUntil: document.TryGet<Timestamp>(BannedUntil, out var bannedUntil) ? bannedUntil.ToDateTime() : default);
    }
}
