/*
 * Sets up a BoardFlow with a fake animator, a local player and a bot that searches synchronously,
 * and plays random games on it. Play uses one trial for all its games, so anything that one game
 * leaves behind could disturb the next and is checked for. Each Step settles animations, advances
 * the flow by half a second, and may then lift a halt, answer an offer or submit a move. The trial
 * is also the flow's ILastChance, so offers to continue arrive here. Other tests call Begin and
 * update the animator and flow themselves.
 */
using Varnolo.LegacyBoard.Flow;
using Varnolo.Match.Older;

namespace Varnolo.Tests.LegacyBoard;

/// <summary>Plays complete games against the computer, without graphics or delays.</summary>
internal sealed class FlowTrial : ILastChance
{
    private bool _isInactive;

    public FlowTrial()
    {
        Flow = new(Animator);
        Player[] players = [new(Flow, 0), new(Flow, 1)];
        players[0].Controller.Profile = new TestProfile("me");
        var bot = players[1].SetAIController();
        bot.Profile = new TestProfile("bot");
        ((AIController)bot).Search = static (mind, root, cancellation) => Task.FromResult(mind.FindBestBoards(root, cancellation));
        Flow.SetPlayers(players[0], players[1]);
        Flow.OnWon += winner => Winner = winner;
        // Giving up ends the game, so the loop in Play also stops when there is no winner.
        Flow.OnGivenUp += Flow.End;
        Flow.OnRoundWon += _ =>
        {
            if (HasOpenOffer) throw new InvalidOperationException("The round has ended while the player could still continue");
        };
        Flow.LastChance = this;
        // Simulate the pauses of the real game: the opponent's powerups are announced before they take effect, and a tutorial may halt the game after a move.
        Flow.Bot.UsePowerupListeners.Add(static _ => .8f);
        Flow.OnPlayed += (player, _, _) =>
        {
            if (!player.IsPlayerControlled) Flow.Halt(this);
        };
    }

    public FakeBoardAnimator Animator { get; } = new();
    public BoardFlow Flow { get; }
    public Player? Winner { get; private set; }
    public bool HasOpenOffer { get; private set; }

    /// <summary>Plays games with boosts, ties, turn limits and paid continues. Sometimes a player leaves or stops moving.</summary>
    public static (int Won, int Abandoned, int Continued) Play(int games)
    {
        var trial = new FlowTrial();
        var won = 0;
        var abandoned = 0;
        var continued = 0;
        for (var seed = 0; seed < games; seed++)
        {
            // The number of the game seeds its choices, so the number in an error message tells
            // which seed to try again.
            var random = new System.Random(seed);
            // About one game in eight is left at a step from 0 to 59, unless it ends earlier.
            var leavesAt = random.Next(8) == 0 ? random.Next(60) : int.MaxValue;
            trial.Begin(random);
            for (var step = 0; trial.Flow.IsPlaying; step++)
            {
                if (step == 20_000) throw new InvalidOperationException($"Game {seed} does not end: {trial.Flow.State}");
                if (step == leavesAt)
                {
                    trial.Flow.End();
                    break;
                }
                trial.Step(random);
            }
            if (trial.Winner != null) won++;
            else abandoned++;
            continued += trial.Flow.Continues;
            // Called for finished games too. Afterwards nothing may be halted, offered, animated
            // or waiting for a move, because the next game starts on the same objects.
            trial.Flow.End();
            if (trial.Flow.IsHalted || trial.Flow.IsTurn || trial.HasOpenOffer || !trial.Animator.IsIdle)
                throw new InvalidOperationException($"Game {seed} left a turn, an offer or an animation behind");
        }
        return (won, abandoned, continued);
    }

