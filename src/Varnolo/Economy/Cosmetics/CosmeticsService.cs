using Newtonsoft.Json;
using Varnolo.Core.Services;
using Varnolo.Players.Wallets;
using Varnolo.Tracking;
using Varnolo.Tracking.Events;

namespace Varnolo.Economy.Cosmetics;

/// <summary>
/// The player's cosmetics of one kind: boards or sets of stones. The catalogue has all of them, and the wallet has a collectible for each that the player has
/// seen, locked or unlocked.
/// </summary>
public interface ICosmeticsService<TCollectible> : IService where TCollectible : ICollectible
{
    /// <summary>Raised when there is a cosmetic that the player hasn't viewed.</summary>
    event Action<ICollectible>? OnNewCosmeticAvailable;

    /// <summary>The ID of this kind in the wallet, for example <see cref="WalletConst.StoneCosmeticID"/>.</summary>
    string KindId { get; }

    internal IWalletDataProvider Wallet { get; }

    /// <summary>Returns all cosmetics that are in both the wallet and the catalogue.</summary>
    List<TCollectible> GetCosmetics();

    /// <summary>The cosmetics of later levels that the player hasn't seen yet, the next one first.</summary>
    IReadOnlyList<Cosmetic> GetComingCosmetics();

    /// <summary>Whether a cosmetic that the player hasn't viewed appears exactly after this level.</summary>
    bool IsNewCosmeticAvailable(int completedLevel);

    /// <summary>Unlocks all cosmetics up to this level, whether or not the wallet has them already. Returns the newly unlocked ones.</summary>
    List<TCollectible> UnlockCosmetics(int completedLevel);

    /// <summary>Adds the cosmetics that every player has to the wallet, and those that are shown after this level, but still locked.</summary>
    void AddVisibleCosmeticsToWallet(int completedLevel);

    /// <summary>
    /// Adds the cosmetics that meet the condition to the wallet. Those that it already has don't change. Returns all of them, with their state in the wallet.
    /// </summary>
    List<TCollectible> EnsureInWallet(Func<Cosmetic, bool> condition, bool isUnlocked, bool isViewed);

    /// <summary>Adds the cosmetic to the wallet, unless it's already there.</summary>
    void Add(ICollectible cosmetic);

    void MarkAsViewed(TCollectible cosmetic);

    /// <summary>Equips the cosmetic in place of the current one. Locked ones can't be equipped.</summary>
    void EquipCosmetic(TCollectible cosmetic);

    /// <summary>Returns how many cosmetics are in the wallet, and how many there are from each source, for reports.</summary>
    string BuildCurrentCosmeticsEventData();

    /// <summary>Returns the equipped cosmetic, for reports.</summary>
    string DataForEquippedCosmetic();
}

