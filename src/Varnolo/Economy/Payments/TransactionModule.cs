using Stagix;
using Varnolo.Core.Services;
using Varnolo.Core.Timing;
using Varnolo.Economy.Rewards;
using Varnolo.Economy.Store;
using Varnolo.Players.Wallets;
using Varnolo.Save;

namespace Varnolo.Economy.Payments;

/// <summary>
/// Processes every open purchase until it has ended. Each purchase has its own uid. A payment ID is a currency or a product, so purchases can share it.
/// </summary>
public interface ITransactionModule : IService
{
    /// <summary>
    /// Raised when a purchase is paid and its items have been granted, but before saving, so that changes made by handlers are saved too. Also raised for
    /// purchases that were resumed at launch.
    /// </summary>
    event Action<Transaction>? Granted;

    /// <summary>Raised when a purchase has ended or can only continue at the next launch, before its buyer is notified.</summary>
    event Action<Transaction>? Settled;

    /// <summary>Makes every grant fail, for testers.</summary>
    bool DebugAssignRewardError { get; set; }

    /// <summary>Stores the purchase in the transaction log and starts processing it. Returns false if it's already being processed.</summary>
    bool TryAddTransaction(string uid, Transaction transaction);

    /// <summary>Calls the callback every frame while the purchase is open, and once when it has ended.</summary>
    void SubscribeToProcessTransaction(string uid, Action<string, Transaction> callback);

    /// <summary>Sets the outcome of the oldest pending payment in this currency or for this product.</summary>
    void UpdatePendingPaymentTransaction(string paymentId, bool isSuccessful, string failureReason);

    /// <summary>Whether a payment in this currency, or a purchase of this product, is in progress.</summary>
    bool IsPaymentInProgress(string paymentId);

    void AssignReward(RewardItem reward);
}

/// <summary>
/// Each frame, carries out the next step of every open purchase according to <see cref="PurchaseRules"/>: grant, save, confirm with the store, notify the
/// buyer. A crash between two steps loses nothing, because the next launch continues from the log. See <see cref="TransactionState"/>.
/// </summary>
internal sealed partial class TransactionModule() : BaseService(autoInitialize: false), ITransactionModule
{
    /// <summary>The purchases that haven't ended yet, by uid.</summary>
    private readonly Dictionary<string, OpenPurchase> _open = [];

    /// <summary>The buyers' callbacks, by the uid of the purchase.</summary>
    private readonly Dictionary<string, Action<string, Transaction>> _callbacks = [];

    /// <summary>Orders that need no further action until the next launch.</summary>
    private readonly HashSet<StoreOrder> _handledOrders = [];

    [Injected] private partial IStagixHooksProvider Hooks { get; }
    [Injected] private partial IIAPService IAPService { get; }
    [Injected] private partial IPaymentsDataProvider Payments { get; }
    [Injected] private partial RewardGranter Granter { get; }
    [Injected] private partial IGameStateService Saves { get; }
    [Injected] private partial GameStateServiceInitializer StartUpLoad { get; }

    public event Action<Transaction>? Granted;
    public event Action<Transaction>? Settled;

    public bool DebugAssignRewardError { get; set; }

    public bool TryAddTransaction(string uid, Transaction transaction)
    {
        if (!_open.TryAdd(uid, new(transaction)))
        {
            Log.Error("[TryAddTransaction] Transaction with UID already Added");
            return false;
        }
        var awaitsStore = transaction is { IsPaidInStore: true, IsPending: true };
        // The store may have reported late that an earlier purchase of this product failed. That must not end the new one.
        if (awaitsStore) IAPService.RemoveFailedPurchase(transaction.PaymentData.Id);
        Payments.AddOrUpdateTransaction(transaction);
        return true;
    }

    public void SubscribeToProcessTransaction(string uid, Action<string, Transaction> callback) =>
        _callbacks[uid] = _callbacks.GetValueOrDefault(uid) + callback;

    public void UpdatePendingPaymentTransaction(string paymentId, bool isSuccessful, string failureReason)
    {
        var transaction = FindOpen(paymentId).FirstOrDefault(static purchase => purchase.TransactionState == TransactionState.PaymentPending);
        if (transaction == null) Log.Error("[TransactionModule] Could not find pending transaction");
        else if (isSuccessful) Move(transaction, TransactionState.RewardPending);
        else Move(transaction, TransactionState.Failed, failureReason);
    }

