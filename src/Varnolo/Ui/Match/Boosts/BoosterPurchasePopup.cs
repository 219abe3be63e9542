using Stagix;
using Varnolo.Art;
using Varnolo.Core.Services;
using Varnolo.Economy.Offers;
using Varnolo.Ui.Navigation;
using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Match.Boosts;

/// <summary>Sells the boost that the player has run out of. What is bought during a match can be used in it at once.</summary>
public sealed class BoosterPurchasePopup : View, IView<PopupMenu>
{
    private const int Columns = 3;

    /// <summary>With room for the tags on the cards' upper edges.</summary>
    private const float RowHeight = 472;

    private UIService _uiService = null!;
    private BoosterPurchaseService _boosterPurchaseService = null!;
    private IInventoryPurchaseConfigProvider _offers = null!;
    private bool _isPaying;

    public BoosterPurchasePopup() => (Content, WayOut) = (new Stagenode("Content").Fill(), Close);

    public PopupMenu ViewType => PopupMenu.BoosterPurchasePopup;

    public override void ResolveDependencies(ServiceDependencyResolver dependencyResolver)
    {
        dependencyResolver.Inject(out _uiService);
        dependencyResolver.Inject(out _boosterPurchaseService);
        dependencyResolver.Inject(out _offers);
    }

    protected override void EnableView()
    {
        foreach (var child in Content!.Children.ToArray()) child.DestroyNow();
        if (BoostKind.Find(_boosterPurchaseService.Source.Powerup?.ID) is { } boost) Content.Add((Stagenode)Build(boost));
        Content.Get<Curtain>()?.Lower();
        base.EnableView();
    }

    private PopupFrame Build(BoostKind boost) => new(boost.Name)
    {
        Hero = boost.Tile,
        Body =
        [
            new Paragraph(boost.Effect),
            .. _offers.Data.Boosts.Where(option => option.BoostId == boost.PowerupId && _boosterPurchaseService.IsAvailable(option)).Chunk(Columns).Select(row => BuildRow(row, boost)),
        ],
        Close = Close,
    };

    private Stagenode BuildRow(InventoryPurchase[] options, BoostKind boost) => new("Offers", Rect.Around(0, 0, PopupFrame.Room, RowHeight))
    {
        options.Select((option, i) => new Card(boost.Tile)
        {
            Amount = $"×{option.InventoryAmount}",
            Price = new(GetPrice(option), () => Take(option)),
            Tag = option.BestValue ? "BEST VALUE" : option.MostPopular ? "POPULAR" : "",
            IsBest = option.BestValue,
            Sale = option.DiscountValue > 0 ? $"−{option.DiscountValue:0}%" : "",
        }.In(Rect.Around((i - (options.Length - 1) / 2f) * 256, -20, 232, RowHeight - 40))),
    };

    private Price GetPrice(InventoryPurchase option) => option.PurchaseType switch
    {
        InventoryPurchase.ForAd => Price.Ad,
        InventoryPurchase.ForGems => Price.Gems(option.GemsValue),
        _ => Price.Money(_boosterPurchaseService.GetLocalizedPricing(option.PurchaseSKU)),
    };

    /// <summary>One payment at a time, however often a price is tapped.</summary>
    private async void Take(InventoryPurchase option)
    {
        if (_isPaying) return;
        _isPaying = true;
        try
        {
            if (await _boosterPurchaseService.Take(option) && _uiService.CurrentPopup == ViewType) Close();
        }
        catch (Exception exception)
        {
            Log.Exception(exception, $"[BoosterPurchasePopup] The purchase of {option.BoostId} has failed");
        }
        finally
        {
            _isPaying = false;
        }
    }

    private void Close() => _uiService.GoBackPopup();
}
