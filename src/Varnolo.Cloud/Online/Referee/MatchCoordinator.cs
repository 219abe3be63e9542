using Varnolo.Match.Duels;
using Varnolo.Online.Cloud;
using Varnolo.Online.Cloud.Backend;

namespace Varnolo.Online.Referee;

/// <summary>Why a player wants a match to be void.</summary>
internal enum VoidReason
{
    /// <summary>The player is still waiting for the opponent to join.</summary>
    OpponentMissing,

    /// <summary>The player no longer wants to play.</summary>
    Leaving,

    /// <summary>The player has left without having seen the match. This can void it even if both have joined.</summary>
    LeavingUnseen,
}

/// <summary>Creates matches, and handles what their players request. <see cref="CloudMatch"/> decides how a match ends.</summary>
internal static class MatchCoordinator
{
    /// <summary>How long players have to join, see their opponent and get to the board before the first turn's clock starts.</summary>
    public static readonly TimeSpan TimeToBegin = TimeSpan.FromSeconds(10);

    /// <summary>How long a player must wait for the opponent before they can give up the match.</summary>
    public static readonly TimeSpan TimeToJoin = TimeSpan.FromSeconds(5);

    /// <param name="room">The queue entry of the room's owner, or null if the players didn't meet in a room.</param>
    public static void Open(CloudSession session, DuelTerms terms, bool isFriendMatch, IReadOnlyDictionary<string, object?>? room, int trophies1, int trophies2)
    {
        var now = session.Now.ToDateTime();
        new DocumentTable(session).Write(DocumentWrite.Set(DuelDocument.GetPath(terms.MatchId), new Dictionary<string, object?>
        {
            [FirestoreConstants.PlayerId1FieldName] = terms.Player1,
            [FirestoreConstants.PlayerId2FieldName] = terms.Player2,
            [FirestoreConstants.StartingPlayerIdFieldName] = terms.StartingPlayer,
            [DuelDocument.Mode] = isFriendMatch ? DuelDocument.FriendMatch : DuelDocument.Duel,
            [DuelDocument.Room] = room,
            [DuelDocument.Rules] = terms.Rules,
            [DuelDocument.Board] = terms.Board,
            [DuelDocument.AfterDraw] = terms.AfterDraw,
            [$"{DuelDocument.Boosts}1"] = terms.Boosts1,
            [$"{DuelDocument.Boosts}2"] = terms.Boosts2,
            [DuelDocument.TargetScore] = terms.TargetScore,
            [DuelDocument.TurnSeconds] = terms.TurnSeconds,
            [$"{DuelDocument.Trophies}1"] = trophies1,
            [$"{DuelDocument.Trophies}2"] = trophies2,
            [$"{DuelDocument.Pays}1"] = DailyWins.Pays(session, terms.Player1, terms.Player2),
            [$"{DuelDocument.Pays}2"] = DailyWins.Pays(session, terms.Player2, terms.Player1),
            [DuelDocument.CreatedAt] = now,
            [DuelDocument.StartsAt] = now + TimeToBegin,
        }));
        MatchCleanup.Schedule(session, terms.MatchId);
    }

    /// <summary>Handles an action that a player submits. It's recorded if the referee accepts it. The submitted document itself isn't stored.</summary>
    public static void HandleAction(CloudSession session, DocumentWrite write)
    {
        if (write.Path.Names is not [_, var matchId, var player, var actionName]) throw InvalidAction();
        var text = write.Kind == WriteKind.Delete ? null : write.Fields.GetValueOrDefault(FirestoreConstants.MoveDataFieldName) as string;
        if (text is not { Length: <= DuelDocument.LongestAction }) throw InvalidAction();
        var document = new DocumentTable(session).Read(DuelDocument.GetPath(matchId));
        if (!document.Exists) throw new CloudException(CloudError.NotFound, "Match not found");
        if (DuelDocument.HasOnlyResult(document)) throw Refuse();
        var match = CloudMatch.Of(session, document);
        if (!match.Terms.IsPlayer(player)) throw NotPartOfMatch();

        VoidIfDamaged(match, () =>
        {
            if (Submit(match, player, actionName, text) == Verdict.Refused) throw Refuse();
        });
    }

