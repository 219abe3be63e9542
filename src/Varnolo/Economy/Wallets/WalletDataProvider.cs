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
/// Owns the player's wallet. With "walletSaveRework" off, the older saved game contains a copy of the amounts, because earlier versions of the game only read
/// and write that copy.
/// </summary>
internal sealed partial class WalletDataProvider()
    : BaseCloudSaveDataProvider<WalletData>(autoInitialize: true), IWalletDataProvider, ISaveConverter, IPossessions
{
    private readonly Dictionary<string, Action<int>> _onItemAmountChanged = [];

    [Injected] private partial IFeaturesConfigProvider Features { get; }

    public override string DataFieldName => Constants.WalletData;

    public IEnumerable<Possession> Possessions =>
    [
        .. from item in Record.CurrencyItems
           let kind = FindKind(item.Id)
           where kind != null
           select new Possession(kind.Value, item.Id, item.Amount),
        .. from wallet in Record.CosmeticItems
           from cosmetic in wallet.CollectiblesInWallet
           where cosmetic.IsUnlocked
           select new Possession(PossessionKind.Look, $"{wallet.Id}/{cosmetic.Id}", 1),
    ];

    private WalletData Record => _data ??= CreateEmptyData();

    public void Reset() => _data = CreateEmptyData();

    /// <summary>Returns the wallet to save, which callers must not change. Use this provider's other methods for that.</summary>
    public IWalletData GetWallet() => Features.GetFeatureState("walletSaveRework") ? Record : CopyForEarlierVersions();

    /// <summary>Returns a copy in the format of earlier versions of the game, which has no cosmetics.</summary>
    private Players.Wallets.Data.Wallet CopyForEarlierVersions()
    {
        var olderWallet = new Players.Wallets.Data.Wallet();
        olderWallet.Items.AddRange([.. Record.CurrencyItems, .. Record.GenericItems]);
        return olderWallet;
    }

    public void LoadOlderWallet(string text)
    {
        var olderWallet = new Players.Wallets.Data.Wallet();
        olderWallet.Deserialize(text);
        foreach (var item in olderWallet.Items)
        {
            if (item is not { Id.Length: > 0, Amount: >= 0 }) continue;
            // Also add items with an amount of 0, because the profile's older amount is used for missing ones.
            if (HasWalletItem(item.Id)) SetAmount(item.Id, item.Amount);
            else AddCurrencyWalletDeferred(new(item.Id, item.Amount));
        }
    }

    public int GetAmount(string id) => TryGetWalletItem(id, out var item) ? item.Amount : 0;

    public bool HasWalletItem(string id) => TryGetWalletItem(id, out _);

    public bool TryGetWalletItem(string id, [NotNullWhen(true)] out WalletItem? item)
    {
        item = Record.GetAllWalletItems().Find(owned => owned.Id == id);
        return item != null;
    }

    // The following three methods add to the amount of an item that the player owns. They only differ in when this is saved.

    /// <summary>Starts saving immediately.</summary>
    public void AddAmount(string id, int amount)
    {
        AddAndNotify(new CurrencyWallet(id, amount));
        Log.Info($"[WalletDataProvider] Currency change: {id} +{amount}, saving immediately");
        Saves.SaveImmediate().LogFailure("[WalletDataProvider] Could not save the wallet");
    }

    /// <summary>Adds the amount, saves immediately, and completes after that. Always returns true, because this can't fail.</summary>
    public async Task<bool> TryAddCurrencyWallet(CurrencyWallet added)
    {
        AddAndNotify(added);
        Log.Info($"[WalletDataProvider] Currency wallet add: {added.Id} +{added.Amount}, saving immediately");
        await Saves.SaveImmediate();
        return true;
    }

    /// <summary>Adds the amount, and saves later, together with other changes. Always returns true, because this can't fail.</summary>
    public bool AddCurrencyWalletDeferred(CurrencyWallet added)
    {
        AddAndNotify(added);
        Log.Info($"[WalletDataProvider] Currency wallet add (deferred): {added.Id} +{added.Amount}");
        Saves.ScheduleSave();
        return true;
    }

    public void SetAmount(string id, int amount)
    {
        if (amount == GetAmount(id)) return;
        if (TryGetWalletItem(id, out var item)) item.Amount = amount;
        else Record.AddWalletItem(new CurrencyWallet(id, amount));
        MarkAsDirty();
        NotifyChanged(id);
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
        Record.AddWalletItem(item);
        NotifyChanged(item.Id);
        ScheduleSave();
        return true;
    }

    public ICollectible? RetrieveCollectibleFromWallet(string kindId, string collectibleId)
    {
        if (!HasWalletItem(kindId)) Log.Info($"[Collectibles] no wallet with ID {kindId} found");
        return GetCollectibles(kindId).Find(collectible => collectible.Id == collectibleId);
    }

    /// <summary>Returns the ID of the equipped collectible, or "default" if none is equipped.</summary>
    public string TryGetEquippedID(string kindId) => GetCollectibles(kindId).Find(static collectible => collectible.IsEquipped)?.Id ?? "default";

    /// <summary>Equips the collectible, or unequips it if it is already equipped.</summary>
    public bool UpdateCollectibleEquippedStatus(string kindId, string collectibleId)
    {
        if (RetrieveCollectibleFromWallet(kindId, collectibleId) is not { } collectible) return false;
        if (collectible.IsEquipped) collectible.TryUnequip();
        else collectible.TryEquip();
        ScheduleSave();
        return true;
    }

    public bool EquipOnly(string kindId, string collectibleId)
    {
        var collectibles = GetCollectibles(kindId);
        if (!collectibles.Exists(collectible => collectible.Id == collectibleId && collectible.IsUnlocked)) return false;
        foreach (var collectible in collectibles)
            if (collectible.Id == collectibleId) collectible.TryEquip();
            else collectible.TryUnequip();
        ScheduleSave();
        return true;
    }

    /// <summary>Unlocks the collectible.</summary>
    public bool UpdateCollectibleAccessibilityStatus(string kindId, string collectibleId)
    {
        if (RetrieveCollectibleFromWallet(kindId, collectibleId) is not { } collectible) return false;
        collectible.IsUnlocked = true;
        ScheduleSave();
        return true;
    }

    public bool TryUpdateCollectibleViewedStatus(string kindId, string collectibleId)
    {
        if (RetrieveCollectibleFromWallet(kindId, collectibleId) is not CosmeticCollectible { IsViewed: false } collectible) return false;
        collectible.IsViewed = true;
        ScheduleSave();
        return true;
    }

    public bool TryAddCollectibleToWalletItem(string kindId, ICollectible collectible)
    {
        if (!TryGetWalletItem(kindId, out var item) || item is not CosmeticWallet wallet) return false;
        var isAdded = wallet.CollectiblesInWallet.AddUnique(collectible, static other => other.Id);
        if (isAdded) ScheduleSave();
        return isAdded;
    }

    public bool TryRemoveCollectibleFromWalletItem(string kindId, string collectibleId)
    {
        var owned = GetCollectibles(kindId);
        if (owned.Find(item => item.Id == collectibleId) is not { } collectible) return false;
        owned.Remove(collectible);
        ScheduleSave();
        return true;
    }

    public void SubscribeOnItemAmountChanged(string id, Action<int> callback) =>
        _onItemAmountChanged[id] = _onItemAmountChanged.GetValueOrDefault(id) + callback;

    public void UnsubscribeOnItemAmountChanged(string id, Action<int> callback)
    {
        var remaining = _onItemAmountChanged.GetValueOrDefault(id) - callback;
        if (remaining == null) _onItemAmountChanged.Remove(id);
        else _onItemAmountChanged[id] = remaining;
    }

    public override string SerializeToString() => WalletForms.ToText(Record);

    public override void DeserializeFromString(string serializedData) => SetWallet(WalletForms.FromText(serializedData));

    public override object ConvertToCloudFirestore() => WalletForms.ToRecord(Record);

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

    private static PossessionKind? FindKind(string currencyId) => currencyId switch
    {
        WalletConst.GemID => PossessionKind.Gems,
        WalletConst.CoinID => PossessionKind.Coins,
        _ when BoostKind.Find(currencyId) != null => PossessionKind.Boost,
        _ => null,
    };

    /// <summary>Replaces the wallet, and notifies the listeners of all its items.</summary>
    private void SetWallet(WalletData wallet)
    {
        _data = wallet;
        foreach (var item in wallet.GetAllWalletItems()) NotifyChanged(item.Id);
    }

    private void AddAndNotify(CurrencyWallet added)
    {
        if (TryGetWalletItem(added.Id, out var owned)) owned.Amount = owned.Amount.Plus(added.Amount);
        else Record.AddWalletItem(added);
        MarkAsDirty();
        NotifyChanged(added.Id);
    }

    /// <summary>Subtracts the amount if the wallet has that much. The callers save this, and then notify the listeners.</summary>
    private bool TrySubtract(string id, int amount)
    {
        if (amount < 0 || !TryGetWalletItem(id, out var item) || item.Amount < amount) return false;
        item.Amount -= amount;
        MarkAsDirty();
        return true;
    }

    /// <summary>Returns the collectibles of one kind. This is the wallet's own list, or an empty one if the wallet has none of this kind.</summary>
    private List<ICollectible> GetCollectibles(string kindId) =>
        TryGetWalletItem(kindId, out var item) && item is CosmeticWallet wallet ? wallet.CollectiblesInWallet : [];

    private void ScheduleSave()
    {
        MarkAsDirty();
        Saves.ScheduleSave();
    }

    private void NotifyChanged(string id) => _onItemAmountChanged.GetValueOrDefault(id).Raise(GetAmount(id), nameof(WalletDataProvider));
}