    public void Begin(System.Random random, float timePerTurn = 0)
    {
        // The trial is reused, so the last winner has to be forgotten or an abandoned game would
        // count as won.
        Winner = null;
        _isInactive = random.Next(6) == 0;
        Animator.Random = random;
        foreach (var player in Flow.Players) player.Stock = new Hand([.. PowerupRule.All.Where(_ => random.Next(2) == 0).Select(static rule => rule.Id)]);
        // In timed games, five stones in each pit ensure that turns time out before a lead or an empty side can end the game.
        int[] Pits() => [.. Enumerable.Range(0, 6).Select(_ => timePerTurn > 0 ? 5 : random.Next(random.Next(4) == 0 ? 2 : 6))];
        // With no turn time given, the goal is 8 to 29 stones, about one game in four has three
        // rounds and one in three has turns of ten seconds. A given turn time sets the goal to 0.
        Flow.Begin(new()
        {
            Match = new()
            {
                Player1Id = "me",
                Player2Id = "bot",
                StartingPlayerId = random.Next(2) == 0 ? "me" : "bot",
                Player1SlotDesign = Pits(),
                Player2SlotDesign = Pits(),
                BallCountGoal = timePerTurn > 0 ? 0 : random.Next(8, 30),
            },
            Rounds = random.Next(4) == 0 ? 3 : 1,
            AutoMoveDelay = (1, 2),
            TimeExtension = 3,
            TimePerTurn = timePerTurn > 0 ? timePerTurn : random.Next(3) == 0 ? 10 : 0,
            Ai = new(
                Difficulty: random.Next(100),
                SearchDepth: 1,
                MinimumWait: 0,
                MaximumWait: 1,
                Timeout: 2,
                PowerupThreshold: 3,
                BoostScoreDifference: 4,
                BoostScoreAmount: 3),
        });
    }

    public void Step(System.Random random)
    {
        Animator.Update();
        Flow.Update(.5f);
        // The update may have ended the game, and then there is nothing left to answer or move.
        if (!Flow.IsPlaying) return;
        if (Flow.IsHalted && random.Next(4) == 0) Flow.Proceed(this);
        if (HasOpenOffer && random.Next(4) == 0)
        {
            // Closed before answering, because accepting the loss can end the round, and the
            // OnRoundWon handler throws while an offer is open.
            HasOpenOffer = false;
            // One answer in three continues, with a fresh layout and a target raised by 10.
            if (random.Next(3) == 0) Flow.ContinueRound([2, 1, 2, 1, 2, 1, 0, 2, 1, 2, 1, 2, 1, 0], Flow.Standings.Target + 10);
            else Flow.AcceptLoss();
        }
        // The player skips 1 step in 30, but 29 in 30 when inactive. Inactivity needs a time
        // limit, as the turn would otherwise hardly end.
        if (!Flow.IsTurn || !Flow.ActivePlayer!.IsPlayerControlled || random.Next(30) < (_isInactive && Flow.Clock.HasTimeLimit ? 29 : 1)) return;
        var me = Flow.Players[0];
        var boost = random.Next(5) == 0 ? PowerupRule.All[random.Next(PowerupRule.All.Length)].Id : null;
        // Slots run from -1 to 14, so some moves lie outside the board's 14 slots or name a store.
        // The result is ignored, and the player tries again in a later step.
        Flow.SubmitMove(new(me.Id, random.Next(-1, 15), boost));
    }

    /// <summary>
    /// Allows two continues in a game, so continuing can't go on forever.
    /// </summary>
    public bool HasOffer(BoardFlow board) => board.Continues < 2;

    /// <summary>
    /// Leaves the offer open and returns true. A later Step answers it, or the flow withdraws it.
    /// </summary>
    public bool Ask(BoardFlow board) => HasOpenOffer = true;

    public void Withdraw() => HasOpenOffer = false;
}

/// <summary>Contains two of each powerup.</summary>
file sealed class Hand(string[] powerups) : IPowerupStock
{
    private readonly Dictionary<string, int> _counts = powerups.ToDictionary(static id => id, static _ => 2);

    /// <summary>
    /// Powerups that are used up stay in this list with a count of 0.
    /// </summary>
    public IReadOnlyList<string> Powerups => [.. _counts.Keys];
    public int Count(string powerup) => _counts.GetValueOrDefault(powerup);
    public void Use(string powerup) => _counts[powerup]--;
}
