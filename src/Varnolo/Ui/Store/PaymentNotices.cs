/*
 * Tells the player about payments at a moment when they can see it. Show waits for a menu to
 * appear and then puts a text on a layer of its own, while ShowDeliveredItems waits until the
 * player is idle and then opens the thank-you popup. Both return to the caller before the waiting
 * is over.
 */
using Stagix;
using Varnolo.Config;
using Varnolo.Core.Services;
using Varnolo.Core.Timing;
using Varnolo.Economy.Payments;
using Varnolo.Players.Wallets;
using Varnolo.Ui.Menus;
using Varnolo.Ui.Navigation;
using Varnolo.Ui.Parts;
using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Store;

/// <inheritdoc cref="IPaymentNotices"/>
internal sealed partial class PaymentNotices() : BaseService(autoInitialize: false), IPaymentNotices
{
    /// <summary>
    /// Counts one-second delays. When they run out, the text is shown even if there is still no
    /// menu.
    /// </summary>
    private const int MaxLoadingSeconds = 60;

    private static readonly TimeSpan CheckInterval = TimeSpan.FromSeconds(.5);

    [Injected] private partial UIService UIService { get; }
    [Injected] private partial IResourceLoadTask<SpriteRepository> Sprites { get; }

    private Stagenode? _noticeLayer;

    /// <summary>Shows the text once the game has loaded, because the player couldn't read it before.</summary>
    public async void Show(CombinedText text)
    {
        for (var seconds = 0; seconds < MaxLoadingSeconds && UIService.CurrentMenu == GameMenu.None; seconds++)
            await Task.Delay(TimeSpan.FromSeconds(1), GameClock.Instance);
        // Checked after the wait, so several calls that waited together still share one layer. It
        // belongs to the persistent scene and is reused by later notices.
        if (_noticeLayer == null)
        {
            _noticeLayer = new Stagenode("Notices").Fill();
            Stage.Current.Scenes.Persistent.Add(_noticeLayer);
        }
        Notice.Show(_noticeLayer, text);
    }

    /// <summary>Whether the player is busy with a match, its results or another screen.</summary>
    private bool IsPlayerBusy =>
        UIService.CurrentMenu is GameMenu.None or GameMenu.PvPMatchMaking or GameMenu.PvPMatchFound or GameMenu.Board or GameMenu.GameOver
        || UIService.CurrentPopup != PopupMenu.None
        || UIService.IsMenuTransitioning
        || Dialog.IsOpen
        || UIManager.Instance?.GachaBoxOpenDisplay?.IsShowingGachaBoxOpening == true;

    /// <summary>
    /// The caller gets no task, so a failure would go unnoticed if it weren't logged here.
    /// </summary>
    public void ShowDeliveredItems(RewardData rewards) => ShowWhenIdle(rewards).LogFailure("[PaymentNotices] Could not show the purchased items");

    private async Task ShowWhenIdle(RewardData rewards)
    {
        // The sprites must be loaded before the rewards' pictures are looked up below. Unlike in
        // Show, the wait that follows has no limit: the popup stays back as long as the player is
        // busy.
        await Sprites.Initialize();
        while (IsPlayerBusy) await Task.Delay(CheckInterval, GameClock.Instance);
        await ThankYouPopup.ShowPopup([.. rewards.RewardItems.Select(item => PrizeFace.GetReward(item, Sprites.Resource))]);
    }

    protected override Task OnInitialize() => Task.CompletedTask;
}
