using Varnolo.Players.Profiles;

namespace Varnolo.Ui.Menus.Inventories;

internal static class StonesLockerDisplayExtensions
{
    extension(StonesLockerDisplay)
    {
        /// <summary>Unlocks the stones if the player has a shard of one. Returns whether they are unlocked.</summary>
        public static bool ShardsUnlocked(PlayerProfile player) => StonesLockerDisplay.TryUnlockWithShard(player);
    }
}