    public bool IsPaymentInProgress(string paymentId) => FindOpen(paymentId).Any(static purchase => purchase.IsPending);

    public void AssignReward(RewardItem reward) => Granter.AssignReward(reward);

    /// <summary>Advances all open purchases. Iterates over a copy, because callbacks may start others.</summary>
    public void Update(float seconds)
    {
        if (IAPService.CompletedPurchases.Count > 0) HandleLateOrders();
        if (_open.Count == 0) return;
        foreach (var purchase in _open.Values.ToArray())
            if (!purchase.IsBeingCompleted) Advance(purchase);
    }

    /// <summary>Resumes the purchases that were unfinished when the game was last closed.</summary>
    protected override async Task OnInitialize()
    {
        // Don't wait for the store. Connecting may take a while, and wallet payments don't need it.
        IAPService.Initialize().LogFailure("[TransactionModule] Could not connect to the store");
        await Task.WhenAll(StartUpLoad.Initialize(), Granter.Initialize());
        foreach (var transaction in Payments.GetCompleteTransactions()) GrantMissing(transaction);
        foreach (var transaction in Payments.GetPendingTransactions()) _open.TryAdd(transaction.Uid, new OpenPurchase(transaction) { IsLeftOver = true });
        Hooks.OnUpdate += Update;
        Own(new Subscription(() => Hooks.OnUpdate -= Update));
    }

    /// <summary>Grants rewards that are missing from the profile, which may come from an older save than the log. Nothing is granted twice.</summary>
    private void GrantMissing(Transaction transaction)
    {
        try
        {
            Granter.Grant(transaction.Uid, transaction.RewardData.RewardItems);
        }
        catch (Exception exception)
        {
            Log.Exception(exception, $"[TransactionModule] Could not grant the missing rewards for {transaction.PaymentData.Id}");
        }
    }

    private IEnumerable<Transaction> FindOpen(string paymentId) =>
        _open.Values.Select(static purchase => purchase.Transaction).Where(transaction => transaction.PaymentData.Id == paymentId);

    private void Advance(OpenPurchase purchase)
    {
        var transaction = purchase.Transaction;
        var id = transaction.PaymentData.Id;
        switch (PurchaseRules.GetNextStep(transaction, GetStoreState(transaction), GameClock.UtcNow, purchase.IsLeftOver))
        {
            case PurchaseStep.MarkPaid:
                Move(transaction, TransactionState.RewardPending);
                break;
            case PurchaseStep.Refuse:
                Move(transaction, TransactionState.Failed, GetRefusalReason(transaction));
                break;
            case PurchaseStep.TimeOut:
                Log.Info($"[TransactionModule] Gave up waiting for the payment for {id}; the store may still deliver it");
                Move(transaction, TransactionState.Failed, PaymentResultType.TransactionTimedOut);
                break;
            case PurchaseStep.Grant:
                Complete(purchase).LogFailure($"[TransactionModule] Could not finish the purchase of {id}");
                return;
            case PurchaseStep.Wait or PurchaseStep.End:
                break;
        }
        if (transaction.IsPending) Notify(transaction, _callbacks.GetValueOrDefault(transaction.Uid));
        else End(transaction);
    }

    /// <summary>Grants and saves a paid purchase, and then confirms it with the store.</summary>
    private async Task Complete(OpenPurchase purchase)
    {
        purchase.IsBeingCompleted = true;
        try
        {
            var isGranted = TryGrant(purchase.Transaction);
            var order = FindOrder(purchase.Transaction);
            if (isGranted && order != null) await SaveAndConfirm(order);
            else await Saves.SaveImmediate();
        }
        finally
        {
            End(purchase.Transaction);
        }
    }

    /// <summary>Grants the items. If that fails, the purchase stays paid, and the next launch tries again.</summary>
    private bool TryGrant(Transaction transaction)
    {
        try
        {
            if (DebugAssignRewardError) throw new InvalidOperationException("Simulating a reward assignment error");
            Granter.Grant(transaction.Uid, transaction.RewardData.RewardItems);
            Move(transaction, TransactionState.Complete);
            Granted.Raise(transaction, nameof(TransactionModule));
            return true;
        }
        catch (Exception exception)
        {
            Log.Exception(exception, $"[TransactionModule] {transaction.PaymentData.Id} is paid for, but could not be granted");
            Move(transaction, TransactionState.RewardPending, exception.Message);
            return false;
        }
    }