    /// <summary>Handles a message about a player's presence, or their answer to a rematch offer.</summary>
    public static void HandleAnnouncement(CloudSession session, DocumentWrite write)
    {
        // The access rules only allow one field.
        var (field, value) = write.Fields.First();
        if (field.EndsWith(DuelDocument.Present, StringComparison.Ordinal)) HandlePresence(session, write, field, isPresent: value is true);
        else HandleAnswer(session, write, field, wantsRematch: value is true);
    }

    /// <summary>Voids a match that hasn't begun, because a player leaves or has waited long enough for the opponent.</summary>
    /// <returns>Whether the match is void or doesn't exist any more. Players also call this for a match that has ended, to find out.</returns>
    public static bool TryVoid(CloudSession session, string matchId, string player, VoidReason reason)
    {
        var document = new DocumentTable(session).Read(DuelDocument.GetPath(matchId));
        if (!document.Exists) return true;
        // Some time after a match, everything else about it is deleted.
        if (DuelDocument.HasOnlyResult(document)) return DuelDocument.ReadResult(document)!.IsVoid;
        var match = CloudMatch.Of(session, document);
        if (!match.Terms.IsPlayer(player)) throw NotPartOfMatch();

        if (match.Result is not { } result) return TryVoidUnfinished(session, match, player, reason);
        if (result.IsVoid && reason != VoidReason.OpponentMissing) ForgiveLateCancellation(session, match, player);
        return result.IsVoid;
    }

    /// <summary>The seconds left in the current turn of the match, or null if it isn't running or the player isn't part of it.</summary>
    public static double? FindTimeLeft(CloudSession session, string matchId, string player)
    {
        var document = new DocumentTable(session).Read(DuelDocument.GetPath(matchId));
        if (!document.Exists || DuelDocument.ReadResult(document) != null) return null;
        var match = CloudMatch.Of(session, document);
        if (!match.Terms.IsPlayer(player)) return null;
        var outageEnd = Heartbeat.DetermineOutageEnd(session);
        var (mover, end) = match.FindTurn(outageEnd);
        return mover == null ? null : (end - session.Now.ToDateTime()).TotalSeconds;
    }

    /// <summary>Voids the match if judging it fails because its record is damaged. Nobody loses it, because nobody can tell who was ahead.</summary>
    public static void VoidIfDamaged(CloudMatch match, Action judge)
    {
        try
        {
            judge();
        }
        catch (DamagedRecordException exception)
        {
            if (match.Result != null) throw Refuse();
            Log.Warning($"[MatchCoordinator] Voided a match: {exception.Message}");
            match.End(winner: null);
        }
    }

    /// <param name="name">The action's number. Moves on the older board are named after the hash of the board on which they were made.</param>
    private static Verdict Submit(CloudMatch match, string player, string name, string text)
    {
        var isNumbered = int.TryParse(name, out var number);
        if (!isNumbered && match is OlderMatch olderMatch) return olderMatch.SubmitMove(player, hash: name, text);
        if (!isNumbered || !DuelDocument.TryParse(text, out var action)) throw InvalidAction();
        return match.Submit(player, number, action);
    }

    /// <summary>
    /// Players who report that they are absent leave the match. After the match, their presence no longer changes: on the older board, an absent
    /// opponent is the only sign that the player has won.
    /// </summary>
    private static void HandlePresence(CloudSession session, DocumentWrite write, string field, bool isPresent)
    {
        var documents = new DocumentTable(session);
        var document = documents.Read(write.Path);
        if (DuelDocument.ReadResult(document) != null) return;
        // Ignore repeated messages, because the opponent is notified of each one.
        if (isPresent && document.TryGet<bool>(field, out var wasPresent) && wasPresent) return;
        documents.Write(write);
        if (isPresent) return;

        var match = CloudMatch.Of(session, documents.Read(write.Path));
        var player = field == FirestoreConstants.PlayerId1FieldName + DuelDocument.Present ? match.Terms.Player1 : match.Terms.Player2;
        VoidIfDamaged(match, () => match.Leave(player));
    }

