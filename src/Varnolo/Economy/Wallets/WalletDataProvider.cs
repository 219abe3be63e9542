using System.Diagnostics.CodeAnalysis;
using Stagix;
using Varnolo.Config;
using Varnolo.Core.Services;
using Varnolo.Core.Timing;
using Varnolo.Core.Utilities;
using Varnolo.Players.Powerups;
using Varnolo.Players.Wallets;
using Varnolo.Save;
using Varnolo.Save.Data;

namespace Varnolo.Economy.Wallets;

/// <summary>
/// Owns the player's wallet. With "walletSaveRework" off, amounts are kept in the older saved game's list instead of the
/// wallet's own record. Both hold the same amounts, so nothing is lost when the feature is switched. Cosmetics are always
/// in the record, because the list can't hold them.
/// </summary>
internal sealed partial class WalletDataProvider() : BaseCloudSaveDataProvider<WalletData>(autoInitialize: true), IWalletDataProvider, ISaveConverter, IPossessions
{
    private readonly Dictionary<string, Action<int>> _onItemAmountChanged = [];

    [Injected] private partial IFeaturesConfigProvider Features { get; }

    private Players.Wallets.Data.Wallet _legacyWallet = new();

    public override string DataFieldName => Constants.WalletData;

    public IEnumerable<Possession> Possessions =>
    [
        .. from item in Record.CurrencyItems
           let kind = item.Id switch
           {
               WalletConst.GemID => PossessionKind.Gems,
               WalletConst.CoinID => PossessionKind.Coins,
               _ => BoostKind.Find(item.Id) == null ? (PossessionKind?)null : PossessionKind.Boost,
           }
           where kind != null
           select new Possession(kind.Value, item.Id, item.Amount),
        .. from wallet in Record.CosmeticItems
           from cosmetic in wallet.CollectiblesInWallet
           where cosmetic.IsUnlocked
           select new Possession(PossessionKind.Look, $"{wallet.Id}/{cosmetic.Id}", 1),
    ];

    private bool IsReworked => Features.GetFeatureState("walletSaveRework");

    private WalletData Record => _data ??= CreateEmptyData();

    private IEnumerable<WalletItem> Items => IsReworked ? Record.GetAllWalletItems() : [.. Record.CosmeticItems, .. _legacyWallet.Items];

    public void Reset()
    {
        _data = CreateEmptyData();
        _legacyWallet = new();
    }

    public IWalletData GetWallet() => IsReworked ? Record : _legacyWallet;

    public int GetAmount(string id) => TryGetWalletItem(id, out var item) ? item.Amount : 0;

    public bool HasWalletItem(string id) => TryGetWalletItem(id, out _);

    public bool TryGetWalletItem(string id, [NotNullWhen(true)] out WalletItem? item) =>
        (item = Items.FirstOrDefault(item => item.Id == id) ?? CopyFromRecord(id)) != null;

    public void AddAmount(string id, int amount)
    {
        Add(new CurrencyWallet(id, amount));
        Log.Info($"[WalletDataProvider] Currency change: {id} +{amount}, saving immediately");
        Saves.SaveImmediate().LogFailure("[WalletDataProvider] Could not save the wallet");
    }

    public async Task<bool> TryAddCurrencyWallet(CurrencyWallet item)
    {
        Add(item);
        Log.Info($"[WalletDataProvider] Currency wallet add: {item.Id} +{item.Amount}, saving immediately");
        await Saves.SaveImmediate();
        return true;
    }

    public bool AddCurrencyWalletDeferred(CurrencyWallet item)
    {
        Add(item);
        Log.Info($"[WalletDataProvider] Currency wallet add (deferred): {item.Id} +{item.Amount}");
        Saves.ScheduleSave();
        return true;
    }

    public void SetAmount(string id, int amount)
    {
        if (GetAmount(id) == amount) return;
        Add(new CurrencyWallet(id, amount - GetAmount(id)));
        Saves.ScheduleSave();
    }

