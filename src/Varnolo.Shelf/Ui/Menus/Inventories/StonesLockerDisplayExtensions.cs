using Varnolo.Players.Profiles;

namespace Varnolo.Ui.Menus.Inventories;

internal static class StonesLockerDisplayExtensions
{
    extension(StonesLockerDisplay)
    {
        /// <inheritdoc cref="StonesLockerDisplay.TryUnlockWithShard"/>
        public static bool ShardsUnlocked(PlayerProfile player) => StonesLockerDisplay.TryUnlockWithShard(player);
    }
}
