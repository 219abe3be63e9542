using Varnolo.Match.Engine;

namespace Varnolo.Match.Ai.Search;

/// <summary>Finds the moves that a player could make in a position, and plays each of them out on a copy.</summary>
internal sealed class MoveGenerator
{
    private static readonly BoostHandler BoostHandler = new();

    private readonly IRuleHandler[] _rules;
    private readonly MatchData _liveMatch;
    private readonly BoostModifier? _boostModifier;
    private int _possibilitiesComputed;

    public MoveGenerator(MatchData liveMatch, IEnumerable<IRuleHandler> rules)
    {
        _liveMatch = liveMatch;
        _boostModifier = liveMatch.MatchParameters.FindModifier(MatchModifierType.BoostMode) as BoostModifier;

        // Refilling a used boost changes no position, only the items that all branches of a search share.
        _rules = [.. rules.Where(static rule => rule.MoveType != MoveType.ResetTakeOne)];
    }

    public int PossibilitiesComputed => _possibilitiesComputed;

    /// <summary>The current round as if it began with this board and this player's turn.</summary>
    public MatchData CreatePosition(BoardStateData board, string? player) =>
        new(_liveMatch.MatchParameters) { PlayedRounds = { new(Math.Max(0, _liveMatch.PlayedRounds.Count - 1)) { Turns = { new(player, 0, board) } } } };

    public List<RankedMove> Generate(MatchData position, string? player, bool includeBoostMoves)
    {
        var moves = new List<RankedMove>();
        if (!position.TryGetLastBoardState(out var board)) return moves;
        var firstPit = BoardStateOperations.GetFirstPit(BoardStateOperations.GetBoardSideForPlayer(player, position.MatchParameters));
        for (var slot = firstPit; slot < firstPit + 6; slot++)
        {
            var sow = new SowMoveData { PlayerId = player, SlotIndex = slot, StoneCount = board.Slots[slot].StoneCount };
            if (sow.StoneCount > 0) moves.Add(Play(position, new(MoveType.Sow, sow), Sow.Execute(board, position.MatchParameters, sow)));
        }
        if (!includeBoostMoves) return moves;

        foreach (var boost in GetUsableBoosts(position, player))
            for (var slot = firstPit; slot < firstPit + 6; slot++)
            {
                var data = CreateBoost(boost, player, slot, position);
                if (data == null || !BoostHandler.CanPlay(board, position, data)) continue;
                var move = new Move(MoveType.Boost, data);
                var after = Copy(position, ownItems: true);
                moves.Add(Finish(after, move, BoostHandler.Execute(board, after, move)));
            }
        return moves;
    }

    /// <summary>One boost a turn, and none that takes a stone once the player has sown.</summary>
    private IEnumerable<string> GetUsableBoosts(MatchData position, string? player)
    {
        _liveMatch.TryGetLastTurn(out var turn);
        if (turn?.TurnContainsMove(MoveType.Boost, out _) == true) yield break;
        var hasSown = turn?.TurnContainsMove(MoveType.Sow, out _) == true;
        foreach (var item in position.MatchParameters.GetInventory(player)?.Items ?? [])
            if (item is { Count: > 0, Id: { } id } && !(hasSown && id == BoostType.TakeOne)) yield return id;
    }

    private BoostMoveData? CreateBoost(string boost, string? player, int target, MatchData position) =>
        BoostMoves.Create(boost, player, target, _boostModifier?.GetBoostCost(boost) ?? 1, position.MatchParameters);

    private RankedMove Play(MatchData position, Move move, BoardStateData board) => Finish(Copy(position, ownItems: false), move, board);

    private RankedMove Finish(MatchData position, Move move, BoardStateData board)
    {
        position.PlayedRounds[^1].Turns[^1].Moves.Add(new(move, board));
        foreach (var rule in _rules)
            if (rule.CanPlay(position)) rule.Execute(position);
        Interlocked.Increment(ref _possibilitiesComputed);
        return new(move, board, position);
    }

    // Rules and scores look at the last turn only, so a copy carries no other.
    private static MatchData Copy(MatchData position, bool ownItems)
    {
        var turn = position.PlayedRounds[^1].Turns[^1].Clone();
        return new(ownItems ? position.MatchParameters.Clone() : position.MatchParameters) { PlayedRounds = { new(position.PlayedRounds[^1].Index) { Turns = { turn } } } };
    }
}
