using Varnolo.Match.Engine;

namespace Varnolo.Match.Ai.Search;

/// <summary>A second implementation of the engine's rules, which works on stone counts. It must produce the same positions.</summary>
internal readonly struct CountedRules : IMoveFinder<CountedPosition>
{
    private static readonly byte[] PreviousPits = FindPreviousPits();

    public required ScoreHeuristics Heuristics { get; init; }

    /// <summary>The index of the searching player's first pit.</summary>
    public required int OwnFirstPit { get; init; }
    public required int TargetScore { get; init; }
    public required bool HasCaptures { get; init; }
    public required bool HasExtraMoves { get; init; }
    public List<UsableBoost>? OwnBoosts { get; init; }
    public List<UsableBoost>? OpponentBoosts { get; init; }

    /// <summary>Returns false if stone counts can't represent the board or the effect of a rule.</summary>
    public static bool TryCreate(
        MatchData match, IRuleHandler[] rules, BoardStateData board, string? player, ScoreHeuristics heuristics, out CountedRules counted)
    {
        var parameters = match.MatchParameters;
        counted = new()
        {
            Heuristics = heuristics,
            OwnFirstPit = BoardStateOperations.GetFirstPit(BoardStateOperations.GetBoardSideForPlayer(player, parameters)),
            TargetScore = match.CurrentRoundParameters.TargetScore,
            HasCaptures = rules.Any(static rule => rule is CaptureHandler),
            HasExtraMoves = rules.Any(static rule => rule is ExtraMoveHandler),
            OwnBoosts = UsableBoost.Find(match, player),
            OpponentBoosts = UsableBoost.Find(match, parameters.GetOtherPlayer(player)),
        };
        return board.Slots.All(static slot => slot.SlotEntities.Length == slot.StoneCount)
            && board.Slots.Sum(static slot => slot.StoneCount) <= CountedBoard.MaxStones
            && Array.TrueForAll(rules, Knows)

            // The stones added after a draw must not change the lead, so both stores must get the same number.
            && (parameters.DrawAddStonesLayout is not CustomBoardLayout { SlotStoneCounts: { } added }
                || added[BoardStateData.PlayerStore] == added[BoardStateData.OpponentStore]);
    }

    /// <summary>Whether a rule is implemented here. If a match has any other rule, the engine must play the moves instead.</summary>
    public static bool Knows(IRuleHandler rule) => rule
        is CaptureHandler or ExtraMoveHandler or ContinueMoveHandler or EndTurnHandler
        or EmptyBoardSideHandler or ScoreVictoryHandler or ScoreDrawHandler or AbortMatchHandler or ResetTakeOneHandler;

    private int OpponentFirstPit => BoardStateData.PlayerStore + 1 - OwnFirstPit;

    public int FindMoves(in CountedPosition position, Span<CountedPosition> moves, bool includeBoostMoves)
    {
        var isOwn = position.Turn.IsOwnNext;
        var firstPit = isOwn ? OwnFirstPit : OpponentFirstPit;
        var store = firstPit + 6;
        var turn = position.Turn.GoesOn ? position.Turn with { GoesOn = false } : new(TurnEvents.None, isOwn, GoesOn: false);
        var count = 0;
        for (var pit = firstPit; pit < store; pit++)
            if (position.Board[pit] > 0) moves[count++] = Sow(position.Board, turn, pit, firstPit);
        if (!includeBoostMoves) return count;

        foreach (var boost in (isOwn ? OwnBoosts : OpponentBoosts) ?? [])
        {
            // A boost can be used once per turn.
            if (turn.Has(boost.Event)) continue;
            var boostedTurn = turn with { Events = turn.Events | boost.Event, GoesOn = true };
            var firstTarget = boost.GetFirstTarget(firstPit);
            for (var pit = firstTarget; pit < firstTarget + 6; pit++)
                if (TryBoost(position.Board, boost, pit, store, out var board)) moves[count++] = Finish(board, boostedTurn, store, pit, boost.Event);
        }
        return count;
    }

    /// <summary>Uses a boost of the searching player.</summary>
    public bool TryUse(in CountedPosition start, UsableBoost boost, int target, out CountedPosition boosted)
    {
        boosted = default;
        if (!TryBoost(start.Board, boost, target, OwnFirstPit + 6, out var board)) return false;
        boosted = Finish(board, new(boost.Event, IsOwn: true, GoesOn: true), OwnFirstPit + 6, target, boost.Event);
        return true;
    }

    private CountedPosition Sow(CountedBoard before, TurnSummary turn, int pit, int firstPit)
    {
        var board = before.Sow(pit, out var landing);
        var store = firstPit + 6;
        if (landing == store) turn = turn with { GoesOn = HasExtraMoves };
        else if (HasCaptures
            && landing >= firstPit
            && landing < store
            && (before[landing] == 0 || landing == pit)
            && before[pit] <= CaptureOperations.MaxCapturingStones)
        {
            var opposite = BoardStateOperations.GetOppositeSlotIndex(landing);
            if (board[opposite] > 0)
            {
                board = board.Move(landing, store).Move(opposite, store);
                turn = turn with { Events = turn.Events | TurnEvents.Capture };
            }
        }
        return Finish(board, turn, store, pit, TurnEvents.None);
    }

    /// <param name="turn">The turn including this move. It's ended here if the move decides the round.</param>
    private CountedPosition Finish(CountedBoard board, TurnSummary turn, int store, int pit, TurnEvents boost)
    {
        var lead = board[OwnFirstPit + 6] - board[OpponentFirstPit + 6];
        var isSideEmpty = board.IsSideEmpty;
        var hasReachedTarget = board[store] >= TargetScore;
        if (isSideEmpty || hasReachedTarget)
        {
            // Reaching the target takes precedence over an empty side.
            var isWon = hasReachedTarget ? turn.IsOwn : lead > 0;
            // Equal stores are a draw: the turn goes on with additional stones.
            var isDraw = !hasReachedTarget && lead == 0;
            var events = turn.Events;
            if (isSideEmpty) events |= TurnEvents.EmptyBoardSide;
            if (hasReachedTarget) events |= TurnEvents.ScoreVictory;
            if (isWon) events |= TurnEvents.Won;
            turn = turn with { Events = events, GoesOn = turn.GoesOn && isDraw };
        }
        if (turn.GoesOn && boost == TurnEvents.None && !turn.Has(TurnEvents.ExtraMove))
            turn = turn with { Events = turn.Events | TurnEvents.ExtraMove, ExtraMovePit = (byte)(isSideEmpty ? 0 : TurnSummary.GetDistance(pit)) };
        return new(board, Heuristics.GetScore(lead, turn), turn, (byte)pit, boost);
    }

    private static bool TryBoost(CountedBoard board, UsableBoost boost, int pit, int store, out CountedBoard after)
    {
        after = board;
        var opposite = BoardStateOperations.GetOppositeSlotIndex(pit);
        var hasEffect = board[pit] > 0 || boost.Event == TurnEvents.Swap && board[opposite] > 0;
        if (!hasEffect || board[store] < boost.Cost) return false;
        after = board.With(store, board[store] - boost.Cost);
        after = boost.Event switch
        {
            TurnEvents.Incinerate => after.With(pit, 0),
            TurnEvents.BackOne => after.Move(pit, PreviousPits[pit]),
            TurnEvents.Swap => after.With(pit, board[opposite]).With(opposite, board[pit]),
            _ => after.With(pit, board[pit] - 1).With(store, after[store] + 1),
        };
        return true;
    }

    private static byte[] FindPreviousPits()
    {
        var board = BoardStateBuilder.BuildBoardState(new ClassicBoardLayout(0));
        return [.. Enumerable.Range(0, BoardStateData.SlotCount).Select(slot => (byte)SlotOperations.GetPreviousValidSlot(board, slot))];
    }
}
