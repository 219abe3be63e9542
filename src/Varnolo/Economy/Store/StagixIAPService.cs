using System.Globalization;
using System.Text.RegularExpressions;
using Stagix;
using Varnolo.Core.Services;
using Varnolo.Core.Timing;
using Varnolo.Online;

namespace Varnolo.Economy.Store;

/// <summary>Sells through the test store, which takes no money. A real store would be another <see cref="IPlatformStore"/>.</summary>
internal sealed partial class StagixIAPService() : BaseService(autoInitialize: false), IIAPService
{
    private const string NoPrice = "--", NoIncreasedPrice = "---";

    private readonly List<StoreOrder> _completedPurchases = [];
    private readonly List<PurchaseFailureDescription> _failedPurchases = [];

    [Injected] private partial IPlatformStore Store { get; }
    [Injected] private partial IReceiptValidator Receipts { get; }
    [Injected] private partial IGatewayService GatewayService { get; }
    [Injected] private partial StagixServicesInitializer StagixServicesInitializer { get; }
    [Injected] private partial TimeService TimeService { get; }

    private bool _isConnected;

    public event Action<string>? OnPurchaseComplete;
    public event Action<string, PurchaseFailureDescription>? OnPurchaseDetailedFailed;

    /// <summary>The culture that prices are formatted in: the player's region or, if that has no currency, the United States.</summary>
    internal static CultureInfo PriceCulture => PlayerCulture.Region is { IsNeutralCulture: false, NumberFormat.CurrencySymbol: not "¤" } region
        ? region
        : CultureInfo.GetCultureInfo("en-US");

    public bool StagixPurchasingInitialized => _isConnected && Store.IsOpen;

    public IReadOnlyList<StoreOrder> CompletedPurchases => _completedPurchases;

    public IReadOnlyList<PurchaseFailureDescription> FailedPurchases => _failedPurchases;

    public async Task<bool> Connect()
    {
        if (!_isConnected && await GatewayService.ServiceIsAvailable("StagixServices"))
        {
            _isConnected = await Store.Connect();
            Log.Info($"[StagixIAPService] IAP {(_isConnected ? "Initialized" : "is not available")}");
        }
        return _isConnected;
    }

    public void InitiatePurchase(string productId, string uid = "")
    {
        if (!StagixPurchasingInitialized)
            Refuse(PurchaseFailureReason.PurchasingUnavailable, "Purchase failed because Purchasing was not initialized correctly");
        else if (string.IsNullOrEmpty(productId)) Refuse(PurchaseFailureReason.ProductUnavailable, "Purchase failed because Product Id was null");
        else Store.Purchase(productId, uid);

        void Refuse(PurchaseFailureReason reason, string message)
        {
            Log.Error($"[StagixIAPService] {message}");
            OnFailed(new(productId ?? "", reason, message) { Uid = uid });
        }
    }

    public StoreProduct? GetProduct(string productId) => StagixPurchasingInitialized && !string.IsNullOrEmpty(productId) ? Store.Find(productId) : null;

    public string GetLocalizedPriceString(string productId) => GetProduct(productId)?.PriceText ?? NoPrice;

    public double GetLocalizedPrice(string productId) => (double)(GetProduct(productId)?.Price ?? 0);

    public double GetUSDPriceFromProductId(string productId) => (double)ReadUsdPrice(productId);

    public string GetIsoCurrencyCode(string productId) => GetProduct(productId)?.CurrencyCode ?? "";

    public string GetProductName(string productId) => CombinedText.FromTable(GetProduct(productId)?.Title).ToEnglish();

    public string GetIncreasedPriceFor(string productId, decimal lower, decimal higher)
    {
        if (GetProduct(productId) is not { } product || lower == 0) return NoIncreasedPrice;
        var currency = PriceCulture.NumberFormat;
        // In some regions, prices have another decimal separator than other numbers.
        var format = new NumberFormatInfo { NumberDecimalSeparator = currency.CurrencyDecimalSeparator, NumberDecimalDigits = currency.CurrencyDecimalDigits };
        var increasedPrice = product.Price * higher / lower;
        return ReplaceAmounts(product.PriceText, increasedPrice.ToString("F", format));
    }

    public void ConfirmPendingPurchase(string productId)
    {
        if (_completedPurchases.Find(order => order.ProductId == productId) is { } order) ConfirmPendingPurchase(order);
    }

    public void ConfirmPendingPurchase(StoreOrder order)
    {
        if (_completedPurchases.Remove(order)) Store.Confirm(order);
    }

    public bool HasCompletedPurchase(string productId) => _completedPurchases.Exists(order => order.ProductId == productId);

    public bool HasFailedPurchase(string productId, out PurchaseFailureDescription? description)
    {
        description = _failedPurchases.Find(failure => failure.ProductId == productId);
        return description != null;
    }

    public void RemoveFailedPurchase(string productId) => _failedPurchases.RemoveAll(failure => failure.ProductId == productId);

    internal static string ReplaceAmounts(string priceText, string amount) => Amounts().Replace(priceText, amount);

    /// <summary>Returns the price at the end of the id, or 0 if there is none.</summary>
    internal static decimal ReadUsdPrice(string? productId)
    {
        var price = UsdPrice().Match(productId ?? "");
        return price.Success ? decimal.Parse(price.ValueSpan, CultureInfo.InvariantCulture) : 0;
    }

    protected override async Task OnInitialize()
    {
        Store.Delivered += order => OnDelivered(order).LogFailure($"[StagixIAPService] Could not check the receipt for {order.ProductId}");
        Store.Failed += OnFailed;
        // Connect as soon as the player is online again, so that purchases that were paid but not granted are delivered.
        TimeService.OnConnectivityToggle += OnConnectivityChanged;
        Own(new Subscription(() => TimeService.OnConnectivityToggle -= OnConnectivityChanged));
        await Task.WhenAll(Store.Initialize(), StagixServicesInitializer.Initialize());
        await Connect();
    }

    private void OnConnectivityChanged(bool isOnline)
    {
        if (isOnline) Connect().LogFailure("[StagixIAPService] Could not connect to the store");
    }

    private async Task OnDelivered(StoreOrder order)
    {
        Log.Info($"[StagixIAPService] Processing Purchase Complete: {order.ProductId}");
        if (!await Receipts.IsGenuine(order))
        {
            OnFailed(new(order.ProductId, PurchaseFailureReason.SignatureInvalid, "The receipt is not genuine") { Uid = order.Uid });
            return;
        }
        _completedPurchases.Add(order);
        OnPurchaseComplete.Raise(order.ProductId, nameof(StagixIAPService));
    }

    private void OnFailed(PurchaseFailureDescription failure)
    {
        _failedPurchases.Add(failure);
        OnPurchaseDetailedFailed?.Invoke(failure.ProductId, failure);
    }

    [GeneratedRegex(@"\d+\.\d+$", RegexOptions.CultureInvariant)]
    private static partial Regex UsdPrice();

    /// <summary>Matches the amounts in a price text, with any kind of thousands separator. Arabic prices have "٫" before the decimals.</summary>
    [GeneratedRegex(@"\d{1,3}(?:[.,٫'’\s]\d{3})+(?:[.,٫]\d{1,2})?(?!\d)|\d+(?:[.,٫]\d{1,2})?")]
    private static partial Regex Amounts();
}
