using Varnolo.Match.Duels;
using Varnolo.Online.Referee;

namespace Varnolo.Tests.Match.Duels;

public class DuelTests
{
    [Fact]
    public void Both_players_and_the_referee_see_one_match_over_any_line()
    {
        for (var seed = 0; seed < 300; seed++)
        {
            var trial = new DuelTrial(seed);
            Assert.True(trial.Run() is var fault && fault == null, $"Match {seed} after {trial.Moves} moves: {fault}");
        }
    }

    [Fact]
    public void After_an_outage_the_turn_begins_anew_also_if_its_player_moves_at_once()
    {
        int[] board = [4, 4, 4, 4, 4, 4, 0, 4, 4, 4, 4, 4, 4, 0];
        var terms = new DuelTerms { MatchId = "Match", Player1 = "Ada", Player2 = "Bo", StartingPlayer = "Ada", Board = board, AfterDraw = board };
        var start = new DateTime(2026, 1, 1, 12, 0, 0, DateTimeKind.Utc);
        var upSince = start.AddSeconds(70);
        // The last of the four stones falls into the store, so the turn goes on.
        var record = new[] { new RecordedAction(new() { Kind = DuelActionKind.Sow, Player = "Ada", Slot = 2 }, upSince.AddSeconds(1)) };
        Verdict TimeOut(int seconds) => DuelReferee.Judge(
            terms, start, record, "Ada", 1, new() { Kind = DuelActionKind.TimedOut, Player = "Ada" }, upSince.AddSeconds(seconds), upSince, out _, out _);
        Assert.Equal((Verdict.Refused, Verdict.Accepted), (TimeOut(20), TimeOut(25)));
    }
}
