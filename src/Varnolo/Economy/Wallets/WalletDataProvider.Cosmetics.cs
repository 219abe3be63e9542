/*
 * Keeps the cosmetics of each kind in one CosmeticWallet, whose ID is the kind's. Lookups give an
 * empty list if that item is missing or of another type. Changes end in SaveCosmetics, but only
 * adding a kind's item also notifies the amount subscribers here.
 */
using Varnolo.Core.Utilities;
using Varnolo.Players.Wallets;

namespace Varnolo.Economy.Wallets;

// The player's cosmetics. All those of one kind are in one item of the wallet.
internal sealed partial class WalletDataProvider
{
    public IReadOnlyList<ICollectible> GetCosmetics(string kindId) => FindCosmeticWallet(kindId)?.CollectiblesInWallet ?? [];

    public ICollectible? FindCosmetic(string kindId, string cosmeticId)
    {
        if (!HasWalletItem(kindId)) Log.Info($"[Collectibles] no wallet with ID {kindId} found");
        return GetCosmetics(kindId).FirstOrDefault(cosmetic => cosmetic.Id == cosmeticId);
    }

    public void AddCosmetic(string kindId, ICollectible cosmetic)
    {
        var isFirstOfKind = !HasWalletItem(kindId);
        // The item must exist before the lookup below, which would otherwise give null.
        if (isFirstOfKind) TryAddCosmeticWallet(new CosmeticWallet(kindId, amount: 1, WalletItemType.Cosmetic, collectibles: []));
        // Some of the oldest wallets have something else under the kind's ID, so that no cosmetic can be added.
        var isAdded = FindCosmeticWallet(kindId)?.CollectiblesInWallet.AddUnique(cosmetic, static owned => owned.Id) == true;
        if (isAdded) SaveCosmetics();
        else Log.Warning($"[Collectibles] failed to add collectible to wallet {kindId}");
    }

    /// <summary>
    /// Checks before it changes anything, so an unknown or locked cosmetic returns false and leaves
    /// the equipped one in place.
    /// </summary>
    public bool EquipOnly(string kindId, string cosmeticId)
    {
        var cosmetics = GetCosmetics(kindId);
        if (!cosmetics.Any(cosmetic => cosmetic.Id == cosmeticId && cosmetic.IsUnlocked)) return false;
        foreach (var cosmetic in cosmetics)
            if (cosmetic.Id == cosmeticId) cosmetic.TryEquip();
            else cosmetic.TryUnequip();
        SaveCosmetics();
        return true;
    }

    public string GetEquippedId(string kindId) => GetCosmetics(kindId).FirstOrDefault(static cosmetic => cosmetic.IsEquipped)?.Id ?? "default";

    /// <summary>
    /// Cosmetics are changed in place, so code that changes one must call this for the change to be
    /// saved.
    /// </summary>
    public void SaveCosmetics()
    {
        MarkAsDirty();
        Saves.ScheduleSave();
    }

    public bool TryAddCosmeticWallet(CosmeticWallet item)
    {
        if (HasWalletItem(item.Id))
        {
            Log.Info("[Collectibles] Collectible Wallet already exists");
            return false;
        }
        Record.AddWalletItem(item);
        NotifyChanged(item.Id);
        SaveCosmetics();
        return true;
    }

    /// <summary>
    /// The cast gives null if the ID belongs to an item that isn't a CosmeticWallet, even though
    /// HasWalletItem returns true for it.
    /// </summary>
    private CosmeticWallet? FindCosmeticWallet(string kindId) => TryGetWalletItem(kindId, out var item) ? item as CosmeticWallet : null;
}
