using Stagix;
using Varnolo.Match.Engine;

namespace Varnolo.Boards.Hints;

/// <summary>Marks the pits on which the selected boost can be used, on both sides.</summary>
public sealed class BoostEligibilityHintSystem(Func<int, SlotAgent> getSlotAgent, IVarnoloCoreService varnoloCoreService) : IHintSystem
{
    private static readonly Dictionary<string, Func<BoardStateData, int, bool>> Eligibility = new()
    {
        [BoostType.TakeOne] = MoveStoneToSlot.CanPlay,
        [BoostType.Incinerate] = DestroyAllStones.CanPlay,
        [BoostType.Swap] = SwapSlotStones.CanPlay,
        [BoostType.BackOne] = MoveAllStonesToSlot.CanPlay,
    };

    private string? _currentBoostType;

    public bool IsActive => !string.IsNullOrEmpty(_currentBoostType);

    /// <summary>Null when no boost is selected any more.</summary>
    public void SetActiveBoost(string? boostType)
    {
        for (var i = 0; i < BoardStateData.SlotCount; i++) getSlotAgent(i).HideBoostEligibleHint();
        _currentBoostType = boostType;
        if (IsActive) MarkSlots(boostType!);
    }

    public void ShowHints(BoardStateData boardState, string? playerId, MatchParameters matchParameters) { }

    // These marks come and go with the selected boost.
    public void ResetHints() { }

    public void Update(float deltaTime) { }

    private void MarkSlots(string boostType)
    {
        if (!varnoloCoreService.LastGameMatchData.TryGetLastBoardState(out var board))
        {
            Log.Error("[BoostEligibilityHintSystem] Failed to get board state.");
            return;
        }
        if (!Eligibility.TryGetValue(boostType, out var isEligible))
        {
            Log.Warning($"[BoostEligibilityHintSystem] Unknown boost type: {boostType}");
            return;
        }
        for (var i = 0; i < BoardStateData.SlotCount; i++)
            if (BoardStateOperations.IsPlayableSlot(i) && isEligible(board, i)) getSlotAgent(i).ShowBoostEligibleHint();
    }
}
