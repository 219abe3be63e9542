using Varnolo.Core.Containers;
using Varnolo.Core.Timing;
using Varnolo.Core.Utilities;
using Varnolo.Players.Wallets;

namespace Varnolo.Players.Mercantile;

/// <summary>
/// The wallet for older code. Gems and coins are in the main wallet. Lives can only be added, and their amount is always 0 here, because <see cref="ILives"/>
/// counts them. The wallet keeps the amounts of all other currencies itself. The player's profile is its <see cref="Source"/>, which saves them.
/// </summary>
public sealed partial class Wallet
{
    private const string LifeName = "Life";

    private readonly Currency[] _currencies;
    private readonly IWalletDataProvider _mainWallet;
    private readonly ILives _lives;

    /// <summary>The amounts that this wallet keeps itself: all but gems, coins and lives. A currency without an entry has the amount 0.</summary>
    private readonly Dictionary<Currency, CurrencyAmount> _ownAmounts = [];
    private readonly List<CurrencyChangedListener> _listenersForAllCurrencies = [];
    private readonly MultiDictionary<Currency, CurrencyChangedListener> _listenersByCurrency = [];
    private readonly Dictionary<Currency, double> _lastNotifiedAmounts = [];

    public Wallet(IEnumerable<Currency> currencies, IWalletDataProvider mainWallet, ILives lives)
    {
        _currencies = [.. currencies];
        _mainWallet = mainWallet;
        _lives = lives;
        foreach (var currency in _currencies)
            if (FindMainWalletId(currency) is { } id) mainWallet.SubscribeOnItemAmountChanged(id, _ => NotifyChange(currency));
    }

    public interface CurrencyChangedListener
    {
        /// <param name="amount">The new total amount of the currency.</param>
        void OnCurrencyChanged(CurrencyAmount amount);
    }

    /// <summary>Provides the initial amounts. It is also notified of every change, so that it can save the new amount.</summary>
    public interface Source : CurrencyChangedListener
    {
        CurrencyAmount[] GetCurrencies();
    }

    /// <summary>A copy of all amounts in the wallet.</summary>
    public CurrencyAmount[] Currencies => [.. _currencies.Select(FindAmount)];

    public CurrencyAmount this[Currency currency] => GetCurrencyAmount(currency);

    public void SetSource(Source source)
    {
        AddCurrencyChangedListener(source);
        foreach (var saved in source.GetCurrencies().DistinctBy(static amount => amount.Currency))
            if (saved.Currency != null) _ownAmounts[saved.Currency] = saved;
        foreach (var currency in _currencies) TriggerCurrencyChangedListeners(currency);
    }

    public void AddCurrencyChangedListener(CurrencyChangedListener listener) => _listenersForAllCurrencies.AddUnique(listener);

    public void AddCurrencyChangedListener(CurrencyChangedListener listener, Currency currency) => _listenersByCurrency.AddTo(currency, listener);

    public void RemoveCurrencyChangedListener(CurrencyChangedListener listener)
    {
        _listenersForAllCurrencies.Remove(listener);
        _listenersByCurrency.RemoveFromAll(listener);
    }

    /// <summary>Notifies the listeners for all currencies, and then the listeners for this currency.</summary>
    public void TriggerCurrencyChangedListeners(Currency currency)
    {
        var amount = GetCurrencyAmount(currency).Truncate();
        _lastNotifiedAmounts[currency] = amount.Units;
        foreach (var listener in _listenersForAllCurrencies.ToArray()) listener.OnCurrencyChanged(amount);
        if (!_listenersByCurrency.ContainsKey(currency)) return;
        foreach (var listener in _listenersByCurrency[currency].ToArray()) listener.OnCurrencyChanged(amount);
    }

    public CurrencyAmount GetCurrencyAmount(Currency? currency)
    {
        if (currency == null) throw new ArgumentNullException(nameof(currency), "Trying to access null currency");
        if (!_currencies.Contains(currency)) throw new ArgumentException("Wallet does not have requested currency", nameof(currency));
        return FindAmount(currency);
    }

    private static bool IsLife(Currency currency) => currency.Name == LifeName;

    /// <summary>Returns the ID of gems or coins in the main wallet, or null for other currencies.</summary>
    private static string? FindMainWalletId(Currency currency)
    {
        var id = WalletConst.ConvertToWalletConst(currency.ID);
        return id is WalletConst.GemID or WalletConst.CoinID ? id : null;
    }

    private CurrencyAmount FindAmount(Currency currency)
    {
        if (IsLife(currency)) return currency.OfAmount(0);
        if (FindMainWalletId(currency) is { } id) return currency.OfAmount(_mainWallet.GetAmount(id));
        return _ownAmounts.GetValueOrDefault(currency, currency.OfAmount(0));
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
        _lastNotifiedAmounts.TryGetValue(currency, out var lastAmount) && lastAmount == GetCurrencyAmount(currency).Units;
}
