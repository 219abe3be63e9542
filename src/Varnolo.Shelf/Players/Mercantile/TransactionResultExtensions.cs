using static Varnolo.Players.Mercantile.Wallet;

namespace Varnolo.Players.Mercantile;

/// <summary>
/// Creates the results of transactions in two steps, which the game does in one. Start stores the amounts before the transaction, and Complete adds those after
/// it and the differences. Empty results are those of transactions that were never attempted.
/// </summary>
internal static class TransactionResultExtensions
{
    extension(TransactionResult result)
    {
        /// <summary>Throws if the wallet doesn't support this currency.</summary>
        public static TransactionResult Start(Wallet wallet, Currency currency) => new()
        {
            PreTransactionCurrency = wallet.GetCurrencyAmount(currency),
            MultiTransactionResult = MultiTransactionResult.Start(wallet),
        };

        public static TransactionResult Empty(Wallet wallet, Currency currency) => TransactionResult.Start(wallet, currency).Complete(wallet);

        public TransactionResult Complete(Wallet wallet, bool spent) => (result with { Spent = spent }).Complete(wallet);

        public TransactionResult Complete(Wallet wallet) => wallet.Describe(
            result.PreTransactionCurrency.Currency!, result.MultiTransactionResult.PreTransactionCurrencies ?? [], result.Successful, result.Spent);
    }

    extension(MultiTransactionResult result)
    {
        public static MultiTransactionResult Start(Wallet wallet) => new() { PreTransactionCurrencies = wallet.Currencies };

        public static MultiTransactionResult Empty(Wallet wallet) => MultiTransactionResult.Start(wallet).Complete(wallet);

        public MultiTransactionResult Complete(Wallet wallet) => MultiTransactionResult.Of(result.PreTransactionCurrencies ?? [], wallet.Currencies);
    }
}
