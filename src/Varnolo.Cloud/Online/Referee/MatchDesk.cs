using Varnolo.Match.Duels;
using Varnolo.Online.Cloud;
using Varnolo.Online.Cloud.Backend;

namespace Varnolo.Online.Referee;

/// <summary>Keeps the matches: opens them, lets the referee judge what players ask for, and books how they end.</summary>
internal static class MatchDesk
{
    // Until then both have come, have seen each other and sit at the board.
    private static readonly TimeSpan TimeToBegin = TimeSpan.FromSeconds(10);

    /// <summary>So long one waits for the other before he may give the match up.</summary>
    public static readonly TimeSpan TimeToCome = TimeSpan.FromSeconds(5);

    /// <param name="room">How its owner waited for the friend; null where there was no room.</param>
    public static void Open(CloudSession session, DuelTerms terms, bool isFriendMatch, IReadOnlyDictionary<string, object?>? room, int trophies1, int trophies2)
    {
        var now = session.Now.ToDateTime();
        new DocumentTable(session).Write(DocumentWrite.Set(DuelDocument.Of(terms.MatchId), new Dictionary<string, object?>
        {
            [FirestoreConstants.PlayerId1FieldName] = terms.Player1,
            [FirestoreConstants.PlayerId2FieldName] = terms.Player2,
            [FirestoreConstants.StartingPlayerIdFieldName] = terms.StartingPlayer,
            [DuelDocument.Mode] = isFriendMatch ? DuelDocument.FriendMatch : DuelDocument.Duel,
            [DuelDocument.Room] = room,
            [DuelDocument.Rules] = terms.Rules,
            [DuelDocument.Board] = terms.Board,
            [DuelDocument.AfterDraw] = terms.AfterDraw,
            [DuelDocument.Boosts + 1] = terms.Boosts1,
            [DuelDocument.Boosts + 2] = terms.Boosts2,
            [DuelDocument.TargetScore] = terms.TargetScore,
            [DuelDocument.TurnSeconds] = terms.TurnSeconds,
            [DuelDocument.Trophies + 1] = trophies1,
            [DuelDocument.Trophies + 2] = trophies2,
            [DuelDocument.Pays + 1] = Wins.Pays(session, terms.Player1, terms.Player2),
            [DuelDocument.Pays + 2] = Wins.Pays(session, terms.Player2, terms.Player1),
            [DuelDocument.CreatedAt] = now,
            [DuelDocument.StartsAt] = now + TimeToBegin,
        }));
        OldMatches.Follow(session, terms.MatchId);
    }

    /// <summary>Takes what a player asks for: it is not kept itself, but stands in the record if the referee accepts it.</summary>
    public static void Judge(CloudSession session, string[] names, DocumentWrite write)
    {
        if (write.Kind == WriteKind.Delete
                || write.Fields.GetValueOrDefault(FirestoreConstants.MoveDataFieldName) is not string { Length: <= DuelDocument.LongestAction } text)
            throw NoAction();
        var match = new DocumentTable(session).Read(DuelDocument.Of(names[1]));
        if (!match.Exists) throw new CloudException(CloudError.NotFound, "There is no such match");
        if (DuelDocument.IsForgotten(match)) throw Refuse();
        var terms = DuelDocument.ReadTerms(match);
        if (!terms.IsPlayer(names[2])) throw new CloudException(CloudError.PermissionDenied, "Somebody else plays there");
        var isNumbered = int.TryParse(names[3], out var number);
        VoidIfDamaged(session, match, () =>
        {
            if (!isNumbered && terms.IsForOlderBoard) OlderMatchDesk.Judge(session, match, terms, names[2], names[3], text);
            else if (!isNumbered || !DuelDocument.TryParse(text, out var wish)) throw NoAction();
            else if (Judge(session, match, names[2], number, wish) == Verdict.Refused) throw Refuse();
        });

        static CloudException NoAction() => new(CloudError.InvalidArgument, "That is no action");
    }

    /// <summary>
    /// A player says whether he is present, or wants a rematch. Whoever takes back that he is present leaves the match, and after
    /// its end nobody comes back: on the older board the other one learns only by his absence that he has won.
    /// </summary>
    public static void Hear(CloudSession session, string[] names, DocumentWrite write)
    {
        var documents = new DocumentTable(session);
        var (word, value) = write.Fields.First();
        var isPresence = word.EndsWith(DuelDocument.Present, StringComparison.Ordinal);
        var match = documents.Read(write.Path);
        if (isPresence && DuelDocument.ReadResult(match) != null) return;
        // The other one is told of each change, so nobody may say one thing after the other without end: a "no" stays one.
        if (match.TryGet<bool>(word, out var said) && (said ? value is true : !isPresence)) return;
        documents.Write(write);
        if (!isPresence || value is true) return;
        match = documents.Read(write.Path);
        var terms = DuelDocument.ReadTerms(match);
        var player = word == FirestoreConstants.PlayerId1FieldName + DuelDocument.Present ? terms.Player1 : terms.Player2;
        VoidIfDamaged(session, match, () => Judge(session, match, player, 0, new() { Kind = DuelActionKind.Left, Player = player }));
    }

