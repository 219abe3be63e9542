using Stagix;
using Varnolo.Config;
using Varnolo.Core.Services;
using Varnolo.Core.Timing;
using Varnolo.Economy.Store;
using Varnolo.Online;
using Varnolo.Players;
using Varnolo.Players.Profiles;
using Varnolo.Players.Wallets;
using Varnolo.Save;
using Varnolo.Tracking;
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

/// <summary>Starts payments and shows the player their progress. To sell something, use <see cref="PurchaseFlow"/>.</summary>
public sealed partial class PaymentManager() : BaseService(autoInitialize: true)
{
    /// <summary>The maximum time to wait for the popup about a pending payment, which may never appear.</summary>
    private static readonly TimeSpan NoticeTimeout = TimeSpan.FromSeconds(2);

    /// <summary>Purchases whose callers are waiting, by id. The callback lets the caller continue before the payment ends, unless it is null.</summary>
    private readonly Dictionary<string, Action?> _waitingBuyers = [];

    [Injected] private partial IIAPService IAPService { get; }
    [Injected] private partial IWalletDataProvider Wallet { get; }
    [Injected] private partial IPaymentsDataProvider Payments { get; }
    [Injected] public partial ITransactionModule TransactionModule { get; }
    [Injected] private partial PlayerProfileLoader PlayerProfileLoader { get; }
    [Injected] private partial ITrackingManager TrackingManager { get; }
    [Injected] private partial ISingularSDK Singular { get; }
    [Injected] private partial IGameStateService Saves { get; }
    [Injected] private partial IFeaturesConfigProvider Features { get; }
    [Injected] private partial UIService UIService { get; }
    [Injected] private partial IGatewayService GatewayService { get; }
    [Injected] private partial IPaymentNotices Notices { get; }

    private PlayerProfile _playerProfile = null!;

    public bool IsPaymentPendingPopupShowing => UIService.CurrentPopup == PopupMenu.PaymentPending;

    public bool IsPaymentInProgress(IPaymentData payment) => TransactionModule.IsPaymentInProgress(payment.Id);

    /// <summary>Connects to the store. If the player is offline, returns false and tells them, unless they have left the screen.</summary>
    public async Task<bool> TryConnect()
    {
        if (!await UIService.CanGoOnline(GatewayService)) return false;
        await IAPService.Connect();
        return true;
    }

    /// <summary>Lets buyers continue if the store takes too long. They're notified when the items arrive.</summary>
    public void StopWaiting()
    {
        foreach (var (uid, releaseBuyer) in _waitingBuyers.ToArray())
        {
            if (releaseBuyer == null) continue;
            _waitingBuyers.Remove(uid);
            releaseBuyer();
        }
        ShowPaymentDelayed();
    }

    public void ShowPaymentDelayed() => ShowNotice(Phrases.PaymentLater);

    public void ShowPaymentFailed() => ShowNotice(Phrases.PaymentOneFailed);

    /// <summary>Starts a payment. To get its outcome, subscribe to the purchase in <see cref="TransactionModule"/> first.</summary>
    /// <param name="releaseBuyer">Called if the payment takes so long that the buyer shouldn't wait for it.</param>
    public void ProcessPayment(string uid, IPaymentData payment, RewardData rewards, Action? releaseBuyer = null)
    {
        // If a caller repeats a purchase with the same id, the player has already seen the popup.
        var isRepeated = Payments.HasTransactionWithUid(uid);
        var transaction = new Transaction(uid, payment, rewards);
        var isRefused = IsPaymentInProgress(payment);
        if (isRefused) transaction.Move(TransactionState.Failed, PaymentResultType.ExistingPurchasePending);
        _waitingBuyers[uid] = releaseBuyer;
        // Add a refused purchase to the log, too, because that also notifies its buyer.
        var isAdded = TransactionModule.TryAddTransaction(uid, transaction);
        // If the log already contains a purchase with this id, don't charge for it again.
        if (isRefused || !isAdded) return;
        if (payment is WalletPaymentData price) PayFromWallet(price);
        else PayInStore(transaction, showsPopup: !isRepeated).LogFailure($"[PaymentManager] Could not start the payment for {payment.Id}");
    }

    protected override async Task OnInitialize()
    {
        TransactionModule.Settled += OnSettled;
        Own(new Subscription(() => TransactionModule.Settled -= OnSettled));
        _playerProfile = await PlayerProfileLoader.Initialize();
        await Task.WhenAll(Features.Initialize(force: false), TransactionModule.Initialize());
    }

    /// <summary>Takes the price and marks the purchase as paid in one step, so that a save contains both or neither.</summary>
    private void PayFromWallet(WalletPaymentData price)
    {
        var isPaid = Wallet.TrySubtractDeferred(price.Id, price.Amount);
        // The id is that of the currency. Only one payment in each currency can be pending.
        TransactionModule.UpdatePendingPaymentTransaction(price.Id, isPaid, failureReason: PaymentResultType.InsufficientFunds);
    }

