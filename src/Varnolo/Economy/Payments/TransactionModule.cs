using System.Security.Cryptography;
using System.Text;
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

    /// <summary>Raised when a purchase has ended or can only continue at the next launch.</summary>
    event Action<Transaction>? Settled;

    /// <summary>Raised in every frame for each purchase that hasn't ended.</summary>
    event Action<Transaction>? StillOpen;

    /// <summary>The purchases that haven't ended.</summary>
    IEnumerable<Transaction> OpenPurchases { get; }

    /// <summary>Makes every grant fail, for testers.</summary>
    bool DebugAssignRewardError { get; set; }

    /// <summary>Stores the purchase in the purchase log and starts processing it. Returns false if it's already being processed.</summary>
    bool TryAdd(Transaction purchase);

    /// <summary>Marks the purchase as paid. Its items are granted in the next frame.</summary>
    void AcceptPayment(Transaction purchase);

    /// <summary>Ends a purchase that can't be paid for.</summary>
    /// <param name="reason">One of <see cref="PaymentResultType"/>.</param>
    void RefusePayment(Transaction purchase, string reason);

    /// <summary>Whether a payment in this currency, or a purchase of this product, is in progress.</summary>
    bool IsPaymentInProgress(string paymentId) => OpenPurchases.Any(purchase => purchase.IsPending && purchase.PaymentData.Id == paymentId);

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
    public event Action<Transaction>? StillOpen;

    public IEnumerable<Transaction> OpenPurchases => _open.Values.Select(static open => open.Purchase);

    public bool DebugAssignRewardError { get; set; }

    public bool TryAdd(Transaction purchase)
    {
        if (!_open.TryAdd(purchase.Uid, new OpenPurchase(purchase)))
        {
            Log.Error("[TryAddTransaction] Transaction with UID already Added");
            return false;
        }
        // The store may have reported late that an earlier purchase of this product failed. That must not end the new one.
        if (purchase is { IsPaidInStore: true, IsPending: true }) IAPService.RemoveFailedPurchase(purchase.PaymentData.Id);
        Payments.AddOrUpdateTransaction(purchase);
        return true;
    }

    public void AcceptPayment(Transaction purchase) => Move(purchase, TransactionState.RewardPending);

    public void RefusePayment(Transaction purchase, string reason)
    {
        // While the game was saving, the purchase may have ended for another reason.
        if (purchase.TransactionState == TransactionState.PaymentPending) Move(purchase, TransactionState.Failed, reason);
        else Log.Error("[TransactionModule] Could not find pending transaction");
    }

    public void AssignReward(RewardItem reward) => Granter.AssignReward(reward);

    /// <summary>Advances all open purchases. Iterates over a copy, because listeners may start others.</summary>
    public void Update(float seconds)
    {
        if (IAPService.CompletedPurchases.Count > 0) HandleLateOrders();
        if (_open.Count == 0) return;
        foreach (var open in _open.Values.ToArray())
            if (!open.IsBeingCompleted) Advance(open);
    }

    /// <summary>Resumes the purchases that were unfinished when the game was last closed.</summary>
    protected override async Task OnInitialize()
    {
        // Don't wait for the store. Connecting may take a while, and wallet payments don't need it.
        IAPService.Initialize().LogFailure("[TransactionModule] Could not connect to the store");
        await Task.WhenAll(StartUpLoad.Initialize(), Granter.Initialize());
        foreach (var purchase in Payments.GetCompleteTransactions()) GrantMissing(purchase);
        foreach (var purchase in Payments.GetPendingTransactions()) _open.TryAdd(purchase.Uid, new OpenPurchase(purchase) { IsLeftOver = true });
        Hooks.OnUpdate += Update;
        Own(new Subscription(() => Hooks.OnUpdate -= Update));
    }

    /// <summary>Grants rewards that are missing from the profile, which may come from an older save than the log. Nothing is granted twice.</summary>
    private void GrantMissing(Transaction purchase)
    {
        try
        {
            Granter.GrantOnceDeferred(purchase.Uid, purchase.RewardData.RewardItems);
        }
        catch (Exception exception)
        {
            Log.Exception(exception, $"[TransactionModule] Could not grant the missing rewards for {purchase.PaymentData.Id}");
        }
    }

    private void Advance(OpenPurchase open)
    {
        var purchase = open.Purchase;
        var id = purchase.PaymentData.Id;
        switch (PurchaseRules.GetNextStep(purchase, GetStoreState(purchase), GameClock.UtcNow, open.IsLeftOver))
        {
            case PurchaseStep.MarkPaid:
                Move(purchase, TransactionState.RewardPending);
                break;
            case PurchaseStep.Refuse:
                Move(purchase, TransactionState.Failed, GetRefusalReason(purchase));
                break;
            case PurchaseStep.TimeOut:
                Log.Info($"[TransactionModule] Gave up waiting for the payment for {id}; the store may still deliver it");
                Move(purchase, TransactionState.Failed, PaymentResultType.TransactionTimedOut);
                break;
            case PurchaseStep.Grant:
                Complete(open).LogFailure($"[TransactionModule] Could not finish the purchase of {id}");
                return;
            case PurchaseStep.Wait or PurchaseStep.End:
                break;
        }
        if (purchase.IsPending) StillOpen.Raise(purchase, nameof(TransactionModule));
        else End(purchase);
    }

    /// <summary>Grants and saves a paid purchase, and then confirms it with the store.</summary>
    private async Task Complete(OpenPurchase open)
    {
        open.IsBeingCompleted = true;
        try
        {
            var isGranted = TryGrant(open.Purchase);
            var order = FindOrder(open.Purchase);
            if (isGranted && order != null) await SaveAndConfirm(order);
            else await Saves.SaveImmediate();
        }
        finally
        {
            End(open.Purchase);
        }
    }

    /// <summary>Grants the items. If that fails, the purchase stays paid, and the next launch tries again.</summary>
    private bool TryGrant(Transaction purchase)
    {
        try
        {
            if (DebugAssignRewardError) throw new InvalidOperationException("Simulating a reward assignment error");
            Granter.GrantOnceDeferred(purchase.Uid, purchase.RewardData.RewardItems);
            Move(purchase, TransactionState.Complete);
            Granted.Raise(purchase, nameof(TransactionModule));
            return true;
        }
        catch (Exception exception)
        {
            Log.Exception(exception, $"[TransactionModule] {purchase.PaymentData.Id} is paid for, but could not be granted");
            Move(purchase, TransactionState.RewardPending, exception.Message);
            return false;
        }
    }

    /// <summary>Confirms the order once the game has been saved. If saving fails, the store delivers the order again.</summary>
    private async Task SaveAndConfirm(StoreOrder order)
    {
        if (order.Uid == "") Payments.Claim(GetKey(order));
        if ((await Saves.SaveImmediate()).IsSuccess) IAPService.ConfirmPendingPurchase(order);
    }

    private void Move(Transaction purchase, TransactionState state, string failureReason = "")
    {
        Log.Info($"[TransactionModule] Set transaction to {state}: {purchase.PaymentData.Id}");
        purchase.Move(state, failureReason);
        Payments.AddOrUpdateTransaction(purchase);
    }

    private void End(Transaction purchase)
    {
        _open.Remove(purchase.Uid);
        if (purchase.IsPaidInStore) IAPService.RemoveFailedPurchase(purchase.PaymentData.Id);
        Settled.Raise(purchase, nameof(TransactionModule));
    }

    private StorePurchaseState GetStoreState(Transaction purchase)
    {
        if (!purchase.IsPaidInStore) return StorePurchaseState.NotInvolved;
        if (FindOrder(purchase) != null) return StorePurchaseState.Paid;
        if (FindRefusal(purchase) != null) return StorePurchaseState.Refused;
        return IAPService.IsOpen ? StorePurchaseState.None : StorePurchaseState.Unknown;
    }

    /// <summary>Returns the store's reason. If the game was closed during the payment, the store has none, and the purchase counts as cancelled.</summary>
    private string GetRefusalReason(Transaction purchase) =>
        PaymentResultType.FromPurchaseFailureReason(FindRefusal(purchase)?.Reason ?? PurchaseFailureReason.UserCancelled);

    private PurchaseFailureDescription? FindRefusal(Transaction purchase) =>
        IAPService.FailedPurchases.FirstOrDefault(failure => purchase.Matches(failure.Uid, failure.ProductId));

    private StoreOrder? FindOrder(Transaction purchase) =>
        IAPService.CompletedPurchases.FirstOrDefault(order => purchase.Matches(order.Uid, order.ProductId) && !WasGranted(order));

    /// <summary>
    /// Whether an order without a uid has already been granted. It then can't pay for another purchase of the same product. Orders without a receipt can't be
    /// recognised, and it's better to grant one twice than never.
    /// </summary>
    private bool WasGranted(StoreOrder order) => order is { Uid: "", Receipt: not "" } && Payments.IsClaimed(GetKey(order));

    /// <summary>
    /// Returns the key that records that an order without a uid was granted. Only its receipt distinguishes it from other orders for the same product. By the
    /// length of the hash, <see cref="RewardGranter.ForgetOldKeys"/> recognises that the key won't be needed forever.
    /// </summary>
    private static string GetKey(StoreOrder order) => $"order_{Convert.ToHexString(SHA256.HashData(Encoding.UTF8.GetBytes(order.Receipt)))[..12]}";

    /// <summary>Handles the orders that belong to none of the open purchases.</summary>
    private void HandleLateOrders()
    {
        foreach (var order in IAPService.CompletedPurchases.ToArray())
        {
            var isAwaited = OpenPurchases.Any(purchase => FindOrder(purchase) == order);
            if (!isAwaited && !_handledOrders.Contains(order)) HandleLateOrder(order);
        }
    }

    private void HandleLateOrder(StoreOrder order)
    {
        if (WasGranted(order))
        {
            ConfirmLate(order);
            return;
        }
        var purchase = Payments.Find(order.Uid, order.ProductId);
        if (purchase == null)
        {
            _handledOrders.Add(order);
            Log.Error($"[TransactionModule] The store delivered {order.ProductId}, but no purchase matches");
            return;
        }
        switch (PurchaseRules.GetLateOrderStep(purchase.TransactionState))
        {
            case LateOrderStep.Resume:
                Move(purchase, TransactionState.RewardPending);
                _open.Add(purchase.Uid, new OpenPurchase(purchase));
                break;
            case LateOrderStep.Confirm:
                ConfirmLate(order);
                break;
            case LateOrderStep.Leave:
                _handledOrders.Add(order);
                break;
        }
    }

    private void ConfirmLate(StoreOrder order)
    {
        _handledOrders.Add(order);
        SaveAndConfirm(order).LogFailure($"[TransactionModule] Could not confirm the order for {order.ProductId}");
    }

    /// <summary>A purchase that hasn't ended, with everything that only matters until then.</summary>
    private sealed class OpenPurchase(Transaction purchase)
    {
        public Transaction Purchase { get; } = purchase;

        /// <summary>Whether the purchase was unfinished when the game was last closed.</summary>
        public bool IsLeftOver { get; init; }

        /// <summary>Whether the items are being granted and saved. Until that is done, there is no next step.</summary>
        public bool IsBeingCompleted { get; set; }
    }
}