    /// <summary>Gives up a match to which not both have come: the player has waited for the other one long enough, or leaves himself.</summary>
    /// <param name="isUnseen">He leaves without having heard that both have come, and says so even if they have.</param>
    /// <returns>Whether there is no such match any more.</returns>
    public static bool TryVoid(CloudSession session, string matchId, string player, bool isLeaving, bool isUnseen = false)
    {
        var match = new DocumentTable(session).Read(DuelDocument.Of(matchId));
        if (!match.Exists) return true;
        if (DuelDocument.IsForgotten(match)) return DuelDocument.ReadResult(match)!.IsVoid;
        var terms = DuelDocument.ReadTerms(match);
        if (!terms.IsPlayer(player)) throw new CloudException(CloudError.PermissionDenied, "Somebody else plays there");
        if (DuelDocument.ReadResult(match) is { } result)
        {
            if (isLeaving && result.IsVoid)
            {
                // He had cancelled, but his line was away.
                if (!DuelDocument.IsFriendMatch(match)) Rests.Excuse(session, player);
                else if (player == terms.Player1) MatchQueue.CloseAgain(session, match, player);
            }
            return result.IsVoid;
        }
        var absent = DuelDocument.FindAbsent(match);
        if (absent.Length == 0 && isLeaving && isUnseen) return TryLeaveUnseen(session, match, terms, player);
        var hasWaited = absent.Contains(terms.OtherOf(player)) && session.Now.ToDateTime() >= DuelDocument.ReadStart(match) - TimeToBegin + TimeToCome;
        if (absent.Length == 0 || !isLeaving && !hasWaited) return false;
        End(session, match, terms, null);
        if (!DuelDocument.IsFriendMatch(match))
        {
            string[] guilty = hasWaited ? absent : [player];
            foreach (var one in guilty)
                if (hasWaited && session.IsShared) Rests.BeginLonger(session, one, isExcusable: true);
                else Rests.Begin(session, one, Rests.Long);
            if (isLeaving) Rests.Excuse(session, player);
        }
        else if (!isLeaving || player != terms.Player1) MatchQueue.Reopen(session, match, terms);
        return true;
    }

    /// <summary>
    /// Nobody loses a match that he has never seen. Whoever only says so wins nothing by it, has to do so before he plays, and rests longer
    /// each time.
    /// </summary>
    private static bool TryLeaveUnseen(CloudSession session, CloudDocument match, DuelTerms terms, string player)
    {
        var isVoid = false;
        VoidIfDamaged(session, match, () => isVoid = !HasActed(session, match, terms, player)
            && Judge(session, match, player, 0, new() { Kind = DuelActionKind.Left, Player = player }, isUnseen: true) == Verdict.Accepted);
        if (isVoid && session.IsShared && !DuelDocument.IsFriendMatch(match)) Rests.BeginLonger(session, player);
        return isVoid;
    }

    /// <summary>How many seconds the running turn of the player's match still has; null where there is none.</summary>
    public static double? FindTimeLeft(CloudSession session, string matchId, string player)
    {
        var match = new DocumentTable(session).Read(DuelDocument.Of(matchId));
        if (!match.Exists || DuelDocument.ReadResult(match) != null) return null;
        var terms = DuelDocument.ReadTerms(match);
        return terms.IsPlayer(player) && FindTurn(session, match, terms, Heartbeat.ReadStart(session)) is ({ }, var end) ? (end - session.Now.ToDateTime()).TotalSeconds : null;
    }

    /// <summary>Nobody can tell who is right in a match whose record is damaged, so nobody loses it.</summary>
    internal static void VoidIfDamaged(CloudSession session, CloudDocument match, Action judge)
    {
        try
        {
            judge();
        }
        catch (DamagedRecordException exception)
        {
            if (DuelDocument.ReadResult(match) != null) throw Refuse();
            Log.Warning($"[MatchDesk] {exception.Message}");
            End(session, match, DuelDocument.ReadTerms(match), null);
        }
    }

