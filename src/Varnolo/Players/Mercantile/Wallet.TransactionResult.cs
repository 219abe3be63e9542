namespace Varnolo.Players.Mercantile;

public sealed partial class Wallet
{
    /// <summary>
    /// The result of adding currency to the wallet or spending it. <see cref="Start"/> creates it before the transaction, with the amounts at that time.
    /// Afterwards, <see cref="Complete(Wallet)"/> adds the new amounts and the differences.
    /// </summary>
    /// <param name="Successful">Whether the amount was added or spent. The wallet itself sets this.</param>
    /// <param name="TransferredCurrency">The amount that was added or, if <paramref name="Spent"/> is set, spent.</param>
    /// <param name="MultiTransactionResult">The changes to all currencies during the transaction. Amounts that were spent are negative.</param>
    public readonly record struct TransactionResult(
        bool Successful,
        bool Spent,
        CurrencyAmount TransferredCurrency,
        CurrencyAmount PreTransactionCurrency,
        CurrencyAmount PostTransactionCurrency,
        MultiTransactionResult MultiTransactionResult)
    {
        /// <summary>Records the amounts before a transaction. Throws if the wallet doesn't support this currency.</summary>
        public static TransactionResult Start(Wallet wallet, Currency currency) => new()
        {
            PreTransactionCurrency = wallet.GetCurrencyAmount(currency),
            MultiTransactionResult = MultiTransactionResult.Start(wallet),
        };

        /// <summary>The result of a transaction that was never attempted: not successful, and without any change.</summary>
        public static TransactionResult Empty(Wallet wallet, Currency currency) => Start(wallet, currency).Complete(wallet);

        /// <summary>Adds the amounts after the transaction, and the differences.</summary>
        public TransactionResult Complete(Wallet wallet, bool spent) => (this with { Spent = spent }).Complete(wallet);

        /// <inheritdoc cref="Complete(Wallet, bool)"/>
        public TransactionResult Complete(Wallet wallet)
        {
            var post = wallet.GetCurrencyAmount(PreTransactionCurrency.Currency);
            var increase = post - PreTransactionCurrency;
            return this with
            {
                PostTransactionCurrency = post,
                TransferredCurrency = Spent ? CurrencyAmount.Make(-increase.Units, post.Currency!) : increase,
                MultiTransactionResult = MultiTransactionResult.Complete(wallet),
            };
        }
    }

    /// <summary>The amounts of all currencies before and after a transaction, and the differences.</summary>
    public readonly record struct MultiTransactionResult(
        bool Successful,
        CurrencyAmount[]? TransferredCurrencies,
        CurrencyAmount[]? PreTransactionCurrencies,
        CurrencyAmount[]? PostTransactionCurrencies)
    {
        public static MultiTransactionResult Start(Wallet wallet) => new() { PreTransactionCurrencies = wallet.Currencies };

        public static MultiTransactionResult Empty(Wallet wallet) => Start(wallet).Complete(wallet);

        public MultiTransactionResult Complete(Wallet wallet)
        {
            // Both lists contain the same currencies, because a wallet's currencies never change.
            var before = PreTransactionCurrencies ?? [];
            var after = wallet.Currencies;
            return this with
            {
                Successful = true,
                PostTransactionCurrencies = after,
                TransferredCurrencies = [.. from post in after let pre = Find(before, post.Currency) where post.Units != pre.Units select post - pre],
            };
        }

        public CurrencyAmount GetTransferredCurrencyAmount(Currency currency) => Find(TransferredCurrencies, currency);

        public CurrencyAmount GetPreTransactionCurrencyAmount(Currency currency) => Find(PreTransactionCurrencies, currency);

        public CurrencyAmount GetPostTransactionCurrencyAmount(Currency currency) => Find(PostTransactionCurrencies, currency);

        private static CurrencyAmount Find(CurrencyAmount[]? amounts, Currency? currency) =>
            amounts?.FirstOrDefault(amount => amount.Currency == currency) ?? default;
    }
}
