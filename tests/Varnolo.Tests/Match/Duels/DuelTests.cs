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
}
