/*
 * Chooses one side's moves in a simulated round by chance, by search or through a skill filter,
 * and keeps the tallies that the round reports. BeginMatch comes first, then BeginRound for each
 * round; after that, Choose runs once per move and EndTurn once per turn. Choose refreshes the
 * rules if the match has boosts, picks a move and counts it, but leaves it to the caller to put
 * the new board into play. The two sides are linked, because each reads the other's boost count to
 * weigh its own moves.
 */
using Varnolo.Core.Utilities;
using Varnolo.Match.Ai.Filters;
using Varnolo.Match.Ai.Search;
using Varnolo.Match.Engine;

namespace Levels.Simulation;

/// <summary>One side of a simulated round. It chooses the moves and records their results.</summary>
internal sealed class SimulatedSide(SimulatedPlayer player, MatchParameters parameters, string? playerId)
{
    // Players who make errors also consider moves that others would rule out, so every move needs its own score.
    private readonly MinimaxSearch<CountedRules, CountedPosition> _search =
        new(player.SearchDepth, player.StandardMoveCullWeight, MakesErrors(player) ? int.MaxValue : MoveRanker.BatchSize);
    private readonly MinimaxSearch<CountedRules, CountedPosition> _hastySearch = new(1, player.StandardMoveCullWeight);
    private readonly BoostTactics _tactics = new();
    private readonly bool _hasBoosts = BoostModifier.Find(parameters) != null;
    private readonly bool _hasCaptures = parameters.FindModifier(MatchModifierType.CaptureMode) is CaptureModifier;
    private readonly bool _hasExtraMoves = parameters.FindModifier(MatchModifierType.ExtraMoveMode) is ExtraMoveModifier;
    private MatchParameters _matchParameters = null!;
    private SimulatedSide _otherSide = null!;
    private CountedRules _rules;
    /// <summary>
    /// The round's own copy of the skill. ContinueRound lowers it, and BeginRound restores it from
    /// the player.
    /// </summary>
    private LegacySkillFilterData? _skill;
    private int _boosts, _movesInMatch;
    /// <summary>
    /// These describe the current turn. Only EndTurn clears them, so a round's last turn must be
    /// ended too, or the next round would start with them set.
    /// </summary>
    private bool _hasSown, _hasBoosted;
    private List<int> _sows = [];

    public string? PlayerId { get; } = playerId;
    public string BoardSide { get; } = BoardStateOperations.GetBoardSideForPlayer(playerId, parameters);
    public int ExtraMoves { get; private set; }
    public int Captures { get; private set; }
    public int Moves { get; private set; }
    public int SownStones { get; private set; }
    public int Boosts => _boosts;
    /// <summary>
    /// Only moves that pass through the skill filter are recorded, so this stays at zero for a side
    /// without a skill.
    /// </summary>
    public MoveHabits Habits { get; private set; }

    /// <summary>The number of stones in each sow, with a 0 after the last one of a turn.</summary>
    public IReadOnlyList<int> Sows => _sows;

    /// <summary>The stones that this side's own moves brought into its store.</summary>
    public int CollectedStones { get; private set; }

    public void BeginMatch() => _movesInMatch = 0;

    /// <param name="match">The match. The boosts in its inventories are used up.</param>
    public void BeginRound(MatchData match, SimulatedSide otherSide)
    {
        _matchParameters = match.MatchParameters;
        _otherSide = otherSide;
        ExtraMoves = 0;
        Captures = 0;
        Moves = 0;
        SownStones = 0;
        CollectedStones = 0;
        _boosts = 0;
        Habits = default;
        // A new list is needed, because the last round's course still refers to the old one and
        // clearing it would empty that record.
        _sows = [];
        _skill = player.Skill;
        _rules = new()
        {
            Heuristics = new(player.Heuristics, opponentBoostLead: 0),
            OwnSide = SideSlots.Of(BoardSide),
            TargetScore = match.CurrentRoundParameters.TargetScore,
            HasCaptures = _hasCaptures,
            HasExtraMoves = _hasExtraMoves,
        };
    }

