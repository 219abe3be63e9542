using Varnolo.Core.Containers;
using Varnolo.Core.Timing;
using Varnolo.Core.Utilities;
using Varnolo.Players.Wallets;

namespace Varnolo.Players.Mercantile;

/// <summary>
/// The wallet for older code. It only stores some currencies itself, which its source saves. Gems and coins are in the main wallet. Lives can only be added:
/// <see cref="ILives"/> counts them, and here their amount is always 0.
/// </summary>
public sealed partial class Wallet
{
    private const string LifeName = "Life";

    /// <summary>One amount for each currency. Those of gems, coins and lives aren't used.</summary>
    private readonly CurrencyAmount[] _amounts;
    private readonly IWalletDataProvider _mainWallet;
    private readonly ILives _lives;
    private readonly List<InsufficientFundsListener> _insufficientFundsListeners = [];
    private readonly List<CurrencyChangedListener> _currencyChangedListeners = [];
    private readonly MultiDictionary<Currency, CurrencyChangedListener> _perCurrencyChangedListeners = [];
    private readonly Dictionary<Currency, double> _lastNotifiedAmounts = [];

    public Wallet(IEnumerable<Currency> currencies, IWalletDataProvider mainWallet, ILives lives)
    {
        _mainWallet = mainWallet;
        _lives = lives;
        _amounts = [.. currencies.Select(static currency => currency.OfAmount(0))];
        foreach (var amount in _amounts)
        {
            var currency = amount.Currency!;
            if (FindMainWalletId(currency) is { } id) mainWallet.SubscribeOnItemAmountChanged(id, _ => NotifyChange(currency));
        }
    }

    public interface CurrencyChangedListener
    {
        /// <param name="amount">The new total amount of the currency.</param>
        void OnCurrencyChanged(CurrencyAmount amount);
    }

    public interface InsufficientFundsListener
    {
        void OnInsufficientFunds(Currency currency);
    }

    /// <summary>Provides the initial amounts and saves all changes.</summary>
    public interface Source : CurrencyChangedListener
    {
        CurrencyAmount[] GetCurrencies();
    }

    /// <summary>A copy of all amounts in the wallet.</summary>
    public CurrencyAmount[] Currencies => [.. _amounts.Select(Refresh)];

    public CurrencyAmount this[Currency currency] => GetCurrencyAmount(currency);

    public void SetSource(Source source)
    {
        AddCurrencyChangedListener(source);
        foreach (var saved in source.GetCurrencies().DistinctBy(static amount => amount.Currency))
            if (!IsLife(saved.Currency)) SetOwnAmount(saved);
        foreach (var amount in _amounts) TriggerCurrencyChangedListeners(amount.Currency!);
    }

    public void AddInsufficientFundsListener(InsufficientFundsListener listener) => _insufficientFundsListeners.AddUnique(listener);

    public void RemoveInsufficientFundsListener(InsufficientFundsListener listener) => _insufficientFundsListeners.Remove(listener);

    public void TriggerInsufficientFundsListeners(Currency currency)
    {
        foreach (var listener in _insufficientFundsListeners.ToArray()) listener.OnInsufficientFunds(currency);
    }

    public void AddCurrencyChangedListener(CurrencyChangedListener listener) => _currencyChangedListeners.AddUnique(listener);

    public void AddCurrencyChangedListener(CurrencyChangedListener listener, Currency currency) => _perCurrencyChangedListeners.AddTo(currency, listener);

    public void RemoveCurrencyChangedListener(CurrencyChangedListener listener)
    {
        _currencyChangedListeners.Remove(listener);
        _perCurrencyChangedListeners.RemoveFromAll(listener);
    }

    /// <summary>Notifies the listeners for all currencies, and then the listeners for this currency.</summary>
    public void TriggerCurrencyChangedListeners(Currency currency)
    {
        var amount = GetCurrencyAmount(currency);
        _lastNotifiedAmounts[currency] = amount.Value;
        foreach (var listener in _currencyChangedListeners.ToArray()) listener.OnCurrencyChanged(amount);
        if (!_perCurrencyChangedListeners.ContainsKey(currency)) return;
        foreach (var listener in _perCurrencyChangedListeners[currency].ToArray()) listener.OnCurrencyChanged(amount);
    }