    public async Task<bool> TrySubtractAmount(string id, int amount)
    {
        if (!TrySubtract(id, amount)) return false;
        Log.Info($"[WalletDataProvider] Currency change: {id} -{amount}, saving immediately");
        await Saves.SaveImmediate();
        NotifyChanged(id);
        return true;
    }

    public bool TrySubtractDeferred(string id, int amount)
    {
        if (!TrySubtract(id, amount)) return false;
        Saves.ScheduleSave();
        NotifyChanged(id);
        return true;
    }

    public bool TryAddCosmeticWallet(CosmeticWallet item)
    {
        if (HasWalletItem(item.Id))
        {
            Log.Info("[Collectibles] Collectible Wallet already exists");
            return false;
        }
        AddItem(item);
        NotifyChanged(item.Id);
        return ScheduleSave();
    }

    public ICollectible? RetrieveCollectibleFromWallet(string walletId, string collectibleId)
    {
        if (!TryGetWalletItem(walletId, out var item)) Log.Info($"[Collectibles] no wallet with ID {walletId} found");
        return (item as CosmeticWallet)?.CollectiblesInWallet.Find(collectible => collectible.Id == collectibleId);
    }

    public string TryGetEquippedID(string walletId) => Find(walletId)?.CollectiblesInWallet.Find(static collectible => collectible.IsEquipped)?.Id ?? "default";

    public bool UpdateCollectibleEquippedStatus(string walletId, string collectibleId)
    {
        if (RetrieveCollectibleFromWallet(walletId, collectibleId) is not { } collectible) return false;
        if (collectible.IsEquipped) collectible.TryUnequip();
        else collectible.TryEquip();
        return ScheduleSave();
    }

    public bool EquipOnly(string walletId, string collectibleId)
    {
        if (Find(walletId)?.CollectiblesInWallet is not { } owned || !owned.Exists(collectible => collectible.Id == collectibleId && collectible.IsUnlocked))
            return false;
        foreach (var collectible in owned)
            if (collectible.Id == collectibleId) collectible.TryEquip();
            else collectible.TryUnequip();
        return ScheduleSave();
    }

    public bool UpdateCollectibleAccessibilityStatus(string walletId, string collectibleId)
    {
        if (RetrieveCollectibleFromWallet(walletId, collectibleId) is not { } collectible) return false;
        collectible.IsUnlocked = true;
        return ScheduleSave();
    }

    public bool TryUpdateCollectibleViewedStatus(string walletId, string collectibleId)
    {
        if (RetrieveCollectibleFromWallet(walletId, collectibleId) is not CosmeticCollectible { IsViewed: false } collectible) return false;
        collectible.IsViewed = true;
        return ScheduleSave();
    }

    public bool TryAddCollectibleToWalletItem(string walletId, ICollectible collectible) =>
        Find(walletId) is { } wallet && wallet.CollectiblesInWallet.AddUnique(collectible, static item => item.Id) && ScheduleSave();

    public bool TryRemoveCollectibleFromWalletItem(string walletId, string collectibleId) =>
        Find(walletId) is { CollectiblesInWallet: var owned }
        && owned.Find(item => item.Id == collectibleId) is { } collectible
        && owned.Remove(collectible)
        && ScheduleSave();

    public void SubscribeOnItemAmountChanged(string id, Action<int> callback) =>
        _onItemAmountChanged[id] = _onItemAmountChanged.GetValueOrDefault(id) + callback;

    public void UnsubscribeOnItemAmountChanged(string id, Action<int> callback)
    {
        if (_onItemAmountChanged.GetValueOrDefault(id) - callback is { } remaining) _onItemAmountChanged[id] = remaining;
        else _onItemAmountChanged.Remove(id);
    }

    public override string SerializeToString() => WalletForms.ToText(GetUpdatedRecord());

    public override void DeserializeFromString(string serializedData) => SetWallet(WalletForms.FromText(serializedData));

