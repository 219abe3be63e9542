namespace Varnolo.Players.Wallets;

/// <summary>Changes single cosmetics in the wallet. They are called collectibles here.</summary>
internal static class WalletExtensions
{
    extension(IWalletDataProvider wallet)
    {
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
