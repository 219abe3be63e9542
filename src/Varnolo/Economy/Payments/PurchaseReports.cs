using Varnolo.Config;
using Varnolo.Core.Services;
using Varnolo.Economy.Store;
using Varnolo.Players;
using Varnolo.Players.Profiles;
using Varnolo.Tracking;

namespace Varnolo.Economy.Payments;

/// <summary>Reports purchases for money to analytics, and adds them to the player's profile.</summary>
internal sealed partial class PurchaseReports() : BaseService(autoInitialize: false)
{
    [Injected] private partial IIAPService IAPService { get; }
    [Injected] private partial ITrackingManager TrackingManager { get; }
    [Injected] private partial ISingularSDK Singular { get; }
    [Injected] private partial PlayerProfileLoader PlayerProfileLoader { get; }
    [Injected] private partial IFeaturesConfigProvider Features { get; }

    private PlayerProfile _playerProfile = null!;

    public void ReportStarted(StagixIAPPaymentData payment)
    {
        if (payment.IAPData is not { } product) return;
        // Named offers are reported by their name and variant here, but by their popup and product when the purchase ends.
        var isNamedOffer = payment.OfferName != null;
        TrackingManager.LogPurchaseInitiated(new()
        {
            Currency = product.CurrencyCode,
            Price = (double)product.Price,
            UsdPrice = (double)product.UsdPrice,
            Source = payment.OfferName ?? product.Source,
            ProductId = product.ProductId,
            ProductName = isNamedOffer ? product.ProductSubType : IAPService.GetProductName(product.ProductId),
        });
    }

    public void RecordCompleted(Transaction purchase)
    {
        if (purchase.PaymentData is not StagixIAPPaymentData { IAPData: { } product })
        {
            Log.Error("[PaymentManager] Trying to log an IAP transaction but IAPData is null");
            return;
        }
        // With this feature, the game reads purchases from the payments instead of the profile.
        var usesProfile = !Features.GetFeatureState("paymentsSaveRework");
        if (usesProfile) AddToProfile(product);
        var id = product.ProductId;
        TrackingManager.LogPurchaseSuccessful(Describe(product, usdPrice: IAPService.GetUSDPriceFromProductId(id)));
        Singular.InAppPurchase(id, IAPService.GetLocalizedPrice(id), IAPService.GetIsoCurrencyCode(id));
    }

    public void ReportFailed(Transaction purchase)
    {
        if (purchase.PaymentData is not StagixIAPPaymentData { IAPData: { } product }) return;
        // Failed purchases are always reported with a dollar price of 0.
        TrackingManager.LogPurchaseFailed(Describe(product, usdPrice: 0), purchase.FailureReason);
    }

    protected override async Task OnInitialize()
    {
        _playerProfile = await PlayerProfileLoader.Initialize();
        await Features.Initialize(force: false);
    }

    /// <summary>Adds a completed purchase to the profile, where earlier versions of the game look for it.</summary>
    private void AddToProfile(IAPData product)
    {
        var id = product.ProductId;
        _playerProfile.PurchaseProfile.AddPurchase(new(
            product.ProductType,
            product.ProductSubType,
            product.Source,
            id,
            IAPService.GetLocalizedPrice(id),
            IAPService.GetUSDPriceFromProductId(id),
            IAPService.GetIsoCurrencyCode(id),
            GameClock.UtcNow));
    }

    /// <summary>Describes a purchase that has ended, at the store's current price.</summary>
    private PurchaseReport Describe(IAPData product, double usdPrice) => new()
    {
        Currency = IAPService.GetIsoCurrencyCode(product.ProductId),
        Price = IAPService.GetLocalizedPrice(product.ProductId),
        UsdPrice = usdPrice,
        Source = product.Source,
        ProductId = product.ProductId,
        ProductName = IAPService.GetProductName(product.ProductId),
    };
}
