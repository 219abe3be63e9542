using Varnolo.Match.Engine;

namespace Varnolo.Boards.Hints;

/// <summary>
/// Marks the pits on both sides where the selected boost can be used, darkens the others, and previews the boost's
/// effect on the pit under the pointer.
/// </summary>
internal sealed class BoostEligibilityHintSystem(Func<int, SlotAgent> getSlotAgent, IVarnoloCoreService varnoloCoreService) : IHintSystem
{
    private string? _currentBoostType;
    private int? _pointedSlot;

    public bool IsActive => !string.IsNullOrEmpty(_currentBoostType);

    /// <param name="boostType">Null if no boost is selected.</param>
    public void SetActiveBoost(string? boostType)
    {
        _currentBoostType = boostType;
        MarkSlots();
        ShowForecast();
    }

    /// <summary>Called when the pointer enters or leaves a slot.</summary>
    public void PointAt(int slotIndex, bool hasEntered)
    {
        if (hasEntered) _pointedSlot = slotIndex;
        else if (_pointedSlot == slotIndex) _pointedSlot = null;
        if (IsActive) ShowForecast();
    }

    public void ShowHints(BoardStateData boardState, string? playerId, MatchParameters matchParameters) { }

    // Nothing to reset: the marks disappear when the boost is deselected.
    public void ResetHints() { }

    public void Update(float deltaTime) { }

    private void MarkSlots()
    {
        var isEligible = FindEligibility(out var board);
        for (var i = 0; i < BoardStateData.SlotCount; i++)
        {
            var slot = getSlotAgent(i);
            slot.HideBoostEligibleHint();
            slot.HideOutOfReach();
            if (isEligible == null) continue;
            if (BoardStateOperations.IsPlayableSlot(i) && isEligible(board!, i)) slot.ShowBoostEligibleHint();
            else slot.ShowOutOfReach();
        }
    }

    private Func<BoardStateData, int, bool>? FindEligibility(out BoardStateData? board)
    {
        board = null;
        if (!IsActive) return null;
        if (!varnoloCoreService.LastGameMatchData.TryGetLastBoardState(out board)) Log.Error("[BoostEligibilityHintSystem] Failed to get board state.");
        else if (BoostRule.Find(_currentBoostType) is not { CanHit: var isEligible })
            Log.Warning($"[BoostEligibilityHintSystem] Unknown boost type: {_currentBoostType}");
        else return isEligible;
        return null;
    }

    /// <summary>Previews the boost: pits show how many stones would be left, and stores how many they would gain or lose.</summary>
    private void ShowForecast()
    {
        for (var i = 0; i < BoardStateData.SlotCount; i++) getSlotAgent(i).HideForecast();
        if (_pointedSlot is not { } target || !BoardStateOperations.IsPlayableSlot(target)) return;
        if (FindEligibility(out var board) is not { } isEligible || !isEligible(board!, target)) return;
        var match = varnoloCoreService.LastGameMatchData;
        if (!match.TryGetLastTurn(out var turn) || BoostMoves.Create(_currentBoostType, turn.TurnPlayerId, target, match!.MatchParameters) is not { } boost)
            return;

        var boardAfter = BoostMoves.Preview(board!, boost);
        for (var i = 0; i < BoardStateData.SlotCount; i++)
        {
            var count = boardAfter.Slots[i].StoneCount;
            var change = boardAfter.Slots[i].StoneCount - board!.Slots[i].StoneCount;
            if (change != 0 || i == target)
                getSlotAgent(i).ShowForecast(BoardStateOperations.IsPlayableSlot(i) ? $"{count}" : change > 0 ? $"+{change}" : $"−{-change}");
        }
    }
}
