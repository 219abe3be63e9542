using Varnolo.Match.Engine;

namespace Varnolo.Match.Ai.Search;

/// <summary>Plays moves with the rules of the engine itself. Each move results in a new position, which contains it.</summary>
internal sealed class PlayedRules : IMoveFinder<PlayedPosition>
{
    private static readonly BoostHandler BoostHandler = new();

    private readonly IRuleHandler[] _rules;
    private readonly ScoreHeuristics _heuristics;

    /// <summary>The match as it was when the search began. Unlike the positions, it contains everything that has happened so far.</summary>
    private readonly MatchData _originalMatch;
    private readonly string? _searchingPlayer;

    public PlayedRules(MatchData originalMatch, IEnumerable<IRuleHandler> rules, ScoreHeuristics heuristics, string? searchingPlayer)
    {
        _originalMatch = originalMatch;
        _heuristics = heuristics;
        _searchingPlayer = searchingPlayer;

        // Leave out the rule that refills a used boost. It only changes the items, which all branches of a search share.
        _rules = [.. rules.Where(static rule => rule.MoveType != MoveType.ResetTakeOne)];
    }

    /// <summary>The current turn, as if it started with this board and nothing had happened before.</summary>
    public PlayedPosition Start(BoardStateData board)
    {
        var round = Math.Max(0, _originalMatch.PlayedRounds.Count - 1);
        var turn = _originalMatch.TryGetLastTurn(out var last) ? last.Index : 0;
        var match = BeginTurn(_originalMatch.MatchParameters, round, turn, _searchingPlayer, board);
        return new PlayedPosition(match, TurnSummary.Start);
    }

    public int FindMoves(in PlayedPosition position, Span<PlayedPosition> moves, bool includeBoostMoves)
    {
        var match = position.Match;
        if (!match.TryGetLastTurn(out var turn) || !match.TryGetLastBoardState(out var board)) return 0;
        var player = turn.TurnPlayerId;
        if (!position.Turn.GoesOn)
        {
            player = match.MatchParameters.GetOtherPlayer(player);
            match = BeginTurn(match.MatchParameters, match.PlayedRounds[^1].Index, turn.Index + 1, player, board);
        }

        var count = 0;
        var ownSide = SideSlots.Of(BoardStateOperations.GetBoardSideForPlayer(player, match.MatchParameters));
        for (var slot = ownSide.FirstPit; slot < ownSide.Store; slot++)
            if (board.Slots[slot].StoneCount > 0) moves[count++] = Sow(match, board, player, slot);
        if (!includeBoostMoves) return count;

        foreach (var boost in UsableBoost.Find(_originalMatch, player))
        {
            var targetSide = boost.GetTargetSide(ownSide);
            for (var slot = targetSide.FirstPit; slot < targetSide.Store; slot++)
                if (TryBoost(match, board, player, boost.Type, slot, out var boosted)) moves[count++] = boosted;
        }
        return count;
    }

    /// <summary>Plays a move of the searching player.</summary>
    /// <param name="boost">The boost to use on the slot, or null to sow it.</param>
    public PlayedPosition Play(in PlayedPosition start, int slot, string? boost)
    {
        if (!start.Match.TryGetLastBoardState(out var board)) throw new InvalidOperationException("[PlayedRules] The match has no board");
        if (boost == null) return Sow(start.Match, board, _searchingPlayer, slot);
        if (TryBoost(start.Match, board, _searchingPlayer, boost, slot, out var boosted)) return boosted;
        throw new InvalidOperationException($"[PlayedRules] The match does not allow {boost} on slot {slot}");
    }

    public static RankedMove ToRankedMove(PlayedPosition played) => new(played.Move!, played.Board!, played.Match) { HeuristicScore = played.Score };

    private PlayedPosition Sow(MatchData match, BoardStateData board, string? player, int slot)
    {
        var sow = new SowMoveData { PlayerId = player, SlotIndex = slot, StoneCount = board.Slots[slot].StoneCount };
        var boardAfterSow = Engine.Sow.Execute(board, match.MatchParameters, sow);
        return Finish(Copy(match, copyItems: false), new ProcessedMove(new Move(MoveType.Sow, sow), boardAfterSow));
    }

    private bool TryBoost(MatchData match, BoardStateData board, string? player, string boost, int slot, out PlayedPosition boosted)
    {
        boosted = default;
        var data = BoostMoves.Create(boost, player, slot, match.MatchParameters);
        if (!BoostHandler.CanPlay(board, match, data)) return false;
        var copy = Copy(match, copyItems: true);
        var move = BoostHandler.Execute(board, copy, new Move(MoveType.Boost, data));
        boosted = Finish(copy, move);
        return true;
    }

    /// <summary>Records the move in the match and applies the rules to it.</summary>
    private PlayedPosition Finish(MatchData match, ProcessedMove move)
    {
        var turn = match.PlayedRounds[^1].Turns[^1];
        turn.Moves.Add(move);
        foreach (var rule in _rules)
            if (rule.CanPlay(match)) rule.Execute(match);
        var summary = TurnSummary.Of(turn, _searchingPlayer);
        var lead = BoardStateOperations.GetScoreDelta(turn.Moves[^1].ResultingBoardState, match.MatchParameters, _searchingPlayer);
        return new(match, summary, move.MovePlayed, move.ResultingBoardState) { Score = _heuristics.GetScore(lead, summary) };
    }

    private static MatchData BeginTurn(MatchParameters parameters, int round, int turn, string? player, BoardStateData board) =>
        CreateMatch(parameters, round, new TurnData(player, turn, board));

    // Only copies the last turn, because rules and scores don't look any further back.
    private static MatchData Copy(MatchData match, bool copyItems)
    {
        var parameters = copyItems ? match.MatchParameters.Clone() : match.MatchParameters;
        var round = match.PlayedRounds[^1];
        return CreateMatch(parameters, round.Index, round.Turns[^1].Clone());
    }

    /// <summary>Creates a match whose history consists of a single turn.</summary>
    private static MatchData CreateMatch(MatchParameters parameters, int roundIndex, TurnData turn)
    {
        var round = new RoundData(roundIndex);
        round.Turns.Add(turn);
        var match = new MatchData(parameters);
        match.PlayedRounds.Add(round);
        return match;
    }
}
