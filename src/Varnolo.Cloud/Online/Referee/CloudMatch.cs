using Varnolo.Match.Duels;
using Varnolo.Online.Cloud;
using Varnolo.Online.Cloud.Backend;

namespace Varnolo.Online.Referee;

/// <summary>How a match ends when a player leaves it, or reports that the opponent has stopped responding. That player is the sender.</summary>
internal enum LeaveOutcome
{
    /// <summary>The match goes on.</summary>
    None,

    /// <summary>The sender loses. Players who miss too many turns or, on the older board, submit an illegal move also count as having left.</summary>
    SenderLeft,

    /// <summary>The sender wins, because the opponent has been silent for too long and counts as having left.</summary>
    OpponentLeft,

    /// <summary>Nobody wins, because the cloud can't tell who left first.</summary>
    Void,

    /// <summary>Nobody wins, because the sender never saw the match. They are banned for wasting the opponent's time.</summary>
    VoidWithBan,
}

/// <summary>
/// A match between two people, as it was at the beginning of the current transaction. Decides how the match ends, and books the result. The boards have
/// different records; see <see cref="NewerMatch"/> and <see cref="OlderMatch"/>.
/// </summary>
internal abstract class CloudMatch(CloudSession session, CloudDocument document, DuelTerms terms)
{
    /// <summary>Whether an opponent has been silent for so long that they count as having left.</summary>
    private enum Silence
    {
        /// <summary>It isn't the opponent's turn, or they still have time.</summary>
        None,

        /// <summary>The opponent has been silent for too long, but the sender was disconnected for a part of that time.</summary>
        Unwitnessed,

        /// <summary>The opponent has been silent for too long, while the sender was connected.</summary>
        Witnessed,
    }

    /// <summary>A recorded action, reduced to what both boards have in common.</summary>
    /// <param name="IsMove">False for a missed turn.</param>
    protected readonly record struct Entry(string? Player, DateTime At, bool IsMove);

    public CloudDocument Document => document;
    public DuelTerms Terms => terms;
    public bool IsFriendMatch => DuelDocument.IsFriendMatch(document);

    /// <summary>The result, or null while the match goes on.</summary>
    public DuelResult? Result => DuelDocument.ReadResult(document);

    /// <summary>When the players were paired.</summary>
    public DateTime OpenedAt => ClockStart - MatchCoordinator.TimeToBegin;

    /// <summary>The players who haven't joined, or have reported that they left.</summary>
    public string[] Absent => Array.FindAll(terms.Players, player => !IsPresent(player));

    public bool AreBothPresent => Absent.Length == 0;

    protected CloudSession Session => session;
    protected DocumentTable Documents { get; } = new(session);
    protected DateTime Now => session.Now.ToDateTime();

    /// <summary>When the clock of the first turn starts. Moves can be recorded earlier, because the older board doesn't wait for it.</summary>
    protected DateTime ClockStart => DuelDocument.ReadStart(document);

    /// <summary>The actions that were recorded before this transaction, in any order.</summary>
    protected abstract IEnumerable<Entry> Entries { get; }

    /// <exception cref="FormatException">The document isn't a match, or the match can't be played.</exception>
    public static CloudMatch Of(CloudSession session, CloudDocument document)
    {
        var terms = DuelDocument.ReadTerms(document);
        return terms.IsForOlderBoard ? new OlderMatch(session, document, terms) : new NewerMatch(session, document, terms);
    }

    public bool IsPresent(string player) => DuelDocument.IsPresent(document, terms, player);

    /// <summary>Returns the player whose turn it is, and when their time is up. The player is null after a match on the older board.</summary>
    /// <param name="outageEnd">The end of the cloud's last outage. A turn that it interrupted starts again with its full time.</param>
    public abstract (string? Player, DateTime End) FindTurn(DateTime outageEnd);

    /// <summary>Returns the player whose turn it is, and when they count as having left if they don't act.</summary>
    /// <inheritdoc cref="FindTurn"/>
    public (string? Player, DateTime Deadline) FindDeadline(DateTime outageEnd)
    {
        var (player, turnEnd) = FindTurn(outageEnd);
        return (player, turnEnd.AddSeconds(DuelReferee.DisconnectBufferSeconds));
    }

    /// <summary>Handles an action that a player submits: if the referee accepts it, it's recorded, and the match ends if the action decides it.</summary>
    /// <param name="number">The position in the record that the sender expects the action to get.</param>
    public abstract Verdict Submit(string sender, int number, DuelAction action);

    public Verdict Leave(string player)
    {
        var outageEnd = Heartbeat.DetermineOutageEnd(session);
        return SubmitLeaving(sender: player, leaver: player, outageEnd);
    }

    /// <summary>Ends the match if this player has stopped responding, as if the opponent had reported it.</summary>
    public Verdict ReportSilence(string silentPlayer)
    {
        var outageEnd = Heartbeat.DetermineOutageEnd(session);
        return SubmitLeaving(sender: terms.GetOpponent(silentPlayer), leaver: silentPlayer, outageEnd);
    }

