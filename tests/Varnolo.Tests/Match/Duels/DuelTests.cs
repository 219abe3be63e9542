/*
 * Tests duels in two ways: DuelTrial plays whole matches over a simulated bad network, and the
 * other tests question DuelReferee directly. A referee is built from the terms, the record and a
 * current time, so these tests let time pass by building a new referee with a later now.
 */
using Varnolo.Match.Duels;
using Varnolo.Online.Referee;

namespace Varnolo.Tests.Match.Duels;

public class DuelTests
{
    private static readonly int[] Board = [4, 4, 4, 4, 4, 4, 0, 4, 4, 4, 4, 4, 4, 0];
    private static readonly DuelTerms Terms = new() { MatchId = "Match", Player1 = "Ada", Player2 = "Bo", StartingPlayer = "Ada", Board = Board, AfterDraw = Board };
    private static readonly DateTime Start = new(2026, 1, 1, 12, 0, 0, DateTimeKind.Utc);

    [Fact]
    public void Players_and_referee_see_the_same_match_over_any_connection()
    {
        for (var seed = 0; seed < 300; seed++)
        {
            // The seed decides the trial's random choices, so the number in the message is enough
            // to repeat a failed match.
            var trial = new DuelTrial(seed);
            Assert.True(trial.Run() is var fault && fault == null, $"Match {seed} after {trial.Moves} moves: {fault}");
        }
    }

    [Fact]
    public void An_outage_restarts_the_turn_timer_even_if_the_player_moves_right_after_it()
    {
        var outageEnd = Start.AddSeconds(70);
        // The last of the four stones ends in the store, so the turn continues.
        var record = new[] { new RecordedAction(new() { Kind = DuelActionKind.Sow, Player = "Ada", Slot = 2 }, outageEnd.AddSeconds(1)) };
        // The record holds one action, so the timeout is judged as number 1. The sow came a second
        // after the outage, so 20 and 25 seconds here are 19 and 24 seconds after the sow.
        Verdict TimeOut(int seconds) => new DuelReferee(Terms, Start, record, outageEnd, now: outageEnd.AddSeconds(seconds))
            .Judge("Ada", 1, new() { Kind = DuelActionKind.TimedOut, Player = "Ada" }).Verdict;
        Assert.Equal(Verdict.Refused, TimeOut(20));
        Assert.Equal(Verdict.Accepted, TimeOut(25));
    }

    [Fact]
    public void Players_who_always_move_late_lose_turns_and_then_the_match()
    {
        var record = new List<RecordedAction>();
        var now = Start;
        for (string? winner = null; winner == null;)
        {
            var (player, end) = new DuelReferee(Terms, Start, record, outageEnd: default, now).FindTurn();
            now = end.AddSeconds(player == "Ada" ? 14 : -10);
            var referee = new DuelReferee(Terms, Start, record, outageEnd: default, now);
            var ruling = Enumerable.Range(0, 6)
                .Select(slot => referee.Judge(player, record.Count, new() { Kind = DuelActionKind.Sow, Player = player, Slot = slot }))
                .First(static ruling => ruling.Verdict == Verdict.Accepted);
            // What is recorded can differ from what was requested: Ada only asks to sow, but her
            // later requests go down as TimedOut and finally as Left.
            record.Add(new(ruling.ActionToRecord!, now));
            winner = ruling.Winner;
        }
        Assert.Equal(
            [.. Enumerable.Repeat(DuelActionKind.Sow, 4), DuelActionKind.TimedOut, DuelActionKind.TimedOut, DuelActionKind.Left],
            record.Where(static entry => entry.Action.Player == "Ada").Select(static entry => entry.Action.Kind));
    }
}