    public CountedPosition Choose(CountedBoard board)
    {
        if (_hasBoosts)
            _rules = _rules with
            {
                Heuristics = new(player.Heuristics, opponentBoostLead: _otherSide._boosts - _boosts),
                OwnBoosts = UsableBoost.Find(_matchParameters, PlayerId, _hasBoosted, _hasSown),
                OpponentBoosts = UsableBoost.Find(_matchParameters, _otherSide.PlayerId, _hasBoosted, _hasSown),
            };
        var move = ChooseMove(board);
        CountMove(board, move);
        return move;
    }

    private CountedPosition ChooseMove(CountedBoard board)
    {
        // A random number is drawn only if the player can be careless, so other players don't
        // shift the seeded sequence.
        var isCareless = player.Carelessness > 0 && ThreadSafeRandom.NextDouble() < player.Carelessness;
        if (isCareless) return ChooseAny(board, onlyMarked: false);
        // Careless sows use up good moves too, but boosts don't. With GoodMoves at 10, the
        // eleventh sow of the match is the first to be tapped.
        return _movesInMatch < player.GoodMoves ? ChooseWell(board) : ChooseAny(board, onlyMarked: true);
    }

    /// <summary>Sets the new target and lowers this side's skill, after the player has continued a lost round.</summary>
    public void ContinueRound(int target)
    {
        _rules = _rules with { TargetScore = target };
        // The skill stops at 0: with a discouragement of 20, a percentile of 30 falls to 10 and
        // then to 0.
        if (_skill != null) _skill = _skill with { BaseDifficultyPercentile = Math.Max(0, _skill.BaseDifficultyPercentile - player.Discouragement) };
    }

    public void EndTurn()
    {
        _hasSown = false;
        _hasBoosted = false;
        _sows.Add(0);
    }

    /// <param name="onlyMarked">Whether to prefer the pits that the board marks, because they capture or give an extra move.</param>
    private CountedPosition ChooseAny(CountedBoard board, bool onlyMarked)
    {
        Span<CountedPosition> moves = stackalloc CountedPosition[BoardStateData.PitsPerSide];
        var count = _rules.FindMoves(CountedPosition.Start(board), moves, includeBoostMoves: false);
        moves = moves[..count];
        var markedCount = 0;
        // Marked moves are gathered at the front of the same span, which is safe because writing
        // never overtakes reading. If only the moves at 2 and 4 are marked, they land at 0 and 1,
        // and the draw is between those two.
        if (onlyMarked)
            foreach (var move in moves)
                if (move.Turn.Has(TurnEvents.CaptureOrExtraMove)) moves[markedCount++] = move;
        // Without marked moves, the draw covers the whole span. There must be at least one
        // possible move.
        return moves[ThreadSafeRandom.Next(markedCount > 0 ? markedCount : moves.Length)];
    }

    private CountedPosition ChooseWell(CountedBoard board)
    {
        var start = CountedPosition.Start(board);
        if (_skill == null)
        {
            var isHasty = player.Haste > 0 && ThreadSafeRandom.NextDouble() < player.Haste;
            var ranked = (isHasty ? _hastySearch : _search).Rank(_rules, start, _hasBoosts);
            return MakesErrors(player) ? Misjudge(board, ranked) : ranked[0];
        }

        // A boost chosen here skips the filter and the habits, so the ranking below only needs
        // sows.
        if (_rules.OwnBoosts is { Count: > 0 }
            && _tactics.TryChoose(_rules, board, player.Heuristics.BoostWeight, _skill.MinBoostGain, out var boosted)) return boosted;

        var moves = _search.Rank(_rules, start, includeBoostMoves: false);
        // Moves restarts at 0 in each round and only counts sows, so every round has its own
        // opening.
        var isOpening = Moves < LegacySkillFilterData.OpeningMoves;
        Span<MoveOutcome> outcomes = stackalloc MoveOutcome[moves.Length];
        for (var i = 0; i < moves.Length; i++)
        {
            var handsOverRound = isOpening && _search.HandsOverRound(moves[i]);
            outcomes[i] = new MoveOutcome(GetLead(moves[i].Board), moves[i].Turn.Events, handsOverRound);
        }
        Span<int> buffer = stackalloc int[moves.Length];
        var allowed = new LegacySkillDifficultyFilter(_skill).Choose(outcomes, GetLead(board), buffer);
        // The filter returns indexes into the ranked moves. Outside the opening, a side that
        // doesn't shuffle takes the first one allowed.
        var choice = player.Shuffles || isOpening ? ThreadSafeRandom.Next(allowed.Length) : 0;
        var move = moves[allowed[choice]];
        // Habits compare the choice with all ranked moves, including those that the filter ruled
        // out.
        Habits = Habits.With(outcomes, move.Turn.Events);
        return move;
    }

