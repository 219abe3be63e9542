using Varnolo.Core.Utilities;

namespace Varnolo.Players.Wallets;

/// <summary>Members of <see cref="IWalletDataProvider"/> that the game doesn't use. "Collectible" means a cosmetic.</summary>
internal static class WalletExtensions
{
    extension(IWalletDataProvider wallet)
    {
        public void AddAmount(WalletItem item) => wallet.AddAmount(item.Id, item.Amount);

        public string TryGetEquippedID(string kindId) => wallet.GetEquippedId(kindId);

        public ICollectible? RetrieveCollectibleFromWallet(string kindId, string collectibleId) => wallet.FindCosmetic(kindId, collectibleId);

        /// <summary>Adds the collectible. Returns false if the wallet already has it, or has no collectibles of this kind yet.</summary>
        public bool TryAddCollectibleToWalletItem(string kindId, ICollectible collectible)
        {
            if (!wallet.TryGetWalletItem(kindId, out var item) || item is not CosmeticWallet cosmetics) return false;
            var isAdded = cosmetics.CollectiblesInWallet.AddUnique(collectible, static other => other.Id);
            if (isAdded) wallet.SaveCosmetics();
            return isAdded;
        }

        public bool TryRemoveCollectibleFromWalletItem(string kindId, string collectibleId)
        {
            if (!wallet.TryGetWalletItem(kindId, out var item) || item is not CosmeticWallet cosmetics) return false;
            if (cosmetics.CollectiblesInWallet.Find(owned => owned.Id == collectibleId) is not { } collectible) return false;
            cosmetics.CollectiblesInWallet.Remove(collectible);
            wallet.SaveCosmetics();
            return true;
        }

        /// <summary>
        /// Equips the collectible, or unequips it if it is already equipped. Unlike <see cref="IWalletDataProvider.EquipOnly"/>, leaves others of its kind
        /// equipped.
        /// </summary>
        public bool UpdateCollectibleEquippedStatus(string kindId, string collectibleId)
        {
            if (wallet.FindCosmetic(kindId, collectibleId) is not { } collectible) return false;
            if (collectible.IsEquipped) collectible.TryUnequip();
            else collectible.TryEquip();
            wallet.SaveCosmetics();
            return true;
        }

        /// <summary>Unlocks the collectible. Returns false if it doesn't exist.</summary>
        public bool UpdateCollectibleAccessibilityStatus(string kindId, string collectibleId)
        {
            if (wallet.FindCosmetic(kindId, collectibleId) is not { } collectible) return false;
            collectible.IsUnlocked = true;
            wallet.SaveCosmetics();
            return true;
        }

        /// <summary>Marks the collectible as viewed. Returns false if it was already viewed or doesn't exist.</summary>
        public bool TryUpdateCollectibleViewedStatus(string kindId, string collectibleId)
        {
            if (wallet.FindCosmetic(kindId, collectibleId) is not CosmeticCollectible { IsViewed: false } collectible) return false;
            collectible.IsViewed = true;
            wallet.SaveCosmetics();
            return true;
        }
    }
}
