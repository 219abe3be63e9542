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

    public Task<StoreAnswer> AskToBuy(StoreProduct product) => Dialog.Ask(StoreAnswer.Cancel, answer => new(Phrases.TestStore)
    {
        Body =
        [
            new Paragraph(Phrases.TestStoreText(CombinedText.FromTable(product.Title), CombinedText.Untranslated(product.PriceText))),
            new SideButton(Phrases.TestDecline, () => answer(StoreAnswer.Decline)),
            new SideButton(Phrases.TestPayLater, () => answer(StoreAnswer.Slow)),
        ],
        Main = new PriceButton(Price.Money(product.PriceText), () => answer(StoreAnswer.Buy), isMain: true),
        Close = () => answer(StoreAnswer.Cancel),
    });

    public Task<AdOutcome> ShowAdvert(AdType type) => Dialog.Ask(AdOutcome.Skipped, answer => new(Phrases.TestAdvert)
    {
        Hero = Signs.Film,
        Body =
        [
            new Paragraph(type == AdType.Rewarded ? Phrases.TestRewardedText : Phrases.TestAdvertText),
            new Countdown(AdvertLength) { Ended = () => answer(AdOutcome.Completed) },
        ],
        Second = new SideButton(Phrases.TestSkip, () => answer(AdOutcome.Skipped)),
    });

    protected override Task OnInitialize() => Task.CompletedTask;
}
