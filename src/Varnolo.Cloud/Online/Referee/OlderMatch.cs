using Varnolo.Match.Duels;
using Varnolo.Match.Older;
using Varnolo.Online.Cloud;
using Varnolo.Online.Cloud.Backend;

namespace Varnolo.Online.Referee;

/// <summary>A match on the older board, whose record contains only moves. Each is named after the hash of the board on which it was made.</summary>
internal sealed class OlderMatch(CloudSession session, CloudDocument document, DuelTerms terms) : CloudMatch(session, document, terms)
{
    protected override IEnumerable<Entry> Entries => Moves.Values.Select(static entry => new Entry(entry.Move.PlayerId, entry.At, IsMove: true));

    /// <summary>The moves that were recorded before this transaction, by the hash of the board on which they were made.</summary>
    private Dictionary<string, RecordedMove> Moves => field ??= ReadRecord();

    /// <remarks>The only numbered actions on this board are those about players who leave.</remarks>
    public override Verdict Submit(string sender, int number, DuelAction action)
    {
        var outageEnd = Heartbeat.DetermineOutageEnd(Session);
        return action.Kind == DuelActionKind.Left && Result == null ? SubmitLeaving(sender, action.Player, outageEnd) : Verdict.Refused;
    }

    /// <summary>Records a move if it's legal, and ends the match if the move decides it. A player who submits an illegal move loses.</summary>
    /// <param name="hash">The hash of the board on which the move was made.</param>
    /// <param name="text">The move as JSON. Anything else is an illegal move.</param>
    /// <returns>Accepted for an illegal move, too, because it ends the match.</returns>
    public Verdict SubmitMove(string sender, string hash, string text)
    {
        BoardMove? move = BoardMove.TryParse(text, out var made) ? made : null;
        if (Moves.TryGetValue(hash, out var recorded))
        {
            // The game repeats a request if the response was lost.
            return recorded.Move == move ? Verdict.Known : Verdict.Refused;
        }
        if (Result != null || !AreBothPresent || Moves.Count == DuelDocument.MaxRecordLength) return Verdict.Refused;
        var outageEnd = Heartbeat.DetermineOutageEnd(Session);
        var referee = CreateReferee(outageEnd);
        // Refuse late moves. The record of the older board can't contain missed turns, so the opponent has to report the player as silent.
        if (referee.IsTooLate(sender)) return Verdict.Refused;

        switch (referee.Judge(sender, hash, move, out var winner))
        {
            case MoveVerdict.Accepted:
                Record(hash, move!.Value.ToJson());
                if (winner != null) EndByMove(winner, mover: sender);
                return Verdict.Accepted;
            case MoveVerdict.Illegal:
                return EndByLeaving(sender, LeaveOutcome.SenderLeft, outageEnd);
            default:
                return Verdict.Refused;
        }
    }

    public override (string? Player, DateTime End) FindTurn(DateTime outageEnd) => CreateReferee(outageEnd).FindTurn();

    protected override bool TryRecordLeaving(string leaver, DateTime outageEnd)
    {
        // The record can't contain this, so the opponent is told that the player is absent.
        Documents.Write(DuelDocument.CreatePresenceWrite(Terms, leaver, isPresent: false));
        return true;
    }

    private OlderReferee CreateReferee(DateTime outageEnd) => new(Terms, ClockStart, Moves, outageEnd, Now);

    private Dictionary<string, RecordedMove> ReadRecord()
    {
        var record = new Dictionary<string, RecordedMove>();
        foreach (var entry in Documents.Find(new(DuelDocument.GetRecordPath(Terms.MatchId))))
        {
            if (!entry.TryGet<string>(FirestoreConstants.MoveDataFieldName, out var text)
                    || !BoardMove.TryParse(text, out var move)
                    || !entry.TryGet<Timestamp>(FirestoreConstants.TimestampFieldName, out var at))
                throw new DamagedRecordException(Terms.MatchId);
            record[entry.Id] = new(move, at.ToDateTime());
        }
        return record;
    }
}
