namespace Varnolo.Economy.Payments;

/// <summary>Other ways to start and follow payments. To sell something, use <see cref="PurchaseFlow"/>.</summary>
internal static class PaymentQueries
{
    extension(ITransactionModule transactions)
    {
        /// <summary>Calls the callback in every frame while the purchase is open, and once when it has ended.</summary>
        public void SubscribeToProcessTransaction(string uid, Action<string, Transaction> callback)
        {
            transactions.StillOpen += Notify;
            transactions.Settled += End;

            void Notify(Transaction transaction)
            {
                if (transaction.Uid == uid) callback(uid, transaction);
            }

            void End(Transaction transaction)
            {
                if (transaction.Uid != uid) return;
                transactions.StillOpen -= Notify;
                transactions.Settled -= End;
                callback(uid, transaction);
            }
        }

        /// <summary>Sets the outcome of the oldest pending payment in this currency or for this product.</summary>
        public void UpdatePendingPaymentTransaction(string paymentId, bool isSuccessful, string failureReason)
        {
            var pending = transactions.OpenPurchases.FirstOrDefault(
                purchase => purchase.PaymentData.Id == paymentId && purchase.TransactionState == TransactionState.PaymentPending);
            if (pending == null) Log.Error("[TransactionModule] Could not find pending transaction");
            else if (isSuccessful) transactions.AcceptPayment(pending);
            else transactions.RefusePayment(pending, failureReason);
        }
    }
}
