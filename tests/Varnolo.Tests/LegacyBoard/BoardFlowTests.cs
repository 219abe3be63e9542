/*
 * Checks the rules around a game on the older board: turn flow, forfeits, rounds, the bot's choice
 * of move, ratings, praise and prize bonuses. Tests of whole games drive a FlowTrial, whose
 * animator and flow have to be updated in turn, because the flow waits for animations to settle.
 * The other tests call the bot, the search, the ranker or the encouragements directly with small
 * boards and compare exact results.
 */
using Varnolo.Economy.LevelPrizes;
using Varnolo.LegacyBoard;
using Varnolo.LegacyBoard.Flow;
using Varnolo.Match.Older;
using Varnolo.Players.Mercantile;
using Varnolo.Players.Prizes;
using Varnolo.Players.Profiles;

namespace Varnolo.Tests.LegacyBoard;

/// <summary>Plays complete games on the older board, without graphics or delays.</summary>
public class BoardFlowTests
{
    [Fact]
    public void Every_game_ends_without_leftover_turns_offers_or_animations()
    {
        var (won, abandoned, continued) = FlowTrial.Play(1000);
        // FlowTrial.Play throws when a game leaves something behind. These counts only make sure
        // that the random games really included wins, departures and paid continues.
        Assert.All([won, abandoned, continued], static count => Assert.NotEqual(0, count));
    }

    [Fact]
    public void Missing_three_turns_forfeits_the_game()
    {
        var trial = new FlowTrial();
        var forfeits = 0;
        trial.Flow.OnGivenUp += () => forfeits++;
        trial.Begin(new(1), timePerTurn: 5);
        // The loop doesn't call trial.Step, so no moves are submitted for the player and their
        // turns run out. It covers at most 400 steps of half a second, which is 200 seconds of
        // play.
        for (var step = 0; step < 400 && forfeits == 0 && trial.Flow.IsPlaying; step++)
        {
            trial.Animator.Update();
            trial.Flow.Update(.5f);
            // The trial halts the flow after each move by the bot, so without this the game would
            // stand still after the first one.
            trial.Flow.Proceed(trial);
        }
        Assert.Equal(1, forfeits);
        Assert.Equal(3, trial.Flow.Clock.IgnoredTurns);
    }

    [Fact]
    public void Winning_two_of_three_rounds_wins_the_game()
    {
        var trial = new FlowTrial();
        var flow = trial.Flow;
        int[] pits = [4, 4, 4, 4, 4, 4];
        flow.Begin(new()
        {
            Match = new() { Player1Id = "me", Player2Id = "bot", StartingPlayerId = "bot", Player1SlotDesign = pits, Player2SlotDesign = pits, BallCountGoal = 1 },
            Rounds = 3,
            Ai = new(0, 1, 1, 1, 1, 0, 0, 0),
        });
        RunUntil(() => flow.IsTurn);
        // Awards the first round directly. The second is won by a real move: the four stones of
        // pit 2 go to 3, 4, 5 and the store at 6, which reaches the goal of one stone.
        flow.Decide(flow.Players[0], VictoryType.TargetReached);
        RunUntil(() => flow.IsOwnTurn);
        Assert.True(flow.SubmitMove(new("me", 2)));
        Assert.Same(flow.Players[0], flow.Standings.Victor);

        void RunUntil(Func<bool> condition)
        {
            for (var step = 0; !condition(); step++)
            {
                Assert.True(step < 1000);
                // No victor may be known while the test is still waiting, which shows that the
                // first round alone doesn't win the game.
                Assert.Null(flow.Standings.Victor);
                trial.Animator.Update();
                flow.Update(.1f);
            }
        }
    }

    /// <summary>The player leads and has one stone left on their side. Burning it would end the round.</summary>
    [Fact]
    public void Bots_do_not_use_a_powerup_that_loses_the_round()
    {
        var powerup = new MindPowerup(PowerupRule.Find("boost_incinerate")!, Cost: 1, Uses: 1);
        Assert.Null(GetWorstBotsMove([0, 0, 0, 0, 1, 0, 9, 3, 1, 1, 0, 1, 4, 4], powerup).Powerup);
    }

    /// <summary>A capture wins. An extra turn is possible too, but would fill the pit where the capture lands.</summary>
    [Fact]
    public void Bots_never_miss_a_winning_move() => Assert.Equal(10, GetWorstBotsMove([1, 7, 1, 1, 1, 1, 0, 6, 0, 0, 1, 0, 0, 5]).Slot);

