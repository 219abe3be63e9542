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
    private readonly bool _bringsTakeOne = parameters.PlayerMatchInventory?.CountOf(BoostType.TakeOne) > 0;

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
        while (results.Count < parameters.RoundParameters.Length && !MatchScore.HasPlayerWonMajority(parameters, results)) results.Add(PlayRound(match, out winner));
        return new() { EndRoundMoves = results, WinningPlayerId = MatchScore.GetWinner(parameters, results, winner) };
    }

    // Throws if the simulation doesn't support a rule. It would ignore the rule, so the simulated match would differ from the real one.
    private static MatchParameters RefuseUnknownRules(MatchParameters parameters)
    {
        var rules = new RuleHandlerRegistry(new(parameters.MatchModifiers), parameters).GetRuleHandlers();
        return rules.FirstOrDefault(static rule => !CountedRules.Knows(rule)) is { } unknown
            ? throw new NotSupportedException($"[MatchSimulator] The rule {unknown.MoveType} can't be simulated, because {nameof(CountedRules)} doesn't support it yet")
            : parameters;
    }

    private EndRoundMoveData PlayRound(MatchData match, out string? winner)
    {
        var index = match.PlayedRounds.Count;
        var startingPlayer = StartingPlayerModifier.FindStartingPlayer(match);
        match.PlayedRounds.Add(new(index));
        var round = match.CurrentRoundParameters;
        var opponent = _opponents[Math.Min(index, _opponents.Length - 1)];
        _player.BeginRound(match, opponent);
        opponent.BeginRound(match, _player);

        var side = startingPlayer == parameters.PlayerId ? _player : opponent;
        var board = CountedBoard.Of(BoardStateBuilder.GetStartingSlotCounts(round.BoardLayout, side.BoardSide));
        var refillsTakeOne = false;
        var hasEmptySide = false;
        var target = round.TargetScore;
        var chancesBefore = Chances.Count;
        int[]? firstBoard = null;
        while (true)
        {
            var boardBefore = board;
            if (side == _player) firstBoard ??= board.ToCounts();
            var move = side.Choose(board);
            board = move.Board;
            refillsTakeOne |= _bringsTakeOne && move.Turn.Has(TurnEvents.Over);
            if (refillsTakeOne) ResetTakeOneHandler.Refill(match.MatchParameters);
            if (move.Turn.Has(TurnEvents.Over))
            {
                hasEmptySide = !move.Turn.Has(TurnEvents.ScoreVictory);
                var isDraw = hasEmptySide && board[BoardStateData.PlayerStore] == board[BoardStateData.OpponentStore];
                winner = move.Turn.Has(TurnEvents.Won) ? side.PlayerId : parameters.GetOtherPlayer(side.PlayerId);
                if (!isDraw && (winner == parameters.PlayerId || Chances.Count - chancesBefore == MaxChances)) break;
                if (!isDraw)
                {
                    Chances.Add((board[BoardStateData.OpponentStore] - board[BoardStateData.PlayerStore], false));
                    board = ContinueLostRound(boardBefore, move, ref target, Chances.Count - chancesBefore - 1, out var isExtraMove);
                    _player.ContinueRound(target);
                    opponent.ContinueRound(target);
                    if (isExtraMove) continue;
                }
                else board = board.Plus(BoardStateBuilder.GetAddedSlotCounts(board.ToCounts(), parameters.DrawAddStonesLayout));
            }
            if (move.Turn.GoesOn) continue;
            side.EndTurn();
            refillsTakeOne = false;
            side = side == _player ? opponent : _player;
        }
        side.EndTurn();
        if (Chances.Count > chancesBefore && winner == parameters.PlayerId) Chances[^1] = Chances[^1] with { IsWon = true };
        Rounds.Add(new(
            _player.Moves, opponent.Moves, _player.SownStones + opponent.SownStones, _player.CollectedStones, opponent.Boosts, opponent.Habits, _player.Sows,
            startingPlayer == parameters.PlayerId, firstBoard));
        return new()
        {
            PlayerScore = board[BoardStateData.PlayerStore],
            OpponentScore = board[BoardStateData.OpponentStore],
            TargetScore = round.TargetScore,
            PlayerExtraMoveCount = _player.ExtraMoves,
            PlayerCaptureMoveCount = _player.Captures,
            OpponentExtraMoveCount = opponent.ExtraMoves,
            OpponentCaptureMoveCount = opponent.Captures,
            HasEmptySide = hasEmptySide,
        };
    }

    /// <summary>Returns the board on which the player continues a lost round.</summary>
    private CountedBoard ContinueLostRound(CountedBoard boardBefore, in CountedPosition lostPosition, ref int target, int attempt, out bool isExtraMove)
    {
        var modifier = (KeepPlayingModifier)parameters.FindModifier(MatchModifierType.KeepPlaying)!;
        var board = lostPosition.Board.Plus(BoardStateBuilder.GetAddedSlotCounts(lostPosition.Board.ToCounts(), modifier.AddStonesLayout));
        target = KeepPlayingMoveHandler.RaiseTarget(board[BoardStateData.OpponentStore], target, target + modifier.GetTargetIncrement(attempt));
        boardBefore.Sow(lostPosition.Slot, out var landing);
        isExtraMove = !BoardStateOperations.IsPlayableSlot(landing) && parameters.FindModifier(MatchModifierType.ExtraMoveMode) != null;
        return board;
    }
}
