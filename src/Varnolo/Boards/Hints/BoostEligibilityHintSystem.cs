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

    // The board calls these methods for every kind of hint. The marks for boosts only depend on which one is selected, so there is nothing to do.
    public void ShowHints(BoardStateData boardState, string? playerId, MatchParameters matchParameters) { }
    public void ResetHints() { }
    public void Update(float deltaTime) { }

    private void MarkSlots()
    {
        var targets = FindTargets();
        for (var i = 0; i < BoardStateData.SlotCount; i++)
        {
            var slot = getSlotAgent(i);
            slot.HideBoostEligibleHint();
            slot.HideOutOfReach();
            if (targets == null) continue;
            if (targets.Contains(i)) slot.ShowBoostEligibleHint();
            else slot.ShowOutOfReach();
        }
    }

    /// <summary>Returns the pits where the selected boost can be used, or null if no boost is selected.</summary>
    private List<int>? FindTargets()
    {
        if (!IsActive) return null;
        if (!varnoloCoreService.LastGameMatchData.TryGetLastBoardState(out var board))
        {
            Log.Error("[BoostEligibilityHintSystem] Failed to get board state.");
            return null;
        }
        if (BoostRule.Find(_currentBoostType) is not { } boost)
        {
            Log.Warning($"[BoostEligibilityHintSystem] Unknown boost type: {_currentBoostType}");
            return null;
        }
        return [.. Enumerable.Range(0, BoardStateData.SlotCount).Where(slot => BoardStateOperations.IsPlayableSlot(slot) && boost.CanHit(board, slot))];
    }

    /// <summary>Previews the boost on the pit under the pointer.</summary>
    private void ShowForecast()
    {
        for (var i = 0; i < BoardStateData.SlotCount; i++) getSlotAgent(i).HideForecast();
        if (_pointedSlot is not { } target || FindTargets()?.Contains(target) != true) return;
        var match = varnoloCoreService.LastGameMatchData;
        if (!match.TryGetLastTurn(out var turn) || !match.TryGetLastBoardState(out var board)) return;
        if (BoostMoves.Create(_currentBoostType, turn.TurnPlayerId, target, match!.MatchParameters) is not { } boost) return;

        var boardAfter = BoostMoves.Preview(board, boost);
        for (var i = 0; i < BoardStateData.SlotCount; i++)
        {
            var stonesBefore = board.Slots[i].StoneCount;
            var stonesAfter = boardAfter.Slots[i].StoneCount;
            if (stonesAfter != stonesBefore || i == target) getSlotAgent(i).ShowForecast(stonesBefore, stonesAfter);
        }
    }
}
