/*
 * Completes the merged look with the equipped balls and, where needed, balls from the default
 * inventory.
 */
using Varnolo.Players.Loadouts;
using Varnolo.Players.Looks;

namespace Varnolo.Players.Profiles;

internal static partial class PlayerProfileExtensions
{
    extension(PlayerProfile profile)
    {
        /// <summary>Like <see cref="GetMergedLook"/>, but including the stones.</summary>
        public Look GetFullMergedLook()
        {
            var look = profile.GetMergedLook();
            var balls = profile.EquippedInventory.GetWares<Ball>();
            // Comes before AddRange, which copies only what the list holds by then.
            Look.FillInDefaults<Ball>(balls, profile.DefaultInventory.Wares);
            look.Inventory.Wares.AddRange(balls);
            return look;
        }
    }
}
