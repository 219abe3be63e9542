using Varnolo.Core.Utilities;
using Varnolo.Match.Ai.Search;
using Varnolo.Match.Engine;

namespace Levels.Simulation;

/// <summary>Details of a simulated round, besides its result.</summary>
/// <param name="SownStones">The stones sown by both sides. Sowing takes most of a round's time.</param>
/// <param name="CollectedStones">The stones that the player's own moves brought into their store.</param>
/// <param name="PlayerSows">The number of stones in each of the player's sows, with a 0 after the last one of a turn.</param>
/// <param name="HasPlayerBegun">Whether the player had the first turn.</param>
/// <param name="FirstBoard">The board at the player's first move, slot by slot, or null if the round ended before it.</param>
public readonly record struct RoundCourse(
    int PlayerMoves, int OpponentMoves, int SownStones, int CollectedStones, int OpponentBoosts, MoveHabits OpponentHabits, IReadOnlyList<int> PlayerSows,
    bool HasPlayerBegun, int[]? FirstBoard)
{
    public int PlayerTurns => PlayerSows.Count(static stones => stones == 0);
}

/// <summary>
/// Simulates thousands of whole matches a second to measure how hard a match is. Its boards only count stones, and turns have no time limit. A simulator can
/// only be used by one thread at a time.
/// </summary>
/// <param name="parameters">The match, which isn't changed.</param>
/// <param name="opponents">The opponent in each round. The last one also plays all further rounds.</param>
public sealed class MatchSimulator(MatchParameters parameters, SimulatedPlayer player, params IReadOnlyList<SimulatedPlayer> opponents)
{
    private readonly SimulatedSide _player = new(player, RefuseUnknownRules(parameters), parameters.PlayerId);
    private readonly SimulatedSide[] _opponents = [.. opponents.Select(opponent => new SimulatedSide(opponent, parameters, parameters.OpponentId))];

    /// <summary>How many times the player may continue each lost round.</summary>
    public int MaxChances { get; init; }

    /// <summary>
    /// The lost rounds that the player continued in the last match: how many stones they were behind, and whether they won after all.
    /// </summary>
    public List<(int Behind, bool IsWon)> Chances { get; } = [];

    /// <summary>Details of the last match's rounds.</summary>
    public List<RoundCourse> Rounds { get; } = [];

    /// <summary>Plays a match. The same seed gives the same match.</summary>
    public EndMatchMoveData Play(int seed)
    {
        ThreadSafeRandom.InitState(seed);
        Rounds.Clear();
        Chances.Clear();
        _player.BeginMatch();
        foreach (var opponent in _opponents) opponent.BeginMatch();
        var match = new MatchData(parameters.Clone());
        var results = new List<EndRoundMoveData>(parameters.RoundParameters.Length);
        string? winner = null;
        while (results.Count < parameters.RoundParameters.Length && !MatchScore.HasPlayerWonMajority(parameters, results))
        {
            var opponent = _opponents[Math.Min(results.Count, _opponents.Length - 1)];
            var round = new SimulatedRound(match, _player, opponent, MaxChances);
            round.Play();
            results.Add(round.GetResult());
            Rounds.Add(round.GetCourse());
            Chances.AddRange(round.Chances);
            winner = round.Winner;
        }
        return new EndMatchMoveData { EndRoundMoves = results, WinningPlayerId = MatchScore.GetWinner(parameters, results, winner) };
    }

    // Throws if the simulation doesn't support a rule. It would ignore the rule, so the simulated match would differ from the real one.
    private static MatchParameters RefuseUnknownRules(MatchParameters parameters)
    {
        var rules = new RuleHandlerRegistry(new(parameters.MatchModifiers), parameters).GetRuleHandlers();
        var unknownRule = rules.FirstOrDefault(static rule => !CountedRules.Knows(rule));
        if (unknownRule == null) return parameters;
        throw new NotSupportedException($"[MatchSimulator] The rule {unknownRule.MoveType} can't be simulated, because {nameof(CountedRules)} doesn't support it yet");
    }
}
