/*
 * Stands between the game and the platform's store, and keeps two lists: paid orders until they
 * are confirmed, and failures until they are removed. Events from the store are handled on the
 * main thread, where an order's receipt is checked before the order is listed and announced. An
 * order that doesn't pass is listed as a failure instead. The handlers must be attached before
 * connecting, because the store delivers its unconfirmed orders again during that call.
 */
using Stagix;
using Varnolo.Core.Services;
using Varnolo.Core.Timing;
using Varnolo.Online;

namespace Varnolo.Economy.Store;

/// <summary>Sells through the test store, which takes no money. A real store would be another <see cref="IPlatformStore"/>.</summary>
internal sealed partial class StagixIAPService() : BaseService(autoInitialize: false), IIAPService
{
    private readonly List<StoreOrder> _completedPurchases = [];
    private readonly List<PurchaseFailureDescription> _failedPurchases = [];

    [Injected] private partial IPlatformStore Store { get; }
    [Injected] private partial IReceiptValidator Receipts { get; }
    [Injected] private partial IGatewayService GatewayService { get; }
    [Injected] private partial StagixServicesInitializer StagixServicesInitializer { get; }
    [Injected] private partial TimeService TimeService { get; }

    /// <summary>
    /// Stays true once set, because Connect only assigns it while it's false. From then on, IsOpen
    /// depends on the store alone.
    /// </summary>
    private bool _isConnected;

    public event Action<string>? OnPurchaseComplete;
    public event Action<string, PurchaseFailureDescription>? OnPurchaseDetailedFailed;

    public bool IsOpen => _isConnected && Store.IsOpen;

    public IReadOnlyList<StoreOrder> CompletedPurchases => _completedPurchases;

    public IReadOnlyList<PurchaseFailureDescription> FailedPurchases => _failedPurchases;

    public async Task<bool> Connect()
    {
        // A failed attempt leaves the flag false, so the next call tries again. Once connected,
        // further calls return true without reaching the store.
        if (!_isConnected && await GatewayService.ServiceIsAvailable("StagixServices"))
        {
            _isConnected = await Store.Connect();
            Log.Info($"[StagixIAPService] IAP {(_isConnected ? "Initialized" : "is not available")}");
        }
        return _isConnected;
    }

    public void InitiatePurchase(string productId, string uid = "")
    {
        if (!IsOpen)
            Refuse(PurchaseFailureReason.PurchasingUnavailable, "Purchase failed because Purchasing was not initialized correctly");
        else if (string.IsNullOrEmpty(productId)) Refuse(PurchaseFailureReason.ProductUnavailable, "Purchase failed because Product Id was null");
        else Store.Purchase(productId, uid);

        void Refuse(PurchaseFailureReason reason, string message)
        {
            Log.Error($"[StagixIAPService] {message}");
            // Refusals take the same path as the store's own failures, so callers have one place
            // to listen. This one is raised before InitiatePurchase returns, so subscribe before
            // calling it.
            OnFailed(new(productId ?? "", reason, message) { Uid = uid });
        }
    }

    public StoreProduct? GetProduct(string productId) => IsOpen && !string.IsNullOrEmpty(productId) ? Store.Find(productId) : null;

    public void ConfirmPendingPurchase(StoreOrder order)
    {
        // Orders are records and compared by value, so an equal copy is found too. An order that
        // isn't listed, such as one already confirmed, is ignored and the store isn't told again.
        if (_completedPurchases.Remove(order)) Store.Confirm(order);
    }

    public void RemoveFailedPurchase(string productId) => _failedPurchases.RemoveAll(failure => failure.ProductId == productId);

    protected override async Task OnInitialize()
    {
        var mainThread = Stage.Current.MainThread;
        Store.Delivered += order => RunOn(
            mainThread, () => OnDelivered(order).LogFailure($"[StagixIAPService] Could not check the receipt for {order.ProductId}"));
        Store.Failed += failure => RunOn(mainThread, () => OnFailed(failure));
        // Connect as soon as the player is online again, so that purchases that were paid but not granted are delivered.
        TimeService.OnConnectivityToggle += OnConnectivityChanged;
        Own(new Subscription(() => TimeService.OnConnectivityToggle -= OnConnectivityChanged));
        await Task.WhenAll(Store.Initialize(), StagixServicesInitializer.Initialize());
        // The result isn't needed: if the store can't be reached now, initialization still
        // completes, and the connectivity handler tries again later.
        await Connect();
    }

    /// <summary>Runs the action immediately if this is the main thread. Stores may raise their events on any thread.</summary>
    private static void RunOn(MainThread mainThread, Action action)
    {
        if (SynchronizationContext.Current == mainThread) action();
        else mainThread.Post(action);
    }

    private void OnConnectivityChanged(bool isOnline)
    {
        if (isOnline) Connect().LogFailure("[StagixIAPService] Could not connect to the store");
    }

    private async Task OnDelivered(StoreOrder order)
    {
        Log.Info($"[StagixIAPService] Processing Purchase Complete: {order.ProductId}");
        // An order that doesn't pass never enters the completed list, so ConfirmPendingPurchase
        // ignores it. The store therefore still holds it as unconfirmed and delivers it again at
        // the next start.
        if (!await Receipts.IsGenuine(order))
        {
            OnFailed(new(order.ProductId, PurchaseFailureReason.SignatureInvalid, "The receipt is not genuine") { Uid = order.Uid });
            return;
        }
        // Listed before the event is raised, so that handlers, which only get the product's id,
        // can find the order in CompletedPurchases.
        _completedPurchases.Add(order);
        OnPurchaseComplete.Raise(order.ProductId, nameof(StagixIAPService));
    }

    private void OnFailed(PurchaseFailureDescription failure)
    {
        // The failure stays listed after the event, so code that wasn't subscribed at the time can
        // still find it.
        _failedPurchases.Add(failure);
        OnPurchaseDetailedFailed?.Invoke(failure.ProductId, failure);
    }
}
