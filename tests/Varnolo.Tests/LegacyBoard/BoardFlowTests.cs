using Stagix;
using Varnolo.LegacyBoard.Flow;
using Varnolo.Match.Older;
using Varnolo.Match.Session.Games;
using Varnolo.Players;
using Varnolo.Players.Loadouts;
using Varnolo.Players.Looks;
using Varnolo.Players.Powerups;
using Varnolo.Players.Profiles;
using Varnolo.Ui.Toolkit;

namespace Varnolo.Tests.LegacyBoard;

/// <summary>Whole games on the older board, without pictures and without waiting.</summary>
public class BoardFlowTests
{
    [Fact]
    public void Every_game_ends_and_leaves_nothing_behind()
    {
        var (table, won, left, continued) = (new Table(), 0, 0, 0);
        for (var seed = 0; seed < 1000; seed++)
        {
            var random = new System.Random(seed);
            var leavesAt = random.Next(8) == 0 ? random.Next(60) : int.MaxValue;
            table.Begin(random);
            for (var step = 0; table.Flow.IsPlaying; step++)
            {
                Assert.True(step < 20_000, $"Game {seed} does not end: {table.Flow.State}");
                if (step == leavesAt)
                {
                    table.Flow.End();
                    left++;
                    break;
                }
                table.Step(random);
            }
            if (table.Winner != null) won++;
            continued += table.Flow.Continues;
            table.Flow.End();
            Assert.False(table.Flow.IsHalted || table.Flow.IsTurn || table.IsAsked);
            Assert.True(table.Show.IsSilent);
        }
        Assert.Equal(1000, won + left);
        Assert.All([won, left, continued], static count => Assert.NotEqual(0, count));
    }

    [Fact]
    public void Whoever_lets_three_turns_run_out_gives_up()
    {
        var table = new Table();
        var givenUp = 0;
        table.Flow.OnGivenUp += () => givenUp++;
        table.Begin(new(1), timePerTurn: 5);
        for (var step = 0; step < 400 && givenUp == 0 && table.Flow.IsPlaying; step++)
        {
            table.Show.Update();
            table.Flow.Update(.5f);
            table.Flow.Proceed(table);
        }
        Assert.Equal((1, 3), (givenUp, table.Flow.Clock.IgnoredTurns));
    }

    private sealed class Table : ILastChance
    {
        public Table()
        {
            Flow = new(Show);
            Player[] players = [new(Flow, 0), new(Flow, 1)];
            players[0].Controller.Profile = new Somebody("me");
            var bot = players[1].SetAIController();
            bot.Profile = new Somebody("bot");
            ((AIController)bot).Search = static (mind, root, cancellation) => Task.FromResult(mind.FindBestBoards(root, cancellation));
            Flow.Sit(players[0], players[1]);
            Flow.OnWon += winner => Winner = winner;
            Flow.LastChance = this;
            // The opponent's powerups are announced, and explained once they have struck.
            Flow.UsePowerupListeners.Add(static _ => .8f);
            Flow.OnPlayed += (player, move, _) =>
            {
                if (!player.IsPlayerControlled && !move.IsSow) Flow.Halt(this);
            };
        }

        public Show Show { get; } = new();
        public BoardFlow Flow { get; }
        public Player? Winner { get; private set; }
        public bool IsAsked { get; private set; }

        public void Begin(System.Random random, float timePerTurn = 0)
        {
            Winner = null;
            Show.Random = random;
            foreach (var player in Flow.Players) player.Hand = new Hand([.. PowerupRule.All.Where(_ => random.Next(2) == 0).Select(static rule => rule.Id)]);
            int[] Pits() => [.. Enumerable.Range(0, 6).Select(_ => timePerTurn > 0 ? 9 : random.Next(random.Next(4) == 0 ? 2 : 6))];
            Flow.Begin(new()
            {
                Match = new() { Player1Id = "me", Player2Id = "bot", StartingPlayerId = random.Next(2) == 0 ? "me" : "bot", Player1SlotDesign = Pits(), Player2SlotDesign = Pits(), BallCountGoal = timePerTurn > 0 ? 0 : random.Next(8, 30) },
                Rounds = random.Next(4) == 0 ? 3 : 1,
                TimePerTurn = timePerTurn > 0 ? timePerTurn : random.Next(3) == 0 ? 10 : 0,
                Ai = new(random.Next(100), 1, 0, 1, 2, 3, 4, 3),
            });
        }

        public void Step(System.Random random)
        {
            Show.Update();
            Flow.Update(.5f);
            if (!Flow.IsPlaying) return;
            if (Flow.IsHalted && random.Next(4) == 0) Flow.Proceed(this);
            if (IsAsked && random.Next(4) == 0)
            {
                IsAsked = false;
                Flow.GoOn(random.Next(3) == 0 ? [2, 1, 2, 1, 2, 1, 0, 2, 1, 2, 1, 2, 1, 0] : null, Flow.Target + 10);
            }
            if (!Flow.IsTurn || !Flow.ActivePlayer!.IsPlayerControlled || random.Next(30) == 0) return;
            var me = Flow.Players[0];
            var boost = random.Next(5) == 0 ? PowerupRule.All[random.Next(PowerupRule.All.Length)].Id : null;
            Flow.SubmitMove(new(me.Id, random.Next(-1, 15), boost));
        }

        public bool HasOffer(BoardFlow board) => board.Continues < 2;

        public bool Ask(BoardFlow board) => IsAsked = true;

        public void Withdraw() => IsAsked = false;
    }

    /// <summary>Shows nothing, but takes its time, and is now and then cut short.</summary>
    private sealed class Show : IBoardShow
    {
        private readonly List<Callback> _running = [];

        public System.Random Random { get; set; } = new(0);
        public bool IsSilent => _running.Count == 0;

        public Callback LayOut(BoardState state, int target, int round) => Begin();
        public Callback Play(IReadOnlyList<BoardStep> steps, BoardMove? move) => Begin();
        public Callback EndRound(int winner, VictoryType type, bool isLast) => Begin();
        public Callback Freeze() => Callback.Instant;
        public void BeginTurn(int side) { }
        public void GoOn() { }
        public void SetTarget(int target) { }
        public void TellTimeOut(int side) { }

        public void Stop()
        {
            var cut = _running.ToArray();
            _running.Clear();
            foreach (var shown in cut) shown.Settle();
        }

        private Callback Begin()
        {
            // What came before ends now at the latest, as a stone that is taken to another move.
            if (Random.Next(3) == 0) return Callback.Instant;
            var shown = new Callback();
            _running.Add(shown);
            return shown;
        }

        public void Update()
        {
            if (_running.Count == 0 || Random.Next(2) == 0) return;
            var shown = _running[0];
            _running.RemoveAt(0);
            shown.Settle();
        }
    }

    private sealed class Hand(string[] powerups) : IHand
    {
        private readonly Dictionary<string, int> _counts = powerups.ToDictionary(static id => id, static _ => 2);

        public IReadOnlyList<string> Powerups => [.. _counts.Keys];
        public int Count(string powerup) => _counts.GetValueOrDefault(powerup);
        public void Use(string powerup) => _counts[powerup]--;
    }

    private sealed class Somebody(string id) : Profile
    {
        public override string PlayerId => id;
        public override bool IsLocalPlayer => id == "me";
        public override Look? CurrentLook => null;
        public override Ball[] GetBalls() => [];
        public override List<Powerup?> GetPowerups() => [];
        public override AvatarView GetAvatarView() => new();
        public override Loadout.ILoadout GetLoadout() => new Loadout();
    }
}