    private static void HandleAnswer(CloudSession session, DocumentWrite write, string field, bool wantsRematch)
    {
        var documents = new DocumentTable(session);
        if (documents.Read(write.Path).TryGet<bool>(field, out var wantedRematch))
        {
            // A player who has refused a rematch can't change their mind.
            if (!wantedRematch) return;
            // Ignore repeated messages, because the opponent is notified of each one.
            if (wantsRematch) return;
        }
        documents.Write(write);
    }

    private static bool TryVoidUnfinished(CloudSession session, CloudMatch match, string player, VoidReason reason)
    {
        // Once both players have joined, a match is only void if one of them never saw it.
        if (match.AreBothPresent) return reason == VoidReason.LeavingUnseen && TryLeaveUnseen(match, player);
        if (reason == VoidReason.OpponentMissing) return TryGiveUpWaiting(session, match, player);
        Cancel(session, match, player);
        return true;
    }

    /// <summary>
    /// Handles a player who cancelled while offline. Meanwhile, the opponent has given up waiting for them, so the player was banned for being absent.
    /// In a match between friends, the owner's room was reopened instead.
    /// </summary>
    private static void ForgiveLateCancellation(CloudSession session, CloudMatch match, string player)
    {
        if (!match.IsFriendMatch) MatchmakingBans.ExcuseUnlessRepeated(session, player);
        else if (IsRoomOwner(match, player)) MatchQueue.CloseAgain(session, match);
    }

    private static bool IsRoomOwner(CloudMatch match, string player) => player == match.Terms.Player1;

    private static bool TryLeaveUnseen(CloudMatch match, string player)
    {
        var isVoid = false;
        VoidIfDamaged(match, () => isVoid = match.TryLeaveUnseen(player));
        return isVoid;
    }

    /// <summary>Voids the match if the player's opponent hasn't joined in time.</summary>
    private static bool TryGiveUpWaiting(CloudSession session, CloudMatch match, string player)
    {
        if (!HasWaitedInVain(session, match, player)) return false;
        match.End(winner: null);
        if (match.IsFriendMatch) MatchQueue.Reopen(session, match);
        else BanAbsentPlayers(session, match);
        return true;
    }

    /// <summary>Voids a match that the player leaves before both have joined.</summary>
    private static void Cancel(CloudSession session, CloudMatch match, string player)
    {
        match.End(winner: null);
        if (match.IsFriendMatch)
        {
            // The owner of a room closes it by leaving.
            if (!IsRoomOwner(match, player)) MatchQueue.Reopen(session, match);
            return;
        }
        if (HasWaitedInVain(session, match, player)) BanAbsentPlayers(session, match);
        else MatchmakingBans.BeginShort(session, player);
        // Players may normally cancel once in ten minutes. The ban that they have just got is then lifted immediately.
        MatchmakingBans.ExcuseUnlessRepeated(session, player);
    }

    private static bool HasWaitedInVain(CloudSession session, CloudMatch match, string player) =>
        !match.IsPresent(match.Terms.GetOpponent(player)) && session.Now.ToDateTime() >= match.OpenedAt + TimeToJoin;

    /// <remarks>Also bans the player who is calling if they haven't joined either.</remarks>
    private static void BanAbsentPlayers(CloudSession session, CloudMatch match)
    {
        foreach (var player in match.Absent) MatchmakingBans.BeginForAbsence(session, player);
    }

    private static CloudException Refuse() => new(CloudError.FailedPrecondition, "The referee rejected the move");

    private static CloudException InvalidAction() => new(CloudError.InvalidArgument, "Invalid action");

    private static CloudException NotPartOfMatch() => new(CloudError.PermissionDenied, "The player is not part of this match");
}