    public override object ConvertToCloudFirestore() => WalletForms.ToRecord(GetUpdatedRecord());

    /// <summary>Loads the wallet from an older saved game. If the text is invalid, throws and keeps the current wallet.</summary>
    public void ConvertFromSaveGameGameState(string oldSerializedGamesState)
    {
        if (string.IsNullOrEmpty(oldSerializedGamesState)) Log.Warning("[WalletDataProvider] Empty save game state");
        else SetWallet(WalletForms.FromOlderSave(oldSerializedGamesState));
    }

    protected override async Task OnInitializeInternal()
    {
        await Features.Initialize();
        Reset();
    }

    protected override object? ExtractFieldData(GameState gameState) => gameState.WalletData;

    protected override ConversionResult ConvertDataInternal(object fieldData)
    {
        if (fieldData is not FirestoreWalletData record)
        {
            const string Reason = "[WalletDataProvider] CRITICAL: Firestore wallet data is not of expected type";
            Log.Error(Reason);
            return ConversionResult.InvalidData(Reason);
        }
        if (!WalletForms.TryReadRecord(record, out var wallet, out var reason)) return ConversionResult.InvalidData(reason);
        SetWallet(wallet);
        return ConversionResult.Success();
    }

    protected override WalletData CreateEmptyData() => new();

    /// <summary>Replaces the wallet, and notifies the listeners of all its items.</summary>
    private void SetWallet(WalletData wallet)
    {
        _data = wallet;
        _legacyWallet = new();
        foreach (var item in wallet.GetAllWalletItems()) NotifyChanged(item.Id);
    }

    private void Add(CurrencyWallet item)
    {
        if (TryGetWalletItem(item.Id, out var owned)) owned.Amount = owned.Amount.Plus(item.Amount);
        else AddItem(item);
        UpdateRecord(item.Id);
        MarkAsDirty();
        NotifyChanged(item.Id);
    }

    /// <summary>Copies an item from the record if the older list doesn't have it yet.</summary>
    private WalletItem? CopyFromRecord(string id)
    {
        if (IsReworked || Record.CurrencyItems.Find(item => item.Id == id) is not { } recorded) return null;
        var item = new CurrencyWallet(id, recorded.Amount);
        _legacyWallet.Items.Add(item);
        return item;
    }

    /// <summary>Copies an item's amount from the older list to the record.</summary>
    private void UpdateRecord(string id)
    {
        if (IsReworked) return;
        if (Record.GetAllWalletItems().FirstOrDefault(item => item.Id == id) is { } recorded) recorded.Amount = GetAmount(id);
        else Record.AddWalletItem(new CurrencyWallet(id, GetAmount(id)));
    }

    /// <summary>Returns the record with the amounts from the older list, because earlier versions of the game only saved changes there.</summary>
    private WalletData GetUpdatedRecord()
    {
        foreach (var item in _legacyWallet.Items)
            if (item is { Id.Length: > 0, Amount: >= 0 }) UpdateRecord(item.Id);
        return Record;
    }

    private bool TrySubtract(string id, int amount)
    {
        if (amount < 0 || !TryGetWalletItem(id, out var item) || item.Amount < amount) return false;
        item.Amount -= amount;
        UpdateRecord(id);
        MarkAsDirty();
        return true;
    }

    private void AddItem(WalletItem item)
    {
        if (IsReworked || item is CosmeticWallet) Record.AddWalletItem(item);
        else _legacyWallet.Items.Add(item);
    }

    private CosmeticWallet? Find(string walletId) => Items.FirstOrDefault(item => item.Id == walletId) as CosmeticWallet;

    /// <summary>Schedules a save and returns true, because callers return whether they changed the wallet.</summary>
    private bool ScheduleSave()
    {
        MarkAsDirty();
        Saves.ScheduleSave();
        return true;
    }

    private void NotifyChanged(string id) => _onItemAmountChanged.GetValueOrDefault(id).Raise(GetAmount(id), nameof(WalletDataProvider));
}
