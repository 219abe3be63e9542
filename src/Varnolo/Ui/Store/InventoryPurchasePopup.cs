/*
 * Lays out purchasable packs as cards and handles their payment; subclasses supply the texts, the
 * packs, the pictures and the service that sells them. Build asks these hooks for their content,
 * and each card's price leads to Take, which awaits the service and closes the popup after a
 * successful purchase. The dependencies must be resolved before the popup is built, because both
 * steps use them.
 */
using Stagix;
using Varnolo.Art;
using Varnolo.Core.Services;
using Varnolo.Economy.Offers;
using Varnolo.Ui.Navigation;
using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Store;

/// <summary>Sells packs of one thing: for an advert, for gems or for money.</summary>
public abstract class InventoryPurchasePopup : FreshPopup
{
    private const int Columns = 3;

    /// <summary>With room for the tags on the cards' upper edges.</summary>
    private const float RowHeight = 472;

    private UIService _uiService = null!;
    private IInventoryPurchaseConfigProvider _offers = null!;
    /// <summary>
    /// Shared by all cards, so a payment for one pack also blocks the others.
    /// </summary>
    private bool _isPaying;

    protected InventoryPurchasePopup() => WayOut = Close;

    protected abstract InventoryPurchaseService Service { get; }

    public override void ResolveDependencies(ServiceDependencyResolver dependencyResolver)
    {
        dependencyResolver.Inject(out _uiService);
        dependencyResolver.Inject(out _offers);
    }

    protected abstract (string Name, string Text, Sprite Picture) Describe();

    /// <summary>The packs, in the order of the table.</summary>
    protected abstract IEnumerable<InventoryPurchase> Choose(InventoryPurchaseConfigState offers);

    protected abstract Sprite GetPicture(InventoryPurchase option);

    /// <summary>
    /// Unavailable packs are dropped before chunking, so they leave no gaps: seven available packs
    /// give rows of 3, 3 and 1.
    /// </summary>
    protected sealed override IEnumerable<Stagenode> Build()
    {
        var (name, text, picture) = Describe();
        yield return new PopupFrame(name)
        {
            Hero = picture,
            Body = [new Paragraph(text), .. Choose(_offers.Data).Where(Service.IsAvailable).Chunk(Columns).Select(BuildRow)],
            Close = Close,
        };
    }

    /// <summary>
    /// Centres the row whatever its length: three cards sit at x = -256, 0 and 256, two at -128 and
    /// 128, and a single one at 0. At a width of 232, neighbours are 24 apart. A pack that is both
    /// best value and popular gets only the first tag.
    /// </summary>
    private Stagenode BuildRow(InventoryPurchase[] options) => new("Offers", Rect.Around(0, 0, PopupFrame.Room, RowHeight))
    {
        options.Select((option, i) => new Card(GetPicture(option))
        {
            Amount = option.InventoryType == "boost" ? $"×{option.InventoryAmount}" : Numbers.Write(option.InventoryAmount),
            Price = new(GetPrice(option), () => Take(option)),
            OldPrice = Service.GetOldPrice(option),
            Tag = option.BestValue ? "BEST VALUE" : option.MostPopular ? "POPULAR" : "",
            IsBest = option.BestValue,
            Sale = option.DiscountValue > 0 ? $"−{option.DiscountValue:0}%" : "",
        }.In(Rect.Around((i - (options.Length - 1) / 2f) * 256, -20, 232, RowHeight - 40))),
    };

    /// <summary>
    /// Any type other than advert or gems counts as real money, and its price text is looked up by
    /// SKU.
    /// </summary>
    private Price GetPrice(InventoryPurchase option) => option.PurchaseType switch
    {
        InventoryPurchase.ForAd => Price.Ad,
        InventoryPurchase.ForGems => Price.Gems(option.GemsValue),
        _ => Price.Money(Service.GetLocalizedPricing(option.PurchaseSKU)),
    };

    /// <summary>One payment at a time, however often a price is tapped.</summary>
    private async void Take(InventoryPurchase option)
    {
        // No await separates this check from setting the flag, so a second tap can't slip in
        // between.
        if (_isPaying) return;
        _isPaying = true;
        try
        {
            // The player may have left during the payment. Close names no popup, so without this
            // check it could dismiss a different one.
            if (await Service.Take(option) && _uiService.CurrentPopup == ViewType) Close();
        }
        catch (Exception exception)
        {
            // Nobody can await an async void method, so an exception must be caught here or it
            // would escape unhandled.
            Log.Exception(exception, $"[{GetType().Name}] A purchase has failed");
        }
        finally
        {
            _isPaying = false;
        }
    }

    private void Close() => _uiService.GoBackPopup();
}

/// <summary>More gems, also for who has just found that there are too few.</summary>
public sealed class GemsPurchasePopup : InventoryPurchasePopup
{
    private GemsPurchaseService _gemsPurchaseService = null!;

    public override PopupMenu ViewType => PopupMenu.GemsPurchasePopup;

    protected override InventoryPurchaseService Service => _gemsPurchaseService;

    /// <summary>
    /// The base call fills the fields that Build and Close read, so an override must keep it.
    /// </summary>
    public override void ResolveDependencies(ServiceDependencyResolver dependencyResolver)
    {
        base.ResolveDependencies(dependencyResolver);
        dependencyResolver.Inject(out _gemsPurchaseService);
    }

    protected override (string Name, string Text, Sprite Picture) Describe() => ("MORE GEMS", "For boosts, lives and everything fine.", GemArt.Gem);

    protected override IEnumerable<InventoryPurchase> Choose(InventoryPurchaseConfigState offers) => offers.Gems;

    /// <summary>The heap grows with the pack.</summary>
    protected override Sprite GetPicture(InventoryPurchase option) =>
        GemArt.Packs[option.InventoryAmount switch { < 50 => 0, < 150 => 1, < 500 => 2, _ => 3 }];
}
