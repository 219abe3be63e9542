/*
 * Checks the star points, star levels and statistics that are derived from the history of a match.
 * Play runs a fixed list of moves on a table and returns the match data, from which the tests
 * calculate points or results and compare them with values worked out by hand.
 */
using Varnolo.Match.Engine;
using Varnolo.Match.Session.Stars;
using Varnolo.Tracking.Events;
using Varnolo.Tracking.Game;
using static Varnolo.Tests.Match.MatchTable;

namespace Varnolo.Tests.Match;

/// <summary>Tests the stars and statistics that are calculated from a match's history.</summary>
public class StarScoringTests
{
    /// <summary>Each kind of point has its own decimal digit, so that a total shows how many of each were scored.</summary>
    private static readonly ScoringPoints Points = new(
        VictoryPoints: 1_000_000, StoneCollectedPoints: 1, ExtraTurnPoints: 10, CapturePoints: 100, BoosterUsagePoints: 1000, FinalDiffPoints: 10_000,
        ScoreAboveTargetPoints: 100_000, CheatPoints: 0);

    [Fact]
    public void Only_the_winner_earns_star_points_for_stones_captures_and_extra_turns()
    {
        // The stone from pit 5 goes to the store and earns an extra turn. The stone from pit 4
        // then lands in the empty pit 5 and captures the 3 stones opposite, so the store has 1 + 3
        // + 1 = 5.
        var match = Play(
            On([0, 0, 0, 0, 1, 1, 0, 3, 3, 3, 3, 3, 3, 0], target: 4, new CaptureModifier(), new ExtraMoveModifier()), SowMove(Me, 5), SowMove(Me, 4));
        // Read by digit: 1 victory, 1 stone above the target of 4, a final difference of 5, no
        // boosts, 1 capture, 1 extra turn and 5 stones collected.
        Assert.Equal(1_150_115, StarScoringOperations.GetStarPoints(Points, match, Me));
        Assert.Equal(0, StarScoringOperations.GetStarPoints(Points, match, Other));
    }

    [Theory]
    [InlineData(99, 0), InlineData(100, 1), InlineData(299, 1), InlineData(300, 3)]
    public void Star_thresholds_may_be_listed_in_any_order(int points, int stars) =>
        Assert.Equal(stars, StarScoringOperations.GetStarLevel(points, [new(3, 300), new(1, 100)]));

    [Fact]
    public void An_abandoned_match_still_has_statistics_for_both_sides()
    {
        // Pit 2 puts its last stone in the store, which makes 4 and earns an extra move. The boost
        // costs one, so the score is 3. Sowing pit 0 then ends the turn, and the opponent sows
        // once without reaching the store.
        var match = Play(On([4, 4, 4, 4, 4, 4, 3, 4, 4, 4, 4, 4, 4, 0], target: 40, new ExtraMoveModifier(), BoostsForAStone()),
            SowMove(Me, 2), new(MoveType.Boost, null), SowMove(Me, 0), SowMove(Other, 7),
            new(MoveType.AbortMatch, new AbortMatchMoveData { PlayerId = Me, AbortingPlayerId = Me }));
        Assert.True(match.TryGetEnd(out var end));
        var results = MatchResults.CreateFromMatchData(match, end, Me);
        Assert.True(results.IsForfeited);
        Assert.Equal(Other, results.WinnerId);
        Assert.Equal(3, results.PlayerScore);
        Assert.Equal(0, results.OpponentScore);
        // The boost is not counted as a move here, but it does count towards the 3 consecutive
        // moves: sow, boost, sow.
        Assert.Equal(2, results.PlayerStats.MoveCount);
        Assert.Equal(1, results.PlayerStats.ExtraMoveCount);
        Assert.Equal(3, results.PlayerStats.MaxConsecutiveMoves);
        Assert.Equal("Swap:1", results.PlayerStats.GetBoostsActivatedString());

        var parameters = GameFinishExtendedEvent.SetParameters(MatchResultsTrackingFactory.CreateGameFinishExtendedEvent(results, match, Me));
        // The keys are compared as a sequence, so their order matters as well as their names.
        Assert.Equal(
            ["moves", "captures", "extra_move", "max_streak_moves", "boardstate_user", "boardstate_opp", "boardstate_end_user", "boardstate_end_opp"],
            parameters.Keys);
        Assert.Equal("""{"user":2,"opp":1}""", parameters["moves"]);
    }

    /// <summary>
    /// Plays the moves in order and returns the match data. Every move must be accepted, and the
    /// table settles after each one, so that the next move meets a table that is ready for it.
    /// </summary>
    private static MatchData Play(MatchParameters parameters, params Move[] moves)
    {
        var table = new MatchTable();
        table.Core.StartMatch(parameters);
        table.Settle();
        foreach (var move in moves)
        {
            // Boost moves can only be created during a match, so `moves` contains placeholders for them.
            Assert.True(table.TrySubmitMove(move.MoveType == MoveType.Boost ? table.BoostMove(Me, BoostType.Swap, 1) : move));
            table.Settle();
        }
        return table.State.CurrentMatchData!;
    }
}
