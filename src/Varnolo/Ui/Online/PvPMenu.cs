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
    [Injected] private partial Leaderboards Leaderboards { get; }

    private bool _isTapped;
    private Stagenode _neighbours = new("Neighbours");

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

    protected override void EnableView()
    {
        base.EnableView();
        ShowNeighbours().LogFailure("[PvPMenu] Nobody stands around the player");
    }

    protected override IEnumerable<Stagenode> Build() =>
    [
        new PlayerPlate(PlayerName, () => UIService.ShowPopup(PopupMenu.UserNameInput, clearStack: true)).At(Grid.Margin, Grid.Top),
        new CurrentDuelRankDisplay(PvPService.UserTrophyCount, () => UIService.GoToMenu(GameMenu.LeagueRoad)).In(Grid.Box(Grid.Margin, 372, 1000, 360)),
        _neighbours = Grid.At("Neighbours", Grid.Margin, 776, 1000, 700),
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

    private async Task ShowNeighbours()
    {
        var entries = await Leaderboards.LoadNeighbours(eachSide: 2);
        if (entries.Count == 0 || UIService.CurrentMenu != ViewType) return;
        foreach (var child in _neighbours.Children.ToArray()) child.DestroyNow();
        for (var i = 0; i < entries.Count; i++)
        {
            var row = new EntryDisplay();
            _neighbours.Add(row.In(Rect.Around(0, 350 - EntryDisplay.Height / 2 - i * (EntryDisplay.Height + 14), 1000, EntryDisplay.Height)));
            row.Display(entries[i], entries[i].PlayerId == Player.PlayerId);
        }
        _neighbours.Add(new Stagenode("Open") { new Button(() => UIService.GoToMenu(GameMenu.Leaderboard)) }.Fill());
    }

    private void RefreshIfShown()
    {
        if (!IsShowing) return;
        Refresh();
        ShowNeighbours().LogFailure("[PvPMenu] Nobody stands around the player");
    }
}
