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
using Varnolo.Ui.Widgets;

namespace Varnolo.Economy.Payments;

/// <summary>
/// Starts payments and shows the player how they go. Whoever sells something uses <see cref="PurchaseFlow"/>.
/// </summary>
public sealed class PaymentManager() : BaseService(autoInitialize: true), IDisposable
{
    /// <summary>A notice that cannot be shown keeps no purchase waiting.</summary>
    private static readonly TimeSpan NoticePatience = TimeSpan.FromSeconds(2);

    private const int LongestLoading = 60;

    /// <summary>The purchases that somebody waits for, and how to send him away if he need not.</summary>
    private readonly Dictionary<string, Action?> _started = [];

    private IIAPService _stagixIAPService = null!;
    private IWalletDataProvider _walletDataProvider = null!;
    private IPaymentsDataProvider _paymentsDataProvider = null!;
    private ITransactionModule _transactionModule = null!;
    private PlayerProfileLoader _playerProfileLoader = null!;
    private ITrackingManager _trackingManager = null!;
    private ISingularSDK _attribution = null!;
    private IGameStateService _gameStateService = null!;
    private IFeaturesConfigProvider _featuresConfigProvider = null!;
    private UIService _uiService = null!;
    private IGatewayService _gatewayService = null!;
    private PlayerProfile _playerProfile = null!;
    private Stagenode? _notices;

    public ITransactionModule TransactionModule => _transactionModule;

    public bool IsPaymentPendingPopupShowing => _uiService.CurrentPopup == PopupMenu.PaymentPending;

    public bool IsPaymentInProgress(IPaymentData payment) => _transactionModule.IsPaymentInProgress(payment.Id);

