using Newtonsoft.Json;
using Varnolo.Core.Services;
using Varnolo.Economy.Rewards;
using Varnolo.Players.Wallets;
using Varnolo.Tracking;
using Varnolo.Tracking.Events;

namespace Varnolo.Economy.Cosmetics;

/// <summary>
/// The player's skins of one type. The wallet contains those that the player owns or has seen. It's filled from the catalogue by the methods that ask for the
/// default, visible and unlocked skins.
/// </summary>
public interface ICosmeticsService<T> : IService where T : ICollectible
{
    /// <summary>Raised when there is a cosmetic that the player hasn't viewed.</summary>
    event Action<ICollectible>? OnNewCosmeticAvailable;

    void AddCosmeticToWallet(string walletId, ICollectible collectible);

    /// <summary>
    /// Adds the cosmetics that are unlocked up to this level to the wallet, and returns them. Returns false if there are none. Those that are already in the
    /// wallet stay locked until <see cref="UnlockCosmetics"/> is called.
    /// </summary>
    bool GetAllUnlockedCosmetics(int completedLevel, out List<T> cosmetics);

    /// <summary>
    /// Adds the default cosmetics to the wallet, and returns them. Returns false if there are none. Equips the first one if the player had no cosmetics.
    /// </summary>
    bool GetDefaultCosmetics(out List<T> cosmetics);

    /// <summary>
    /// Adds the cosmetics that are visible but locked after this level to the wallet, and returns them. Returns false if there are none.
    /// </summary>
    bool GetAllVisibleCosmetics(int completedLevel, out List<T> cosmetics);

    /// <summary>Adds the default cosmetics to the wallet, and those that are visible after this level.</summary>
    void AddVisibleCosmeticsToWallet(int completedLevel)
    {
        GetDefaultCosmetics(out _);
        GetAllVisibleCosmetics(completedLevel, out _);
    }

    /// <summary>Unlocks the cosmetics up to this level, and returns the newly unlocked ones.</summary>
    List<T> UnlockCosmetics(int completedLevel);

    /// <summary>Unlocks the cosmetic. Returns false if it isn't in the wallet.</summary>
    bool TryUpdateCollectibleAccessibilityStatus(string walletId, string collectibleId);

    /// <summary>Finds all cosmetics that are in both the wallet and the catalogue. Returns false if there are none.</summary>
    bool TryPopulateOptionsFromWallet(string walletId, out List<T> cosmetics);

    /// <summary>The cosmetics of later levels that the player hasn't seen yet, the next one first.</summary>
    IReadOnlyList<Cosmetic> GetComingCosmetics();

    /// <summary>Whether a cosmetic that the player hasn't viewed appears exactly after this level.</summary>
    bool IsNewCosmeticAvailable(int completedLevel);

    /// <summary>Returns the number of skins that the player owns and where they came from, for reports.</summary>
    string BuildCurrentCosmeticsEventData();

    /// <summary>The equipped skin, for reports.</summary>
    string DataForEquippedCosmetic();

    void MarkAsViewed(T cosmetic);

    /// <summary>Does the same as <see cref="MarkAsViewed"/>.</summary>
    void IsViewed(T cosmetic) => MarkAsViewed(cosmetic);

    /// <summary>Equips the cosmetic in place of the current one. Locked ones can't be equipped.</summary>
    void EquipCosmetic(T cosmetic);
}

