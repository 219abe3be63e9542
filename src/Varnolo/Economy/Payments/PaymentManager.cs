using Stagix;
using Varnolo.Core.Services;
using Varnolo.Core.Timing;
using Varnolo.Economy.Store;
using Varnolo.Online;
using Varnolo.Players.Wallets;
using Varnolo.Save;
using Varnolo.Ui.Navigation;

namespace Varnolo.Economy.Payments;

/// <summary>Notifies players about payments they're no longer waiting for.</summary>
public interface IPaymentNotices : IService
{
    /// <summary>Shows a brief notice.</summary>
    void Show(CombinedText text);

    /// <summary>Shows the player which items have arrived, once no match or popup needs their attention.</summary>
    void ShowDeliveredItems(RewardData rewards);
}

/// <summary>Takes payments and shows the player their progress. To sell something, use <see cref="PurchaseFlow"/>.</summary>
public sealed partial class PaymentManager() : BaseService(autoInitialize: true)
{
    /// <summary>The maximum time to wait for the popup about a pending payment, which may never appear.</summary>
    private static readonly TimeSpan NoticeTimeout = TimeSpan.FromSeconds(2);

    /// <summary>The buyers who are still waiting for the end of their purchase.</summary>
    private readonly Dictionary<Transaction, TaskCompletionSource<PurchaseResult>> _buyers = [];

    [Injected] private partial IIAPService IAPService { get; }
    [Injected] private partial IWalletDataProvider Wallet { get; }
    [Injected] internal partial IPaymentsDataProvider Payments { get; }
    [Injected] public partial ITransactionModule TransactionModule { get; }
    [Injected] private partial PurchaseReports Reports { get; }
    [Injected] private partial IGameStateService Saves { get; }
    [Injected] private partial UIService UIService { get; }
    [Injected] private partial IGatewayService GatewayService { get; }
    [Injected] private partial IPaymentNotices Notices { get; }

    public bool IsPaymentPendingPopupShowing => UIService.CurrentPopup == PopupMenu.PaymentPending;

    public bool IsPaymentInProgress(IPaymentData payment) => TransactionModule.IsPaymentInProgress(payment.Id);

    /// <summary>Connects to the store. If the player is offline, returns false and tells them, unless they have left the screen.</summary>
    public async Task<bool> TryConnect()
    {
        if (!await UIService.CanGoOnline(GatewayService)) return false;
        await IAPService.Connect();
        return true;
    }

    /// <summary>Takes the payment for a new purchase. Completes when the purchase has ended, or when its buyer has stopped waiting.</summary>
    /// <param name="showsPopup">Whether to show a popup while the player pays in the store.</param>
    public Task<PurchaseResult> Pay(Transaction purchase, bool showsPopup = true)
    {
        var buyer = new TaskCompletionSource<PurchaseResult>(TaskCreationOptions.RunContinuationsAsynchronously);
        _buyers[purchase] = buyer;
        if (IsPaymentInProgress(purchase.PaymentData)) purchase.Move(TransactionState.Failed, PaymentResultType.ExistingPurchasePending);
        // Add it even if it has failed, so that the module notifies the buyer. If it was added before, it has already been charged.
        var isAdded = TransactionModule.TryAdd(purchase);
        if (isAdded && purchase.IsPending) Charge(purchase, showsPopup);
        return buyer.Task;
    }

    /// <summary>Lets buyers continue if the store takes too long. They're notified when the items arrive.</summary>
    public void StopWaiting()
    {
        foreach (var (purchase, buyer) in _buyers.ToArray())
        {
            if (!purchase.IsPaidInStore) continue;
            _buyers.Remove(purchase);
            buyer.SetResult(new PurchaseResult(IsComplete: false, PaymentResultType.TransactionTimedOut, purchase.RewardData));
        }
        ShowPaymentDelayed();
    }

    public void ShowPaymentDelayed() => Notices.Show(Phrases.PaymentLater);

    public void ShowPaymentFailed() => Notices.Show(Phrases.PaymentOneFailed);

    protected override async Task OnInitialize()
    {
        TransactionModule.Settled += OnSettled;
        Own(new Subscription(() => TransactionModule.Settled -= OnSettled));
        await Reports.Initialize();
        await TransactionModule.Initialize();
    }

    private void Charge(Transaction purchase, bool showsPopup)
    {
        if (purchase.PaymentData is WalletPaymentData price) ChargeWallet(purchase, price);
        else ChargeInStore(purchase, showsPopup).LogFailure($"[PaymentManager] Could not start the payment for {purchase.PaymentData.Id}");
    }

