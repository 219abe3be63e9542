namespace Varnolo.Players.Mercantile;

public sealed partial class Wallet
{
    /// <summary>The result of adding currency to the wallet or spending it.</summary>
    /// <param name="Successful">Whether the amount was added or spent.</param>
    /// <param name="Spent">Whether the transaction was to spend currency rather than to add it.</param>
    /// <param name="TransferredCurrency">The amount that was added or spent.</param>
    public readonly record struct TransactionResult(
        bool Successful,
        bool Spent,
        CurrencyAmount TransferredCurrency,
        CurrencyAmount PreTransactionCurrency,
        CurrencyAmount PostTransactionCurrency,
        MultiTransactionResult MultiTransactionResult);

    /// <summary>The amounts of all currencies before and after a transaction.</summary>
    /// <param name="TransferredCurrencies">The differences between the two. Amounts that were spent are negative.</param>
    public readonly record struct MultiTransactionResult(
        bool Successful,
        CurrencyAmount[]? TransferredCurrencies,
        CurrencyAmount[]? PreTransactionCurrencies,
        CurrencyAmount[]? PostTransactionCurrencies)
    {
        /// <summary>Compares the amounts before and after a transaction. Both lists must contain the same currencies.</summary>
        internal static MultiTransactionResult Of(CurrencyAmount[] before, CurrencyAmount[] after)
        {
            var differences = from post in after let pre = Find(before, post.Currency) where post.Units != pre.Units select post - pre;
            return new MultiTransactionResult(Successful: true, [.. differences], before, after);
        }

        public CurrencyAmount GetTransferredCurrencyAmount(Currency currency) => Find(TransferredCurrencies, currency);

        public CurrencyAmount GetPreTransactionCurrencyAmount(Currency currency) => Find(PreTransactionCurrencies, currency);

        public CurrencyAmount GetPostTransactionCurrencyAmount(Currency currency) => Find(PostTransactionCurrencies, currency);

        private static CurrencyAmount Find(CurrencyAmount[]? amounts, Currency? currency) =>
            amounts?.FirstOrDefault(amount => amount.Currency == currency) ?? default;
    }
}
