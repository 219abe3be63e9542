/*
 * Treats the match's board as the truth and the slots on the screen as what has to agree with it.
 * Compare only reports, Relocate moves stones that sit in the wrong slot, and Rebuild lays out
 * every slot anew. Both repairs go through Place, which keeps a slot's list of stones and the
 * agents' positions in step.
 */
using System.Text;
using Varnolo.Boards.Stones;
using Varnolo.Match.Engine;

namespace Varnolo.Boards;

/// <summary>Compares the stones on the screen with those of the match, and corrects differences.</summary>
internal static class BoardCheck
{
    /// <summary>
    /// A stone shown in slot 2 that belongs in slot 3 gives four lines: a wrong count for each
    /// slot, an unknown stone in slot 2 and a missing one in slot 3.
    /// </summary>
    public static bool Compare(BoardSkin skin, BoardStateData board, out string error)
    {
        var report = new StringBuilder();
        foreach (var slot in skin.Slots)
        {
            var index = slot.SlotIndex;
            var shownIds = slot.GetAllStoneIds();
            var stones = board.Slots[index].GetStones();
            if (shownIds.Count != stones.Count) report.AppendLine($"Slot {index}: Visual stones: {shownIds.Count}, State stones: {stones.Count}");
            foreach (var stone in stones)
                if (!shownIds.Contains(stone.Id)) report.AppendLine($"Slot {index}: State stone ID '{stone.Id}' not found in visual representation");
            foreach (var id in shownIds)
                if (!board.Slots[index].HasEntity(id)) report.AppendLine($"Slot {index}: Visual stone ID '{id}' not found in state data");
        }
        error = report.Length == 0 ? "" : $"[BoardController] Board state visualization discrepancies:\n{report}";
        return report.Length == 0;
    }

    /// <summary>
    /// Stones that the match doesn't contain stay where they are, and missing ones aren't created.
    /// Rebuild handles both cases.
    /// </summary>
    public static void Relocate(BoardSkin skin, BoardStateData board, StoneEntityAgentPool pool)
    {
        // Collected before anything moves, so that no slot changes while its stones are being
        // listed.
        var misplaced = new List<(string Id, SlotAgent CurrentSlot, int CorrectSlot)>();
        foreach (var slot in skin.Slots)
            foreach (var id in slot.GetAllStoneIds())
                if (BoardStateOperations.TryGetSlotIndexOfEntity(board, id, out var correctSlot) && correctSlot != slot.SlotIndex)
                    misplaced.Add((id, slot, correctSlot));

        Log.Info($"[FixVisualizationDiscrepancies] Found {misplaced.Count} stones to relocate");
        foreach (var (id, currentSlot, correctSlot) in misplaced)
        {
            currentSlot.UnassignStone(id);
            Place(skin.GetSlotAgent(correctSlot), id, pool);
        }
    }

    public static void Rebuild(BoardSkin skin, BoardStateData board, StoneEntityAgentPool pool)
    {
        // Loops over a copy because agents are released on the way. An agent is also released if
        // the pool knows another one under the same ID.
        foreach (var agent in pool.ActiveAgents.ToArray())
        {
            // Stones that are still in the match keep their agents, and with them their colours.
            if (agent.EntityId is { } id && pool.GetAgent(id) == agent && BoardStateOperations.TryGetSlotIndexOfEntity(board, id, out _)) agent.Rest();
            else pool.ReleaseAgent(agent);
        }
        foreach (var slot in skin.Slots)
        {
            slot.UnassignAllStones();
            var stones = board.Slots[slot.SlotIndex].GetStones();
            // Only stones without an agent get a new one. This has to come before Place, which can
            // position only agents that exist.
            pool.PullAgents(stones.Where(stone => pool.GetAgent(stone.Id) == null), slot.SlotIndex);
            foreach (var stone in stones) Place(slot, stone.Id, pool);
        }
    }

    /// <summary>
    /// Moves the agent straight to the reserved spot. Without an agent, the stone is still assigned
    /// to the slot.
    /// </summary>
    private static void Place(SlotAgent slot, string stoneId, StoneEntityAgentPool pool)
    {
        var spot = slot.ReservePositionForStone(stoneId);
        if (pool.GetAgent(stoneId) is { } agent) agent.Position = spot;
        slot.AssignStone(stoneId);
    }
}