    /// <summary>Takes the price and marks the purchase as paid in one step, so that a save contains both or neither.</summary>
    private void ChargeWallet(Transaction purchase, WalletPaymentData price)
    {
        if (Wallet.TrySubtractDeferred(price.Id, price.Amount)) TransactionModule.AcceptPayment(purchase);
        else TransactionModule.RefusePayment(purchase, PaymentResultType.InsufficientFunds);
    }

    /// <summary>Starts a payment in the store. Saves first, so that the game knows what was being bought if it's closed during the payment.</summary>
    private async Task ChargeInStore(Transaction purchase, bool showsPopup)
    {
        var save = Saves.SaveImmediate();
        if (showsPopup) await ShowPendingPopup();
        var isSaved = (await save).IsSuccess;
        if (isSaved) IAPService.InitiatePurchase(purchase.PaymentData.Id, purchase.Uid);
        else TransactionModule.RefusePayment(purchase, PaymentResultType.PurchasingUnavailable);
    }

    private async Task ShowPendingPopup()
    {
        if (!UIService.HasView(PopupMenu.PaymentPending)) return;
        var shown = new TaskCompletionSource();
        UIService.OnPopupShown += OnShown;
        UIService.ShowPopup(PopupMenu.PaymentPending);
        await Task.WhenAny(shown.Task, Task.Delay(NoticeTimeout, GameClock.Instance));
        UIService.OnPopupShown -= OnShown;

        void OnShown(PopupMenu popup)
        {
            if (popup == PopupMenu.PaymentPending) shown.TrySetResult();
        }
    }

    private void ClosePendingPopupIfNeeded()
    {
        if (IsPaymentPendingPopupShowing) UIService.GoBackPopup();
    }

    private void OnSettled(Transaction purchase)
    {
        var isAwaited = _buyers.Remove(purchase, out var buyer);
        try
        {
            ReportAndShowOutcome(purchase, isAwaited);
        }
        finally
        {
            var isComplete = purchase.TransactionState == TransactionState.Complete;
            buyer?.SetResult(new PurchaseResult(isComplete, purchase.FailureReason, purchase.RewardData));
        }
    }

    /// <param name="isAwaited">Whether the player is still waiting for the purchase. If not, they're doing something else by now.</param>
    private void ReportAndShowOutcome(Transaction purchase, bool isAwaited)
    {
        switch (purchase.TransactionState)
        {
            case TransactionState.Complete when purchase.IsPaidInStore:
                Reports.RecordCompleted(purchase);
                ClosePendingPopupIfNeeded();
                if (!isAwaited) Notices.ShowDeliveredItems(purchase.RewardData);
                break;
            case TransactionState.Failed when purchase.IsPaidInStore:
                Reports.ReportFailed(purchase);
                if (isAwaited) ShowFailureInPopup(purchase.FailureReason);
                else ShowFailureAsNotice(purchase.FailureReason);
                break;
            case TransactionState.Failed:
                ShowWalletFailure(purchase);
                break;
            // The items couldn't be granted.
            case TransactionState.RewardPending when isAwaited:
                ClosePendingPopupIfNeeded();
                Notices.Show(Phrases.PaymentNextStart);
                break;
        }
    }

    /// <summary>Replaces the popup of the pending payment. Players who have cancelled the payment already know.</summary>
    private void ShowFailureInPopup(string reason)
    {
        if (reason == PaymentResultType.UserCancelled) ClosePendingPopupIfNeeded();
        else UIService.ShowPopup(PopupMenu.PaymentFailed, replaceCurrentPopup: true);
    }

    /// <summary>Shows a brief notice. After a timeout, the player has already been told that the payment may still arrive.</summary>
    private void ShowFailureAsNotice(string reason)
    {
        if (reason is not (PaymentResultType.UserCancelled or PaymentResultType.TransactionTimedOut)) ShowPaymentFailed();
    }

    private void ShowWalletFailure(Transaction purchase)
    {
        var popup = (purchase.FailureReason, purchase.PaymentData.Id) switch
        {
            (PaymentResultType.InsufficientFunds, WalletConst.CoinID) => PopupMenu.CoinPurchaseFailedPopup,
            (PaymentResultType.InsufficientFunds, WalletConst.GemID) => PopupMenu.GemsPurchasePopup,
            _ => PopupMenu.PaymentFailed,
        };
        // After the popups about missing coins or gems, the player returns to the current one.
        UIService.ShowPopup(popup, replaceCurrentPopup: popup == PopupMenu.PaymentFailed);
    }
}
