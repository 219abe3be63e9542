/*
 * Creates new popups and access points on each call and keeps no reference to them, so the caller
 * owns the results.
 */
using Stagix;
using Varnolo.Art;
using Varnolo.Match.Session;
using Varnolo.Ui.Navigation;

namespace Varnolo.Ui.Menus.Events;

/// <summary>The popups for events and offers, and the shortcuts above the map that open them.</summary>
internal static class EventsViews
{
    public static IEnumerable<Stagenode> Build() =>
    [
        new StreakFusionPopUpView(), new StreakFusionRewardsPopUpView(),
        new StarTournamentStartPopUpView(), new StarTournamentInfoPopUpView(), new StarTournamentLeaderboardPopUpView(), new StarTournamentRewardPopUpView(),
        new StarterPackPopup(), new NoAdsPopup(), new InfiniteLivesPopup(), new InfiniteLivesConfirmationPopup(),
    ];

    /// <summary>
    /// An OfferAccessPoint gets its event type, popup and picture as arguments.
    /// InfiniteLivesConfirmationPopup has no shortcut, because InfiniteLivesPopup shows it after a
    /// watched advert.
    /// </summary>
    public static AccessPointsView BuildAccessPoints() => new(
        offers:
        [
            new PiggyBankButtonDisplay(),
            new OfferAccessPoint(LiveEventType.StarterPack, PopupMenu.StarterPack, ChestArt.Closed(ChestLook.Boosts)),
            new InfiniteLivesAccessPoint(),
            new OfferAccessPoint(LiveEventType.NoAds, PopupMenu.NoAds, BoostArt.Tile(ColorScheme.Opponent, MenuIcons.NoFilm)),
        ],
        events: [new StreakFusionAccessPoint(), new StarTournamentAccessPoint()]);
}
