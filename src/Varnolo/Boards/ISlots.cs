using System.Numerics;

namespace Varnolo.Boards;

/// <summary>What stones need of a board to lie on it.</summary>
internal interface ISlots
{
    SlotAgent GetSlotAgent(int index);
    Vector2 GetSlotPosition(int index);
    Vector2 ReserveStonePositionOnSlot(int index, string? stoneId);

    /// <summary>Empties a slot and answers the stones that belonged there.</summary>
    List<string> ReleaseAllStoneAgentsForSlot(int index);
}
