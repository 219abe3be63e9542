using System.Runtime.CompilerServices;
using Varnolo.Match.Engine;

namespace Varnolo.Match.Ai.Search;

/// <summary>A second implementation of the engine's rules, which works on stone counts. It must produce the same positions.</summary>
internal readonly struct CountedRules : IMoveFinder<CountedPosition>
{
    private static readonly byte[] PreviousPits = FindPreviousPits();

    public required ScoreHeuristics Heuristics { get; init; }

    /// <summary>The searching player's side.</summary>
    public required SideSlots OwnSide { get; init; }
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
            OwnSide = SideSlots.Of(BoardStateOperations.GetBoardSideForPlayer(player, parameters)),
            TargetScore = match.CurrentRoundParameters.TargetScore,
            HasCaptures = rules.Any(static rule => rule is CaptureHandler),
            HasExtraMoves = rules.Any(static rule => rule is ExtraMoveHandler),
            OwnBoosts = UsableBoost.Find(match, player),
            OpponentBoosts = UsableBoost.Find(match, parameters.GetOtherPlayer(player)),
        };
        var hasOnlyStones = board.Slots.All(static slot => slot.SlotEntities.Length == slot.StoneCount);
        var stones = board.Slots.Sum(static slot => slot.StoneCount);
        return hasOnlyStones && stones <= CountedBoard.MaxStones && Array.TrueForAll(rules, Knows) && KeepsLeadAfterDraw(parameters);
    }

    /// <summary>Whether both stores get the same number of stones after a draw. The search assumes that a draw doesn't change the lead.</summary>
    private static bool KeepsLeadAfterDraw(MatchParameters parameters)
    {
        if (parameters.DrawAddStonesLayout is not CustomBoardLayout { SlotStoneCounts: { } added }) return true;
        return added[BoardStateData.PlayerStore] == added[BoardStateData.OpponentStore];
    }

    /// <summary>Whether a rule is implemented here. If a match has any other rule, the engine must play the moves instead.</summary>
    public static bool Knows(IRuleHandler rule) => rule
        is CaptureHandler or ExtraMoveHandler or ContinueMoveHandler or EndTurnHandler
        or EmptyBoardSideHandler or ScoreVictoryHandler or ScoreDrawHandler or AbortMatchHandler or ResetTakeOneHandler;

    public int FindMoves(in CountedPosition position, Span<CountedPosition> moves, bool includeBoostMoves)
    {
        var isOwn = position.Turn.IsOwnNext;
        var side = isOwn ? OwnSide : OwnSide.Opposite;

        // Continue the current turn, or start the other player's. The next sow ends it unless it earns an extra move.
        var turn = position.Turn.GoesOn ? position.Turn with { GoesOn = false } : new TurnSummary(TurnEvents.None, isOwn, GoesOn: false);
        var count = 0;
        for (var pit = side.FirstPit; pit < side.Store; pit++)
            if (position.Board[pit] > 0) moves[count++] = Sow(position.Board, turn, pit, side);
        if (!includeBoostMoves) return count;

        foreach (var boost in (isOwn ? OwnBoosts : OpponentBoosts) ?? [])
        {
            // A boost can be used once per turn.
            if (turn.Has(boost.Event)) continue;
            var boostedTurn = turn with { Events = turn.Events | boost.Event, GoesOn = true };
            var targetSide = boost.GetTargetSide(side);
            for (var pit = targetSide.FirstPit; pit < targetSide.Store; pit++)
                if (TryBoost(position.Board, boost, pit, side.Store, out var board))
                    moves[count++] = FinishBoost(board, boostedTurn, pit, boost, side);
        }
        return count;
    }

    /// <summary>Uses a boost of the searching player.</summary>
    public bool TryUse(in CountedPosition start, UsableBoost boost, int target, out CountedPosition boosted)
    {
        boosted = default;
        if (!TryBoost(start.Board, boost, target, OwnSide.Store, out var board)) return false;
        var turn = new TurnSummary(boost.Event, IsOwn: true, GoesOn: true);
        boosted = FinishBoost(board, turn, target, boost, OwnSide);
        return true;
    }

    private CountedPosition Sow(CountedBoard before, TurnSummary turn, int pit, SideSlots side)
    {
        var board = before.Sow(pit, out var landing);
        if (landing == side.Store)
        {
            turn = turn with { GoesOn = HasExtraMoves };
        }
        else if (HasCaptures && side.HasPit(landing))
        {
            var opposite = BoardStateOperations.GetOppositeSlotIndex(landing);
            // After a full lap, the last stone lands in the pit that the sow has just emptied.
            var landsInEmptiedPit = landing == pit;
            var wasEmpty = before[landing] == 0 || landsInEmptiedPit;
            // After more than a lap, the landing pit already has a stone from the first one.
            var isWithinLap = before[pit] <= CaptureOperations.MaxCapturingStones;
            if (wasEmpty && isWithinLap && board[opposite] > 0)
            {
                board = board.Move(landing, side.Store).Move(opposite, side.Store);
                turn = turn with { Events = turn.Events | TurnEvents.Capture };
            }
        }
        return FinishSow(board, turn, pit, side);
    }

    /// <summary>Applies the rules that follow a sow, and scores the resulting position.</summary>
    /// <param name="turn">The turn including the sow. It goes on if the sow ended in the player's store.</param>
    private CountedPosition FinishSow(CountedBoard board, TurnSummary turn, int pit, SideSlots side)
    {
        turn = Judge(board, turn, side);
        var isFirstExtraMove = turn.GoesOn && !turn.Has(TurnEvents.ExtraMove);
        if (isFirstExtraMove)
        {
            // An empty side ends the turn unless there was a draw. This turn goes on, so an empty side means a draw.
            var isAfterDraw = board.IsSideEmpty;
            var bonus = isAfterDraw ? 0 : TurnSummary.GetExtraMoveBonus(pit);
            turn = turn with { Events = turn.Events | TurnEvents.ExtraMove, ExtraMoveBonus = (byte)bonus };
        }
        return new CountedPosition(board, Heuristics.GetScore(GetLead(board), turn), turn, (byte)pit);
    }

    /// <summary>Applies the rules that follow a boost, and scores the resulting position.</summary>
    private CountedPosition FinishBoost(CountedBoard board, TurnSummary turn, int pit, UsableBoost boost, SideSlots side)
    {
        turn = Judge(board, turn, side);
        return new CountedPosition(board, Heuristics.GetScore(GetLead(board), turn), turn, (byte)pit, boost.Event);
    }

    /// <summary>How many stones the searching player leads by.</summary>
    private int GetLead(CountedBoard board) => board[OwnSide.Store] - board[OwnSide.Opposite.Store];

    /// <summary>Records whether the round is decided. If so, the turn is over, except after a draw.</summary>
    /// <param name="side">The side of the player whose turn it is.</param>
    // A search judges every position. Without inlining, native builds would take a fifth longer to search.
    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    private TurnSummary Judge(CountedBoard board, TurnSummary turn, SideSlots side)
    {
        var isSideEmpty = board.IsSideEmpty;
        var hasReachedTarget = board[side.Store] >= TargetScore;
        if (!isSideEmpty && !hasReachedTarget) return turn;

        // The turn player wins by reaching the target, even with a smaller store. With an empty side, the larger store wins.
        var lead = GetLead(board);
        var isOwnVictory = hasReachedTarget ? turn.IsOwn : lead > 0;
        var isDraw = !hasReachedTarget && lead == 0;
        var events = turn.Events;
        if (isSideEmpty) events |= TurnEvents.EmptyBoardSide;
        if (hasReachedTarget) events |= TurnEvents.ScoreVictory;
        if (isOwnVictory) events |= TurnEvents.OwnVictory;
        // After a draw, the round goes on with additional stones, so the player can still use an extra move.
        return turn with { Events = events, GoesOn = turn.GoesOn && isDraw };
    }

    private static bool TryBoost(CountedBoard board, UsableBoost boost, int pit, int store, out CountedBoard after)
    {
        after = board;
        var opposite = BoardStateOperations.GetOppositeSlotIndex(pit);
        var hasEffect = board[pit] > 0 || boost.Event == TurnEvents.Swap && board[opposite] > 0;
        if (!hasEffect || board[store] < boost.Cost) return false;
        var paid = board.With(store, board[store] - boost.Cost);
        after = boost.Event switch
        {
            TurnEvents.Incinerate => paid.With(pit, 0),
            TurnEvents.BackOne => paid.Move(pit, PreviousPits[pit]),
            TurnEvents.Swap => paid.With(pit, board[opposite]).With(opposite, board[pit]),
            // Take One
            _ => paid.With(pit, board[pit] - 1).With(store, paid[store] + 1),
        };
        return true;
    }

    private static byte[] FindPreviousPits()
    {
        var board = BoardStateBuilder.BuildBoardState(new ClassicBoardLayout(0));
        return [.. Enumerable.Range(0, BoardStateData.SlotCount).Select(slot => (byte)SlotOperations.GetPreviousValidSlot(board, slot))];
    }
}
