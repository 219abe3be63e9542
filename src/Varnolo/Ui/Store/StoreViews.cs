using Stagix;
using Varnolo.Art;
using Varnolo.Ui.Navigation;
using Varnolo.Ui.Parts;
using Varnolo.Ui.Popups;

namespace Varnolo.Ui.Store;

/// <summary>The screens of this room, for the main scene.</summary>
public static class StoreViews
{
    public static IEnumerable<Stagenode> Build() =>
    [
        new StoreMenu(), new GemsPurchasePopup(), new OutOfLivesPopup(), new PiggyBankPopup(),
        new PaymentPendingPopup(),
        new NoticePopup(PopupMenu.PaymentFailed, "NOT PAID", "The payment did not go through. Should it arrive later, so do your things."),
        new NoticePopup(PopupMenu.CoinPurchaseFailedPopup, "TOO FEW COINS", "Chests and won levels bring more of them.", TreasureArt.Coin),
        new NoticePopup(PopupMenu.Offline, "YOU ARE OFFLINE", "This needs the internet. Everything else goes on.", BoostArt.Tile(Coat.Lilac, Signs.Offline)),
    ];
}
