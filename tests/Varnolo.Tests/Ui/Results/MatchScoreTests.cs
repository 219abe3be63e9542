using Varnolo.Tests.Match;
using Varnolo.Ui.Results;

namespace Varnolo.Tests.Ui.Results;

public class MatchScoreTests
{
    [Theory]
    [InlineData(9, 25, "Your side ran empty: 9 beats 4")]
    [InlineData(2, 4, "You were first to 4")]
    public void The_end_is_told_in_one_line(int theirs, int target, string story)
    {
        var table = new MatchTable();
        table.Core.StartMatch(MatchTable.On([0, 0, 0, 0, 0, 1, 3, 1, 1, 1, 1, 1, 1, theirs], target));
        table.Settle();
        Assert.True(table.TrySubmitMove(MatchTable.SowMove(MatchTable.Me, 5)));
        table.Settle();
        Assert.Equal(story, $"{MatchScore.Of(table.Core.LastGameMatchData).Story}");
    }
}