/// <inheritdoc cref="ICosmeticsService{T}"/>
/// <param name="ownWalletId">The part of the wallet that contains the cosmetics of this type.</param>
/// <param name="stateName">The type's name in the report of owned cosmetics.</param>
/// <param name="equippedName">The type's name in the report of equipped cosmetics.</param>
/// <param name="combine">Combines a catalogue entry with the player's state.</param>
internal abstract partial class CosmeticsService<TCosmetic, TCatalogue, T>(
        string ownWalletId, string stateName, string equippedName, Func<TCosmetic, ICollectible, T> combine)
    : BaseService(autoInitialize: true), ICosmeticsService<T>
    where TCosmetic : Cosmetic
    where TCatalogue : class, ICosmeticsDataProvider<TCosmetic>
    where T : CataloguedCollectible
{
    [Injected] private partial ICollectiblesService Collectibles { get; }
    [Injected] private partial IWalletDataProvider Wallet { get; }
    [Injected] private partial TCatalogue Catalogue { get; }
    [Injected] private partial VarnoloTrackingServiceManager Tracking { get; }

    public event Action<ICollectible>? OnNewCosmeticAvailable;

    public void AddCosmeticToWallet(string walletId, ICollectible collectible)
    {
        var owned = Collectibles.RetrieveCollectibleFromWallet(walletId, collectible.Id);
        if (owned == null)
        {
            Collectibles.AssignNewCollectible(walletId, collectible);
            owned = collectible;
        }
        if (!owned.IsViewed) OnNewCosmeticAvailable?.Invoke(owned);
    }

    /// <summary>Adds the default cosmetics to the wallet, and returns them.</summary>
    public bool GetDefaultCosmetics(out List<T> cosmetics)
    {
        Catalogue.TryGetDefaultCosmetics(out var defaults);
        return AddToWallet(defaults, isUnlocked: true, isViewed: true, out cosmetics);
    }

    /// <summary>Adds the visible but locked cosmetics to the wallet, and returns them.</summary>
    public bool GetAllVisibleCosmetics(int completedLevel, out List<T> cosmetics)
    {
        Catalogue.TryGetCosmeticsVisibleFromLevel(completedLevel, out var visible);
        return AddToWallet(visible, isUnlocked: false, isViewed: false, out cosmetics);
    }

    /// <summary>Adds the unlocked cosmetics to the wallet, and returns them. Those that it already has can still be locked.</summary>
    public bool GetAllUnlockedCosmetics(int completedLevel, out List<T> cosmetics)
    {
        Catalogue.TryGetCosmeticsUnlockedOnLevel(completedLevel, out var unlocked);
        return AddToWallet(unlocked, isUnlocked: true, isViewed: false, out cosmetics);
    }

    public List<T> UnlockCosmetics(int completedLevel)
    {
        Catalogue.TryGetCosmeticsUnlockedOnLevel(completedLevel, out var toUnlock);
        toUnlock.RemoveAll(cosmetic => FindInWallet(cosmetic) is { IsUnlocked: true });
        // Also unlock cosmetics that have been made available to everyone since the player last saw them.
        toUnlock.AddRange(Catalogue.Catalogue.Where(cosmetic => cosmetic.DefaultInventory && FindInWallet(cosmetic) is { IsUnlocked: false }));
        AddToWallet(toUnlock, isUnlocked: true, isViewed: false, out var unlocked);
        foreach (var cosmetic in unlocked) Unlock(cosmetic);
        return unlocked;
    }

    /// <summary>Unlocks the cosmetic.</summary>
    public bool TryUpdateCollectibleAccessibilityStatus(string walletId, string collectibleId) =>
        Collectibles.TryUpdateCollectibleAccessibilityStatus(walletId, collectibleId);

    public bool TryPopulateOptionsFromWallet(string walletId, out List<T> cosmetics) => ReadFromWallet(walletId, Catalogue.Catalogue, out cosmetics);

    public IReadOnlyList<Cosmetic> GetComingCosmetics() =>
        [.. Catalogue.Catalogue.Where(cosmetic => cosmetic is { DefaultInventory: false, UnlockLevel: > 0 } && FindInWallet(cosmetic) == null)
            .OrderBy(static cosmetic => cosmetic.UnlockLevel)];

    public bool IsNewCosmeticAvailable(int completedLevel)
    {
        Catalogue.IsNewCosmeticVisible(completedLevel, out var cosmetics);
        return cosmetics.Exists(cosmetic => FindInWallet(cosmetic) is not { IsViewed: true });
    }

    public string BuildCurrentCosmeticsEventData()
    {
        // Levels are the only source of these cosmetics so far.
        var countFromLevels = Catalogue.TryGetUnlockedCosmeticsViaLevel();
        // Use dictionaries. The serialiser would have to analyse a new type first, which would delay the frame in which a match begins.
        return JsonConvert.SerializeObject(new Dictionary<string, object>
        {
            [stateName] = new Dictionary<string, object>
            {
                ["total_owned"] = Collectibles.GetCosmeticCount(ownWalletId),
                ["source"] = new Dictionary<string, object> { ["level"] = countFromLevels, ["iap"] = 0, ["gems"] = 0, ["coins"] = 0, ["rv"] = 0 },
            },
        });
    }

    public string DataForEquippedCosmetic()
    {
        var id = Wallet.TryGetEquippedID(ownWalletId);
        return JsonConvert.SerializeObject(new Dictionary<string, object>
        {
            [equippedName] = new Dictionary<string, object?>
            {
                ["id"] = id, ["rarity"] = Catalogue.TryGetCosmeticByID(id, out var cosmetic) ? cosmetic.Rarity : "",
            },
        });
    }

    public void MarkAsViewed(T cosmetic) => Collectibles.TryUpdateCollectibleViewedStatus(ownWalletId, cosmetic.Id);

    public void EquipCosmetic(T cosmetic)
    {
        if (!Wallet.EquipOnly(ownWalletId, cosmetic.Id)) Log.Warning("[Collectibles] could not equip currently selected collectible");
    }

    protected override Task OnInitialize() => Catalogue.Initialize(force: false);

    /// <summary>Returns the cosmetic from the wallet, or null if the player hasn't seen it yet. Locked cosmetics are in the wallet, too.</summary>
    private ICollectible? FindInWallet(Cosmetic cosmetic) => Collectibles.RetrieveCollectibleFromWallet(ownWalletId, cosmetic.Id);

    /// <summary>Unlocks a cosmetic that is in the wallet, and marks it as new. The player may have viewed it before, but only while it was locked.</summary>
    private void Unlock(T cosmetic)
    {
        // The parameter is a copy of the wallet's entry, so update both.
        FindInWallet(cosmetic.Data)!.IsViewed = false;
        cosmetic.IsViewed = false;
        cosmetic.IsUnlocked = TryUpdateCollectibleAccessibilityStatus(ownWalletId, cosmetic.Id);
        Tracking.Track(() => new UnlockedCollectibleEvent(new(cosmetic.Data.ItemType, cosmetic.Id)));
    }

    /// <summary>Adds the cosmetics that the wallet lacks, and then reads all of them from it. Existing ones keep their state.</summary>
    private bool AddToWallet(List<TCosmetic> catalogued, bool isUnlocked, bool isViewed, out List<T> cosmetics)
    {
        foreach (var (index, cosmetic) in catalogued.Index())
        {
            // Equip the first default skin if the player has no skins yet.
            var isEquipped = cosmetic.DefaultInventory && index == 0 && Collectibles.GetCosmeticCount(ownWalletId) == 0;
            AddCosmeticToWallet(ownWalletId, new CosmeticCollectible(cosmetic.Id, isUnlocked, isEquipped, isViewed));
        }
        return ReadFromWallet(ownWalletId, catalogued, out cosmetics);
    }

    /// <summary>Lists the player's cosmetics in the order of the catalogue.</summary>
    private bool ReadFromWallet(string walletId, IReadOnlyList<TCosmetic> catalogued, out List<T> cosmetics)
    {
        cosmetics = [];
        foreach (var cosmetic in catalogued)
            if (Collectibles.RetrieveCollectibleFromWallet(walletId, cosmetic.Id) is { } owned) cosmetics.Add(combine(cosmetic, owned));
        return cosmetics.Count > 0;
    }
}

internal sealed class BoardCosmeticService() : CosmeticsService<BoardCosmetic, IBoardCosmeticsDataProvider, BoardCosmeticCollectible>(
    WalletConst.BoardCosmeticID, "board", "board", static (cosmetic, owned) => new(cosmetic, owned));

internal sealed class StoneCosmeticService() : CosmeticsService<StoneCosmetic, IStoneCosmeticsDataProvider, StoneCosmeticCollectible>(
    WalletConst.StoneCosmeticID, "stone", "stones", static (cosmetic, owned) => new(cosmetic, owned));
