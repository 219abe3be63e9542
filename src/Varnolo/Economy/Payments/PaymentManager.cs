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

/// <summary>Tells the player what becomes of a payment that he no longer waits for.</summary>
public interface IPaymentNotices : IService
{
    /// <summary>Says it in passing.</summary>
    void Show(CombinedText text);

    /// <summary>Shows him what has arrived, as soon as he has time for it.</summary>
    void Thank(RewardData things);
}

/// <summary>
/// Starts payments and shows the player how they go. Whoever sells something uses <see cref="PurchaseFlow"/>.
/// </summary>
public sealed partial class PaymentManager() : BaseService(autoInitialize: true)
{
    /// <summary>A notice that cannot be shown keeps no purchase waiting.</summary>
    private static readonly TimeSpan NoticePatience = TimeSpan.FromSeconds(2);

    /// <summary>The purchases that somebody waits for, and how to send him away if he need not.</summary>
    private readonly Dictionary<string, Action?> _started = [];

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

    /// <summary>Whether something can be bought for money now. If not, the player has been told, unless he has gone on.</summary>
    public async Task<bool> IsOnline()
    {
        if (!await UIService.CanGoOnline(GatewayService)) return false;
        await IAPService.Connect();
        return true;
    }

    /// <summary>The store takes its time. The player goes on, and hears of it when his things arrive.</summary>
    public void StopWaiting()
    {
        foreach (var (uid, sendAway) in _started.ToArray())
        {
            if (sendAway == null) continue;
            _started.Remove(uid);
            sendAway();
        }
        TellLater();
    }

    public void TellLater() => ShowNotice(Phrases.PaymentLater);

    public void TellFailed() => ShowNotice(Phrases.PaymentOneFailed);

    /// <summary>Subscribe to the purchase at <see cref="TransactionModule"/> first: its outcome comes from there.</summary>
    /// <param name="sendAway">Told when the payment takes so long that nobody should wait for it.</param>
    public void ProcessPayment(string uid, IPaymentData payment, RewardData rewards, Action? sendAway = null)
    {
        var isKnown = Payments.HasTransactionWithUid(uid);
        var transaction = new Transaction(uid, payment, rewards);
        if (IsPaymentInProgress(payment)) transaction.Move(TransactionState.Failed, PaymentResultType.ExistingPurchasePending);
        _started[uid] = sendAway;
        // Nobody pays twice under one id.
        if (!TransactionModule.TryAddTransaction(uid, transaction) || !transaction.IsPending) return;
        if (payment is WalletPaymentData price) PayFromWallet(price);
        else PayInStore(transaction, withNotice: !isKnown).LogFailure($"[PaymentManager] {payment.Id} cannot be bought");
    }

    protected override async Task OnInitialize()
    {
        TransactionModule.Settled += OnSettled;
        Own(new Subscription(() => TransactionModule.Settled -= OnSettled));
        _playerProfile = await PlayerProfileLoader.Initialize();
        await Task.WhenAll(Features.Initialize(force: false), TransactionModule.Initialize());
    }

    /// <summary>The price and the claim to the things change hands at one stroke, so one save holds both or neither.</summary>
    private void PayFromWallet(WalletPaymentData price) => TransactionModule.UpdatePendingPaymentTransaction(
        price.Id, Wallet.TrySubtractDeferred(price.Id, price.Amount), PaymentResultType.InsufficientFunds);

    /// <summary>Whatever happens while the store's sheet is open, the game knows what was being bought.</summary>
    private async Task PayInStore(Transaction transaction, bool withNotice)
    {
        var productId = transaction.PaymentData.Id;
        var save = Saves.SaveImmediate();
        if (withNotice) await ShowPendingPopup();
        if ((await save).IsSuccess) IAPService.InitiatePurchase(productId, transaction.Uid);
        else TransactionModule.UpdatePendingPaymentTransaction(productId, isSuccessful: false, PaymentResultType.PurchasingUnavailable);
    }

    private async Task ShowPendingPopup()
    {
        if (!UIService.CanShowPopup(PopupMenu.PaymentPending)) return;
        var shown = new TaskCompletionSource();
        UIService.OnPopupShown += OnShown;
        UIService.ShowPopup(PopupMenu.PaymentPending);
        await Task.WhenAny(shown.Task, Task.Delay(NoticePatience, GameClock.Instance));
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
        var isAwaited = _started.Remove(transaction.Uid);
        switch (transaction.TransactionState)
        {
            case TransactionState.Complete when transaction.IsPaidInStore:
                LogPaymentTrackingOnComplete(transaction.PaymentData);
                ClosePendingPopupIfNeeded();
                if (!isAwaited) Notices.Thank(transaction.RewardData);
                break;
            case TransactionState.Failed when transaction.IsPaidInStore:
                HandleIAPPaymentFailed(transaction, isAwaited);
                break;
            case TransactionState.Failed:
                HandleWalletPaymentFailed(transaction);
                break;
            case TransactionState.RewardPending when isAwaited:
                ClosePendingPopupIfNeeded();
                ShowNotice(Phrases.PaymentNextStart);
                break;
        }
    }

    private void LogPaymentTrackingOnComplete(IPaymentData payment)
    {
        if (payment is not StagixIAPPaymentData { IAPData: { } data })
        {
            Log.Error("[PaymentManager] Trying to log an IAP transaction but IAPData is null");
            return;
        }
        var id = data.ProductId;
        var price = IAPService.GetLocalizedPrice(data.ProductId);
        var currency = IAPService.GetIsoCurrencyCode(id);
        var usdPrice = IAPService.GetUSDPriceFromProductId(id);
        if (!Features.GetFeatureState("paymentsSaveRework"))
            _playerProfile.PurchaseProfile.AddPurchase(new(
                data.ProductType, data.ProductSubType, data.Source, id, price, usdPrice, currency, GameClock.UtcNow));
        TrackingManager.LogPurchaseSuccessful(currency, price, usdPrice, data.Source, id, IAPService.GetProductName(id));
        Singular.InAppPurchase(id, price, currency);
    }

    private void HandleIAPPaymentFailed(Transaction transaction, bool isAwaited)
    {
        if (transaction.PaymentData is StagixIAPPaymentData { IAPData: { ProductId: var id } data })
        {
            TrackingManager.LogPurchaseFailed(
                IAPService.GetIsoCurrencyCode(id), IAPService.GetLocalizedPrice(id), 0, data.Source, id, IAPService.GetProductName(id),
                transaction.FailureReason);
        }
        // What is only late may still arrive, as the player has been told; and who left the store's sheet knows it.
        if (!isAwaited && transaction.FailureReason is PaymentResultType.TransactionTimedOut or PaymentResultType.UserCancelled) return;
        if (!isAwaited) TellFailed();
        else if (transaction.FailureReason == PaymentResultType.UserCancelled) ClosePendingPopupIfNeeded();
        else UIService.ShowPopup(PopupMenu.PaymentFailed, replaceCurrentPopup: true);
    }

    private void HandleWalletPaymentFailed(Transaction transaction)
    {
        var popup = (transaction.FailureReason, transaction.PaymentData.Id) switch
        {
            (PaymentResultType.InsufficientFunds, WalletConst.CoinID) => PopupMenu.CoinPurchaseFailedPopup,
            (PaymentResultType.InsufficientFunds, WalletConst.GemID) => PopupMenu.GemsPurchasePopup,
            _ => PopupMenu.PaymentFailed,
        };
        UIService.ShowPopup(popup, replaceCurrentPopup: popup == PopupMenu.PaymentFailed);
    }
}
