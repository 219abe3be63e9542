/*
 * Forwards slot edits and shard combining to the manager; boosts and stone removal edit the
 * loadout inside a callback passed to Change.
 */
using Varnolo.Players.Mercantile;
using Varnolo.Players.Powerups;

namespace Varnolo.Players.Loadouts;

/// <summary>Members of <see cref="InventoryManager"/> that the game doesn't use.</summary>
internal static class InventoryManagerExtensions
{
    extension(InventoryManager manager)
    {
        public void AddToSlot(Powerup powerup, int slotIndex) => manager.Change(loadout => loadout.EquipBoost(powerup, slotIndex));

        public void AddToSlot(Ball stone, int slotIndex) => manager.SetStone(stone, slotIndex);

        // Empties the slot but keeps it in the list, so the stones after it keep their indexes.
        public void RemoveStoneFromSlot(int slotIndex) => manager.Change(loadout => loadout.Balls[slotIndex] = null);

        public bool CombinePerkShards(Ware shardWare) => manager.CombineShards(shardWare);
    }
}
