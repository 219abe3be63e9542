using Newtonsoft.Json;
using Varnolo.Match.Duels;
using Varnolo.Online.Cloud;
using Varnolo.Online.Cloud.Backend;

namespace Varnolo.Online.Referee;

/// <summary>A match on the newer board. Its record contains all actions, including missed turns and the player who left, with consecutive numbers.</summary>
internal sealed class NewerMatch(CloudSession session, CloudDocument document, DuelTerms terms) : CloudMatch(session, document, terms)
{
    protected override IEnumerable<Entry> Entries => Actions.Select(static entry =>
        new Entry(entry.Action.Player, entry.At, IsMove: entry.Action.Kind is DuelActionKind.Sow or DuelActionKind.Boost));

    /// <summary>The actions that were recorded before this transaction, in order.</summary>
    private List<RecordedAction> Actions => field ??= ReadRecord();

    public override Verdict Submit(string sender, int number, DuelAction action)
    {
        var outageEnd = Heartbeat.DetermineOutageEnd(Session);
        if (Result != null)
        {
            // The game repeats a request if the response was lost.
            var isRecorded = number >= 0 && number < Actions.Count && Actions[number].Action == action;
            return isRecorded ? Verdict.Known : Verdict.Refused;
        }
        if (action.Kind == DuelActionKind.Left) return SubmitLeaving(sender, action.Player, outageEnd);
        if (!AreBothPresent) return Verdict.Refused;

        var ruling = CreateReferee(outageEnd).Judge(sender, number, action);
        if (ruling.ActionToRecord is not { } recorded) return ruling.Verdict;
        Record(recorded);
        var hasMissedTooManyTurns = recorded.Kind == DuelActionKind.Left;
        if (hasMissedTooManyTurns) SettleLeaving(sender, LeaveOutcome.SenderLeft);
        else if (ruling.Winner != null) EndByMove(ruling.Winner, mover: sender);
        return Verdict.Accepted;
    }

    public override (string? Player, DateTime End) FindTurn(DateTime outageEnd) => CreateReferee(outageEnd).FindTurn();

    protected override bool TryRecordLeaving(string leaver, DateTime outageEnd)
    {
        var leaving = new DuelAction { Kind = DuelActionKind.Left, Player = leaver };
        // It's already decided that the player counts as having left. The referee only refuses the action if the record is full.
        var ruling = CreateReferee(outageEnd).Judge(leaver, Actions.Count, leaving);
        if (ruling.Verdict == Verdict.Refused) return false;
        Record(leaving);
        return true;
    }

    private DuelReferee CreateReferee(DateTime outageEnd) => new(Terms, ClockStart, Actions, outageEnd, Now);

    private void Record(DuelAction action) => Record(DuelDocument.FormatNumber(Actions.Count), JsonConvert.SerializeObject(action));

    private List<RecordedAction> ReadRecord()
    {
        var record = new List<RecordedAction>();
        foreach (var entry in Documents.Find(new(DuelDocument.GetRecordPath(Terms.MatchId))))
        {
            var isNext = DuelDocument.TryReadAction(entry, out var number, out var action) && number == record.Count;
            if (!isNext || !entry.TryGet<Timestamp>(FirestoreConstants.TimestampFieldName, out var at)) throw new DamagedRecordException(Terms.MatchId);
            record.Add(new(action, at.ToDateTime()));
        }
        return record;
    }
}
