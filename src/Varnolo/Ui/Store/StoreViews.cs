/*
 * Creates the store's menu and popups, with one NoticePopup class serving three failure notices
 * that differ in PopupMenu value, texts and picture.
 */
using Stagix;
using Varnolo.Art;
using Varnolo.Ui.Navigation;
using Varnolo.Ui.Parts;

namespace Varnolo.Ui.Store;

/// <summary>The screens of the store, for the main scene.</summary>
public static class StoreViews
{
    /// <summary>
    /// All nodes are created during the call, not while the result is enumerated, so a second call
    /// makes a second set.
    /// </summary>
    public static IEnumerable<Stagenode> Build() =>
    [
        new StoreMenu(), new GemsPurchasePopup(), new OutOfLivesPopup(), new PiggyBankPopup(),
        new PaymentPendingPopup(),
        new NoticePopup(PopupMenu.PaymentFailed, Phrases.PaymentFailed, Phrases.PaymentFailedText),
        new NoticePopup(PopupMenu.CoinPurchaseFailedPopup, Phrases.PaymentFewCoins, Phrases.PaymentFewCoinsText, TreasureArt.Coin),
        new NoticePopup(PopupMenu.Offline, Phrases.OnlineTitle, OnlineTrouble.Explain(Phrases.OnlineNeeded),
            BoostArt.Tile(ColorScheme.Lilac, MenuIcons.Offline)),
    ];
}
