using Varnolo.Core.Utilities;

namespace Varnolo.Players.Wallets;

/// <summary>Members of <see cref="IWalletDataProvider"/> that the game doesn't use. "Collectible" means a cosmetic.</summary>
internal static class MoreWalletExtensions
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
    }
}
