/*
 * Checks the score and the one-line explanation that FinalScore derives from a finished or
 * abandoned match. It accepts matches of the current engine, which the tests play on a MatchTable
 * or a DuelBoard, as well as GameResults of the older board, which they fill in by hand. In a
 * match with several rounds the score counts rounds won, while the explanation gives the stones of
 * the current round. In a duel both players' explanations come from the same record, replayed from
 * each side.
 */
using Varnolo.Match.Duels;
using Varnolo.Match.Engine;
using Varnolo.Match.Session.Games;
using Varnolo.Online.Referee;
using Varnolo.Players.Profiles;
using Varnolo.Tests.LegacyBoard;
using Varnolo.Tests.Match;
using Varnolo.Ui.Results;

namespace Varnolo.Tests.Ui.Results;

public class FinalScoreTests
{
    [Theory]
    [InlineData(9, 25, "Your side ran empty: 9 beats 4")]
    [InlineData(2, 4, "You were first to 4")]
    public void The_result_of_a_match_is_explained_in_one_line(int opponentStones, int target, string story)
    {
        var table = new MatchTable();
        // Slots 0 to 5 are the player's, 6 is the player's store and 13 the opponent's. Sowing
        // slot 5 moves its only stone into the store, so 3 becomes 4 and the player's side is
        // empty. With a target of 4 that wins; otherwise 9 beats 4, and the six stones left on the
        // other side are not added.
        table.Core.StartMatch(MatchTable.On([0, 0, 0, 0, 0, 1, 3, 1, 1, 1, 1, 1, 1, opponentStones], target));
        table.Settle();
        Assert.True(table.TrySubmitMove(MatchTable.SowMove(MatchTable.Me, 5)));
        table.Settle();
        Assert.Equal(story, $"{FinalScore.Of(table.Core.LastGameMatchData).Story}");
    }

    [Theory]
    [InlineData(55, "You were first to 55")]
    [InlineData(38, "You led by 30")]
    [InlineData(37, "A side ran empty: 37 beats 8")]
    public void Results_from_the_older_board_include_an_explanation(int playerScore, string story)
    {
        // The opponent has 8 and the target is 55. A score of 55 reaches it, 38 is ahead by
        // exactly 30, and 37 is ahead by only 29, which leaves the empty side as the explanation.
        var game = new GameResults
        {
            Parameters = new() { OpponentName = "Moss" }, Target = 55,
            Winner = new(new TestProfile("me"), 0, 0, playerScore, 0, Rank.None), Losers = [new(new TestProfile("bot"), 0, 0, 8, 0, Rank.None)],
        };
        Assert.Equal(story, FinalScore.Of(game).Story?.ToEnglish());
    }

    /// <summary>The player may leave while the end of a round is being shown. That round already counts.</summary>
    [Theory]
    [InlineData(2, 3, 9, "Round 2 of 3: 3 to 9")]
    [InlineData(1, 15, 9, "Round 1 of 3: 15 to 9")]
    public void Leaving_a_boss_match_on_the_older_board_shows_the_round_score(int round, int playerScore, int opponentScore, string story)
    {
        // The bot is the winner because the player gave up, yet the score is 1 to 0 from the
        // rounds won. The stones of the round appear only in the explanation, the player's first.
        var game = new GameResults
        {
            Parameters = new() { OpponentName = "Moss", RoundBased = new() { Enabled = true, Rounds = 3 } }, Target = 15, Round = round, IsForfeited = true,
            Winner = new(new TestProfile("bot"), 0, 0, opponentScore, 0, Rank.None),
            Losers = [new(new TestProfile("me"), 0, 0, playerScore, 0, Rank.None) { RoundsWon = 1 }],
        };
        var score = FinalScore.Of(game);
        Assert.Equal(1, score.Player);
        Assert.Equal(0, score.Opponent);
        Assert.Equal(story, score.Story?.ToEnglish());
    }