    /// <param name="isUnseen">Whoever leaves has never known of the match, so nobody wins it.</param>
    internal static Verdict Judge(CloudSession session, CloudDocument match, string sender, int number, DuelAction wish, bool isUnseen = false)
    {
        var documents = new DocumentTable(session);
        var terms = DuelDocument.ReadTerms(match);
        // Whoever has never come wins nothing when the other one leaves. Before both have come, that is all that anybody can do.
        var absent = DuelDocument.FindAbsent(match);
        var isLeaving = wish.Kind == DuelActionKind.Left && wish.Player == sender;
        var isPossible = isLeaving ? !absent.Contains(terms.OtherOf(sender)) : absent.Length == 0;
        var upSince = Heartbeat.ReadStart(session);
        // Whoever says that somebody is silent must have been there himself, and heard nothing.
        var hasHeard = upSince > session.CallerSince ? upSince : session.CallerSince;
        if (wish.Kind == DuelActionKind.Left && !isLeaving) upSince = hasHeard;
        var counts = !isUnseen;
        if (counts && isLeaving && isPossible && DuelDocument.ReadResult(match) == null)
            (wish, counts) = FindWhoIsGone(session, match, terms, wish, upSince, hasHeard);
        if (terms.IsForOlderBoard)
        {
            if (!isPossible || !OlderMatchDesk.TryLeave(session, match, terms, sender, wish, upSince, counts)) return Verdict.Refused;
            NoteSilence(documents, match, terms, wish, sender);
            return Verdict.Accepted;
        }
        var record = ReadRecord(documents, match.Id);
        if (DuelDocument.ReadResult(match) != null || record.Count == DuelDocument.LongestRecord)
            return number >= 0 && number < record.Count && record[number].Action == wish ? Verdict.Known : Verdict.Refused;
        if (!isPossible) return Verdict.Refused;

        var verdict = DuelReferee.Judge(
            terms, DuelDocument.ReadStart(match), record, sender, number, wish, session.Now.ToDateTime(), upSince, out var accepted, out var winner);
        if (verdict != Verdict.Accepted) return verdict;
        Record(documents, match, DuelDocument.Write(record.Count), Newtonsoft.Json.JsonConvert.SerializeObject(accepted));
        if (accepted.Kind != DuelActionKind.Left)
        {
            if (winner != null) EndPlayed(session, match, terms, winner, [.. record.Select(static entry => entry.Action.Player), sender]);
            return verdict;
        }
        NoteSilence(documents, match, terms, wish, sender);
        End(session, match, terms, counts ? winner : null);
        if (!counts) return verdict;
        var moves = record.FindAll(static entry => entry.Action.Kind is DuelActionKind.Sow or DuelActionKind.Boost);
        FollowLeaving(session, match, terms, accepted.Player, moves.ConvertAll(static move => move.Action.Player));
        return verdict;
    }

    /// <summary>Nobody is offered another match with somebody who is not there.</summary>
    /// <param name="leaving">Who counts as gone.</param>
    private static void NoteSilence(DocumentTable documents, CloudDocument match, DuelTerms terms, DuelAction leaving, string sender)
    {
        if (leaving.Player == sender) return;
        documents.Write(DocumentWrite.Merge(
            match.Path, new Dictionary<string, object?> { [DuelDocument.GetSide(terms, leaving.Player) + DuelDocument.Silent] = true }));
    }

    /// <summary>Who goes while the other one is silent for too long goes after him. If he was away himself, nobody can tell.</summary>
    /// <returns>Who counts as gone, and whether the match counts.</returns>
    private static (DuelAction Gone, bool Counts) FindWhoIsGone(
        CloudSession session, CloudDocument match, DuelTerms terms, DuelAction leaving, DateTime upSince, DateTime hasHeard)
    {
        var other = terms.OtherOf(leaving.Player);
        // Both may have gone while nobody could reach the cloud, and the first to tell of it would lose.
        if (!IsSilent(session, match, terms, other, upSince)) return (leaving, FindLastMove(session, match) >= upSince);
        return IsSilent(session, match, terms, other, hasHeard) ? (new() { Kind = DuelActionKind.Left, Player = other }, true) : (leaving, false);
    }

    /// <summary>When something was last played, on whichever board; before that, when the match has begun.</summary>
    private static DateTime FindLastMove(CloudSession session, CloudDocument match) =>
        new DocumentTable(session).Find(new(DuelDocument.Record(match.Id)))
            .Select(static entry => entry.TryGet<Timestamp>(FirestoreConstants.TimestampFieldName, out var at) ? at.ToDateTime() : default)
            .DefaultIfEmpty(DuelDocument.ReadStart(match))
            .Max();

