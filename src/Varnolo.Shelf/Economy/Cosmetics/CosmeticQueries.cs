using Varnolo.Players.Wallets;

namespace Varnolo.Economy.Cosmetics;

/// <summary>
/// More ways to find cosmetics. Those with an out parameter return false if they find none. Some also change the player's wallet.
/// </summary>
internal static class CosmeticQueries
{
    extension<T>(ICosmeticsService<T> cosmetics) where T : ICollectible
    {
        /// <summary>Adds the default cosmetics to the wallet, and returns them.</summary>
        public bool GetDefaultCosmetics(out List<T> found)
        {
            found = cosmetics.EnsureInWallet(static cosmetic => cosmetic.DefaultInventory, isUnlocked: true, isViewed: true);
            return found.Count > 0;
        }

        /// <summary>Adds the cosmetics that are shown after this level, but still locked, to the wallet, and returns them.</summary>
        public bool GetAllVisibleCosmetics(int completedLevel, out List<T> found)
        {
            found = cosmetics.EnsureInWallet(cosmetic => cosmetic.IsVisibleAt(completedLevel), isUnlocked: false, isViewed: false);
            return found.Count > 0;
        }

        /// <summary>
        /// Adds the cosmetics that can be unlocked up to this level to the wallet, and returns them. Locked ones that the wallet already has stay locked.
        /// </summary>
        public bool GetAllUnlockedCosmetics(int completedLevel, out List<T> found)
        {
            found = cosmetics.EnsureInWallet(cosmetic => cosmetic.IsUnlockedAt(completedLevel), isUnlocked: true, isViewed: false);
            return found.Count > 0;
        }

        /// <summary>Marks the cosmetic as viewed. Doesn't return whether it was.</summary>
        public void IsViewed(T cosmetic) => cosmetics.MarkAsViewed(cosmetic);

        /// <summary>Finds all cosmetics that are in both the wallet and the catalogue. The catalogue only has the service's own kind.</summary>
        public bool TryPopulateOptionsFromWallet(string kindId, out List<T> found)
        {
            found = kindId == cosmetics.KindId ? cosmetics.GetCosmetics() : [];
            return found.Count > 0;
        }

        /// <summary>Adds the cosmetic, unless the wallet already has it.</summary>
        public void AddCosmeticToWallet(string kindId, ICollectible cosmetic)
        {
            if (kindId == cosmetics.KindId) cosmetics.Add(cosmetic);
            else if (cosmetics.Wallet.FindCosmetic(kindId, cosmetic.Id) == null) cosmetics.Wallet.AddCosmetic(kindId, cosmetic);
        }

        /// <summary>Unlocks a single cosmetic. Returns false if it isn't in the wallet.</summary>
        public bool TryUpdateCollectibleAccessibilityStatus(string kindId, string cosmeticId) =>
            cosmetics.Wallet.UpdateCollectibleAccessibilityStatus(kindId, cosmeticId);
    }

    extension<T>(ICosmeticsDataProvider<T> catalogue) where T : Cosmetic
    {
        public bool TryGetDefaultCosmetics(out List<T> found) => catalogue.Find(static cosmetic => cosmetic.DefaultInventory, out found);

        public bool TryGetCosmeticsUnlockedOnLevel(int completedLevel, out List<T> found) =>
            catalogue.Find(cosmetic => cosmetic.IsUnlockedAt(completedLevel), out found);

        public bool TryGetCosmeticsVisibleFromLevel(int completedLevel, out List<T> found) =>
            catalogue.Find(cosmetic => cosmetic.IsVisibleAt(completedLevel), out found);

        /// <summary>Finds the cosmetics that first appear when the player completes this level.</summary>
        public bool IsNewCosmeticVisible(int completedLevel, out List<T> found) => catalogue.Find(cosmetic => cosmetic.IsNewAt(completedLevel), out found);

        /// <summary>Returns how many cosmetics in the catalogue are unlocked by levels.</summary>
        public int TryGetUnlockedCosmeticsViaLevel() => catalogue.All.Count(static cosmetic => cosmetic.UnlockType == Cosmetic.ByLevel);

        private bool Find(Func<T, bool> condition, out List<T> found)
        {
            found = [.. catalogue.All.Where(condition)];
            return found.Count > 0;
        }
    }
}