    [Theory]
    [InlineData(1, 3, 9, "You left the match")]
    [InlineData(3, 0, 0, "Round 1 of 3: 3 to 9")]
    public void Leaving_a_match_shows_the_score_at_that_point(int rounds, int player, int opponent, string story)
    {
        var table = new MatchTable();
        var parameters = MatchTable.On([4, 4, 4, 4, 4, 4, 3, 4, 4, 4, 4, 4, 4, 9], 40);
        // Each round starts from the same board, with 3 and 9 stones in the stores. A single round
        // reports these as the score; with three rounds none has been won yet, so it is 0 to 0.
        parameters.RoundParameters = [.. Enumerable.Repeat(parameters.RoundParameters[0], rounds)];
        parameters.Metadata = new PvEMatchMetadata { OpponentName = "Moss" };
        table.Core.StartMatch(parameters);
        table.Settle();
        Assert.True(table.TrySubmitMove(new(MoveType.AbortMatch, new AbortMatchMoveData { PlayerId = MatchTable.Me, AbortingPlayerId = MatchTable.Me })));
        var score = FinalScore.Of(table.Core.LastGameMatchData);
        Assert.Equal(player, score.Player);
        Assert.Equal(opponent, score.Opponent);
        Assert.Equal("Moss", score.OpponentName.ToEnglish());
        Assert.Equal(story, score.Story?.ToEnglish());
    }

    [Theory]
    [InlineData("Bo", DuelActionKind.TimedOut, "Your time ran out three times in a row", "Bo let three turns pass")]
    [InlineData("Ada", DuelActionKind.Left, "You were away for too long", "Bo left the match")]
    public void Both_players_see_why_the_referee_removed_one_of_them(string reporter, DuelActionKind report, string removedPlayerStory, string otherPlayerStory)
    {
        int[] stones = [4, 4, 4, 4, 4, 4, 0, 4, 4, 4, 4, 4, 4, 0];
        var terms = new DuelTerms { MatchId = "m", Player1 = "Ada", Player2 = "Bo", StartingPlayer = "Bo", Board = stones, AfterDraw = stones };
        var start = new DateTime(2026, 1, 1, 12, 0, 0, DateTimeKind.Utc);
        var record = new List<RecordedAction>();
        // Slot 0 sows four stones up to slot 4. Slot 3 then holds five and ends at slot 8, so
        // neither move ends in Ada's store and it is Bo's turn after both.
        foreach (var slot in (int[])[0, 3])
        {
            Submit("Bo", new() { Kind = DuelActionKind.TimedOut, Player = "Bo" });
            Submit("Ada", new() { Kind = DuelActionKind.Sow, Player = "Ada", Slot = slot });
        }
        // The sender can differ from the player concerned: Bo reports his own third timeout, while
        // Ada reports that Bo has left.
        Submit(reporter, new() { Kind = report, Player = "Bo" });
        Assert.Equal(removedPlayerStory, Read("Bo"));
        Assert.Equal(otherPlayerStory, Read("Ada"));

        void Submit(string sender, DuelAction action)
        {
            // Each action comes one minute after the previous one, so the times in the record keep
            // rising.
            var now = start.AddMinutes(record.Count + 1);
            // The referee is built anew from the whole record each time, and the record's length
            // is the number of the next action. What gets recorded is the referee's version of the
            // action, not the submitted one.
            var ruling = new DuelReferee(terms, start, record, outageEnd: start, now).Judge(sender, record.Count, action);
            Assert.Equal(Verdict.Accepted, ruling.Verdict);
            record.Add(new(ruling.ActionToRecord!, now));
        }

        string Read(string player)
        {
            var board = new DuelBoard(terms, player);
            // The name has to be set for explanations that mention the opponent, such as "Bo left
            // the match".
            board.Match.MatchParameters.Metadata!.OpponentName = terms.GetOpponent(player);
            Assert.All(record, entry => Assert.True(board.TryPlay(entry.Action)));
            return $"{FinalScore.Of(board.Match).Story}";
        }
    }
}
