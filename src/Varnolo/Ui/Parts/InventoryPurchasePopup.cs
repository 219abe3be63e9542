using Stagix;
using Varnolo.Art;
using Varnolo.Config;
using Varnolo.Core.Services;
using Varnolo.Economy.Offers;
using Varnolo.Ui.Navigation;
using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Parts;

/// <summary>Sells packs of one item for gems, for money or for watching an advert.</summary>
public abstract partial class InventoryPurchasePopup : FreshPopup
{
    private const int MaxColumns = 3;

    /// <summary>The height of a row of packs, including the tags on their upper edges.</summary>
    private const float RowHeight = 456;
    private const float CardWidth = 232, CardDistance = CardWidth + Grid.Gap;

    private readonly PaymentGuard _paymentGuard = new();

    [Injected] private partial UIService UIService { get; }
    [Injected] protected partial IInventoryPurchaseConfigProvider PurchaseOptions { get; }
    [Injected] protected partial IResourceLoadTask<SpriteRepository> Sprites { get; }

    /// <summary>Ignores taps at first. Otherwise, a double click on the button that opens the popup could buy a pack.</summary>
    protected InventoryPurchasePopup()
    {
        OnDismiss = Close;
        SecondsToSettle = .2f;
        OnTransitionOnCompleted = () => TapCatcher.Cover(Content);
    }

    protected abstract InventoryPurchaseService Service { get; }

    protected abstract (CombinedText Name, CombinedText Text, Sprite Picture) Describe();

    /// <summary>Returns the packs to sell, in the order of the table.</summary>
    protected abstract IEnumerable<InventoryPurchase> Choose(InventoryPurchaseConfigState offers);

    /// <summary>Returns the picture for packs whose table entry has none, or one that this version doesn't know.</summary>
    protected virtual Sprite GetDefaultPicture(InventoryPurchase option) => Describe().Picture;

    /// <summary>
    /// A line about the item, such as how many the player already has, or null to omit it. If there is one, the popup also gets an OK button for players who
    /// don't want more.
    /// </summary>
    protected virtual CombinedText? Note => null;

    /// <summary>Builds a larger offer above the packs, which replaces the picture and the text. Null if there is none.</summary>
    protected virtual Stagenode? BuildSpecial() => null;

    /// <summary>Players who tap on must not start a match or sow a pit that is behind the popup.</summary>
    protected override void BeginLeaving() => TapCatcher.Cover();

    protected sealed override IEnumerable<Stagenode> Build()
    {
        var (name, text, picture) = Describe();
        var special = BuildSpecial();
        InventoryPurchase[] packs = [.. Choose(PurchaseOptions.Data).Where(option => Service.IsAvailable(option) || Service.IsOnCooldown(option))];
        List<Stagenode> lead = [], body = [];
        if (special != null) body.Add(special);
        else lead.Add(new Paragraph(text));
        if (Note != null) lead.Add(new Paragraph(Note));
        if (packs.Length > 0) body.Add(BuildCards(packs));
        var needsOkButton = special == null && (packs.Length == 0 || Note != null);
        yield return new GemPurse().Build();
        yield return new PopupFrame(name)
        {
            Hero = special == null ? picture : null,
            // Keep the headline on one line, because a second one would cover the gem purse.
            IsSteady = special != null,
            Lead = lead,
            Body = body,
            IsBodyApart = special == null,
            Main = needsOkButton ? new MainButton(Phrases.ButtonOk, Close) : null,
            Close = Close,
        };
    }

    /// <summary>Runs a purchase, and closes the popup if it succeeds.</summary>
    /// <param name="buy">Returns whether the player has received the items.</param>
    private protected void Pay(Func<Task<bool>> buy, Reward? itemToThankFor = null) => _paymentGuard.Run(async () =>
    {
        if (!await buy()) return;
        UIService.ClosePopup(ViewType);
        if (itemToThankFor != null) await ThankYouPopup.ShowPopup(itemToThankFor);
    });

    private Stagenode BuildCards(InventoryPurchase[] packs) => new("Offers")
    {
        new ColumnGroup { Spacing = 32, Gap = Grid.Gap },
        new RtlLayout(),
        // Four packs look better in two rows of two than in a row of three and a single pack.
        packs.Chunk(packs.Length == 4 ? 2 : MaxColumns).Select(BuildRow),
    };

    private Stagenode BuildRow(InventoryPurchase[] options) => new("Row", Rect.Around(0, 0, (options.Length - 1) * CardDistance + CardWidth, RowHeight))
    {
        options.Select((option, i) => BuildCard(option).In(Rect.Around((i - (options.Length - 1) / 2f) * CardDistance, -20, CardWidth, RowHeight - 40))),
        new RtlLayout(),
    };

    private Card BuildCard(InventoryPurchase option) => new(GetPicture(option))
    {
        Amount = WriteAmount(option),
        Price = BuildPrice(option),
        OldPrice = CombinedText.Untranslated(Service.GetOldPrice(option)),
        Tag = GetTag(option),
        IsBest = option.BestValue,
        Sale = WriteDiscount(option.DiscountValue),
    };

    private static CombinedText GetTag(InventoryPurchase option)
    {
        if (option.BestValue) return Phrases.CardBestValue;
        return option.MostPopular ? Phrases.CardPopular : CombinedText.Empty;
    }

    /// <summary>Returns the text for a discount in percent. If it's positive, the pack contains that much more. If it's negative, it costs less.</summary>
    private static CombinedText WriteDiscount(float discount) => discount switch
    {
        > 0 => Phrases.CardMore((decimal)discount),
        < 0 => Phrases.CardSale(-(decimal)discount),
        _ => CombinedText.Empty,
    };

    private PriceButton BuildPrice(InventoryPurchase option)
    {
        var costsMoney = option.PurchaseType == InventoryPurchase.ForMoney;
        var itemToThankFor = costsMoney ? new Reward(GetPicture(option), WriteAmount(option)) : null;
        var button = new PriceButton(GetPrice(option), () => Pay(() => Service.Take(option), itemToThankFor));
        if (Service.IsOnCooldown(option)) button.CoolDown(Service.AdvertPause);
        return button;
    }

    private Price GetPrice(InventoryPurchase option) => option.PurchaseType switch
    {
        InventoryPurchase.ForAd => Price.Ad,
        InventoryPurchase.ForGems => Price.Gems(option.GemsValue),
        _ => Price.Money(Service.GetLocalizedPricing(option.PurchaseSKU)),
    };

    private Sprite GetPicture(InventoryPurchase option) => option.GetPicture(Sprites.Resource, GetDefaultPicture(option));

    private static CombinedText WriteAmount(InventoryPurchase option) =>
        option.InventoryType == "boost" ? Numbers.Times(option.InventoryAmount) : Numbers.Write(option.InventoryAmount);

    private void Close() => UIService.GoBackPopup();
}