    /// <summary>
    /// Lets a player leave a match that they have never seen, without losing it. Players who lie about this gain nothing: it's only possible
    /// before their first move or missed turn, and leads to a longer ban each time; see <see cref="MatchmakingBans"/>.
    /// </summary>
    public bool TryLeaveUnseen(string player)
    {
        if (HadTurn(player)) return false;
        var outageEnd = Heartbeat.DetermineOutageEnd(session);
        return EndByLeaving(player, LeaveOutcome.VoidWithBan, outageEnd) == Verdict.Accepted;
    }

    /// <summary>Stores the result and books the trophies. The players can then search for their next match.</summary>
    /// <param name="winner">Null for a void match.</param>
    public void End(string? winner)
    {
        var changesTrophies = winner != null && CountWin(winner);
        var leagues = Leagues.Read(session);
        var result = new Dictionary<string, object?> { [DuelDocument.Winner] = winner, [DuelDocument.EndedAt] = ServerTime.Now };
        foreach (var player in OrderForChanges(terms.Players))
        {
            var before = new CardTable(session).GetTrophies(player);
            var total = changesTrophies ? BookTrophies(player, before, leagues, isWin: player == winner) : before;
            result[DuelDocument.GetPlayerField(DuelDocument.Change, terms, player)] = total - before;
            result[DuelDocument.GetPlayerField(DuelDocument.Total, terms, player)] = total;
            MatchmakingPauses.EndForMatch(session, player, OpenedAt);
        }
        Documents.Write(DocumentWrite.Merge(document.Path, result));
        MatchCleanup.PutOff(session, document.Id);
    }

    /// <summary>
    /// Returns players in the order in which their data must be changed. Other matches of the same players may begin or end at the same time, and a fixed
    /// order avoids deadlocks.
    /// </summary>
    public static IEnumerable<string> OrderForChanges(IEnumerable<string> players) => players.Order(StringComparer.Ordinal);

    /// <summary>Adds an accepted action to the record.</summary>
    public void Record(string name, string action) =>
        Documents.Write(DocumentWrite.Set(DuelDocument.GetRecordPath(document.Id).Child(name), new Dictionary<string, object?>
        {
            [FirestoreConstants.MoveDataFieldName] = action,
            [FirestoreConstants.TimestampFieldName] = ServerTime.Now,
        }));

    /// <summary>Handles a player who leaves, or who reports that the opponent has stopped responding.</summary>
    /// <param name="leaver">Who left, according to the sender.</param>
    /// <param name="outageEnd">The end of the last outage.</param>
    protected Verdict SubmitLeaving(string sender, string leaver, DateTime outageEnd)
    {
        var outcome = leaver == sender ? JudgeLeaving(sender, outageEnd) : JudgeReport(sender, leaver, outageEnd);
        return outcome == LeaveOutcome.None ? Verdict.Refused : EndByLeaving(sender, outcome, outageEnd);
    }

    private LeaveOutcome JudgeLeaving(string sender, DateTime outageEnd)
    {
        var opponent = terms.GetOpponent(sender);
        // A player who never joined can't win.
        if (!IsPresent(opponent)) return LeaveOutcome.None;
        switch (FindSilence(opponent, outageEnd))
        {
            case Silence.Witnessed:
                return LeaveOutcome.OpponentLeft;
            case Silence.Unwitnessed:
                // It's impossible to tell who left first.
                return LeaveOutcome.Void;
            default:
                // Without an action since the last outage, both may have left during it, and the first to report it would lose.
                var hasActionSinceOutage = FindLastAction() >= outageEnd;
                return hasActionSinceOutage ? LeaveOutcome.SenderLeft : LeaveOutcome.Void;
        }
    }

    /// <summary>Only lets the sender win after they have waited in vain for a whole turn.</summary>
    private LeaveOutcome JudgeReport(string sender, string reported, DateTime outageEnd)
    {
        if (reported != terms.GetOpponent(sender) || !AreBothPresent) return LeaveOutcome.None;
        return FindSilence(reported, outageEnd) == Silence.Witnessed ? LeaveOutcome.OpponentLeft : LeaveOutcome.None;
    }

    /// <summary>Records who has left, and ends the match.</summary>
    /// <param name="sender">The player who leaves or has reported the opponent.</param>
    /// <param name="outageEnd">The end of the last outage.</param>
    /// <returns>Refused if the record is full. The match then goes on.</returns>
    protected Verdict EndByLeaving(string sender, LeaveOutcome outcome, DateTime outageEnd)
    {
        var leaver = outcome == LeaveOutcome.OpponentLeft ? terms.GetOpponent(sender) : sender;
        if (!TryRecordLeaving(leaver, outageEnd)) return Verdict.Refused;
        SettleLeaving(sender, outcome);
        return Verdict.Accepted;
    }

