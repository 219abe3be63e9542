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

    // Excludes letters and digits that look alike.
    public const string RoomCodeLetters = "ABCDEFGHJKLMNPQRSTUVWXYZ23456789";

    public const int RoomCodeLength = 6;

    /// <summary>The field in which a match between friends stores the code of their room.</summary>
    private const string RoomCodePath = $"{DuelDocument.Room}.{RoomCode}";

    /// <summary>How long players wait for an opponent of similar strength before they accept anyone.</summary>
    private static readonly TimeSpan TimeToChoose = TimeSpan.FromSeconds(3);

    // The largest difference in trophies for an immediate match, about one step of the leagues.
    private const long MaxTrophyDifference = 120;

    /// <summary>Handles a player's write to their own entry. Only valid fields are stored.</summary>
    public static void HandleWrite(CloudSession session, DocumentWrite write)
    {
        if (write.Kind == WriteKind.Delete) new DocumentTable(session).Write(write);
        else Enter(session, player: write.Path.Name!, write.Fields);
    }

    public static void Search(CloudSession session, string player, IReadOnlyDictionary<string, object?> request) =>
        Enter(session, player, QueueEntry.CreateFields(request, FirebaseFunctionParameterConstants.QueueLevel, code: ""));

    /// <summary>Opens a room, in which the player waits under a unique code.</summary>
    public static string OpenRoom(CloudSession session, string player, IReadOnlyDictionary<string, object?> request)
    {
        var documents = new DocumentTable(session);
        string code;
        do code = RandomNumberGenerator.GetString(RoomCodeLetters, RoomCodeLength);
        while (documents.Count(WithCode(code)) > 0);
        // Delete the invitation to the player's last match, or the game would mistake it for the match with the friend.
        Invitations.Delete(session, player);
        Enqueue(session, QueueEntry.Read(session, player, QueueEntry.CreateFields(request, FirebaseFunctionParameterConstants.Level, code)));
        return code;
    }

    public static bool IsRoomCode(string code) => code.Length == RoomCodeLength && code.All(RoomCodeLetters.Contains);

    private static DocumentQuery WithCode(string code) => new DocumentQuery(QueueEntry.Collection).Where(RoomCode, Comparison.Equal, code);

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
    public static int DeleteStaleEntries(CloudSession session) => new DocumentTable(session).Forget(QueueEntry.FindStale(session.Now.ToDateTime()));

    /// <summary>
    /// Reopens the room of a match that wasn't played, so that its owner can wait there again. Does nothing if the owner has been invited to a newer match.
    /// </summary>
    public static void Reopen(CloudSession session, CloudMatch match)
    {
        var owner = match.Terms.Player1;
        if (!match.Document.TryGet<IReadOnlyDictionary<string, object?>>(DuelDocument.Room, out var room)) return;
        if (!Invitations.Exists(session, owner, match.Terms.MatchId)) return;
        Invitations.Delete(session, owner);
        Enqueue(session, QueueEntry.Read(session, owner, room));
    }

    /// <summary>
    /// Closes a room that was reopened although its owner had stopped waiting. If a friend has already entered it, the owner isn't sent to their match.
    /// </summary>
    public static void CloseAgain(CloudSession session, CloudMatch match)
    {
        if (!match.Document.TryGet<string>(RoomCodePath, out var code)) return;
        var documents = new DocumentTable(session);
        var owner = match.Terms.Player1;
        var isStillOpen = documents.Read(QueueEntry.GetPath(owner)).TryGet<string>(RoomCode, out var openCode) && openCode == code;
        if (isStillOpen) documents.Write(DocumentWrite.Delete(QueueEntry.GetPath(owner)));
        if (IsInvitedByFriend(session, owner, code)) Invitations.Delete(session, owner);
    }

    /// <summary>Whether a friend has entered the room with this code, but its owner hasn't joined their match.</summary>
    private static bool IsInvitedByFriend(CloudSession session, string owner, string code)
    {
        if (Invitations.FindMatch(session, owner) is not { } matchId) return false;
        var match = new DocumentTable(session).Read(DuelDocument.GetPath(matchId));
        var isFromThisRoom = match.TryGet<string>(RoomCodePath, out var codeOfMatch) && codeOfMatch == code;
        return isFromThisRoom && DuelDocument.FindAbsent(match).Contains(owner);
    }

    private static void Enter(CloudSession session, string player, IReadOnlyDictionary<string, object?> fields)
    {
        // Ignore the trophies, waiting time and pause that the player claims.
        var entry = QueueEntry.Read(session, player, fields) with
        {
            Trophies = new CardTable(session).GetTrophies(player),
            Since = session.Now.ToDateTime(),
            PausedUntil = default,
        };
        RequireSupportedRules(entry);
        switch (entry.Kind)
        {
            case SearchKind.Stranger:
                MeetStranger(session, entry with { PausedUntil = MatchmakingPauses.FindEnd(session, player) });
                break;
            case SearchKind.Room:
                if (!TryMeetFriend(session, entry)) throw NoRoom();
                break;
            case SearchKind.Rematch:
                if (!IsRematch(new(session), entry)) throw NoRoom();
                if (!TryMeetFriend(session, entry)) Enqueue(session, entry);
                break;
        }

        static CloudException NoRoom() => new(CloudError.NotFound, "Room not found");
    }

    /// <summary>Starts a match with a stranger of similar strength, or lets the player wait.</summary>
    private static void MeetStranger(CloudSession session, QueueEntry entry)
    {
        var others = DeleteStaleAndFindWaiting(session, entry.Code).FindAll(other => other.Player != entry.Player);
        if (session.IsShared)
        {
            // Remove other entries of the same account. Otherwise one person could keep several strangers waiting.
            foreach (var accountPlayer in AccountPlayers.FindAllOfSameAccount(session, entry.Player))
            {
                var wasWaiting = others.RemoveAll(other => other.Player == accountPlayer) > 0;
                if (wasWaiting) new DocumentTable(session).Write(DocumentWrite.Delete(QueueEntry.GetPath(accountPlayer)));
            }
        }

        var opponent = FindNearest(session, others, entry);
        if (opponent != null && entry.DistanceTo(opponent) <= MaxTrophyDifference) StartMatch(session, opponent, entry);
        else Enqueue(session, entry);
    }

    /// <summary>Starts a match with the friend who waits under the same code. Returns false if there is none.</summary>
    private static bool TryMeetFriend(CloudSession session, QueueEntry entry)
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
    private static void RequireSupportedRules(QueueEntry entry)
    {
        if (DuelTerms.AreRulesSupported(entry.Rules)) return;
        Log.Warning($"[MatchQueue] A game uses version {entry.Rules} of the rules, which this server does not support. Update the game or the server");
        throw new CloudException(CloudError.FailedPrecondition, "The server uses a different version of the rules");
    }

    private static QueueEntry? FindNearest(CloudSession session, List<QueueEntry> others, QueueEntry entry) =>
        others.FindAll(other => other.CanMeet(entry, session.Now.ToDateTime())).MinBy(entry.DistanceTo);

    /// <summary>Deletes the stale entries with this code, and returns the others. Players who wait for a stranger have an empty code.</summary>
    private static List<QueueEntry> DeleteStaleAndFindWaiting(CloudSession session, string code)
    {
        var documents = new DocumentTable(session);
        var waiting = new List<QueueEntry>();
        foreach (var document in documents.Find(WithCode(code)))
        {
            if (QueueEntry.TryRead(session, document) is { } entry && !entry.IsStale(session.Now.ToDateTime())) waiting.Add(entry);
            else documents.Write(DocumentWrite.Delete(document.Path));
        }
        return waiting;
    }

    /// <summary>Whether the entry's code is the id of a match that the player took part in. Players use it to find each other for a rematch.</summary>
    private static bool IsRematch(DocumentTable documents, QueueEntry entry)
    {
        var match = documents.Read(DuelDocument.GetPath(entry.Code));
        return DuelDocument.PlayerFields.Any(field => match.TryGet<string>(field, out var player) && player == entry.Player);
    }

    private static void Enqueue(CloudSession session, QueueEntry entry) =>
        new DocumentTable(session).Write(DocumentWrite.Set(QueueEntry.GetPath(entry.Player), entry.ToFields()));

    /// <param name="first">The player who has waited, or the owner of the room.</param>
    private static void StartMatch(CloudSession session, QueueEntry first, QueueEntry second)
    {
        var documents = new DocumentTable(session);
        var isFriendMatch = first.Kind != SearchKind.Stranger;
        // Store the entry of a room with the match, so that the room can be reopened. Players who want a rematch request it again themselves.
        var room = first.Kind == SearchKind.Room ? documents.Read(QueueEntry.GetPath(first.Player)).Fields : null;
        foreach (var player in (string[])[first.Player, second.Player]) documents.Write(DocumentWrite.Delete(QueueEntry.GetPath(player)));
        var terms = CreateTerms(first, second, DuelSettings.Read(session, first.IsForOlderBoard));
        if (!isFriendMatch && session.IsShared) MatchmakingPauses.BeginForMatch(session, terms);
        MatchCoordinator.Open(session, terms, isFriendMatch, room, (int)first.Trophies, (int)second.Trophies);
        foreach (var player in terms.Players) Invitations.Send(session, player, terms);
    }

    private static DuelTerms CreateTerms(QueueEntry first, QueueEntry second, DuelSettings settings)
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
}
