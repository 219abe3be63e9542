using System.Diagnostics.CodeAnalysis;
using Varnolo.Core.Services;

namespace Varnolo.Players.Wallets;

/// <summary>
/// The player's purse: gems, coins, counted things and cosmetics by their id. Every change is saved, and whoever
/// subscribed to an id hears its new amount.
/// </summary>
public interface IWalletDataProvider : IService
{
    /// <summary>Empties the wallet and tells nobody.</summary>
    void Reset();

    IWalletData GetWallet();

    /// <summary>Adds a counted item, or its amount to the one that is there, and saves at once.</summary>
    Task<bool> TryAddCurrencyWallet(CurrencyWallet item);

    /// <summary>The same with a save at the end of the frame.</summary>
    bool AddCurrencyWalletDeferred(CurrencyWallet item);

    /// <summary>False when the id exists.</summary>
    bool TryAddCosmeticWallet(CosmeticWallet item);

    ICollectible? RetrieveCollectibleFromWallet(string walletId, string collectibleId);

    /// <summary>What is worn of a kind of cosmetics, "default" when nothing is.</summary>
    string TryGetEquippedID(string walletId);

    /// <summary>0 for what the wallet does not have.</summary>
    int GetAmount(string id);

    /// <summary>Changes the amount before it returns; the save runs on.</summary>
    void AddAmount(string id, int amount);

    void AddAmount(WalletItem item) => AddAmount(item.Id, item.Amount);

    /// <summary>For what is counted elsewhere: writes its amount, with a save at the end of the frame.</summary>
    void SetAmount(string id, int amount);

    /// <summary>
    /// Takes the amount, if the wallet has that much, before it first waits. It ends when the spend is saved.
    /// </summary>
    Task<bool> TrySubtractAmount(string id, int amount);

    /// <summary>The same with a save at the end of the frame, for who changes other things with it.</summary>
    bool TrySubtractDeferred(string id, int amount);

    /// <summary>Puts the collectible on, or off if it is on. The others of its kind stay as they are.</summary>
    bool UpdateCollectibleEquippedStatus(string walletId, string collectibleId);

    /// <summary>Puts the collectible on and all others of its kind off; false when it is not there or locked.</summary>
    bool EquipOnly(string walletId, string collectibleId);

    bool HasWalletItem(string id);

    void SubscribeOnItemAmountChanged(string id, Action<int> callback);

    void UnsubscribeOnItemAmountChanged(string id, Action<int> callback);

    bool TryAddCollectibleToWalletItem(string walletId, ICollectible collectible);

    /// <summary>The stored item itself: changes to it change the wallet.</summary>
    bool TryGetWalletItem(string id, [NotNullWhen(true)] out WalletItem? item);

    bool TryRemoveCollectibleFromWalletItem(string walletId, string collectibleId);

    /// <summary>Unlocks the collectible.</summary>
    bool UpdateCollectibleAccessibilityStatus(string walletId, string collectibleId);

    /// <summary>True only the first time.</summary>
    bool TryUpdateCollectibleViewedStatus(string walletId, string collectibleId);
}
