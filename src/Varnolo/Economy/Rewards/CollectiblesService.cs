using System.Diagnostics.CodeAnalysis;
using Varnolo.Core.Services;
using Varnolo.Players.Wallets;

namespace Varnolo.Economy.Rewards;

/// <summary>Manages the cosmetics in the wallet, and counters for items that aren't stored anywhere else.</summary>
internal interface ICollectiblesService : IService
{
    /// <summary>Adds a counter to the wallet. Returns false if it already exists.</summary>
    Task<bool> TryCreateCurrencyWallet(string walletId);

    ICollectible? RetrieveCollectibleFromWallet(string walletId, string collectibleId);

    /// <summary>Adds a cosmetic. Ignores other rewards: boosts are added to the wallet through the player's profile.</summary>
    void AssignNewCollectible(RewardItem reward);

    void AssignNewCollectible(string walletId, ICollectible collectible);

    void AddCurrencyToWallet(string id, int amount);

    bool TryRemoveCollectibleFromWallet(string walletId, string collectibleId);

    /// <inheritdoc cref="IWalletDataProvider.UpdateCollectibleEquippedStatus"/>
    bool TryUpdateCollectibleEquippedStatus(string walletId, string collectibleId);

    /// <inheritdoc cref="IWalletDataProvider.UpdateCollectibleAccessibilityStatus"/>
    bool TryUpdateCollectibleAccessibilityStatus(string walletId, string collectibleId);

    bool TryUpdateCollectibleViewedStatus(string walletId, string collectibleId);

    bool TryGetWallet(string walletId, [NotNullWhen(true)] out WalletItem? wallet);

    /// <summary>The number of collectibles in a wallet of cosmetics.</summary>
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
        Wallet.RetrieveCollectibleFromWallet(walletId, collectibleId);

    public void AssignNewCollectible(RewardItem reward)
    {
        if (reward.RewardItemType == RewardItemType.Cosmetic)
            AssignNewCollectible(CosmeticWalletId, new CosmeticCollectible(reward.Id, isUnlocked: true, isEquipped: false, isViewed: false));
    }

    public void AssignNewCollectible(string walletId, ICollectible collectible)
    {
        if (!Wallet.HasWalletItem(walletId)) Wallet.TryAddCosmeticWallet(new CosmeticWallet(walletId, amount: 1, WalletItemType.Cosmetic, collectibles: []));
        if (!Wallet.TryAddCollectibleToWalletItem(walletId, collectible)) Log.Warning($"[Collectibles] failed to add collectible to wallet {walletId}");
    }

    public void AddCurrencyToWallet(string id, int amount) => Wallet.AddCurrencyWalletDeferred(new(id, amount));

    public bool TryRemoveCollectibleFromWallet(string walletId, string collectibleId) =>
        Wallet.TryRemoveCollectibleFromWalletItem(walletId, collectibleId);

    public bool TryUpdateCollectibleEquippedStatus(string walletId, string collectibleId) =>
        Wallet.UpdateCollectibleEquippedStatus(walletId, collectibleId);

    public bool TryUpdateCollectibleAccessibilityStatus(string walletId, string collectibleId) =>
        Wallet.UpdateCollectibleAccessibilityStatus(walletId, collectibleId);

    public bool TryUpdateCollectibleViewedStatus(string walletId, string collectibleId) =>
        Wallet.TryUpdateCollectibleViewedStatus(walletId, collectibleId);

    public bool TryGetWallet(string walletId, [NotNullWhen(true)] out WalletItem? wallet) => Wallet.TryGetWalletItem(walletId, out wallet);

    public int GetCosmeticCount(string walletId) =>
        TryGetWallet(walletId, out var wallet) && wallet is CosmeticWallet cosmetics ? cosmetics.CollectiblesInWallet.Count : 0;

    protected override Task OnInitialize() => Wallet.Initialize();
}
