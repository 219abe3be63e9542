using Varnolo.Art;
using Varnolo.Core.Services;
using Varnolo.Economy.Ads;
using Varnolo.Economy.StandIns;
using Varnolo.Economy.Store;
using Varnolo.Ui.Parts;
using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Store;

/// <inheritdoc cref="IStandInScreens"/>
public sealed class StandInScreens() : BaseService(autoInitialize: false), IStandInScreens
{
    private static readonly TimeSpan AdvertLength = TimeSpan.FromSeconds(5);

    public Task<StoreAnswer> AskToBuy(StoreProduct product) => Dialog.Ask(StoreAnswer.Cancel, answer => new("TEST STORE")
    {
        Body =
        [
            new Paragraph($"{product.Title} for {product.PriceText}. This is a test: no money is taken."),
            new SideButton("DECLINE", () => answer(StoreAnswer.Decline)),
            new SideButton("PAY LATER", () => answer(StoreAnswer.Slow)),
        ],
        Main = new PriceButton(Price.Money(product.PriceText), () => answer(StoreAnswer.Buy), isMain: true),
        Close = () => answer(StoreAnswer.Cancel),
    });

    public Task<AdOutcome> ShowAdvert(AdType type) => Dialog.Ask(AdOutcome.Skipped, answer => new("TEST ADVERT")
    {
        Hero = BoostArt.Tile(Coat.Lilac, Signs.Film),
        Body =
        [
            new Paragraph(type == AdType.Rewarded ? "Here somebody would praise his wares. Stay until the end for your reward." : "Here somebody would praise his wares."),
            new Countdown(AdvertLength) { Ended = () => answer(AdOutcome.Completed) },
        ],
        Second = new SideButton("SKIP", () => answer(AdOutcome.Skipped)),
    });

    protected override Task OnInitialize() => Task.CompletedTask;
}