    /// <summary>
    /// Returns the choice of a bot with difficulty 0 and a search depth of 1, playing side 1 with a
    /// target of 12. In the board above, the stone in pit 10 lands in the empty pit 11 and captures
    /// the seven stones opposite in pit 1, lifting the store from 5 to at least 12. Playing the six
    /// stones of pit 7 would end in the store at 13, but put a stone in pit 11 on the way.
    /// </summary>
    private static MindAction GetWorstBotsMove(int[] stones, params MindPowerup[] powerups)
    {
        var bot = new AIController { Search = static (mind, root, cancellation) => Task.FromResult(mind.FindBestBoards(root, cancellation)) };
        bot.Begin(new(Difficulty: 0, SearchDepth: 1, MinimumWait: 0, MaximumWait: 0, Timeout: 1, PowerupThreshold: -1, BoostScoreDifference: 0, BoostScoreAmount: 0));
        bot.BeginMove(MindBoard.Root(new(Target: 12) { Powerups = powerups }, stones, player: 1), isNewTurn: true, now: 0, secondsLeft: null);
        // The search has completed synchronously and the waiting times are zero, so the first
        // update at time 0 already returns an action.
        return bot.Update(0, static _ => true)!.Value;
    }

    [Fact]
    public void A_turn_is_rated_against_the_best_possible_move()
    {
        // The choices are an extra turn, capturing three stones, or moving one stone on.
        var boards = new Mind(1, new(100, 3, 3, 8))
            .FindBestBoards(MindBoard.Root(new(0), [0, 1, 0, 0, 1, 1, 2, 1, 1, 1, 2, 1, 1, 2], 0), TestContext.Current.CancellationToken);
        // Index 6 is the store of side 0, whose move is being rated.
        var stores = boards.ConvertAll(static board => board.Stones[6]);
        var ratings = stores.ConvertAll(store => MindRanker.RateScore(store, boards));
        Assert.Equal(1, ratings[0]);
        // A score that none of the boards reaches is rated 0 instead of being counted as better
        // than the best.
        Assert.Equal(0, MindRanker.RateScore(99, boards));
        Assert.All(ratings.Where((_, i) => stores[i] < stores[0]), static rating => Assert.InRange(rating, .01f, .99f));

        var ranker = new MindRanker();
        ranker.AddMoveScore(1);
        Assert.Equal(Rank.Perfect, ranker.GetRank());
        ranker.AddMoveScore(.6f);
        // The rank value is the average of the two scores, (1 + .6) / 2.
        Assert.Equal(.8f, ranker.GetRankValue());
        Assert.Equal(Rank.Two, ranker.GetRank());
    }

    [Fact]
    public void Only_a_good_turn_earns_praise_and_points()
    {
        var announced = new List<(string, int)>();
        var encouragements = new Encouragements();
        encouragements.OnAnnounce += praise => announced.Add((praise.Words.ToEnglish(), praise.Points));
        encouragements.BeginTurn(isPlayersTurn: true, playersStore: 4);
        // Thirteen stones go around the board once.
        encouragements.OnMoved([new(BoardStepKind.Sow, default, [.. Enumerable.Range(1, 13).Select(static slot => new Transfer(0, slot % 13, 1))])]);
        // Two extra turns
        encouragements.BeginTurn(isPlayersTurn: true, playersStore: 6);
        encouragements.BeginTurn(isPlayersTurn: true, playersStore: 9);
        // The turn began with 4 stones in the store and ends with 16, so the haul is 12. The calls
        // with 6 and 9 continue the same turn and count as its two extra turns.
        encouragements.BeginTurn(isPlayersTurn: false, playersStore: 16);
        // Two stones earn no praise.
        encouragements.BeginTurn(isPlayersTurn: true, playersStore: 16);
        encouragements.BeginTurn(isPlayersTurn: false, playersStore: 18);
        Assert.Equal([("ROUND TRIP!  x 1", 3), ("GREAT HAUL!  x 12", 5), ("UNSTOPPABLE!  x 2", 3)], announced);
    }

    [Fact]
    public void A_currency_bonus_is_added_to_prizes_until_the_game_ends()
    {
        var gems = new Currency("jewel", "Gem");
        var manager = new DuelPrizeManager();
        using (new CurrencyBonus(new(new(static (_, _) => { }), 10, gems, 10), manager))
        {
            List<Prize> prizes = [new(gems.OfAmount(15))];
            manager.PrizeAffectSet.Pass(prizes);
            // The bonus arrives as a second prize of 1 and leaves the original prize of 15 as it
            // was.
            Assert.Equal([15, 1], prizes.Select(static prize => prize.CurrencyAmount.IntValue));
            Assert.Empty(manager.PrizeAffectSet.Pass([])!);
        }
        // Disposing the bonus at the end of the using block has taken its effect out of the set.
        Assert.False(manager.PrizeAffectSet.HasAffects);
    }
}
