/*
 * Stands in for the store's payment dialog and for adverts with popups that the game draws itself.
 * Each request opens a dialog through Dialog.Ask, and the button the player presses, or a
 * countdown that runs out, becomes the result of the returned task. For adverts, ShowAdvert picks
 * the content with Choose and passes it to Show, while tester builds get a plain notice instead. A
 * counter held in memory drives the rotation of adverts.
 */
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

    /// <summary>
    /// Only reports which button was pressed, so acting on the answer is up to the caller. Closing
    /// the popup counts as Cancel, which is distinct from Decline.
    /// </summary>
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

    public Task<AdOutcome> ShowAdvert(AdType type)
    {
        // Returns before the counter moves, so notices for testers don't advance the rotation.
        if (TesterBuild.IsOn) return Show(null, type);
        var advert = Choose(_advertCount);
        _advertCount++;
        return Show(advert, type);
    }

    /// <summary>Shows an advert for the game or, without one, a notice for testers. The notice only mentions a reward if there is one.</summary>
    internal static Task<AdOutcome> Show(HouseAdvert? advert, AdType type = AdType.Rewarded)
    {
        var line = advert?.Line ?? (type == AdType.Rewarded ? Phrases.TestRewardedText : null);
        return Dialog.Ask(AdOutcome.Skipped, answer =>
        {
            List<Stagenode> body = [];
            if (advert?.View != null) body.Add(advert.View);
            if (line != null) body.Add(new Paragraph(line));
            // The advert counts as completed only when this countdown ends. The skip button is
            // there from the start and answers Skipped.
            body.Add(new Countdown(AdvertLength) { Ended = () => answer(AdOutcome.Completed) });
            body.Add(new SideButton(Phrases.TestSkip, () => answer(AdOutcome.Skipped)));
            return new PopupFrame(advert?.Headline ?? Phrases.TestAdvert)
            {
                Hero = advert?.Picture ?? BoostArt.Tile(ColorScheme.Lilac, MenuIcons.Film),
                Body = body,
            };
        });
    }

    /// <summary>Chooses the next advert, alternating between a boss, a board and a landscape. Players who have all boards see landscapes more often.</summary>
    internal HouseAdvert Choose(int advertIndex)
    {
        var nextLevel = SaveGame.NextLevel;
        // Index 0 matches no case and gives a landscape, 1 tries a boss and 2 a board. A case that
        // finds nothing breaks out to the landscape below.
        switch (advertIndex % 3)
        {
            // Rounds up to a multiple of Road.Levels. If a segment had 10 levels, level 21 would
            // give (21 + 9) / 10 * 10 = 30, and level 30 would stay 30.
            case 1:
                // The last level of each map segment belongs to a boss.
                var bossLevel = (nextLevel + Road.Levels - 1) / Road.Levels * Road.Levels;
                if (SagaService.GetLevelCharacterProfile(bossLevel) is MainCharacterProfile boss) return HouseAdvert.OfBoss(boss, bossLevel);
                break;
            case 2:
                // Takes the first match in the order of Boards.All, which is the nearest unlock
                // only if that list is sorted by level. A board that unlocks at the next level
                // itself still counts.
                var nextBoard = Boards.All.FirstOrDefault(board => board.UnlockType == Cosmetic.ByLevel && board.UnlockLevel >= nextLevel);
                if (nextBoard != null) return HouseAdvert.OfBoard(nextBoard);
                break;
        }
        return HouseAdvert.OfLandscape(nextLevel);
    }

    protected override Task OnInitialize() => Task.CompletedTask;
}