    /// <summary>
    /// Ends a match by a move. With all boosts one board in six can be won in the first turn, which programs find in no time; but nobody
    /// loses trophies and a life without a turn of his own.
    /// </summary>
    /// <param name="movers">Who has done something in the match.</param>
    internal static void EndPlayed(CloudSession session, CloudDocument match, DuelTerms terms, string winner, IReadOnlyCollection<string?> movers)
    {
        var counts = DuelDocument.IsFriendMatch(match) || movers.Contains(terms.OtherOf(winner));
        End(session, match, terms, counts ? winner : null);
        if (!counts && session.IsShared) Rests.BeginLonger(session, winner);
    }

    /// <summary>Whoever comes but never makes his first move, or goes before anybody could, has let a stranger wait in vain, too.</summary>
    /// <param name="movers">Who has made each move of the match.</param>
    internal static void FollowLeaving(CloudSession session, CloudDocument match, DuelTerms terms, string leaver, IReadOnlyCollection<string?> movers)
    {
        var wasAwaited = !movers.Contains(leaver)
            && (terms.StartingPlayer == leaver || movers.Contains(terms.OtherOf(leaver)) || session.Now.ToDateTime() < DuelDocument.ReadStart(match));
        if (wasAwaited && session.IsShared && !DuelDocument.IsFriendMatch(match)) Rests.BeginLonger(session, leaver);
    }

    internal static void Record(DocumentTable documents, CloudDocument match, string name, string action) =>
        documents.Write(DocumentWrite.Set(DuelDocument.Record(match.Id).Child(name), new Dictionary<string, object?>
        {
            [FirestoreConstants.MoveDataFieldName] = action,
            [FirestoreConstants.TimestampFieldName] = ServerTime.Now,
        }));

    internal static CloudException Refuse() => new(CloudError.FailedPrecondition, "The referee does not allow it");

    private static List<RecordedAction> ReadRecord(DocumentTable documents, string matchId)
    {
        var record = new List<RecordedAction>();
        foreach (var entry in documents.Find(new(DuelDocument.Record(matchId))))
            record.Add(DuelDocument.TryReadAction(entry, out var number, out var action)
                    && number == record.Count
                    && entry.TryGet<Timestamp>(FirestoreConstants.TimestampFieldName, out var at)
                ? new(action, at.ToDateTime())
                : throw new DamagedRecordException(matchId));
        return record;
    }

    /// <param name="winner">Null for a match that never was.</param>
    internal static void End(CloudSession session, CloudDocument match, DuelTerms terms, string? winner)
    {
        var fields = new Dictionary<string, object?> { [DuelDocument.Winner] = winner, [DuelDocument.EndedAt] = ServerTime.Now };
        var isBooked = winner != null && !DuelDocument.IsFriendMatch(match) && Wins.Add(session, winner, terms.OtherOf(winner));
        var cards = new CardTable(session);
        var leagues = Leagues.Read(session);
        // Always in the same order, since another match of one of them may end at the same time.
        foreach (var player in terms.Players.Order(StringComparer.Ordinal))
        {
            var number = player == terms.Player1 ? 1 : 2;
            var before = cards.GetTrophies(player);
            var total = isBooked
                ? cards.Book(player, leagues.GetChange(player == winner, before, DuelDocument.ReadTrophies(match, terms, terms.OtherOf(player))))
                : before;
            fields[DuelDocument.Change + number] = total - before;
            fields[DuelDocument.Total + number] = total;
            Rests.EndMatch(session, player, DuelDocument.ReadStart(match) - TimeToBegin);
        }
        new DocumentTable(session).Write(DocumentWrite.Merge(match.Path, fields));
        OldMatches.PutOff(session, match.Id);
    }

    private static bool HasActed(CloudSession session, CloudDocument match, DuelTerms terms, string player) => terms.IsForOlderBoard
        ? OlderMatchDesk.HasMoved(session, match, player)
        : ReadRecord(new(session), match.Id).Exists(entry => entry.Action.Player == player);

    private static bool IsSilent(CloudSession session, CloudDocument match, DuelTerms terms, string player, DateTime upSince) =>
        FindTurn(session, match, terms, upSince) is var (mover, end)
        && mover == player
        && session.Now.ToDateTime() >= end.AddSeconds(DuelReferee.DisconnectBufferSeconds);

    /// <param name="upSince">Since when players could reach the cloud without a break.</param>
    internal static (string? Player, DateTime End) FindTurn(CloudSession session, CloudDocument match, DuelTerms terms, DateTime upSince) => terms.IsForOlderBoard
        ? OlderMatchDesk.FindTurn(session, match, terms, upSince)
        : DuelReferee.FindTurn(terms, DuelDocument.ReadStart(match), ReadRecord(new(session), match.Id), upSince, session.Now.ToDateTime());
}