    /// <summary>
    /// This decides both whether Misjudge runs and whether the search scores every move, so a new
    /// kind of error must be added here.
    /// </summary>
    private static bool MakesErrors(SimulatedPlayer player) => player.Misjudgement > 0 || player.Miscounting > 0 || player.Oversight > 0;

    /// <summary>Returns the move that seems best to a player who overlooks some moves and judges the others with random errors.</summary>
    private CountedPosition Misjudge(in CountedBoard before, Span<CountedPosition> moves)
    {
        var best = float.MinValue;
        // If every move is overlooked, the first one in the ranking is played.
        var chosen = 0;
        for (var i = 0; i < moves.Length; i++)
        {
            if (player.Oversight > 0 && ThreadSafeRandom.NextDouble() < player.Oversight) continue;

            var sown = UsableBoost.NameOf(moves[i].Boost) == null ? before[moves[i].Slot] : 0;
            // With a misjudgement of 1 and a miscounting of 0.5, sowing 9 stones gives 1 + 0.5 * 3
            // = 2.5. A boost counts as 0 stones, which leaves 1.
            var typicalError = player.Misjudgement + player.Miscounting * MathF.Sqrt(sown);
            var score = moves[i].Score + typicalError * DrawNormal();
            if (score <= best) continue;
            best = score;
            chosen = i;
        }
        return moves[chosen];
    }

    /// <summary>Returns a normally distributed random number with a standard deviation of 1.</summary>
    private static float DrawNormal()
    {
        // This is the Box-Muller transform of two uniform draws. Subtracting from 1 turns a draw
        // of 0 into Log(1), where Log(0) would be infinite.
        var distance = Math.Sqrt(-2 * Math.Log(1 - ThreadSafeRandom.NextDouble()));
        var angle = 2 * Math.PI * ThreadSafeRandom.NextDouble();
        return (float)(distance * Math.Cos(angle));
    }

    private int GetLead(CountedBoard board) => board[_rules.OwnSide.Store] - board[_rules.OwnSide.Opposite.Store];

    private void CountMove(CountedBoard before, in CountedPosition move)
    {
        var store = _rules.OwnSide.Store;
        // Boosts count here as well. A store that grows from 10 to 13 adds 3, while one that
        // shrinks adds nothing.
        CollectedStones += Math.Max(0, move.Board[store] - before[store]);
        if (move.Turn.Has(TurnEvents.Capture)) Captures++;
        if (move.Turn.Has(TurnEvents.ExtraMove)) ExtraMoves++;
        if (UsableBoost.NameOf(move.Boost) is not { } boost)
        {
            _hasSown = true;
            Moves++;
            _movesInMatch++;
            SownStones += before[move.Slot];
            _sows.Add(before[move.Slot]);
            return;
        }
        _hasBoosted = true;
        _boosts++;
        // BeginRound doesn't restore this count, so a boost spent in one round is missing in later
        // ones unless something refills it.
        _matchParameters.GetInventory(PlayerId)!.Find(boost)!.Count--;
    }
}
