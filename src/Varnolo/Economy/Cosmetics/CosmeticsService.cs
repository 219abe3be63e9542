using Newtonsoft.Json;
using Varnolo.Core.Services;
using Varnolo.Players.Wallets;
using Varnolo.Tracking;
using Varnolo.Tracking.Events;

namespace Varnolo.Economy.Cosmetics;

/// <summary>The player's skins of one type. The wallet contains those that the player owns or has seen, and the catalogue contains all.</summary>
public interface ICosmeticsService<TOwned> : IService where TOwned : ICollectible
{
    /// <summary>Raised when there is a cosmetic that the player hasn't viewed.</summary>
    event Action<ICollectible>? OnNewCosmeticAvailable;

    /// <summary>Adds the cosmetic, unless the wallet already has it.</summary>
    /// <param name="kindId">The part of the wallet for cosmetics of its type, for example <see cref="WalletConst.StoneCosmeticID"/>.</param>
    void AddCosmeticToWallet(string kindId, ICollectible collectible);

    /// <summary>Adds the cosmetics that every player has to the wallet, and returns them. Equips the first one if the player had none.</summary>
    List<TOwned> AddDefaultCosmetics();

    /// <summary>Adds the cosmetics that are shown after this level, but still locked, to the wallet, and returns them.</summary>
    List<TOwned> AddLockedCosmetics(int completedLevel);

    /// <summary>Adds the default cosmetics to the wallet, and those that are shown after this level.</summary>
    void AddVisibleCosmeticsToWallet(int completedLevel)
    {
        AddDefaultCosmetics();
        AddLockedCosmetics(completedLevel);
    }

    /// <summary>Adds the cosmetics up to this level that the wallet lacks, already unlocked. Those that it has don't change. Returns all of them.</summary>
    List<TOwned> AddUnlockedCosmetics(int completedLevel);

    /// <summary>Unlocks all cosmetics up to this level, whether or not the wallet has them already. Returns the newly unlocked ones.</summary>
    List<TOwned> UnlockCosmetics(int completedLevel);

    /// <summary>Unlocks the cosmetic. Returns false if it isn't in the wallet.</summary>
    bool TryUpdateCollectibleAccessibilityStatus(string kindId, string collectibleId);

    /// <summary>Finds all cosmetics that are in both the wallet and the catalogue. Returns false if there are none.</summary>
    bool TryPopulateOptionsFromWallet(string kindId, out List<TOwned> cosmetics);

    /// <summary>The cosmetics of later levels that the player hasn't seen yet, the next one first.</summary>
    IReadOnlyList<Cosmetic> GetComingCosmetics();

    /// <summary>Whether a cosmetic that the player hasn't viewed appears exactly after this level.</summary>
    bool IsNewCosmeticAvailable(int completedLevel);

    /// <summary>Returns the number of skins that the player owns and where they came from, for reports.</summary>
    string BuildCurrentCosmeticsEventData();

    /// <summary>The equipped skin, for reports.</summary>
    string DataForEquippedCosmetic();

    void MarkAsViewed(TOwned cosmetic);

    /// <summary>Equips the cosmetic in place of the current one. Locked ones can't be equipped.</summary>
    void EquipCosmetic(TOwned cosmetic);
}

