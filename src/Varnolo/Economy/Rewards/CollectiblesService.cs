using System.Diagnostics.CodeAnalysis;
using Varnolo.Core.Services;
using Varnolo.Players.Wallets;

namespace Varnolo.Economy.Rewards;

/// <summary>
/// Manages the cosmetics in the player's wallet, and counters for items that aren't stored anywhere else. A wallet ID identifies one part of the wallet: a
/// counter, or the cosmetics of one type. No screen uses this service: those for boards and stones use <see cref="Cosmetics.ICosmeticsService{TCollectible}"/>.
/// </summary>
internal interface ICollectiblesService : IService
{
    /// <summary>Adds a counter that starts at 0. Returns false if it already exists.</summary>
    Task<bool> TryCreateCurrencyWallet(string walletId);

    /// <summary>Returns the collectible, which stays in the wallet. Null if it isn't there.</summary>
    ICollectible? RetrieveCollectibleFromWallet(string walletId, string collectibleId);

    /// <summary>Adds a cosmetic. Ignores other rewards: boosts are added to the wallet through the player's profile.</summary>
    void AssignNewCollectible(RewardItem reward);

    void AssignNewCollectible(string walletId, ICollectible collectible);

    /// <summary>Adds to a counter or currency.</summary>
    void AddCurrencyToWallet(string id, int amount);

    bool TryRemoveCollectibleFromWallet(string walletId, string collectibleId);

    // Each of the next three changes one property of a collectible. Only the first one can also change it back.

    /// <summary>Equips the collectible, or unequips it if it is already equipped. Others of its kind stay unchanged.</summary>
    bool TryUpdateCollectibleEquippedStatus(string walletId, string collectibleId);

    /// <summary>Unlocks the collectible.</summary>
    bool TryUpdateCollectibleAccessibilityStatus(string walletId, string collectibleId);

    /// <summary>Marks the collectible as viewed. Returns false if it was already viewed or doesn't exist.</summary>
    bool TryUpdateCollectibleViewedStatus(string walletId, string collectibleId);

    bool TryGetWallet(string walletId, [NotNullWhen(true)] out WalletItem? wallet);

    /// <summary>The number of cosmetics of one type.</summary>
    int GetCosmeticCount(string walletId);
}

/// <inheritdoc cref="ICollectiblesService"/>
internal sealed partial class CollectiblesService() : BaseService(autoInitialize: true), ICollectiblesService
{
    private const string CosmeticWalletId = "cosmetic";

    [Injected] private partial IWalletDataProvider Wallet { get; }

    public async Task<bool> TryCreateCurrencyWallet(string walletId)
    {
        if (Wallet.HasWalletItem(walletId))
        {
            Log.Info($"[Collectibles] wallet {walletId} already exists");
            return false;
        }
        return await Wallet.TryAddCurrencyWallet(new CurrencyWallet(walletId, amount: 0));
    }

    public ICollectible? RetrieveCollectibleFromWallet(string walletId, string collectibleId) =>
        Wallet.FindCosmetic(walletId, collectibleId);

    public void AssignNewCollectible(RewardItem reward)
    {
        if (reward.RewardItemType != RewardItemType.Cosmetic) return;
        AssignNewCollectible(CosmeticWalletId, new CosmeticCollectible(reward.Id, isUnlocked: true, isEquipped: false, isViewed: false));
    }

    public void AssignNewCollectible(string walletId, ICollectible collectible) => Wallet.AddCosmetic(walletId, collectible);

    public void AddCurrencyToWallet(string id, int amount) => Wallet.AddAmountDeferred(id, amount);

    public bool TryRemoveCollectibleFromWallet(string walletId, string collectibleId) =>
        Wallet.TryRemoveCollectibleFromWalletItem(walletId, collectibleId);

    /// <summary>Equips the collectible, or unequips it if it is already equipped.</summary>
    public bool TryUpdateCollectibleEquippedStatus(string walletId, string collectibleId) =>
        Wallet.UpdateCollectibleEquippedStatus(walletId, collectibleId);

    /// <summary>Unlocks the collectible.</summary>
    public bool TryUpdateCollectibleAccessibilityStatus(string walletId, string collectibleId) =>
        Wallet.UpdateCollectibleAccessibilityStatus(walletId, collectibleId);

    /// <summary>Marks the collectible as viewed.</summary>
    public bool TryUpdateCollectibleViewedStatus(string walletId, string collectibleId) =>
        Wallet.TryUpdateCollectibleViewedStatus(walletId, collectibleId);

    public bool TryGetWallet(string walletId, [NotNullWhen(true)] out WalletItem? wallet) => Wallet.TryGetWalletItem(walletId, out wallet);

    public int GetCosmeticCount(string walletId) => Wallet.GetCosmetics(walletId).Count;

    protected override Task OnInitialize() => Wallet.Initialize();
}
