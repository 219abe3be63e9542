using Levels.Journey;
using Levels.Simulation;
using Varnolo.Match.Engine;
using Varnolo.Match.Session.Levels;

namespace Bench.Levels;

/// <summary>A level as the game sets it up. It can be played any number of times, by any model player and on any thread.</summary>
/// <param name="Opponents">The opponent in each round.</param>
/// <param name="PlayerStarts">The probability that the player begins.</param>
/// <param name="Change">How the previous matches change the difficulty of this one.</param>
sealed record LevelTrial(Level Level, MatchParameters Match, SimulatedPlayer[] Opponents, float PlayerStarts, ResponsiveDifficultyFactors Change)
{
    public const string PlayerId = "player", OpponentId = "bot";

    /// <summary>Returns the same level with a different board and opponent strength.</summary>
    public LevelTrial With(Level tuned, Strength strength)
    {
        var match = Match.Clone();
        (string Board, string? Theirs)[] boards = [.. tuned.EarlierBoards, (tuned.Board, tuned.Theirs)];
        for (var round = 0; round < match.RoundParameters.Length; round++)
        {
            var (board, theirs) = boards[Math.Min(round, boards.Length - 1)];
            match.RoundParameters[round].BoardLayout = new CustomBoardLayout([
                .. Level.ReadPits(board),
                tuned.Stores.Own,
                .. Level.ReadPits(theirs ?? board),
                tuned.Stores.Theirs,
            ]);
            match.RoundParameters[round].TargetScore = tuned.Target;
        }
        return this with
        {
            Match = match,
            PlayerStarts = tuned.Starts ?? strength.PlayerStarts / 100f,
            Opponents = Array.ConvertAll(Opponents, opponent => opponent with
            {
                SearchDepth = Math.Max(1, strength.Depth + Change.LookaheadIncrease),
                Skill = opponent.Skill! with
                {
                    BaseDifficultyPercentile = Math.Max(0, strength.MinSkill + Change.DifficultyChange),
                    TunedPercentile = strength.MinSkill,
                    DifficultySpread = strength.MaxSkill - strength.MinSkill,
                },
            }),
        };
    }

    /// <summary>
    /// Creates the boosts that all players have: only the one from the first star
    /// chest, which is never used up. All others cost something.
    /// </summary>
    public MatchInventory CreateKit() => new() { Items = Level.Number > Level.LastFirstStep ? [new() { Id = BoostType.TakeOne, Count = 1 }] : [] };

    /// <summary>Plays the matches with fixed seeds, so the result is reproducible.</summary>
    public LevelReport Play(ModelPlayer model, int matches) => new(PlayAll(model, matches), this);

    public MatchOutcome[] PlayAll(ModelPlayer model, int matches)
    {
        var playerFirst = CreateSimulator(PlayerId);
        var opponentFirst = CreateSimulator(OpponentId);
        var outcomes = new MatchOutcome[matches];
        for (var seed = 0; seed < matches; seed++)
        {
            // Spread the matches that the player begins evenly over the seeds.
            var hasBegun = seed * 61 % 100 < 100 * PlayerStarts * Change.StartingChanceMultiplier;
            var simulator = hasBegun ? playerFirst : opponentFirst;
            outcomes[seed] = new(simulator.Play(seed), [.. simulator.Rounds], hasBegun);
        }
        return outcomes;

        MatchSimulator CreateSimulator(string startingPlayer)
        {
            var match = Match.Clone();
            match.StartingPlayerId = startingPlayer;
            match.PlayerMatchInventory = CreateKit();
            return new(match, model.Create(match), Opponents);
        }
    }
}
