using Stagix;
using Varnolo.Core.Services;
using Varnolo.Core.Timing;
using Varnolo.Economy.Rewards;
using Varnolo.Economy.Store;
using Varnolo.Players.Wallets;
using Varnolo.Save;

namespace Varnolo.Economy.Payments;

/// <summary>Processes every open purchase until it has ended.</summary>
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
/// buyer. A crash between two steps loses nothing, because the next launch continues from the log.
/// </summary>
internal sealed partial class TransactionModule() : BaseService(autoInitialize: false), ITransactionModule
{
    private readonly Dictionary<string, Transaction> _transactions = [];
    private readonly Dictionary<string, Action<string, Transaction>> _callbacks = [];

    /// <summary>The purchases that were unfinished when the game was last closed.</summary>
    private readonly HashSet<string> _leftOver = [];

    /// <summary>The purchases being granted and saved, which <see cref="Update"/> skips.</summary>
    private readonly HashSet<string> _completing = [];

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
        if (!_transactions.TryAdd(uid, transaction))
        {
            Log.Error("[TryAddTransaction] Transaction with UID already Added");
            return false;
        }
        // Clear an earlier failure for this product, which may have arrived after its own purchase had ended.
        if (transaction is { IsPaidInStore: true, IsPending: true }) IAPService.RemoveFailedPurchase(transaction.PaymentData.Id);
        Payments.AddOrUpdateTransaction(transaction);
        return true;
    }

    public void SubscribeToProcessTransaction(string uid, Action<string, Transaction> callback) =>
        _callbacks[uid] = _callbacks.GetValueOrDefault(uid) + callback;

    public void UpdatePendingPaymentTransaction(string paymentId, bool isSuccessful, string failureReason)
    {
        if (_transactions.Values.FirstOrDefault(purchase => purchase.PaymentData.Id == paymentId
            && purchase.TransactionState == TransactionState.PaymentPending) is not { } transaction)
        {
            Log.Error("[TransactionModule] Could not find pending transaction");
            return;
        }
        if (isSuccessful) Move(transaction, TransactionState.RewardPending);
        else Move(transaction, TransactionState.Failed, failureReason);
    }

    public bool IsPaymentInProgress(string paymentId) => _transactions.Values.Any(purchase => purchase.PaymentData.Id == paymentId && purchase.IsPending);

    public void AssignReward(RewardItem reward) => Granter.AssignReward(reward);

    /// <summary>Advances all open purchases. Iterates over a copy, because callbacks may start others.</summary>
    public void Update(float seconds)
    {
        if (IAPService.CompletedPurchases.Count > 0) HandleDeliveries();
        if (_transactions.Count == 0) return;
        foreach (var transaction in _transactions.Values.ToArray())
            if (!_completing.Contains(transaction.Uid)) Advance(transaction);
    }

    /// <summary>Resumes the purchases that were unfinished when the game was last closed.</summary>
    protected override async Task OnInitialize()
    {
        // Don't wait for the store. Connecting may take a while, and wallet payments don't need it.
        IAPService.Initialize().LogFailure("[TransactionModule] Could not connect to the store");
        await Task.WhenAll(StartUpLoad.Initialize(), Granter.Initialize());
        foreach (var transaction in Payments.GetCompleteTransactions()) GrantMissing(transaction);
        foreach (var transaction in Payments.GetPendingTransactions())
            if (_transactions.TryAdd(transaction.Uid, transaction)) _leftOver.Add(transaction.Uid);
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

    private void Advance(Transaction transaction)
    {
        var id = transaction.PaymentData.Id;
        switch (PurchaseRules.Advance(transaction, GameClock.UtcNow, GetStoreState(transaction, out var failure), _leftOver.Contains(transaction.Uid)))
        {
            case PurchaseStep.MarkPaid:
                Move(transaction, TransactionState.RewardPending);
                break;
            case PurchaseStep.Refuse:
                Move(transaction, TransactionState.Failed, PaymentResultType.FromPurchaseFailureReason(failure?.Reason ?? PurchaseFailureReason.UserCancelled));
                break;
            case PurchaseStep.TimeOut:
                Log.Info($"[TransactionModule] Gave up waiting for the payment for {id}; the store may still deliver it");
                Move(transaction, TransactionState.Failed, PaymentResultType.TransactionTimedOut);
                break;
            case PurchaseStep.Grant:
                Complete(transaction).LogFailure($"[TransactionModule] Could not finish the purchase of {id}");
                return;
        }
        Notify(transaction);
    }

    private async Task Complete(Transaction transaction)
    {
        _completing.Add(transaction.Uid);
        try
        {
            try
            {
                if (DebugAssignRewardError) throw new InvalidOperationException("Simulating a reward assignment error");
                Granter.Grant(transaction.Uid, transaction.RewardData.RewardItems);
                Move(transaction, TransactionState.Complete);
                Granted.Raise(transaction, nameof(TransactionModule));
            }
            catch (Exception exception)
            {
                // The purchase stays paid, and the next launch tries again.
                Log.Exception(exception, $"[TransactionModule] {transaction.PaymentData.Id} is paid for, but could not be granted");
                Move(transaction, TransactionState.RewardPending, exception.Message);
            }
            if (transaction.TransactionState == TransactionState.Complete && FindOrder(transaction) is { } order) await Confirm(order);
            else await Saves.SaveImmediate();
        }
        finally
        {
            _completing.Remove(transaction.Uid);
            Notify(transaction, hasEnded: true);
        }
    }

    /// <summary>Confirms the order once the game has been saved. If saving fails, the store delivers the order again.</summary>
    private async Task Confirm(StoreOrder order)
    {
        if ((await Saves.SaveImmediate()).IsSuccess) IAPService.ConfirmPendingPurchase(order);
    }

    private void Move(Transaction transaction, TransactionState state, string failureReason = "")
    {
        Log.Info($"[TransactionModule] Set transaction to {state}: {transaction.PaymentData.Id}");
        transaction.Move(state, failureReason);
        Payments.AddOrUpdateTransaction(transaction);
    }

    private void Notify(Transaction transaction, bool hasEnded = false)
    {
        var callback = _callbacks.GetValueOrDefault(transaction.Uid);
        if (hasEnded || !transaction.IsPending)
        {
            _transactions.Remove(transaction.Uid);
            _callbacks.Remove(transaction.Uid);
            if (transaction.IsPaidInStore) IAPService.RemoveFailedPurchase(transaction.PaymentData.Id);
            Settled.Raise(transaction, nameof(TransactionModule));
        }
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

    private StorePurchaseState GetStoreState(Transaction transaction, out PurchaseFailureDescription? failure)
    {
        failure = null;
        return FindOrder(transaction) != null ? StorePurchaseState.Paid
            : IAPService.HasFailedPurchase(transaction.PaymentData.Id, out failure) ? StorePurchaseState.Refused
            : IAPService.StagixPurchasingInitialized ? StorePurchaseState.None
            : StorePurchaseState.Unknown;
    }

    private StoreOrder? FindOrder(Transaction transaction) => !transaction.IsPaidInStore ? null : IAPService.CompletedPurchases.FirstOrDefault(
        order => order.Uid.Length > 0 ? order.Uid == transaction.Uid : order.ProductId == transaction.PaymentData.Id);

    /// <summary>
    /// Handles orders that arrive after their purchase has failed, and granted orders that are delivered again because they weren't confirmed.
    /// </summary>
    private void HandleDeliveries()
    {
        foreach (var order in IAPService.CompletedPurchases.ToArray())
        {
            if (_handledOrders.Contains(order) || _transactions.Values.Any(open => FindOrder(open) == order)) continue;
            var purchase = Payments.Find(order.Uid, order.ProductId);
            if (purchase?.TransactionState == TransactionState.Failed)
            {
                Move(purchase, TransactionState.RewardPending);
                _transactions.Add(purchase.Uid, purchase);
                continue;
            }
            _handledOrders.Add(order);
            if (purchase?.TransactionState == TransactionState.Complete)
                Confirm(order).LogFailure($"[TransactionModule] Could not confirm the order for {order.ProductId}");
            else if (purchase == null) Log.Error($"[TransactionModule] The store delivered {order.ProductId}, but no purchase matches");
        }
    }
}
