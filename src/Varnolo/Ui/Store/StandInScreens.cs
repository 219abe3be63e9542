using Stagix;
using Varnolo.Art;
using Varnolo.Core;
using Varnolo.Core.Services;
using Varnolo.Economy.Ads;
using Varnolo.Economy.Cosmetics;
using Varnolo.Economy.StandIns;
using Varnolo.Economy.Store;
using Varnolo.Match.Session.Sagas;
using Varnolo.Players;
using Varnolo.Players.Profiles;
using Varnolo.Ui.Parts;
using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Store;

/// <inheritdoc cref="IStandInScreens"/>
internal sealed partial class StandInScreens() : BaseService(autoInitialize: false), IStandInScreens
{
    private static readonly TimeSpan AdvertLength = TimeSpan.FromSeconds(5);

    [Injected] private partial ISaveGame SaveGame { get; }
    [Injected] private partial ISagaService SagaService { get; }
    [Injected] private partial IBoardCosmeticsDataProvider Boards { get; }

    private int _advertCount;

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

    public Task<AdOutcome> ShowAdvert(AdType type) => Show(TesterBuild.IsOn ? null : Choose(_advertCount++), type);

    /// <summary>Shows an advert for the game or, without one, a notice for testers. The notice only mentions a reward if there is one.</summary>
    internal static Task<AdOutcome> Show(HouseAdvert? advert, AdType type = AdType.Rewarded)
    {
        var line = advert?.Line ?? (type == AdType.Rewarded ? Phrases.TestRewardedText : null);
        return Dialog.Ask(AdOutcome.Skipped, answer => new(advert?.Headline ?? Phrases.TestAdvert)
        {
            Hero = advert?.Picture ?? BoostArt.Tile(ColorScheme.Lilac, MenuIcons.Film),
            Body =
            [
                .. advert?.View is { } view ? (Stagenode[])[view] : [],
                .. line != null ? (Stagenode[])[new Paragraph(line)] : [],
                new Countdown(AdvertLength) { Ended = () => answer(AdOutcome.Completed) },
            ],
            Second = new SideButton(Phrases.TestSkip, () => answer(AdOutcome.Skipped)),
        });
    }

    /// <summary>Chooses the next advert, alternating between a boss, a board and a landscape. Players who have all boards see landscapes more often.</summary>
    internal HouseAdvert Choose(int advertIndex)
    {
        var nextLevel = SaveGame.NextLevel;
        var bossLevel = (nextLevel + Road.Levels - 1) / Road.Levels * Road.Levels;
        return (advertIndex % 3) switch
        {
            1 when SagaService.GetLevelCharacterProfile(bossLevel) is MainCharacterProfile profile => HouseAdvert.OfBoss(profile, bossLevel),
            2 when Boards.Catalogue.FirstOrDefault(board => board.UnlockType == Cosmetic.ByLevel
                && board.UnlockLevel >= nextLevel) is { } board => HouseAdvert.OfBoard(board),
            _ => HouseAdvert.OfLandscape(nextLevel),
        };
    }

    protected override Task OnInitialize() => Task.CompletedTask;
}
