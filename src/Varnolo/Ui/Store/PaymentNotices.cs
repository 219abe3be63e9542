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
    private const int LongestLoading = 60;

    private static readonly TimeSpan Pause = TimeSpan.FromSeconds(.5);

    [Injected] private partial UIService UIService { get; }
    [Injected] private partial IResourceLoadTask<SpriteRepository> Sprites { get; }

    private Stagenode? _screen;

    /// <summary>Waits until the game has loaded, because the player couldn't read the text before.</summary>
    public async void Show(CombinedText text)
    {
        for (var wait = 0; wait < LongestLoading && UIService.CurrentMenu == GameMenu.None; wait++)
            await Task.Delay(TimeSpan.FromSeconds(1), GameClock.Instance);
        if (_screen == null) Stage.Current.Scenes.Persistent.Add(_screen = new Stagenode("Notices").Fill());
        Notice.Show(_screen, text);
    }

    public void Thank(RewardData things) => ThankInTime(things).LogFailure("[PaymentNotices] A purchase could not be shown");

    /// <summary>Waits until no match, results or other screen needs the player's attention.</summary>
    private async Task ThankInTime(RewardData things)
    {
        await Sprites.Initialize();
        while (UIService.CurrentMenu is GameMenu.None or GameMenu.PvPMatchMaking or GameMenu.PvPMatchFound or GameMenu.Board or GameMenu.GameOver
                || UIService.CurrentPopup != PopupMenu.None
                || UIService.IsMenuTransitioning
                || Dialog.IsOpen
                || UIManager.Instance?.GachaBoxOpenDisplay?.IsShowingGachaBoxOpening == true)
            await Task.Delay(Pause, GameClock.Instance);
        await ThankYouPopup.ShowPopup([.. things.RewardItems.Select(thing => PrizeFace.Show(thing, Sprites.Resource))]);
    }

    protected override Task OnInitialize() => Task.CompletedTask;
}
