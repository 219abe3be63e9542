using Varnolo.Match.Duels;
using Varnolo.Online.Cloud;
using Varnolo.Online.Cloud.Backend;

namespace Varnolo.Online.Referee;

/// <summary>Creates matches, has the referee judge the players' actions, and books the results.</summary>
internal static class MatchCoordinator
{
    // How long players have to join, see their opponent and get to the board before the first turn's clock starts.
    private static readonly TimeSpan TimeToBegin = TimeSpan.FromSeconds(10);

    /// <summary>How long a player must wait for the opponent before they can give up the match.</summary>
    public static readonly TimeSpan TimeToJoin = TimeSpan.FromSeconds(5);

    /// <param name="room">The queue entry of the room's owner, or null if the players didn't meet in a room.</param>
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
            [DuelDocument.Pays + 1] = DailyWins.Pays(session, terms.Player1, terms.Player2),
            [DuelDocument.Pays + 2] = DailyWins.Pays(session, terms.Player2, terms.Player1),
            [DuelDocument.CreatedAt] = now,
            [DuelDocument.StartsAt] = now + TimeToBegin,
        }));
        MatchCleanup.Schedule(session, terms.MatchId);
    }

    /// <summary>Handles an action that a player submits. It's recorded if the referee accepts it. The submitted document itself isn't stored.</summary>
    public static void Judge(CloudSession session, string[] names, DocumentWrite write)
    {
        if (write.Kind == WriteKind.Delete
                || write.Fields.GetValueOrDefault(FirestoreConstants.MoveDataFieldName) is not string { Length: <= DuelDocument.LongestAction } text)
            throw InvalidAction();
        var match = new DocumentTable(session).Read(DuelDocument.Of(names[1]));
        if (!match.Exists) throw new CloudException(CloudError.NotFound, "Match not found");
        if (DuelDocument.HasOnlyResult(match)) throw Refuse();
        var terms = DuelDocument.ReadTerms(match);
        if (!terms.IsPlayer(names[2])) throw new CloudException(CloudError.PermissionDenied, "The player is not part of this match");
        var isNumbered = int.TryParse(names[3], out var number);
        VoidIfDamaged(session, match, () =>
        {
            if (!isNumbered && terms.IsForOlderBoard) OlderMatchCoordinator.Judge(session, match, terms, names[2], names[3], text);
            else if (!isNumbered || !DuelDocument.TryParse(text, out var action)) throw InvalidAction();
            else if (Judge(session, match, names[2], number, action) == Verdict.Refused) throw Refuse();
        });

        static CloudException InvalidAction() => new(CloudError.InvalidArgument, "Invalid action");
    }

    /// <summary>
    /// Handles a message about a player's presence, or their answer to a rematch offer. Players who report that they are absent leave the match. After the
    /// match, their presence no longer changes: on the older board, an absent opponent is the only sign that the player has won.
    /// </summary>
    public static void HandleAnnouncement(CloudSession session, string[] names, DocumentWrite write)
    {
        var documents = new DocumentTable(session);
        var (field, value) = write.Fields.First();
        var isPresence = field.EndsWith(DuelDocument.Present, StringComparison.Ordinal);
        var match = documents.Read(write.Path);
        if (isPresence && DuelDocument.ReadResult(match) != null) return;
        // Ignore repeated messages, because the opponent is notified of each one. A player who has refused a rematch can't change their mind.
        if (match.TryGet<bool>(field, out var previous) && (previous ? value is true : !isPresence)) return;
        documents.Write(write);
        if (!isPresence || value is true) return;
        match = documents.Read(write.Path);
        var terms = DuelDocument.ReadTerms(match);
        var player = field == FirestoreConstants.PlayerId1FieldName + DuelDocument.Present ? terms.Player1 : terms.Player2;
        VoidIfDamaged(session, match, () => Judge(session, match, player, 0, new() { Kind = DuelActionKind.Left, Player = player }));
    }

    /// <summary>Voids a match that only one player has joined, if that player leaves or has waited long enough.</summary>
    /// <param name="isUnseen">Whether the player leaves without having seen the match. This can void it even if both have joined.</param>
    /// <returns>Whether the match is void or doesn't exist any more.</returns>
    public static bool TryVoid(CloudSession session, string matchId, string player, bool isLeaving, bool isUnseen = false)
    {
        var match = new DocumentTable(session).Read(DuelDocument.Of(matchId));
        if (!match.Exists) return true;
        if (DuelDocument.HasOnlyResult(match)) return DuelDocument.ReadResult(match)!.IsVoid;
        var terms = DuelDocument.ReadTerms(match);
        if (!terms.IsPlayer(player)) throw new CloudException(CloudError.PermissionDenied, "The player is not part of this match");
        if (DuelDocument.ReadResult(match) is { } result)
        {
            if (isLeaving && result.IsVoid)
            {
                // The player cancelled while offline, and could only report it now. Lift their ban, or close the room that was reopened for them.
                if (!DuelDocument.IsFriendMatch(match)) MatchmakingBans.Excuse(session, player);
                else if (player == terms.Player1) MatchQueue.CloseAgain(session, match, player);
            }
            return result.IsVoid;
        }
        var absent = DuelDocument.FindAbsent(match);
        if (absent.Length == 0 && isLeaving && isUnseen) return TryLeaveUnseen(session, match, terms, player);
        var hasWaited = absent.Contains(terms.GetOpponent(player)) && session.Now.ToDateTime() >= DuelDocument.ReadStart(match) - TimeToBegin + TimeToJoin;
        if (absent.Length == 0 || !isLeaving && !hasWaited) return false;
        End(session, match, terms, null);
        if (!DuelDocument.IsFriendMatch(match))
        {
            string[] offenders = hasWaited ? absent : [player];
            foreach (var offender in offenders)
                if (hasWaited && session.IsShared) MatchmakingBans.BeginLonger(session, offender, isExcusable: true);
                else MatchmakingBans.Begin(session, offender, MatchmakingBans.BaseDuration);
            if (isLeaving) MatchmakingBans.Excuse(session, player);
        }
        else if (!isLeaving || player != terms.Player1) MatchQueue.Reopen(session, match, terms);
        return true;
    }

    /// <summary>
    /// Lets a player leave a match that they have never seen, without losing it. Players who lie about this gain nothing: it's only possible
    /// before their first move, and leads to a longer ban each time; see <see cref="MatchmakingBans"/>.
    /// </summary>
    private static bool TryLeaveUnseen(CloudSession session, CloudDocument match, DuelTerms terms, string player)
    {
        var isVoid = false;
        VoidIfDamaged(session, match, () => isVoid = !HasActed(session, match, terms, player)
            && Judge(session, match, player, 0, new() { Kind = DuelActionKind.Left, Player = player }, isUnseen: true) == Verdict.Accepted);
        if (isVoid && session.IsShared && !DuelDocument.IsFriendMatch(match)) MatchmakingBans.BeginLonger(session, player);
        return isVoid;
    }

    /// <summary>The seconds left in the current turn of the match, or null if it isn't running or the player isn't part of it.</summary>
    public static double? FindTimeLeft(CloudSession session, string matchId, string player)
    {
        var match = new DocumentTable(session).Read(DuelDocument.Of(matchId));
        if (!match.Exists || DuelDocument.ReadResult(match) != null) return null;
        var terms = DuelDocument.ReadTerms(match);
        return terms.IsPlayer(player) && FindTurn(session, match, terms, Heartbeat.ReadStart(session)) is ({ }, var end) ? (end - session.Now.ToDateTime()).TotalSeconds : null;
    }

    /// <summary>Voids the match if judging it fails because its record is damaged. Nobody loses it, because nobody can tell who was ahead.</summary>
    internal static void VoidIfDamaged(CloudSession session, CloudDocument match, Action judge)
    {
        try
        {
            judge();
        }
        catch (DamagedRecordException exception)
        {
            if (DuelDocument.ReadResult(match) != null) throw Refuse();
            Log.Warning($"[MatchCoordinator] Voided a match: {exception.Message}");
            End(session, match, DuelDocument.ReadTerms(match), null);
        }
    }

    /// <param name="isUnseen">Whether the player who leaves has never seen the match. In that case nobody wins it.</param>
    internal static Verdict Judge(CloudSession session, CloudDocument match, string sender, int number, DuelAction action, bool isUnseen = false)
    {
        var documents = new DocumentTable(session);
        var terms = DuelDocument.ReadTerms(match);
        // Leaving requires that the opponent has joined, because a player who never joined can't win. All other actions require both players.
        var absent = DuelDocument.FindAbsent(match);
        var isLeaving = action.Kind == DuelActionKind.Left && action.Player == sender;
        var isPossible = isLeaving ? !absent.Contains(terms.GetOpponent(sender)) : absent.Length == 0;
        var upSince = Heartbeat.ReadStart(session);
        // A player can only report the opponent's silence for the time in which they were connected themselves.
        var connectedSince = upSince > session.CallerConnectedSince ? upSince : session.CallerConnectedSince;
        if (action.Kind == DuelActionKind.Left && !isLeaving) upSince = connectedSince;
        var counts = !isUnseen;
        if (counts && isLeaving && isPossible && DuelDocument.ReadResult(match) == null)
            (action, counts) = FindWhoIsGone(session, match, terms, action, upSince, connectedSince);
        if (terms.IsForOlderBoard)
        {
            if (!isPossible || !OlderMatchCoordinator.TryLeave(session, match, terms, sender, action, upSince, counts)) return Verdict.Refused;
            MarkSilent(documents, match, terms, action, sender);
            return Verdict.Accepted;
        }
        var record = ReadRecord(documents, match.Id);
        if (DuelDocument.ReadResult(match) != null || record.Count == DuelDocument.MaxRecordLength)
            return number >= 0 && number < record.Count && record[number].Action == action ? Verdict.Known : Verdict.Refused;
        if (!isPossible) return Verdict.Refused;

        var referee = new DuelReferee(terms, DuelDocument.ReadStart(match), record, upSince, session.Now.ToDateTime());
        var ruling = referee.Judge(sender, number, action);
        if (ruling.Accepted is not { } accepted) return ruling.Verdict;
        Record(documents, match, DuelDocument.Write(record.Count), Newtonsoft.Json.JsonConvert.SerializeObject(accepted));
        if (accepted.Kind != DuelActionKind.Left)
        {
            if (ruling.Winner != null) EndPlayed(session, match, terms, ruling.Winner, [.. record.Select(static entry => entry.Action.Player), sender]);
            return Verdict.Accepted;
        }
        MarkSilent(documents, match, terms, action, sender);
        End(session, match, terms, counts ? ruling.Winner : null);
        if (!counts) return Verdict.Accepted;
        var moves = record.FindAll(static entry => entry.Action.Kind is DuelActionKind.Sow or DuelActionKind.Boost);
        BanForLeaving(session, match, terms, accepted.Player, moves.ConvertAll(static move => move.Action.Player));
        return Verdict.Accepted;
    }

    /// <summary>Marks an opponent who has stopped responding, so that the other player isn't offered a rematch.</summary>
    /// <param name="leaving">The action of the player who counts as having left.</param>
    private static void MarkSilent(DocumentTable documents, CloudDocument match, DuelTerms terms, DuelAction leaving, string sender)
    {
        if (leaving.Player == sender) return;
        documents.Write(DocumentWrite.Merge(
            match.Path, new Dictionary<string, object?> { [DuelDocument.GetSide(terms, leaving.Player) + DuelDocument.Silent] = true }));
    }

    /// <summary>
    /// Decides which player counts as having left when one of them leaves. If the opponent has already been silent for too long, it's the opponent.
    /// If the leaving player was disconnected during that time too, the match doesn't count.
    /// </summary>
    /// <returns>The player who counts as having left, and whether the match counts.</returns>
    private static (DuelAction Gone, bool Counts) FindWhoIsGone(
        CloudSession session, CloudDocument match, DuelTerms terms, DuelAction leaving, DateTime upSince, DateTime connectedSince)
    {
        var opponent = terms.GetOpponent(leaving.Player);
        // The match doesn't count if there has been no move since an outage. Both may have left during it, and the first to report it would lose.
        if (!IsSilent(session, match, terms, opponent, upSince)) return (leaving, FindLastMove(session, match) >= upSince);
        return IsSilent(session, match, terms, opponent, connectedSince) ? (new() { Kind = DuelActionKind.Left, Player = opponent }, true) : (leaving, false);
    }

    /// <summary>When the last move was made, on either board. Without any moves, when the match started.</summary>
    private static DateTime FindLastMove(CloudSession session, CloudDocument match) =>
        new DocumentTable(session).Find(new(DuelDocument.Record(match.Id)))
            .Select(static entry => entry.TryGet<Timestamp>(FirestoreConstants.TimestampFieldName, out var at) ? at.ToDateTime() : default)
            .DefaultIfEmpty(DuelDocument.ReadStart(match))
            .Max();

    /// <summary>
    /// Ends a match that was won by a move. Between strangers, it doesn't count if the loser never had a turn. With all boosts, one board in
    /// six can be won in the first turn, and programs find such wins immediately.
    /// </summary>
    /// <param name="movers">The players who have made a move.</param>
    internal static void EndPlayed(CloudSession session, CloudDocument match, DuelTerms terms, string winner, IReadOnlyCollection<string?> movers)
    {
        var counts = DuelDocument.IsFriendMatch(match) || movers.Contains(terms.GetOpponent(winner));
        End(session, match, terms, counts ? winner : null);
        if (!counts && session.IsShared) MatchmakingBans.BeginLonger(session, winner);
    }

    /// <summary>
    /// Bans a player who has wasted a stranger's time by leaving without having made a move, either in their own turn or before the first turn began.
    /// </summary>
    /// <param name="movers">The player of each move in the match.</param>
    internal static void BanForLeaving(CloudSession session, CloudDocument match, DuelTerms terms, string leaver, IReadOnlyCollection<string?> movers)
    {
        var wasAwaited = !movers.Contains(leaver)
            && (terms.StartingPlayer == leaver || movers.Contains(terms.GetOpponent(leaver)) || session.Now.ToDateTime() < DuelDocument.ReadStart(match));
        if (wasAwaited && session.IsShared && !DuelDocument.IsFriendMatch(match)) MatchmakingBans.BeginLonger(session, leaver);
    }

    internal static void Record(DocumentTable documents, CloudDocument match, string name, string action) =>
        documents.Write(DocumentWrite.Set(DuelDocument.Record(match.Id).Child(name), new Dictionary<string, object?>
        {
            [FirestoreConstants.MoveDataFieldName] = action,
            [FirestoreConstants.TimestampFieldName] = ServerTime.Now,
        }));

    internal static CloudException Refuse() => new(CloudError.FailedPrecondition, "The referee rejected the move");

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

    /// <param name="winner">Null for a void match.</param>
    internal static void End(CloudSession session, CloudDocument match, DuelTerms terms, string? winner)
    {
        var fields = new Dictionary<string, object?> { [DuelDocument.Winner] = winner, [DuelDocument.EndedAt] = ServerTime.Now };
        var isBooked = winner != null && !DuelDocument.IsFriendMatch(match) && DailyWins.Add(session, winner, terms.GetOpponent(winner));
        var cards = new CardTable(session);
        var leagues = Leagues.Read(session);
        // Update the players in a fixed order to avoid deadlocks, since another match of one of them may be ending at the same time.
        foreach (var player in terms.Players.Order(StringComparer.Ordinal))
        {
            var number = player == terms.Player1 ? 1 : 2;
            var before = cards.GetTrophies(player);
            var total = isBooked
                ? cards.Book(player, leagues.GetChange(player == winner, before, DuelDocument.ReadTrophies(match, terms, terms.GetOpponent(player))))
                : before;
            fields[DuelDocument.Change + number] = total - before;
            fields[DuelDocument.Total + number] = total;
            MatchmakingBans.EndMatch(session, player, DuelDocument.ReadStart(match) - TimeToBegin);
        }
        new DocumentTable(session).Write(DocumentWrite.Merge(match.Path, fields));
        MatchCleanup.PutOff(session, match.Id);
    }

    private static bool HasActed(CloudSession session, CloudDocument match, DuelTerms terms, string player) => terms.IsForOlderBoard
        ? OlderMatchCoordinator.HasMoved(session, match, player)
        : ReadRecord(new(session), match.Id).Exists(entry => entry.Action.Player == player);

    private static bool IsSilent(CloudSession session, CloudDocument match, DuelTerms terms, string player, DateTime upSince)
    {
        var (mover, end) = FindTurn(session, match, terms, upSince);
        return mover == player && session.Now.ToDateTime() >= end.AddSeconds(DuelReferee.DisconnectBufferSeconds);
    }

    /// <param name="upSince">The end of the last outage.</param>
    internal static (string? Player, DateTime End) FindTurn(CloudSession session, CloudDocument match, DuelTerms terms, DateTime upSince) => terms.IsForOlderBoard
        ? OlderMatchCoordinator.FindTurn(session, match, terms, upSince)
        : new DuelReferee(terms, DuelDocument.ReadStart(match), ReadRecord(new(session), match.Id), upSince, session.Now.ToDateTime()).FindTurn();
}
