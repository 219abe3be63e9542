/*
 * Plays one side of a simulated round on boards that only hold stone counts. BeginRound must have
 * run on both sides before either chooses, because each side reads the other's boost count and
 * first pit. Choose picks a move at random or by search, updates the counters and the items, and
 * returns the position after the move. EndTurn then clears what limits boosts within a turn.
 */
using Varnolo.Core.Utilities;
using Varnolo.Match.Ai.Filters;
using Varnolo.Match.Ai.Search;
using Varnolo.Match.Engine;

namespace Varnolo.Match.Ai.Simulation;

/// <summary>One side of a simulated round: thinks, chooses, and counts what it has done.</summary>
internal sealed class SimulatedSide(SimulatedPlayer player, MatchParameters parameters, string? playerId)
{
    private readonly MinimaxSearch<CountedRules, CountedPosition> _search = new(player.SearchDepth, player.StandardMoveCullWeight, MoveRanker.BatchSize);
    private readonly bool _hasBoosts = BoostModifier.Find(parameters) != null;
    private readonly bool _hasCaptures = parameters.FindModifier(MatchModifierType.CaptureMode) is CaptureModifier;
    private readonly bool _hasExtraMoves = parameters.FindModifier(MatchModifierType.ExtraMoveMode) is ExtraMoveModifier;
    private MatchParameters _items = null!;
    private SimulatedSide _other = null!;
    private CountedRules _rules;
    /// <summary>
    /// The boosts restart with each round, while the sows of the match run on until BeginMatch.
    /// </summary>
    private int _boosts, _movesOfMatch;
    private bool _hasSown, _hasBoosted;

    public string? PlayerId { get; } = playerId;
    public string BoardSide { get; } = BoardStateOperations.GetBoardSideForPlayer(playerId, parameters);
    public int ExtraMoves { get; private set; }
    public int Captures { get; private set; }
    public int Moves { get; private set; }
    public int SownStones { get; private set; }

    /// <summary>What the own moves brought home.</summary>
    public int CollectedStones { get; private set; }

    public void BeginMatch() => _movesOfMatch = 0;

    /// <param name="match">Its items are used up.</param>
    public void BeginRound(MatchData match, SimulatedSide other)
    {
        (_items, _other) = (match.MatchParameters, other);
        (ExtraMoves, Captures, Moves, SownStones, CollectedStones, _boosts) = (0, 0, 0, 0, 0, 0);
        _rules = new()
        {
            Heuristics = new(player.Heuristics, boostLead: 0),
            OwnFirstPit = BoardStateOperations.GetFirstPit(BoardSide),
            TargetScore = match.CurrentRoundParameters.TargetScore,
            HasCaptures = _hasCaptures,
            HasExtraMoves = _hasExtraMoves,
        };
    }

    public CountedPosition Choose(CountedBoard board)
    {
        // Usable boosts and the boost lead can change with each move, so they are renewed here. If
        // the other side has used 2 boosts and this one none, the lead is 2 and doubles the boost
        // weight.
        if (_hasBoosts)
            _rules = _rules with
            {
                Heuristics = new(player.Heuristics, boostLead: _other._boosts - _boosts),
                OwnBoosts = UsableBoost.Find(_items, PlayerId, _hasBoosted, _hasSown),
                OtherBoosts = UsableBoost.Find(_items, _other.PlayerId, _hasBoosted, _hasSown),
            };
        var isCareless = player.Carelessness > 0 && ThreadSafeRandom.NextDouble() < player.Carelessness;
        // With GoodMoves at 3, the first three sows of the match are searched, apart from careless
        // ones. Later sows are drawn from captures and extra moves. Boosts don't use up this
        // allowance.
        var move = isCareless ? ChooseAny(board, onlyMarked: false) : _movesOfMatch >= player.GoodMoves ? ChooseAny(board, onlyMarked: true) : ChooseWell(board);
        Remember(board, move);
        return move;
    }

    public void EndTurn() => (_hasSown, _hasBoosted) = (false, false);

    /// <summary>
    /// Draws a random sow, so the side needs at least one pit with stones. If no move is marked,
    /// all sows are candidates.
    /// </summary>
    private CountedPosition ChooseAny(CountedBoard board, bool onlyMarked)
    {
        Span<CountedPosition> moves = stackalloc CountedPosition[6];
        moves = moves[.._rules.FindMoves(CountedPosition.Start(board), moves, includeBoostMoves: false)];
        var marked = 0;
        // Gathers marked moves at the front: those at 1 and 4 move to 0 and 1. The write index
        // never passes the read index, so no unread move is lost.
        if (onlyMarked)
            foreach (var move in moves)
                if (move.Turn.Has(TurnEvents.CaptureOrExtraMove)) moves[marked++] = move;
        return moves[ThreadSafeRandom.Next(marked > 0 ? marked : moves.Length)];
    }

    private CountedPosition ChooseWell(CountedBoard board)
    {
        var moves = _search.Rank(_rules, CountedPosition.Start(board), _hasBoosts);
        if (player.Skill == null) return moves[0];

        // Outcomes keep the order of the moves, so the kept indices also point into the moves.
        Span<MoveOutcome> outcomes = stackalloc MoveOutcome[moves.Length];
        for (var i = 0; i < moves.Length; i++) outcomes[i] = new(GetLead(moves[i].Board), moves[i].Turn.Events);
        Span<int> kept = stackalloc int[moves.Length];
        var count = player.Skill.Choose(outcomes, GetLead(board), kept);
        // Without shuffling, the choice is random only for the first sows of each round, then the
        // first kept move is taken.
        return moves[kept[player.Shuffles || Moves < LegacySkillFilterData.OpeningMoves ? ThreadSafeRandom.Next(count) : 0]];
    }

    private int GetLead(CountedBoard board) => board[_rules.OwnFirstPit + 6] - board[_other._rules.OwnFirstPit + 6];

    private void Remember(CountedBoard before, in CountedPosition move)
    {
        var store = _rules.OwnFirstPit + 6;
        // A move that lowers the store adds 0 instead of cancelling earlier gains.
        CollectedStones += Math.Max(0, move.Board[store] - before[store]);
        if (move.Turn.Has(TurnEvents.Capture)) Captures++;
        if (move.Turn.Has(TurnEvents.ExtraMove)) ExtraMoves++;
        if (UsableBoost.NameOf(move.Boost) is not { } boost)
        {
            _hasSown = true;
            (Moves, _movesOfMatch, SownStones) = (Moves + 1, _movesOfMatch + 1, SownStones + before[move.Slot]);
            return;
        }
        (_hasBoosted, _boosts) = (true, _boosts + 1);
        // Find only offers boosts with a positive count, so the item exists, and at 0 it is no
        // longer offered.
        _items.GetInventory(PlayerId)!.Find(boost)!.Count--;
    }
}
