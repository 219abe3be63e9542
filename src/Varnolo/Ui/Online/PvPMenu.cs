using Stagix;
using Varnolo.Art;
using Varnolo.Core.Services;
using Varnolo.Core.Timing;
using Varnolo.Match.Online;
using Varnolo.Online;
using Varnolo.Players.SaveGame;
using Varnolo.Ui.Navigation;
using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Online;

/// <summary>The home of duels: who the player is, how far he has climbed, who stands around him, and PLAY.</summary>
public sealed partial class PvPMenu : OnlineMenu
{
    [Injected] private partial IPvPService PvPService { get; }
    [Injected] private partial IGatewayService GatewayService { get; }
    [Injected] private partial Lives Lives { get; }

    private bool _isTapped;

    public override GameMenu ViewType => GameMenu.Pvp;

    public override void Init()
    {
        base.Init();
        UIService.OnPopupClosed += RefreshIfShown;
        Own(new Subscription(() => UIService.OnPopupClosed -= RefreshIfShown));
    }

    /// <summary>Looks for an opponent; false when the player is offline or asks too fast.</summary>
    public async Task<bool> OnTapAsync()
    {
        if (GatewayService.IsCheckingConnectivity) return false;
        var isOnline = await GatewayService.IsOnlineAsync();
        if (!isOnline) UIService.ShowPopup(PopupMenu.Offline);
        else if (Lives.HasLives || Lives.IsInfinite) UIService.GoToMenu(GameMenu.PvPMatchMaking);
        else UIService.ShowPopup(PopupMenu.OutOfLives);
        return isOnline;
    }

    protected override IEnumerable<Stagenode> Build() =>
    [
        new PlayerPlate(PlayerName, () => UIService.ShowPopup(PopupMenu.UserNameInput, clearStack: true)).At(Grid.Margin, Grid.Top),
        new LeagueCard(PvPService.UserTrophyCount).In(Grid.Box(Grid.Margin, 372, 1000, 360)),
        new MainButton(Phrases.ButtonPlay, OnTapPlay).In(Grid.Box(248, 1520, 584, 152)),
        new RoundButton(Signs.Mystery, () => UIService.ShowPopup(PopupMenu.PvpInfo)).In(Grid.Box(920, 1548, 96, 96)),
    ];

    private void OnTapPlay()
    {
        if (_isTapped) return;
        _isTapped = true;
        Play().LogFailure("[PvPMenu] Nobody can be looked for");

        async Task Play()
        {
            try
            {
                await OnTapAsync();
            }
            finally
            {
                _isTapped = false;
            }
        }
    }

    private void RefreshIfShown()
    {
        if (IsShowing) Refresh();
    }
}
