using System.Diagnostics.CodeAnalysis;
using Varnolo.Core.Services;

namespace Varnolo.Players.Wallets;

/// <summary>
/// The player's wallet: gems, coins, items with a count, and cosmetics, by ID. Every change is saved. Changed amounts are reported to the subscribers for the
/// item's ID. "Wallet" in the names of methods means a single item. All cosmetics of one kind together are one item.
/// </summary>
public interface IWalletDataProvider : IService
{
    /// <summary>Empties the wallet without notifying subscribers.</summary>
    void Reset();

    /// <summary>Returns the wallet or, while "walletSaveRework" is off, a copy in the older format.</summary>
    IWalletData GetWallet();

    /// <summary>Takes the amounts from the text of an older wallet, which was in use when the game was saved. Other items stay unchanged.</summary>
    void LoadOlderWallet(string text);

    /// <summary>Adds this amount to what the player owns of the item, and saves immediately. Always returns true.</summary>
    Task<bool> TryAddCurrencyWallet(CurrencyWallet added);

    /// <summary>Like <see cref="TryAddCurrencyWallet"/>, but only schedules the save.</summary>
    bool AddCurrencyWalletDeferred(CurrencyWallet added);

    /// <summary>Adds the item for one kind of cosmetic. Returns false if the ID already exists.</summary>
    bool TryAddCosmeticWallet(CosmeticWallet item);

    /// <param name="kindId">The ID of a kind of cosmetic, such as <see cref="WalletConst.BoardCosmeticID"/>. The same applies below.</param>
    ICollectible? RetrieveCollectibleFromWallet(string kindId, string collectibleId);

    /// <summary>Returns the ID of the equipped cosmetic of this kind, or "default" if none is equipped.</summary>
    string TryGetEquippedID(string kindId);

    /// <summary>Returns the amount of an item, or 0 if the wallet doesn't have it.</summary>
    int GetAmount(string id);

    /// <summary>Adds to the amount immediately, and saves in the background.</summary>
    void AddAmount(string id, int amount);

    void AddAmount(WalletItem item) => AddAmount(item.Id, item.Amount);

    /// <summary>Sets the amount of an item, for example to the number in the player's profile. Schedules a save if the amount has changed.</summary>
    void SetAmount(string id, int amount);

    /// <summary>Immediately subtracts the amount if the wallet has that much. The task completes when the change has been saved.</summary>
    Task<bool> TrySubtractAmount(string id, int amount);

    /// <summary>Like <see cref="TrySubtractAmount"/>, but only schedules the save, so that other changes can be saved with it.</summary>
    bool TrySubtractDeferred(string id, int amount);

    /// <summary>Equips the collectible, or unequips it if it is already equipped. Unlike <see cref="EquipOnly"/>, leaves others of its kind equipped.</summary>
    bool UpdateCollectibleEquippedStatus(string kindId, string collectibleId);

    /// <summary>Equips the collectible and unequips all others of its kind. Returns false if it doesn't exist or is locked.</summary>
    bool EquipOnly(string kindId, string collectibleId);

    bool HasWalletItem(string id);

    void SubscribeOnItemAmountChanged(string id, Action<int> callback);

    void UnsubscribeOnItemAmountChanged(string id, Action<int> callback);

    bool TryAddCollectibleToWalletItem(string kindId, ICollectible collectible);

    /// <summary>Returns the stored item, not a copy, so changes to it change the wallet.</summary>
    bool TryGetWalletItem(string id, [NotNullWhen(true)] out WalletItem? item);

    bool TryRemoveCollectibleFromWalletItem(string kindId, string collectibleId);

    /// <summary>Unlocks the collectible. Returns false if it doesn't exist.</summary>
    bool UpdateCollectibleAccessibilityStatus(string kindId, string collectibleId);

    /// <summary>Marks the collectible as viewed. Returns false if it was already viewed or doesn't exist.</summary>
    bool TryUpdateCollectibleViewedStatus(string kindId, string collectibleId);
}