    /// <summary>Whether something can be bought for money now. If not, the player has been told.</summary>
    public async Task<bool> IsOnline()
    {
        if (_gatewayService.IsCheckingConnectivity) return false;
        if (await _gatewayService.IsOnlineAsync())
        {
            await _stagixIAPService.Connect();
            return true;
        }
        _uiService.ShowPopup(PopupMenu.Offline);
        return false;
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

    public void TellLater() => ShowNotice("Your purchase arrives as soon as it is paid.");

    /// <summary>Subscribe to the purchase at <see cref="TransactionModule"/> first: its outcome comes from there.</summary>
    /// <param name="sendAway">Told when the payment takes so long that nobody should wait for it.</param>
    public void ProcessPayment(string uid, IPaymentData payment, RewardData rewards, Action? sendAway = null)
    {
        var isKnown = _paymentsDataProvider.HasTransactionWithUid(uid);
        var transaction = new Transaction(uid, payment, rewards);
        if (IsPaymentInProgress(payment)) transaction.Move(TransactionState.Failed, PaymentResultType.ExistingPurchasePending);
        _started[uid] = sendAway;
        // Nobody pays twice under one id.
        if (!_transactionModule.TryAddTransaction(uid, transaction) || !transaction.IsPending) return;
        if (payment is WalletPaymentData price) PayFromWallet(price);
        else PayInStore(transaction, withNotice: !isKnown).LogFailure($"[PaymentManager] {payment.Id} cannot be bought");
    }

    public void Dispose()
    {
        if (Initialized) _transactionModule.Settled -= OnSettled;
    }

    public override void ResolveDependencies(ServiceDependencyResolver dependencyResolver)
    {
        dependencyResolver.Inject(out _stagixIAPService);
        dependencyResolver.Inject(out _walletDataProvider);
        dependencyResolver.Inject(out _paymentsDataProvider);
        dependencyResolver.Inject(out _transactionModule);
        dependencyResolver.Inject(out _playerProfileLoader);
        dependencyResolver.Inject(out _trackingManager);
        dependencyResolver.Inject(out _attribution);
        dependencyResolver.Inject(out _gameStateService);
        dependencyResolver.Inject(out _featuresConfigProvider);
        dependencyResolver.Inject(out _uiService);
        dependencyResolver.Inject(out _gatewayService);
    }

    protected override async Task OnInitialize()
    {
        _transactionModule.Settled += OnSettled;
        _playerProfile = await _playerProfileLoader.Initialize();
        await Task.WhenAll(_featuresConfigProvider.Initialize(force: false), _transactionModule.Initialize());
    }

    /// <summary>The price and the claim to the things change hands at one stroke, so one save holds both or neither.</summary>
    private void PayFromWallet(WalletPaymentData price) => _transactionModule.UpdatePendingPaymentTransaction(
        price.Id, _walletDataProvider.TrySubtractDeferred(price.Id, price.Amount), PaymentResultType.InsufficientFunds);

    /// <summary>Whatever happens while the store's sheet is open, the game knows what was being bought.</summary>
    private async Task PayInStore(Transaction transaction, bool withNotice)
    {
        var productId = transaction.PaymentData.Id;
        var save = _gameStateService.SaveImmediate();
        if (withNotice) await ShowPendingPopup();
        if ((await save).IsSuccess) _stagixIAPService.InitiatePurchase(productId, transaction.Uid);
        else _transactionModule.UpdatePendingPaymentTransaction(productId, isSuccessful: false, PaymentResultType.PurchasingUnavailable);
    }

    private async Task ShowPendingPopup()
    {
        if (!_uiService.CanShowPopup(PopupMenu.PaymentPending)) return;
        var shown = new TaskCompletionSource();
        _uiService.OnPopupShown += OnShown;
        _uiService.ShowPopup(PopupMenu.PaymentPending);
        await Task.WhenAny(shown.Task, Task.Delay(NoticePatience));
        _uiService.OnPopupShown -= OnShown;

        void OnShown(PopupMenu popup)
        {
            if (popup == PopupMenu.PaymentPending) shown.TrySetResult();
        }
    }

    private void ClosePendingPopupIfNeeded()
    {
        if (IsPaymentPendingPopupShowing) _uiService.GoBackPopup();
    }

    /// <summary>While the game still loads, nobody would read it.</summary>
    private async void ShowNotice(string text)
    {
        for (var wait = 0; wait < LongestLoading && _uiService.CurrentMenu == GameMenu.None; wait++) await Task.Delay(TimeSpan.FromSeconds(1));
        if (_notices == null) Stage.Current.Scenes.Persistent.Add(_notices = new Stagenode("Notices").Fill());
        Notice.Show(_notices, text);
    }

    private void OnSettled(Transaction transaction)
    {
        var isAwaited = _started.Remove(transaction.Uid);
        switch (transaction.TransactionState)
        {
            case TransactionState.Complete when transaction.IsPaidInStore:
                LogPaymentTrackingOnComplete(transaction.PaymentData);
                ClosePendingPopupIfNeeded();
                if (!isAwaited) ShowNotice("Your purchase has arrived.");
                break;
            case TransactionState.Failed when transaction.IsPaidInStore:
                HandleIAPPaymentFailed(transaction, isAwaited);
                break;
            case TransactionState.Failed:
                HandleWalletPaymentFailed(transaction);
                break;
            case TransactionState.RewardPending when isAwaited:
                ClosePendingPopupIfNeeded();
                ShowNotice("Paid. Your things arrive at the next start.");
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
        var (id, price) = (data.ProductId, _stagixIAPService.GetLocalizedPrice(data.ProductId));
        var (currency, usdPrice) = (_stagixIAPService.GetIsoCurrencyCode(id), _stagixIAPService.GetUSDPriceFromProductId(id));
        if (!_featuresConfigProvider.GetFeatureState("paymentsSaveRework"))
            _playerProfile.PurchaseProfile.AddPurchase(new(data.ProductType, data.ProductSubType, data.Source, id, price, usdPrice, currency, DateTime.UtcNow));
        _trackingManager.LogPurchaseSuccessful(currency, price, usdPrice, data.Source, id, _stagixIAPService.GetProductName(id));
        _attribution.InAppPurchase(id, price, currency);
    }

    private void HandleIAPPaymentFailed(Transaction transaction, bool isAwaited)
    {
        if (transaction.PaymentData is StagixIAPPaymentData { IAPData: { ProductId: var id } data })
        {
            _trackingManager.LogPurchaseFailed(
                _stagixIAPService.GetIsoCurrencyCode(id), _stagixIAPService.GetLocalizedPrice(id), 0, data.Source, id, _stagixIAPService.GetProductName(id), transaction.FailureReason);
        }
        if (!isAwaited) ShowNotice("A payment did not go through.");
        else if (transaction.FailureReason == PaymentResultType.UserCancelled) ClosePendingPopupIfNeeded();
        else _uiService.ShowPopup(PopupMenu.PaymentFailed, replaceCurrentPopup: true);
    }

    private void HandleWalletPaymentFailed(Transaction transaction)
    {
        var popup = (transaction.FailureReason, transaction.PaymentData.Id) switch
        {
            (PaymentResultType.InsufficientFunds, WalletConst.CoinID) => PopupMenu.CoinPurchaseFailedPopup,
            (PaymentResultType.InsufficientFunds, WalletConst.GemID) => PopupMenu.GemsPurchasePopup,
            _ => PopupMenu.PaymentFailed,
        };
        _uiService.ShowPopup(popup, replaceCurrentPopup: popup == PopupMenu.PaymentFailed);
    }
}