    /// <summary>Records that a player has left. The opponent's game learns of it from this.</summary>
    /// <returns>False if the record is full.</returns>
    protected abstract bool TryRecordLeaving(string leaver, DateTime outageEnd);

    /// <summary>Ends the match with this outcome. All ways of leaving a match that has begun end here, on both boards.</summary>
    protected void SettleLeaving(string sender, LeaveOutcome outcome)
    {
        switch (outcome)
        {
            case LeaveOutcome.SenderLeft:
                LoseByLeaving(sender);
                break;
            case LeaveOutcome.OpponentLeft:
                var opponent = terms.GetOpponent(sender);
                MarkSilent(opponent);
                LoseByLeaving(opponent);
                break;
            case LeaveOutcome.Void:
                End(winner: null);
                break;
            case LeaveOutcome.VoidWithBan:
                End(winner: null);
                Ban(sender);
                break;
        }
    }

    /// <summary>Lets the opponent of a player who has left win, and bans the player if they wasted the opponent's time.</summary>
    private void LoseByLeaving(string leaver)
    {
        End(winner: terms.GetOpponent(leaver));
        if (HasWastedOpponentsTime(leaver)) Ban(leaver);
    }

    /// <summary>Marks a player who has stopped responding, so that the opponent isn't offered a rematch.</summary>
    private void MarkSilent(string player)
    {
        var field = DuelDocument.GetStateField(DuelDocument.Silent, terms, player);
        Documents.Write(DocumentWrite.Merge(document.Path, new Dictionary<string, object?> { [field] = true }));
    }

    /// <summary>
    /// Ends a match that was won by a move. Between strangers, it doesn't count if the loser never had a turn. With all boosts, one board in
    /// six can be won in the first turn, and programs find such wins immediately.
    /// </summary>
    /// <param name="mover">The player who made the last move.</param>
    protected void EndByMove(string winner, string mover)
    {
        var loser = terms.GetOpponent(winner);
        if (IsFriendMatch || mover == loser || HadTurn(loser)) End(winner);
        else
        {
            End(winner: null);
            Ban(winner);
        }
    }

    /// <summary>Returns whether the sender's opponent has been silent for too long, and whether the sender was connected during that time.</summary>
    private Silence FindSilence(string opponent, DateTime outageEnd)
    {
        if (!HasMissedDeadline(opponent, outageEnd)) return Silence.None;
        // Treat the time before the sender connected like an outage.
        var connectedSince = session.CallerConnectedSince;
        var isWitnessed = connectedSince <= outageEnd || HasMissedDeadline(opponent, outageEnd: connectedSince);
        return isWitnessed ? Silence.Witnessed : Silence.Unwitnessed;
    }

    private bool HasMissedDeadline(string player, DateTime outageEnd)
    {
        var (mover, deadline) = FindDeadline(outageEnd);
        return mover == player && Now >= deadline;
    }

    /// <summary>Counts a win. Returns whether it earns trophies: wins against friends don't, and neither do too many against one opponent in a day.</summary>
    private bool CountWin(string winner) => !IsFriendMatch && DailyWins.Add(session, winner, terms.GetOpponent(winner));

    /// <summary>Changes a player's trophies, and returns their new number.</summary>
    private int BookTrophies(string player, int trophies, LeagueTable leagues, bool isWin)
    {
        var opponentTrophies = DuelDocument.ReadTrophies(document, terms, terms.GetOpponent(player));
        return new CardTable(session).AddTrophies(player, leagues.GetChange(isWin, trophies, opponentTrophies));
    }

    /// <summary>When the last action was recorded. Without any actions, when the first turn's clock started.</summary>
    private DateTime FindLastAction() => Entries.Select(static entry => entry.At).DefaultIfEmpty(ClockStart).Max();

    /// <summary>Whether the player has moved or missed a turn. The older board doesn't record missed turns.</summary>
    private bool HadTurn(string player) => Entries.Any(entry => entry.Player == player);

    /// <summary>Whether the player has made a move. A missed turn isn't enough.</summary>
    private bool HasMoved(string player) => Entries.Any(entry => entry.IsMove && entry.Player == player);

    /// <summary>Whether the player left without having made a move, although the opponent didn't keep them waiting for the first one.</summary>
    private bool HasWastedOpponentsTime(string leaver)
    {
        if (HasMoved(leaver)) return false;
        var opponent = terms.GetOpponent(leaver);
        var isOpponentLate = terms.StartingPlayer == opponent && Now >= ClockStart && !HasMoved(opponent);
        return !isOpponentLate;
    }

    /// <summary>Bans a player who has wasted a stranger's time.</summary>
    private void Ban(string player)
    {
        if (session.IsShared && !IsFriendMatch) MatchmakingBans.BeginEscalating(session, player);
    }
}
