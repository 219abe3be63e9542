using System.Globalization;
using Newtonsoft.Json;
using Stagix;
using Varnolo.Core.Files;
using Varnolo.Core.Services;
using Varnolo.Core.Timing;
using Varnolo.Economy.Store;

namespace Varnolo.Economy.StandIns;

/// <summary>
/// A local store that takes no money, and tells the player so. Apart from that, it behaves like a real one: unconfirmed purchases are kept
/// in a file and delivered again at the next start. It sells every product whose id ends with a price.
/// </summary>
/// <param name="slowPaymentTime">How long a slow payment takes.</param>
internal sealed partial class TestStore(GuardedFile file, TimeSpan? slowPaymentTime = null) : BaseService(autoInitialize: false), IPlatformStore
{
    private readonly TimeSpan _slowPaymentTime = slowPaymentTime ?? TimeSpan.FromMinutes(4);
    private List<StoreOrder> _unconfirmed = [];
    private Dictionary<string, string> _titles = [];

    [Injected] private partial StandInAnswers Answers { get; }
    [Injected] private partial IStandInScreens Screens { get; }

    public event Action<StoreOrder>? Delivered;
    public event Action<PurchaseFailureDescription>? Failed;

    public bool IsOpen => Answers.HasTestStore;

    public Task<bool> Connect()
    {
        foreach (var order in _unconfirmed.ToArray()) Delivered.Raise(order, nameof(TestStore));
        return Task.FromResult(true);
    }

    public StoreProduct? Find(string productId)
    {
        var price = StorePrices.ReadUsdPrice(productId);
        if (price <= 0) return null;
        var culture = StorePrices.PriceCulture;
        return new StoreProduct(
            productId,
            Title: _titles.GetValueOrDefault(productId, productId),
            PriceText: price.ToString("C", culture),
            price,
            CurrencyCode: new RegionInfo(culture.Name).ISOCurrencySymbol);
    }

    public async void Purchase(string productId, string uid)
    {
        try
        {
            await Sell(productId, uid);
        }
        catch (Exception exception)
        {
            Log.Exception(exception, $"[TestStore] Purchase of {productId} failed");
            Refuse(productId, uid, PurchaseFailureReason.Unknown);
        }
    }

    public void Confirm(StoreOrder order)
    {
        if (!_unconfirmed.Remove(order)) return;
        // If this fails, the order is delivered again at the next start, and then confirmed again.
        Save().LogFailure("[TestStore] Could not save the confirmation");
    }

    protected override Task OnInitialize()
    {
        _titles = JsonText.Read<Dictionary<string, string>>(Stage.Current.Resources.Text("Data/ProductCatalog") ?? "{}");
        if (file.Read().Text is { } text) _unconfirmed = JsonText.Read<List<StoreOrder>>(text);
        return Task.CompletedTask;
    }

    private async Task Sell(string productId, string uid)
    {
        if (Find(productId) is not { } product)
        {
            Refuse(productId, uid, PurchaseFailureReason.ProductUnavailable);
            return;
        }
        switch (Answers.Store ?? await Screens.AskToBuy(product))
        {
            case StoreAnswer.Cancel:
                Refuse(productId, uid, PurchaseFailureReason.UserCancelled);
                return;
            case StoreAnswer.Decline:
                Refuse(productId, uid, PurchaseFailureReason.PaymentDeclined);
                return;
            case StoreAnswer.Slow:
                await Task.Delay(_slowPaymentTime, GameClock.Instance);
                break;
        }
        var order = new StoreOrder(productId, uid, $"test-{Guid.NewGuid()}");
        _unconfirmed.Add(order);
        try
        {
            await Save();
        }
        catch (IOException)
        {
            _unconfirmed.Remove(order);
            throw;
        }
        Delivered.Raise(order, nameof(TestStore));
    }

    private void Refuse(string productId, string uid, PurchaseFailureReason reason) =>
        Failed.Raise(new(productId, reason, "Nothing was paid") { Uid = uid }, nameof(TestStore));

    private Task Save()
    {
        var save = file.WriteAsync(JsonConvert.SerializeObject(_unconfirmed));
        // No caller waits until a confirmation is saved, so the game must not close before that.
        Stage.Current.FinishBeforeExit(save);
        return save;
    }
}

/// <summary>Accepts every receipt, because the test store's receipts can't be verified.</summary>
internal sealed class NoReceiptValidator() : BaseService(autoInitialize: false), IReceiptValidator
{
    public Task<bool> IsGenuine(StoreOrder order) => Task.FromResult(true);

    protected override Task OnInitialize() => Task.CompletedTask;
}
