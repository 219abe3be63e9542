using System.Numerics;

namespace Varnolo.Boards;

/// <summary>The slots of a board, as needed to place and move stones.</summary>
internal interface ISlots
{
    SlotAgent GetSlotAgent(int index);

    /// <summary>Returns the slot's position on the board, in scene units. For its position on the screen, use the node of its agent.</summary>
    Vector2 GetSlotPosition(int index);

    Vector2 ReserveStonePositionOnSlot(int index, string? stoneId);

    /// <summary>Empties a slot and returns the ids of the stones that belonged to it.</summary>
    List<string> ReleaseAllStoneAgentsForSlot(int index);
}
