using Varnolo.Players.Powerups;

namespace Varnolo.Players.Loadouts;

/// <summary>Members of <see cref="Loadout"/> that the game doesn't use.</summary>
internal static class LoadoutExtensions
{
    private const int BoostSlots = 3;

    extension(Loadout.ILoadout loadout)
    {
        /// <summary>Whether the boost or perk is in this loadout, or the player has any of it.</summary>
        public bool HasPowerup(Powerup powerup) => loadout.IsEquipped(powerup) || loadout.Source?.HasPowerupAvailable(powerup) == true;

        /// <summary>Uses up one powerup, if it is equipped and available.</summary>
        public void ConsumePowerup(Powerup? powerup)
        {
            if (powerup == null || !loadout.IsEquipped(powerup)) return;
            if (loadout.Source?.HasPowerupAvailable(powerup) == true) loadout.Source.ConsumePowerup(powerup);
        }
    }

    extension(Loadout loadout)
    {
        /// <summary>Replaces a loadout that has too few slots for boosts with empty slots.</summary>
        public void SetupBoosts()
        {
            if (loadout.Boosts.Count < BoostSlots) loadout.SetBoosts(Enumerable.Repeat<Powerup?>(null, BoostSlots));
        }

        public void SetBalls(List<Ball?> balls) => loadout.Balls = balls;

        public void AddBoostSlot() => loadout.Boosts.Add(null);

        /// <summary>Adds an empty slot for a stone if there is none.</summary>
        public void SetupBalls()
        {
            if (loadout.Balls.Count == 0) loadout.Balls.Add(null);
        }
    }
}