    /// <summary>Starts a payment in the store. Saves first, so that the game knows what was being bought if it's closed during the payment.</summary>
    private async Task PayInStore(Transaction transaction, bool showsPopup)
    {
        var productId = transaction.PaymentData.Id;
        var save = Saves.SaveImmediate();
        if (showsPopup) await ShowPendingPopup();
        var isSaved = (await save).IsSuccess;
        if (isSaved) IAPService.InitiatePurchase(productId, transaction.Uid);
        else TransactionModule.UpdatePendingPaymentTransaction(productId, isSuccessful: false, PaymentResultType.PurchasingUnavailable);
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

    private void ShowNotice(CombinedText text) => Notices.Show(text);

    private void OnSettled(Transaction transaction)
    {
        var isAwaited = _waitingBuyers.Remove(transaction.Uid);
        switch (transaction.TransactionState)
        {
            case TransactionState.Complete when transaction.IsPaidInStore:
                // With this feature, the game reads purchases from the payments instead of the profile.
                var usesProfile = !Features.GetFeatureState("paymentsSaveRework");
                if (usesProfile) AddToProfile(transaction.PaymentData);
                LogPaymentTrackingOnComplete(transaction.PaymentData);
                ClosePendingPopupIfNeeded();
                if (!isAwaited) Notices.ShowDeliveredItems(transaction.RewardData);
                break;
            case TransactionState.Failed when transaction.IsPaidInStore:
                HandleIAPPaymentFailed(transaction, isAwaited);
                break;
            case TransactionState.Failed:
                HandleWalletPaymentFailed(transaction);
                break;
            // The items couldn't be granted.
            case TransactionState.RewardPending when isAwaited:
                ClosePendingPopupIfNeeded();
                ShowNotice(Phrases.PaymentNextStart);
                break;
        }
    }

    /// <summary>Adds a completed purchase to the profile, where earlier versions of the game look for it.</summary>
    private void AddToProfile(IPaymentData payment)
    {
        if (payment is not StagixIAPPaymentData { IAPData: { } data }) return;
        var id = data.ProductId;
        _playerProfile.PurchaseProfile.AddPurchase(new(
            data.ProductType,
            data.ProductSubType,
            data.Source,
            id,
            IAPService.GetLocalizedPrice(id),
            IAPService.GetUSDPriceFromProductId(id),
            IAPService.GetIsoCurrencyCode(id),
            GameClock.UtcNow));
    }

    /// <summary>Reports a completed purchase.</summary>
    private void LogPaymentTrackingOnComplete(IPaymentData payment)
    {
        if (payment is not StagixIAPPaymentData { IAPData: { } data })
        {
            Log.Error("[PaymentManager] Trying to log an IAP transaction but IAPData is null");
            return;
        }
        var id = data.ProductId;
        var price = IAPService.GetLocalizedPrice(id);
        var currency = IAPService.GetIsoCurrencyCode(id);
        TrackingManager.LogPurchaseSuccessful(new()
        {
            Currency = currency,
            Price = price,
            UsdPrice = IAPService.GetUSDPriceFromProductId(id),
            Source = data.Source,
            ProductId = id,
            ProductName = IAPService.GetProductName(id),
        });
        Singular.InAppPurchase(id, price, currency);
    }

    /// <summary>Reports a failed purchase, and tells the player about it unless they already know.</summary>
    private void HandleIAPPaymentFailed(Transaction transaction, bool isAwaited)
    {
        if (transaction.PaymentData is StagixIAPPaymentData { IAPData: { ProductId: var id } data })
        {
            var purchase = new PurchaseReport
            {
                Currency = IAPService.GetIsoCurrencyCode(id),
                Price = IAPService.GetLocalizedPrice(id),
                // Failed purchases are always reported with a dollar price of 0.
                UsdPrice = 0,
                Source = data.Source,
                ProductId = id,
                ProductName = IAPService.GetProductName(id),
            };
            TrackingManager.LogPurchaseFailed(purchase, transaction.FailureReason);
        }
        var isCancelled = transaction.FailureReason == PaymentResultType.UserCancelled;
        if (isAwaited)
        {
            // The player is still looking at the popup of the pending payment.
            if (isCancelled) ClosePendingPopupIfNeeded();
            else UIService.ShowPopup(PopupMenu.PaymentFailed, replaceCurrentPopup: true);
            return;
        }
        // The player is doing something else, so only show a brief notice. After a timeout, they have been told that the payment may still arrive.
        var hasTimedOut = transaction.FailureReason == PaymentResultType.TransactionTimedOut;
        if (!isCancelled && !hasTimedOut) ShowPaymentFailed();
    }

    private void HandleWalletPaymentFailed(Transaction transaction)
    {
        var popup = (transaction.FailureReason, transaction.PaymentData.Id) switch
        {
            (PaymentResultType.InsufficientFunds, WalletConst.CoinID) => PopupMenu.CoinPurchaseFailedPopup,
            (PaymentResultType.InsufficientFunds, WalletConst.GemID) => PopupMenu.GemsPurchasePopup,
            _ => PopupMenu.PaymentFailed,
        };
        // After the popups about missing coins or gems, the player returns to the current one.
        UIService.ShowPopup(popup, replaceCurrentPopup: popup == PopupMenu.PaymentFailed);
    }
}