/// <inheritdoc cref="ICosmeticsService{TOwned}"/>
/// <typeparam name="TCosmetic">A cosmetic in the catalogue.</typeparam>
/// <typeparam name="TOwned">A cosmetic in the player's wallet, with its state: locked or not, viewed or not.</typeparam>
/// <param name="ownWalletId">The part of the wallet that contains the cosmetics of this type.</param>
/// <param name="nameInOwnedReport">The type's name in the report of the cosmetics that the player owns.</param>
/// <param name="nameInEquippedReport">The type's name in the report of the equipped cosmetic.</param>
/// <param name="combine">Combines a catalogue entry with the player's state.</param>
internal abstract partial class CosmeticsService<TCosmetic, TCatalogue, TOwned>(
        string ownWalletId, string nameInOwnedReport, string nameInEquippedReport, Func<TCosmetic, ICollectible, TOwned> combine)
    : BaseService(autoInitialize: true), ICosmeticsService<TOwned>
    where TCosmetic : Cosmetic
    where TCatalogue : class, ICosmeticsDataProvider<TCosmetic>
    where TOwned : CataloguedCollectible
{
    [Injected] private partial IWalletDataProvider Wallet { get; }
    [Injected] private partial TCatalogue Catalogue { get; }
    [Injected] private partial VarnoloTrackingServiceManager Tracking { get; }

    public event Action<ICollectible>? OnNewCosmeticAvailable;

    private int OwnCount => Wallet.TryGetWalletItem(ownWalletId, out var item) && item is CosmeticWallet cosmetics ? cosmetics.CollectiblesInWallet.Count : 0;

    public void AddCosmeticToWallet(string kindId, ICollectible collectible)
    {
        var owned = Wallet.RetrieveCollectibleFromWallet(kindId, collectible.Id);
        if (owned == null)
        {
            StoreInWallet(kindId, collectible);
            owned = collectible;
        }
        if (!owned.IsViewed) OnNewCosmeticAvailable?.Invoke(owned);
    }

    public List<TOwned> AddDefaultCosmetics()
    {
        Catalogue.TryGetDefaultCosmetics(out var defaults);
        return AddMissing(defaults, isUnlocked: true, isViewed: true);
    }

    public List<TOwned> AddLockedCosmetics(int completedLevel)
    {
        Catalogue.TryGetCosmeticsVisibleFromLevel(completedLevel, out var visible);
        return AddMissing(visible, isUnlocked: false, isViewed: false);
    }

    public List<TOwned> AddUnlockedCosmetics(int completedLevel)
    {
        Catalogue.TryGetCosmeticsUnlockedOnLevel(completedLevel, out var unlocked);
        // Locked cosmetics that the wallet already has stay locked, unlike in UnlockCosmetics.
        return AddMissing(unlocked, isUnlocked: true, isViewed: false);
    }

    public List<TOwned> UnlockCosmetics(int completedLevel)
    {
        Catalogue.TryGetCosmeticsUnlockedOnLevel(completedLevel, out var toUnlock);
        toUnlock.RemoveAll(cosmetic => FindInWallet(cosmetic) is { IsUnlocked: true });
        // Also unlock cosmetics that have been made available to everyone since the player last saw them.
        toUnlock.AddRange(Catalogue.All.Where(cosmetic => cosmetic.DefaultInventory && FindInWallet(cosmetic) is { IsUnlocked: false }));
        AddMissing(toUnlock, isUnlocked: true, isViewed: false);
        foreach (var cosmetic in toUnlock) Unlock(cosmetic);
        return ReadFromWallet(ownWalletId, toUnlock);
    }

    public bool TryUpdateCollectibleAccessibilityStatus(string kindId, string collectibleId) =>
        Wallet.UpdateCollectibleAccessibilityStatus(kindId, collectibleId);

    public bool TryPopulateOptionsFromWallet(string kindId, out List<TOwned> cosmetics)
    {
        cosmetics = ReadFromWallet(kindId, Catalogue.All);
        return cosmetics.Count > 0;
    }

    public IReadOnlyList<Cosmetic> GetComingCosmetics() =>
        [.. Catalogue.All.Where(cosmetic => cosmetic is { DefaultInventory: false, UnlockLevel: > 0 } && FindInWallet(cosmetic) == null)
            .OrderBy(static cosmetic => cosmetic.UnlockLevel)];

    public bool IsNewCosmeticAvailable(int completedLevel) =>
        Catalogue.All.Any(cosmetic => cosmetic.IsNewAt(completedLevel) && FindInWallet(cosmetic) is not { IsViewed: true });

    public string BuildCurrentCosmeticsEventData()
    {
        // This is a number of the whole catalogue, including cosmetics that the player doesn't own.
        var countFromLevels = Catalogue.All.Count(static cosmetic => cosmetic.UnlockType == Cosmetic.ByLevel);
        // Use dictionaries. The serialiser would have to analyse a new type first, which would delay the frame in which a match begins.
        return JsonConvert.SerializeObject(new Dictionary<string, object>
        {
            [nameInOwnedReport] = new Dictionary<string, object>
            {
                ["total_owned"] = OwnCount,
                ["source"] = new Dictionary<string, object> { ["level"] = countFromLevels, ["iap"] = 0, ["gems"] = 0, ["coins"] = 0, ["rv"] = 0 },
            },
        });
    }

    public string DataForEquippedCosmetic()
    {
        var id = Wallet.TryGetEquippedID(ownWalletId);
        return JsonConvert.SerializeObject(new Dictionary<string, object>
        {
            [nameInEquippedReport] = new Dictionary<string, object?>
            {
                ["id"] = id, ["rarity"] = Catalogue.TryGetCosmeticByID(id, out var cosmetic) ? cosmetic.Rarity : "",
            },
        });
    }

    public void MarkAsViewed(TOwned cosmetic) => Wallet.TryUpdateCollectibleViewedStatus(ownWalletId, cosmetic.Id);

    public void EquipCosmetic(TOwned cosmetic)
    {
        if (!Wallet.EquipOnly(ownWalletId, cosmetic.Id)) Log.Warning("[Collectibles] could not equip currently selected collectible");
    }

    protected override Task OnInitialize() => Catalogue.Initialize(force: false);

    /// <summary>Returns the cosmetic from the wallet, or null if the player hasn't seen it yet. Locked cosmetics are in the wallet, too.</summary>
    private ICollectible? FindInWallet(Cosmetic cosmetic) => Wallet.RetrieveCollectibleFromWallet(ownWalletId, cosmetic.Id);

    /// <summary>Unlocks a cosmetic that is in the wallet, and marks it as new. The player may have viewed it before, but only while it was locked.</summary>
    private void Unlock(TCosmetic cosmetic)
    {
        // Some of the oldest wallets have something else under the wallet's ID, so that no cosmetic can be added.
        if (FindInWallet(cosmetic) is not { } owned) return;
        owned.IsViewed = false;
        Wallet.UpdateCollectibleAccessibilityStatus(ownWalletId, cosmetic.Id);
        Tracking.Track(() => new UnlockedCollectibleEvent(new(cosmetic.ItemType, cosmetic.Id)));
    }

    /// <summary>Adds a cosmetic to its part of the wallet, and creates that part for the first one.</summary>
    private void StoreInWallet(string kindId, ICollectible collectible)
    {
        var isFirstOfType = !Wallet.HasWalletItem(kindId);
        if (isFirstOfType) Wallet.TryAddCosmeticWallet(new CosmeticWallet(kindId, amount: 1, WalletItemType.Cosmetic, collectibles: []));
        if (!Wallet.TryAddCollectibleToWalletItem(kindId, collectible)) Log.Warning($"[Collectibles] failed to add collectible to wallet {kindId}");
    }

    /// <summary>Adds the cosmetics that the wallet lacks, and returns all of them. Those that it has keep their state.</summary>
    private List<TOwned> AddMissing(List<TCosmetic> catalogued, bool isUnlocked, bool isViewed)
    {
        foreach (var (index, cosmetic) in catalogued.Index())
        {
            // Equip the first default skin if the player has no skins yet.
            var isEquipped = cosmetic.DefaultInventory && index == 0 && OwnCount == 0;
            // Cosmetics that are already in the wallet keep their state.
            AddCosmeticToWallet(ownWalletId, new CosmeticCollectible(cosmetic.Id, isUnlocked, isEquipped, isViewed));
        }
        return ReadFromWallet(ownWalletId, catalogued);
    }

    /// <summary>Returns those of the cosmetics that are in the wallet, with their state.</summary>
    private List<TOwned> ReadFromWallet(string kindId, IReadOnlyList<TCosmetic> catalogued)
    {
        var cosmetics = new List<TOwned>();
        foreach (var cosmetic in catalogued)
            if (Wallet.RetrieveCollectibleFromWallet(kindId, cosmetic.Id) is { } owned) cosmetics.Add(combine(cosmetic, owned));
        return cosmetics;
    }
}

internal sealed class BoardCosmeticService() : CosmeticsService<BoardCosmetic, IBoardCosmeticsDataProvider, BoardCosmeticCollectible>(
    WalletConst.BoardCosmeticID, nameInOwnedReport: "board", nameInEquippedReport: "board", static (cosmetic, owned) => new(cosmetic, owned));

internal sealed class StoneCosmeticService() : CosmeticsService<StoneCosmetic, IStoneCosmeticsDataProvider, StoneCosmeticCollectible>(
    WalletConst.StoneCosmeticID, nameInOwnedReport: "stone", nameInEquippedReport: "stones", static (cosmetic, owned) => new(cosmetic, owned));
