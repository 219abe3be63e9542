/*
 * Checks the score and explanation that MatchScore gives for a match that was won, left or ended
 * by the referee. The matches are really played, on a MatchTable or a DuelBoard, and the result is
 * then read from the player's point of view.
 */
using Varnolo.Match.Duels;
using Varnolo.Match.Engine;
using Varnolo.Tests.Match;
using MatchScore = Varnolo.Ui.Results.MatchScore;

namespace Varnolo.Tests.Ui.Results;

public class MatchScoreTests
{
    [Theory]
    [InlineData(9, 25, "Your side ran empty: 9 beats 4")]
    [InlineData(2, 4, "You were first to 4")]
    public void The_end_is_told_in_one_line(int theirs, int target, string story)
    {
        var table = new MatchTable();
        // Slot 5 holds one stone, which goes into the player's store and raises it from 3 to 4.
        // That either meets the target of 4 or empties the player's side, with 9 against 4.
        table.Core.StartMatch(MatchTable.On([0, 0, 0, 0, 0, 1, 3, 1, 1, 1, 1, 1, 1, theirs], target));
        table.Settle();
        Assert.True(table.TrySubmitMove(MatchTable.SowMove(MatchTable.Me, 5)));
        table.Settle();
        Assert.Equal(story, $"{MatchScore.Of(table.Core.LastGameMatchData).Story}");
    }

    [Theory]
    [InlineData(1, 3, 9, "Moss led by 6")]
    [InlineData(3, 0, 0, "Moss led by 6")]
    public void Who_leaves_reads_how_it_stood(int rounds, int player, int opponent, string story)
    {
        var table = new MatchTable();
        var parameters = MatchTable.On([4, 4, 4, 4, 4, 4, 3, 4, 4, 4, 4, 4, 4, 9], 40);
        parameters.RoundParameters = [.. Enumerable.Repeat(parameters.RoundParameters[0], rounds)];
        parameters.Metadata = new PvEMatchMetadata { OpponentName = "Moss" };
        table.Core.StartMatch(parameters);
        table.Settle();
        Assert.True(table.TrySubmitMove(new(MoveType.AbortMatch, new AbortMatchMoveData { PlayerId = MatchTable.Me, AbortingPlayerId = MatchTable.Me })));
        // The explanation compares the stones of the current round, 9 - 3 = 6, even when the score
        // counts rounds and is still 0 to 0.
        var score = MatchScore.Of(table.Core.LastGameMatchData);
        Assert.Equal((player, opponent, "Moss", story), (score.Player, score.Opponent, score.OpponentName.ToEnglish(), score.Story?.ToEnglish()));
    }

    [Theory]
    [InlineData(true, "Your time ran out three times in a row")]
    [InlineData(false, "You were away for too long")]
    public void Whom_the_referee_removes_reads_why(bool letsTimePass, string story)
    {
        int[] stones = [4, 4, 4, 4, 4, 4, 0, 4, 4, 4, 4, 4, 4, 0];
        var board = new DuelBoard(
            new DuelTerms { MatchId = "m", Player1 = "me", Player2 = "friend", StartingPlayer = "me", Board = stones, AfterDraw = stones }, "me");
        // Slot 0 adds a stone to slot 2, which then holds five and sows past the store, so the
        // turn passes after each move.
        for (var turn = 0; turn < 2; turn++)
        {
            if (letsTimePass) Play(DuelActionKind.TimedOut, "me");
            else Play(DuelActionKind.Sow, "me", turn * 2);
            Play(DuelActionKind.Sow, "friend", turn * 2);
        }
        // Both cases end with the same action. After two timeouts it counts as the third missed
        // turn in a row; after normal moves it means a long absence.
        Play(DuelActionKind.Left, "me");
        Assert.Equal(story, $"{MatchScore.Of(board.Match).Story}");

        void Play(DuelActionKind kind, string player, int slot = 0) => Assert.True(board.TryPlay(new() { Kind = kind, Player = player, Slot = slot }));
    }
}
