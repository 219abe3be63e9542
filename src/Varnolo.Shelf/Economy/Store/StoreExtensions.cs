/*
 * Searches the store's completed and failed purchases by product ID, taking the first match if a
 * product occurs more than once.
 */
namespace Varnolo.Economy.Store;

/// <summary>Members of <see cref="IIAPService"/> that the game doesn't use. Most of them find purchases by their product.</summary>
internal static class StoreExtensions
{
    extension(IIAPService store)
    {
        public bool StagixPurchasingInitialized => store.IsOpen;

        public void ConfirmPendingPurchase(string productId)
        {
            // Passing the order instead of its ID selects the store's own overload, so this
            // doesn't call itself. Without a match, nothing is confirmed.
            if (store.CompletedPurchases.FirstOrDefault(order => order.ProductId == productId) is { } order) store.ConfirmPendingPurchase(order);
        }

        public bool HasCompletedPurchase(string productId) => store.CompletedPurchases.Any(order => order.ProductId == productId);

        // The description is null exactly when the result is false.
        public bool HasFailedPurchase(string productId, out PurchaseFailureDescription? description)
        {
            description = store.FailedPurchases.FirstOrDefault(failure => failure.ProductId == productId);
            return description != null;
        }
    }
}