    public CurrencyAmount GetCurrencyAmount(Currency? currency)
    {
        if (currency == null) throw new ArgumentNullException(nameof(currency), "Trying to access null currency");
        var index = Array.FindIndex(_amounts, amount => amount.Currency == currency);
        return index >= 0 ? Refresh(_amounts[index]) : throw new ArgumentException("Wallet does not have requested currency", nameof(currency));
    }

    /// <summary>Sets the amount of a currency without notifying this wallet's listeners. Lives are added instead.</summary>
    public void SetCurrency(CurrencyAmount amount)
    {
        var currency = amount.Currency!;
        if (IsLife(currency)) _lives.ForceAdd(amount.IntValue);
        else if (FindMainWalletId(currency) is { } id) SetMainWalletAmount(id, amount.IntValue);
        else SetOwnAmount(amount);
    }

    public void AddCurrency(float amount, Currency currency) => AddCurrency(CurrencyAmount.Make(amount, currency));

    public TransactionResult AddCurrency(CurrencyAmount amount)
    {
        var currency = amount.Currency!;
        var transaction = TransactionResult.Start(this, currency) with { Successful = true };
        if (IsLife(currency)) _lives.ForceAdd(amount.IntValue);
        else SetCurrency(GetCurrencyAmount(currency) + amount);
        var result = transaction.Complete(this);
        NotifyChange(currency);
        return result;
    }

    /// <summary>Spends the amount. If there isn't enough or the amount is negative, nothing is spent.</summary>
    public TransactionResult SpendCurrency(CurrencyAmount amount, bool handleInsufficientFunds = true)
    {
        var currency = amount.Currency!;
        var before = GetCurrencyAmount(currency);
        var isPossible = amount <= before && amount.Value >= 0;
        var transaction = TransactionResult.Start(this, currency) with { Successful = isPossible };
        if (isPossible) SetCurrency(before - amount);
        else if (handleInsufficientFunds) TriggerInsufficientFundsListeners(currency);
        var result = transaction.Complete(this, spent: true);
        if (isPossible) NotifyChange(currency);
        return result;
    }

    private static bool IsLife(Currency? currency) => currency?.Name == LifeName;

    /// <summary>Returns the ID of gems or coins in the main wallet, or null for a currency that this wallet stores itself.</summary>
    private static string? FindMainWalletId(Currency currency)
    {
        var id = WalletConst.ConvertToWalletConst(currency.ID);
        return id is WalletConst.GemID or WalletConst.CoinID ? id : null;
    }

    private CurrencyAmount Refresh(CurrencyAmount amount) =>
        FindMainWalletId(amount.Currency!) is { } id ? amount.Currency!.OfAmount(_mainWallet.GetAmount(id)) : amount;

    private void SetOwnAmount(CurrencyAmount amount)
    {
        for (var i = 0; i < _amounts.Length; i++)
            if (_amounts[i].Currency == amount.Currency) _amounts[i] = amount;
    }

    private void SetMainWalletAmount(string id, int amount)
    {
        var difference = amount - _mainWallet.GetAmount(id);
        if (difference > 0) _mainWallet.AddAmount(id, difference);
        else if (difference < 0) _mainWallet.TrySubtractAmount(id, -difference).LogFailure("[Wallet] Could not save the main wallet");
    }

    /// <summary>Notifies the listeners that an amount has changed.</summary>
    private void NotifyChange(Currency currency)
    {
        // The main wallet reports its changes too, so this would be the second notification of the same amount.
        var isInMainWallet = FindMainWalletId(currency) != null;
        if (isInMainWallet && HasNotifiedOfCurrentAmount(currency)) return;
        TriggerCurrencyChangedListeners(currency);
    }

    private bool HasNotifiedOfCurrentAmount(Currency currency) =>
        _lastNotifiedAmounts.TryGetValue(currency, out var lastAmount) && lastAmount == GetCurrencyAmount(currency).Value;
}
