using System.Globalization;
using Newtonsoft.Json;
using Stagix;
using Varnolo.Core.Files;
using Varnolo.Core.Services;
using Varnolo.Core.Timing;
using Varnolo.Core.Utilities;
using Varnolo.Economy.Store;

namespace Varnolo.Economy.StandIns;

/// <summary>
/// A store on this machine that takes no money and says so. In everything else it behaves as one: what was bought and not
/// confirmed lies in a file and is delivered again at the next start. It sells whatever has a price at the end of its id.
/// </summary>
/// <param name="slowness">How long a slow payment takes.</param>
public sealed class TestStore(GuardedFile file, TimeSpan? slowness = null) : BaseService(autoInitialize: false), IPlatformStore
{
    private readonly TimeSpan _slowness = slowness ?? TimeSpan.FromMinutes(4);
    private List<StoreOrder> _unconfirmed = [];
    private StandInAnswers _answers = null!;
    private IStandInScreens _screens = null!;

    public event Action<StoreOrder>? Delivered;
    public event Action<PurchaseFailureDescription>? Failed;

    public Task<bool> Open()
    {
        foreach (var order in _unconfirmed.ToArray()) Delivered.Tell(order, nameof(TestStore));
        return Task.FromResult(_answers.HasTestStore);
    }

    public StoreProduct? Find(string productId)
    {
        if (StagixIAPService.ReadUsdPrice(productId) is not (> 0 and var price)) return null;
        var culture = PlayerCulture.Current is { IsNeutralCulture: false, Name.Length: > 0 } own ? own : CultureInfo.GetCultureInfo("en-US");
        return new(productId, GetTitle(productId), price.ToString("C", culture), price, new RegionInfo(culture.Name).ISOCurrencySymbol);
    }

    public void Purchase(string productId, string uid) => Sell(productId, uid).LogFailure($"[TestStore] {productId} cannot be sold");

    public void Confirm(StoreOrder order)
    {
        if (_unconfirmed.Remove(order)) Keep();
    }

    public override void ResolveDependencies(ServiceDependencyResolver dependencyResolver)
    {
        dependencyResolver.Inject(out _answers);
        dependencyResolver.Inject(out _screens);
    }

    protected override Task OnInitialize()
    {
        if (file.Read().Text is { } text) _unconfirmed = JsonText.Read<List<StoreOrder>>(text);
        return Task.CompletedTask;
    }

    /// <summary>"com.varnolo.gem_pouch.2.99" is a "Gem pouch".</summary>
    private static string GetTitle(string productId)
    {
        var name = productId.TrimEnd("0123456789.".ToCharArray());
        name = name[(name.LastIndexOf('.') + 1)..].Trim('_').Replace('_', ' ');
        return name.Length == 0 ? productId : char.ToUpperInvariant(name[0]) + name[1..];
    }

    private async Task Sell(string productId, string uid)
    {
        if (Find(productId) is not { } product)
        {
            Refuse(PurchaseFailureReason.ProductUnavailable);
            return;
        }
        switch (_answers.Store ?? await _screens.AskToBuy(product))
        {
            case StoreAnswer.Cancel:
                Refuse(PurchaseFailureReason.UserCancelled);
                return;
            case StoreAnswer.Decline:
                Refuse(PurchaseFailureReason.PaymentDeclined);
                return;
            case StoreAnswer.Slow:
                await Task.Delay(_slowness);
                break;
        }
        var order = new StoreOrder(productId, uid, $"test-{Guid.NewGuid()}");
        _unconfirmed.Add(order);
        await Keep();
        Delivered.Tell(order, nameof(TestStore));

        void Refuse(PurchaseFailureReason reason) => Failed.Tell(new(productId, reason, "The test store was told so"), nameof(TestStore));
    }

    private Task Keep() => file.WriteAsync(JsonConvert.SerializeObject(_unconfirmed));
}

/// <summary>Believes every receipt: those of the test store prove nothing anyway.</summary>
public sealed class NoReceiptValidator() : BaseService(autoInitialize: false), IReceiptValidator
{
    public Task<bool> IsGenuine(StoreOrder order) => Task.FromResult(true);

    public override void ResolveDependencies(ServiceDependencyResolver dependencyResolver) { }

    protected override Task OnInitialize() => Task.CompletedTask;
}
