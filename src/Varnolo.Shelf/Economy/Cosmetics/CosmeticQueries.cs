using Varnolo.Players.Wallets;

namespace Varnolo.Economy.Cosmetics;

/// <summary>
/// More ways to find cosmetics. Those with an out parameter return false if they find none. The first four also change the player's wallet.
/// </summary>
internal static class CosmeticQueries
{
    extension<T>(ICosmeticsService<T> cosmetics) where T : ICollectible
    {
        /// <summary>Adds the default cosmetics to the wallet, and returns them.</summary>
        public bool GetDefaultCosmetics(out List<T> found)
        {
            found = cosmetics.AddDefaultCosmetics();
            return found.Count > 0;
        }

        /// <summary>Adds the cosmetics that are shown after this level, but still locked, to the wallet, and returns them.</summary>
        public bool GetAllVisibleCosmetics(int completedLevel, out List<T> found)
        {
            found = cosmetics.AddLockedCosmetics(completedLevel);
            return found.Count > 0;
        }

        /// <summary>Adds the cosmetics that can be unlocked up to this level to the wallet, and returns them.</summary>
        public bool GetAllUnlockedCosmetics(int completedLevel, out List<T> found)
        {
            found = cosmetics.AddUnlockedCosmetics(completedLevel);
            return found.Count > 0;
        }

        /// <summary>Marks the cosmetic as viewed. Doesn't return whether it was.</summary>
        public void IsViewed(T cosmetic) => cosmetics.MarkAsViewed(cosmetic);
    }

    extension<T>(ICosmeticsDataProvider<T> catalogue) where T : Cosmetic
    {
        /// <summary>Finds the cosmetics that first appear when the player completes this level.</summary>
        public bool IsNewCosmeticVisible(int completedLevel, out List<T> found)
        {
            found = [.. catalogue.All.Where(cosmetic => cosmetic.IsNewAt(completedLevel))];
            return found.Count > 0;
        }

        /// <summary>Returns how many cosmetics in the catalogue are unlocked by levels.</summary>
        public int TryGetUnlockedCosmeticsViaLevel() => catalogue.All.Count(static cosmetic => cosmetic.UnlockType == Cosmetic.ByLevel);
    }
}