    /// <summary>Confirms the order once the game has been saved. If saving fails, the store delivers the order again.</summary>
    private async Task SaveAndConfirm(StoreOrder order)
    {
        if ((await Saves.SaveImmediate()).IsSuccess) IAPService.ConfirmPendingPurchase(order);
    }

    private void Move(Transaction transaction, TransactionState state, string failureReason = "")
    {
        Log.Info($"[TransactionModule] Set transaction to {state}: {transaction.PaymentData.Id}");
        transaction.Move(state, failureReason);
        Payments.AddOrUpdateTransaction(transaction);
    }

    private void End(Transaction transaction)
    {
        _open.Remove(transaction.Uid);
        _callbacks.Remove(transaction.Uid, out var callback);
        if (transaction.IsPaidInStore) IAPService.RemoveFailedPurchase(transaction.PaymentData.Id);
        Settled.Raise(transaction, nameof(TransactionModule));
        Notify(transaction, callback);
    }

    private static void Notify(Transaction transaction, Action<string, Transaction>? callback)
    {
        foreach (var listener in Delegate.EnumerateInvocationList(callback))
        {
            try
            {
                listener(transaction.Uid, transaction);
            }
            catch (Exception exception)
            {
                Log.Exception(exception, "[TransactionModule] A buyer's callback failed");
            }
        }
    }

    private StorePurchaseState GetStoreState(Transaction transaction)
    {
        if (!transaction.IsPaidInStore) return StorePurchaseState.NotInvolved;
        if (FindOrder(transaction) != null) return StorePurchaseState.Paid;
        if (FindRefusal(transaction) != null) return StorePurchaseState.Refused;
        return IAPService.StagixPurchasingInitialized ? StorePurchaseState.None : StorePurchaseState.Unknown;
    }

    /// <summary>Returns the store's reason. If the game was closed during the payment, the store has none, and the purchase counts as cancelled.</summary>
    private string GetRefusalReason(Transaction transaction) =>
        PaymentResultType.FromPurchaseFailureReason(FindRefusal(transaction)?.Reason ?? PurchaseFailureReason.UserCancelled);

    private PurchaseFailureDescription? FindRefusal(Transaction transaction) =>
        IAPService.FailedPurchases.FirstOrDefault(failure => transaction.Matches(failure.Uid, failure.ProductId));

    private StoreOrder? FindOrder(Transaction transaction) =>
        IAPService.CompletedPurchases.FirstOrDefault(order => transaction.Matches(order.Uid, order.ProductId));

    /// <summary>Handles the orders that belong to none of the open purchases.</summary>
    private void HandleLateOrders()
    {
        foreach (var order in IAPService.CompletedPurchases.ToArray())
        {
            var isAwaited = _open.Values.Any(purchase => FindOrder(purchase.Transaction) == order);
            if (!isAwaited && !_handledOrders.Contains(order)) HandleLateOrder(order);
        }
    }

    private void HandleLateOrder(StoreOrder order)
    {
        var transaction = Payments.Find(order.Uid, order.ProductId);
        if (transaction == null)
        {
            _handledOrders.Add(order);
            Log.Error($"[TransactionModule] The store delivered {order.ProductId}, but no purchase matches");
            return;
        }
        switch (PurchaseRules.GetLateOrderStep(transaction.TransactionState))
        {
            case LateOrderStep.Resume:
                Move(transaction, TransactionState.RewardPending);
                _open.Add(transaction.Uid, new(transaction));
                break;
            case LateOrderStep.Confirm:
                _handledOrders.Add(order);
                SaveAndConfirm(order).LogFailure($"[TransactionModule] Could not confirm the order for {order.ProductId}");
                break;
            case LateOrderStep.Leave:
                _handledOrders.Add(order);
                break;
        }
    }

    /// <summary>A purchase that hasn't ended, with everything that only matters until then.</summary>
    private sealed class OpenPurchase(Transaction transaction)
    {
        public Transaction Transaction { get; } = transaction;

        /// <summary>Whether the purchase was unfinished when the game was last closed.</summary>
        public bool IsLeftOver { get; init; }

        /// <summary>Whether the items are being granted and saved. Until that is done, there is no next step.</summary>
        public bool IsBeingCompleted { get; set; }
    }
}