/// <inheritdoc cref="ICosmeticsService{TCollectible}"/>
/// <typeparam name="TCosmetic">A cosmetic in the catalogue.</typeparam>
/// <typeparam name="TCollectible">A cosmetic in the player's wallet, with its state: locked or not, viewed or not.</typeparam>
/// <param name="nameInOwnedReport">The kind's name in the report of the cosmetics that the player owns.</param>
/// <param name="nameInEquippedReport">The kind's name in the report of the equipped cosmetic.</param>
internal abstract partial class CosmeticsService<TCosmetic, TCatalogue, TCollectible>(string kindId, string nameInOwnedReport, string nameInEquippedReport)
    : BaseService(autoInitialize: true), ICosmeticsService<TCollectible>
    where TCosmetic : Cosmetic
    where TCatalogue : class, ICosmeticsDataProvider<TCosmetic>
    where TCollectible : CataloguedCollectible
{
    [Injected] private partial IWalletDataProvider Wallet { get; }
    [Injected] private partial TCatalogue Catalogue { get; }
    [Injected] private partial VarnoloTrackingServiceManager Tracking { get; }

    public event Action<ICollectible>? OnNewCosmeticAvailable;

    public string KindId => kindId;

    IWalletDataProvider ICosmeticsService<TCollectible>.Wallet => Wallet;

    /// <summary>The number of cosmetics in the wallet, including locked ones.</summary>
    private int CountInWallet => Wallet.GetCosmetics(kindId).Count;

    public List<TCollectible> GetCosmetics() => ReadFromWallet(Catalogue.All);

    public IReadOnlyList<Cosmetic> GetComingCosmetics() =>
        [.. Catalogue.All.Where(cosmetic => cosmetic is { DefaultInventory: false, UnlockLevel: > 0 } && FindInWallet(cosmetic) == null)
            .OrderBy(static cosmetic => cosmetic.UnlockLevel)];

    public bool IsNewCosmeticAvailable(int completedLevel) =>
        Catalogue.All.Any(cosmetic => cosmetic.IsNewAt(completedLevel) && FindInWallet(cosmetic) is not { IsViewed: true });

    public List<TCollectible> UnlockCosmetics(int completedLevel)
    {
        var toUnlock = Catalogue.All.Where(cosmetic => cosmetic.IsUnlockedAt(completedLevel) && FindInWallet(cosmetic) is not { IsUnlocked: true }).ToList();
        // Also unlock cosmetics that have been made available to everyone since the player last saw them.
        toUnlock.AddRange(Catalogue.All.Where(cosmetic => cosmetic.DefaultInventory && FindInWallet(cosmetic) is { IsUnlocked: false }));
        AddMissingToWallet(toUnlock, isUnlocked: true, isViewed: false);
        foreach (var cosmetic in toUnlock) Unlock(cosmetic);
        return ReadFromWallet(toUnlock);
    }

    public void AddVisibleCosmeticsToWallet(int completedLevel)
    {
        EnsureInWallet(static cosmetic => cosmetic.DefaultInventory, isUnlocked: true, isViewed: true);
        EnsureInWallet(cosmetic => cosmetic.IsVisibleAt(completedLevel), isUnlocked: false, isViewed: false);
    }

    public List<TCollectible> EnsureInWallet(Func<Cosmetic, bool> condition, bool isUnlocked, bool isViewed)
    {
        var cosmetics = Catalogue.All.Where(cosmetic => condition(cosmetic)).ToList();
        AddMissingToWallet(cosmetics, isUnlocked, isViewed);
        return ReadFromWallet(cosmetics);
    }

    public void Add(ICollectible cosmetic)
    {
        var collectible = Wallet.FindCosmetic(kindId, cosmetic.Id);
        if (collectible == null)
        {
            Wallet.AddCosmetic(kindId, cosmetic);
            collectible = cosmetic;
        }
        if (!collectible.IsViewed) OnNewCosmeticAvailable?.Invoke(collectible);
    }

    public void MarkAsViewed(TCollectible cosmetic)
    {
        if (FindInWallet(cosmetic.Data) is not { IsViewed: false } collectible) return;
        collectible.IsViewed = true;
        Wallet.SaveCosmetics();
    }

    public void EquipCosmetic(TCollectible cosmetic)
    {
        if (!Wallet.EquipOnly(kindId, cosmetic.Id)) Log.Warning("[Collectibles] could not equip currently selected collectible");
    }

    public string BuildCurrentCosmeticsEventData()
    {
        // This is a number of the whole catalogue, including cosmetics that the player doesn't own.
        var countFromLevels = Catalogue.All.Count(static cosmetic => cosmetic.UnlockType == Cosmetic.ByLevel);
        // Use dictionaries. The serialiser would have to analyse a new type first, which would delay the frame in which a match begins.
        var countsBySource = new Dictionary<string, object> { ["level"] = countFromLevels, ["iap"] = 0, ["gems"] = 0, ["coins"] = 0, ["rv"] = 0 };
        var report = new Dictionary<string, object> { ["total_owned"] = CountInWallet, ["source"] = countsBySource };
        return JsonConvert.SerializeObject(new Dictionary<string, object> { [nameInOwnedReport] = report });
    }

    public string DataForEquippedCosmetic()
    {
        var id = Wallet.GetEquippedId(kindId);
        return JsonConvert.SerializeObject(new Dictionary<string, object>
        {
            [nameInEquippedReport] = new Dictionary<string, object?>
            {
                ["id"] = id, ["rarity"] = Catalogue.TryGetCosmeticByID(id, out var cosmetic) ? cosmetic.Rarity : "",
            },
        });
    }

    /// <summary>Combines a catalogue entry with the player's state.</summary>
    protected abstract TCollectible Combine(TCosmetic cosmetic, ICollectible collectible);

    protected override Task OnInitialize() => Catalogue.Initialize(force: false);

    /// <summary>Returns the cosmetic from the wallet, or null if the player hasn't seen it yet. Locked cosmetics are in the wallet, too.</summary>
    private ICollectible? FindInWallet(Cosmetic cosmetic) => Wallet.FindCosmetic(kindId, cosmetic.Id);

    /// <summary>Returns those of the cosmetics that are in the wallet, with their state.</summary>
    private List<TCollectible> ReadFromWallet(IReadOnlyList<TCosmetic> catalogued)
    {
        var cosmetics = new List<TCollectible>();
        foreach (var cosmetic in catalogued)
            if (FindInWallet(cosmetic) is { } collectible) cosmetics.Add(Combine(cosmetic, collectible));
        return cosmetics;
    }

    /// <summary>Adds the cosmetics to the wallet. Those that it already has keep their state.</summary>
    private void AddMissingToWallet(List<TCosmetic> cosmetics, bool isUnlocked, bool isViewed)
    {
        foreach (var (index, cosmetic) in cosmetics.Index())
        {
            // Equip the first default cosmetic if the player has none yet.
            var isEquipped = cosmetic.DefaultInventory && index == 0 && CountInWallet == 0;
            Add(new CosmeticCollectible(cosmetic.Id, isUnlocked, isEquipped, isViewed));
        }
    }

    /// <summary>Unlocks a cosmetic that is in the wallet, and marks it as new. The player may have viewed it already, but only while it was locked.</summary>
    private void Unlock(TCosmetic cosmetic)
    {
        // In some of the oldest wallets, no cosmetic can be added.
        if (FindInWallet(cosmetic) is not { } collectible) return;
        collectible.IsUnlocked = true;
        collectible.IsViewed = false;
        Wallet.SaveCosmetics();
        Tracking.Track(() => new UnlockedCollectibleEvent(new(cosmetic.ItemType, cosmetic.Id)));
    }
}

internal sealed class BoardCosmeticService() : CosmeticsService<BoardCosmetic, IBoardCosmeticsDataProvider, BoardCosmeticCollectible>(
    WalletConst.BoardCosmeticID, nameInOwnedReport: "board", nameInEquippedReport: "board")
{
    protected override BoardCosmeticCollectible Combine(BoardCosmetic cosmetic, ICollectible collectible) => new(cosmetic, collectible);
}

internal sealed class StoneCosmeticService() : CosmeticsService<StoneCosmetic, IStoneCosmeticsDataProvider, StoneCosmeticCollectible>(
    WalletConst.StoneCosmeticID, nameInOwnedReport: "stone", nameInEquippedReport: "stones")
{
    protected override StoneCosmeticCollectible Combine(StoneCosmetic cosmetic, ICollectible collectible) => new(cosmetic, collectible);
}
