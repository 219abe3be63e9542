namespace Varnolo.Players.Loadouts;

/// <summary>Members of <see cref="Loadout"/> that the game doesn't use.</summary>
internal static class LoadoutExtensions
{
    extension(Loadout loadout)
    {
        public void AddBoostSlot() => loadout.Boosts.Add(null);

        /// <summary>Adds an empty slot for a stone if there is none.</summary>
        public void SetupBalls()
        {
            if (loadout.Balls.Count == 0) loadout.Balls.Add(null);
        }
    }
}
