using Varnolo.Core.Timing;
using Varnolo.Core.Utilities;

namespace Varnolo.Players.Mercantile;

// Adding and spending currency. The results contain the amounts before and after the transaction.
public sealed partial class Wallet
{
    private readonly List<InsufficientFundsListener> _insufficientFundsListeners = [];

    public interface InsufficientFundsListener
    {
        void OnInsufficientFunds(Currency currency);
    }

    public void AddInsufficientFundsListener(InsufficientFundsListener listener) => _insufficientFundsListeners.AddUnique(listener);

    public void RemoveInsufficientFundsListener(InsufficientFundsListener listener) => _insufficientFundsListeners.Remove(listener);

    public void TriggerInsufficientFundsListeners(Currency currency)
    {
        foreach (var listener in _insufficientFundsListeners.ToArray()) listener.OnInsufficientFunds(currency);
    }

    public void AddCurrency(float amount, Currency currency) => AddCurrency(CurrencyAmount.Make(amount, currency));

    public TransactionResult AddCurrency(CurrencyAmount amount)
    {
        var currency = amount.Currency!;
        var newAmount = GetCurrencyAmount(currency) + amount;
        var amountsBefore = Currencies;
        SetCurrency(newAmount);
        var result = Describe(currency, amountsBefore, isSuccessful: true, isSpending: false);
        NotifyChange(currency);
        return result;
    }

    /// <summary>Spends the amount. If there isn't enough or the amount is negative, nothing is spent.</summary>
    public TransactionResult SpendCurrency(CurrencyAmount amount, bool handleInsufficientFunds = true)
    {
        var currency = amount.Currency!;
        var available = GetCurrencyAmount(currency);
        var isPossible = amount <= available && amount.Units >= 0;
        var amountsBefore = Currencies;
        if (isPossible) SetCurrency(available - amount.Truncate());
        else if (handleInsufficientFunds) TriggerInsufficientFundsListeners(currency);
        var result = Describe(currency, amountsBefore, isSuccessful: isPossible, isSpending: true);
        if (isPossible) NotifyChange(currency);
        return result;
    }

    /// <summary>
    /// Sets the amount of a currency without notifying this wallet's listeners. For lives, adds the amount instead: this wallet always counts 0 of them, so the
    /// new amount is the number of lives that the player gets.
    /// </summary>
    public void SetCurrency(CurrencyAmount amount)
    {
        var currency = amount.Currency!;
        if (IsLife(currency)) _lives.ForceAdd(amount.IntValue);
        else if (FindMainWalletId(currency) is { } id) SetMainWalletAmount(id, amount.IntValue);
        else _ownAmounts[currency] = amount;
    }

    /// <summary>Describes a transaction that has just taken place.</summary>
    /// <param name="amountsBefore">The <see cref="Currencies"/> before the transaction.</param>
    internal TransactionResult Describe(Currency currency, CurrencyAmount[] amountsBefore, bool isSuccessful, bool isSpending)
    {
        var before = Array.Find(amountsBefore, amount => amount.Currency == currency);
        var after = GetCurrencyAmount(currency);
        var increase = after - before;
        return new TransactionResult(
            Successful: isSuccessful,
            Spent: isSpending,
            TransferredCurrency: isSpending ? CurrencyAmount.Make(-increase.Units, currency) : increase,
            PreTransactionCurrency: before,
            PostTransactionCurrency: after,
            MultiTransactionResult: MultiTransactionResult.Of(amountsBefore, Currencies));
    }

    private void SetMainWalletAmount(string id, int amount)
    {
        var difference = amount - _mainWallet.GetAmount(id);
        if (difference > 0) _mainWallet.AddAmount(id, difference);
        else if (difference < 0) _mainWallet.TrySubtractAmount(id, -difference).LogFailure("[Wallet] Could not save the main wallet");
    }
}
