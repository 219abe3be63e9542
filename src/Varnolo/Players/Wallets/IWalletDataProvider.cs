using System.Diagnostics.CodeAnalysis;
using Varnolo.Core.Services;

namespace Varnolo.Players.Wallets;

/// <summary>
/// The player's wallet. It contains the amounts of gems, coins and boosts, each with an item ID, and the player's cosmetics by kind. Every change is saved.
/// </summary>
public interface IWalletDataProvider : IService
{
    /// <summary>Returns the amount of an item, or 0 if the wallet doesn't have it.</summary>
    int GetAmount(string id);

    /// <summary>Adds to the amount of an item immediately, and saves in the background.</summary>
    void AddAmount(string id, int amount);

    /// <summary>Like <see cref="AddAmount"/>, but only schedules the save, so that other changes can be saved with it.</summary>
    void AddAmountDeferred(string id, int amount);

    /// <summary>Sets the amount of an item, for example to the number in the player's profile. Schedules a save if the amount has changed.</summary>
    void SetAmount(string id, int amount);

    /// <summary>Immediately subtracts the amount if the wallet has that much. The task completes when the change has been saved.</summary>
    Task<bool> TrySubtractAmount(string id, int amount);

    /// <summary>Like <see cref="TrySubtractAmount"/>, but only schedules the save, so that other changes can be saved with it.</summary>
    bool TrySubtractDeferred(string id, int amount);

    /// <param name="callback">Called with the new amount whenever it changes.</param>
    void SubscribeOnItemAmountChanged(string id, Action<int> callback);

    void UnsubscribeOnItemAmountChanged(string id, Action<int> callback);

    /// <summary>
    /// Returns the player's cosmetics of one kind, both unlocked and locked. They are the stored objects: call <see cref="SaveCosmetics"/> after changing them.
    /// </summary>
    /// <param name="kindId">The ID of a kind of cosmetic, such as <see cref="WalletConst.BoardCosmeticID"/>. The same applies below.</param>
    IReadOnlyList<ICollectible> GetCosmetics(string kindId);

    /// <summary>Returns one of <see cref="GetCosmetics"/>, or null if the player doesn't have it.</summary>
    ICollectible? FindCosmetic(string kindId, string cosmeticId);

    /// <summary>Adds a cosmetic. Logs a warning if the player already has it.</summary>
    void AddCosmetic(string kindId, ICollectible cosmetic);

    /// <summary>Equips the cosmetic and unequips all others of its kind. Returns false if the player doesn't have it, or if it is locked.</summary>
    bool EquipOnly(string kindId, string cosmeticId);

    /// <summary>Returns the ID of the equipped cosmetic of this kind, or "default" if none is equipped.</summary>
    string GetEquippedId(string kindId);

    /// <summary>Schedules a save of cosmetics that have been changed.</summary>
    void SaveCosmetics();

    /// <summary>Empties the wallet without notifying subscribers.</summary>
    void Reset();

    /// <summary>Returns the wallet or, while "walletSaveRework" is off, a copy in the older format.</summary>
    IWalletData GetWallet();

    /// <summary>Takes the amounts from the text of an older wallet, which was in use when the game was saved. Other items stay unchanged.</summary>
    void LoadOlderWallet(string text);

    // The following members access the wallet's items. There is one for each amount, and one for all cosmetics of a kind.

    bool HasWalletItem(string id);

    /// <summary>Returns the stored item, not a copy, so changes to it change the wallet.</summary>
    bool TryGetWalletItem(string id, [NotNullWhen(true)] out WalletItem? item);

    /// <summary>Adds the item for one kind of cosmetic. Returns false if the ID already exists.</summary>
    bool TryAddCosmeticWallet(CosmeticWallet item);

    /// <summary>Like <see cref="AddAmount"/>, but completes after saving. Always returns true.</summary>
    Task<bool> TryAddCurrencyWallet(CurrencyWallet added);
}
