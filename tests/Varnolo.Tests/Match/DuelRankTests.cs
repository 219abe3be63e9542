/*
 * Checks DuelRankList's lookups on a ladder of two ranks with three steps each: the step a trophy
 * count reaches, the step after it and the progress through the rank.
 */
using Varnolo.Match.Online.Ranks;

namespace Varnolo.Tests.Match;

public sealed class DuelRankTests
{
    private static readonly DuelRankList Ladder = new([League(600, 500, 400), League(300, 200, 100)]);

    private static DuelRank League(params int[] steps) => new() { Steps = [.. steps.Select(static step => new SubRank { MinTrophies = step })] };

    /// <summary>
    /// Progress counts from the rank's lowest step, not the current one: 250 trophies give (250 -
    /// 100) / 300 = .5. It isn't capped above the last step: (5000 - 400) / 300 = 15.33.
    /// </summary>
    [Theory]
    [InlineData(100, 100, 200, 0f)]
    [InlineData(250, 200, 300, .5f)]
    [InlineData(399, 300, 400, .9967f)]
    [InlineData(400, 400, 500, 0f)]
    [InlineData(5000, 600, null, 15.33f)]
    public void Trophies_determine_the_players_rank_step_and_progress_to_the_next(int trophies, int step, int? next, float progress)
    {
        var found = Ladder.GetDuelSubRank(trophies);
        Assert.Equal(step, found.SubRank!.MinTrophies);
        Assert.Equal(next, Ladder.GetNextDuelSubRank(found).SubRank?.MinTrophies);
        Assert.Equal(progress, Ladder.GetRankRatio(found.DuelRank!, trophies), .01f);
        // A player with exactly the trophies of the rank's lowest step isn't in the rank yet.
        Assert.Equal(progress > 0, Ladder.IsInDuelRank(trophies, found.DuelRank!));
    }
}
