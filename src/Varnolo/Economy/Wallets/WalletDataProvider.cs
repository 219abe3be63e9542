/*
 * Holds the amounts of the wallet's items and tells subscribers, by item ID, when one changes.
 * Each change updates Record and marks it dirty before it is saved, either immediately or by a
 * scheduled save. Additions notify before they request the save, subtractions afterwards.
 */
using System.Diagnostics.CodeAnalysis;
using Stagix;
using Varnolo.Core.Timing;
using Varnolo.Core.Utilities;
using Varnolo.Players.Wallets;
using Varnolo.Save;

namespace Varnolo.Economy.Wallets;

/// <inheritdoc cref="IWalletDataProvider"/>
internal sealed partial class WalletDataProvider() : BaseCloudSaveDataProvider<WalletData>(autoInitialize: true), IWalletDataProvider
{
    private readonly Dictionary<string, Action<int>> _onItemAmountChanged = [];

    private WalletData Record => _data ??= CreateEmptyData();

    public int GetAmount(string id) => TryGetWalletItem(id, out var item) ? item.Amount : 0;

    /// <summary>
    /// Returns without waiting for the save, whose failure is only logged.
    /// </summary>
    public void AddAmount(string id, int amount)
    {
        AddAndNotify(new CurrencyWallet(id, amount));
        Log.Info($"[WalletDataProvider] Currency change: {id} +{amount}, saving immediately");
        Saves.SaveImmediate().LogFailure("[WalletDataProvider] Could not save the wallet");
    }

    public void AddAmountDeferred(string id, int amount)
    {
        AddAndNotify(new CurrencyWallet(id, amount));
        Log.Info($"[WalletDataProvider] Currency wallet add (deferred): {id} +{amount}");
        Saves.ScheduleSave();
    }

    public void SetAmount(string id, int amount)
    {
        // A missing item counts as 0, so setting 0 doesn't add one. Stopping here also ends the
        // recursion when a subscriber sets the amount again.
        if (amount == GetAmount(id)) return;
        if (TryGetWalletItem(id, out var item)) item.Amount = amount;
        else Record.AddWalletItem(new CurrencyWallet(id, amount));
        MarkAsDirty();
        NotifyChanged(id);
        Saves.ScheduleSave();
    }

    /// <summary>
    /// The amount is reduced before the wait, so it can't be spent twice meanwhile: of two calls
    /// for 60 with 100 owned, the second finds 40 and returns false.
    /// </summary>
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

    public void SubscribeOnItemAmountChanged(string id, Action<int> callback) =>
        _onItemAmountChanged[id] = _onItemAmountChanged.GetValueOrDefault(id) + callback;

    public void UnsubscribeOnItemAmountChanged(string id, Action<int> callback)
    {
        // Removing the last callback gives null, and the ID is then dropped. Callers must pass a
        // delegate equal to the subscribed one, with the same target and method.
        var remaining = _onItemAmountChanged.GetValueOrDefault(id) - callback;
        if (remaining == null) _onItemAmountChanged.Remove(id);
        else _onItemAmountChanged[id] = remaining;
    }

    public bool HasWalletItem(string id) => TryGetWalletItem(id, out _);

    public bool TryGetWalletItem(string id, [NotNullWhen(true)] out WalletItem? item)
    {
        item = Record.GetAllWalletItems().Find(owned => owned.Id == id);
        return item != null;
    }

    public async Task<bool> TryAddCurrencyWallet(CurrencyWallet added)
    {
        AddAndNotify(added);
        Log.Info($"[WalletDataProvider] Currency wallet add: {added.Id} +{added.Amount}, saving immediately");
        await Saves.SaveImmediate();
        return true;
    }

    /// <summary>Adds to the amount of an item. The callers save this.</summary>
    private void AddAndNotify(CurrencyWallet added)
    {
        // An owned item keeps its type, and only its amount changes. The type of the added one
        // counts only if the ID is new.
        if (TryGetWalletItem(added.Id, out var owned)) owned.Amount = owned.Amount.Plus(added.Amount);
        else Record.AddWalletItem(added);
        MarkAsDirty();
        NotifyChanged(added.Id);
    }

    /// <summary>Subtracts the amount if the wallet has that much. The callers save this, and then notify the subscribers.</summary>
    private bool TrySubtract(string id, int amount)
    {
        // A negative amount would increase the balance. Subtracting 0 succeeds only if the item
        // exists.
        if (amount < 0 || !TryGetWalletItem(id, out var item) || item.Amount < amount) return false;
        item.Amount -= amount;
        MarkAsDirty();
        return true;
    }

    /// <summary>
    /// Passes the new total, not the difference, and reads it here, so the change must come first.
    /// </summary>
    private void NotifyChanged(string id) => _onItemAmountChanged.GetValueOrDefault(id).Raise(GetAmount(id), nameof(WalletDataProvider));
}
