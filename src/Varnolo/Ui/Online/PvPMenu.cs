using Stagix;
using Varnolo.Art;
using Varnolo.Core.Services;
using Varnolo.Core.Timing;
using Varnolo.Match.Online;
using Varnolo.Online;
using Varnolo.Players.Profiles;
using Varnolo.Players.SaveGame;
using Varnolo.Ui.Navigation;
using Varnolo.Ui.Popups;
using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Online;

/// <summary>The main menu for duels: the player's name and league, their neighbours on the leaderboard, and the PLAY button.</summary>
public sealed partial class PvPMenu : OnlineMenu
{
    [Injected] private partial IPvPService PvPService { get; }
    [Injected] private partial IGatewayService GatewayService { get; }
    [Injected] private partial Lives Lives { get; }
    [Injected] private partial Leaderboards Leaderboards { get; }
    [Injected] private partial DuelSettlement Settlement { get; }
    [Injected] private partial TermsAgreementDisplay Terms { get; }

    private const float NeighboursHeight = 700;

    private static readonly TimeSpan RetryPause = TimeSpan.FromSeconds(5);

    private bool _isStarting, _isOutdated;
    private Stagenode _neighbours = null!;
    private Task<IReadOnlyList<LeaderboardEntry>>? _neighboursRequest;

    public override GameMenu ViewType => GameMenu.Pvp;

    public override void Init()
    {
        OnTransitionOnCompleted += TransitionToPlayerAvatar;
        base.Init();
        UIService.OnPopupClosed += RefreshIfShown;
        Settlement.OnSettled += MarkOutdated;
        Own(new Subscription(() =>
        {
            UIService.OnPopupClosed -= RefreshIfShown;
            Settlement.OnSettled -= MarkOutdated;
        }));

        void MarkOutdated(DuelOutcome outcome) => _isOutdated = true;
    }

    /// <summary>
    /// Opens the search for an opponent, or offers more lives if the player has none. Returns false if the player is offline or has gone to another screen.
    /// </summary>
    public async Task<bool> OnTapAsync()
    {
        if (!await UIService.CanPlayOnline(GatewayService)) return false;
        if (Settlement.MayHaveWon)
        {
            // Don't start a new duel yet. It would replace the last one, which the player may have won but whose last moves haven't reached the cloud.
            UIService.ShowPopup(PopupMenu.Offline);
            return false;
        }
        if (Lives.HasLives || Lives.IsInfinite) Terms.Display(() => UIService.GoToMenu(GameMenu.PvPMatchMaking));
        else UIService.ShowPopup(PopupMenu.OutOfLives);
        return true;
    }

    protected override void EnableView()
    {
        base.EnableView();
        _neighboursRequest = UpdateStanding();
    }

    protected override void UpdateView()
    {
        if (_isOutdated) Refresh();
        _isOutdated = false;
        if (_neighboursRequest is not { IsCompleted: true } request) return;
        var entries = request.IsCompletedSuccessfully ? request.Result : [];
        if (entries.Count > 0) ShowNeighbours(entries);
        // Try again if the player is alone on the list. The cloud may be new or temporarily unavailable.
        _neighboursRequest = entries.Count > 1 ? null : RetryLater();
    }

    protected override IEnumerable<Stagenode> Build()
    {
        _neighbours = new Stagenode("Neighbours").Fill();
        return
        [
            PagePart.Left(
                middle: 544,
                new PlayerPlate(Player, () => UIService.ShowPopup(PopupMenu.UserNameInput, clearStack: true)).At(Grid.Margin, Grid.Top),
                new StandingPanel(PvPService.UserTrophyCount, () => UIService.GoToMenu(GameMenu.LeagueRoad)).In(Grid.Box(Grid.Margin, 372, 1000, 360))),
            PagePart.Right(middle: 1126, new MultiplayerPageDisplay(_neighbours).In(Grid.Box(Grid.Margin, 776, 1000, NeighboursHeight))),
            PagePart.Left(
                middle: 1288,
                new MainButton(Phrases.ButtonPlay, OnTapPlay).In(Grid.Box(248, 1520, 584, 152)),
                new RoundButton(MenuIcons.Mystery, () => UIService.ShowPopup(PopupMenu.PvpInfo)).In(Grid.Box(920, 1548, 96, 96))),
        ];
    }

    /// <summary>Updates the player's trophies, and then loads their neighbours on the leaderboard.</summary>
    private async Task<IReadOnlyList<LeaderboardEntry>> UpdateStanding()
    {
        if (await Settlement.SyncTrophies()) _isOutdated = true;
        return await Leaderboards.LoadNeighbours(eachSide: 2);
    }

    private async Task<IReadOnlyList<LeaderboardEntry>> RetryLater()
    {
        await Task.Delay(RetryPause, GameClock.Instance);
        return await UpdateStanding();
    }

    private void OnTapPlay()
    {
        if (!_isStarting) StartOnce().LogFailure("[PvPMenu] Could not start the search for an opponent");
    }

    private async Task StartOnce()
    {
        _isStarting = true;
        try
        {
            await OnTapAsync();
        }
        finally
        {
            _isStarting = false;
        }
    }

    /// <summary>Replaces the rows of the neighbours. The previous rows stay until the new ones are painted.</summary>
    private void ShowNeighbours(IReadOnlyList<LeaderboardEntry> entries)
    {
        const float firstY = (NeighboursHeight - EntryDisplay.Height) / 2, step = EntryDisplay.Height + 14;
        var previousRows = _neighbours.Children.ToArray();
        var area = Rect.Around(0, firstY - (entries.Count - 1) * step / 2, 1000, entries.Count * step);
        var rows = new Stagenode("Rows") { new MovesInWideWindows(from: area, to: Rect.Around(default, area.Size)) }.Fill();
        for (var i = 0; i < entries.Count; i++)
        {
            var row = new EntryDisplay();
            rows.Add(row.In(Rect.Around(0, firstY - i * step, 1000, EntryDisplay.Height)));
            row.Display(entries[i], isOwn: entries[i].PlayerId == Player.PlayerId);
        }
        rows.Add(new Stagenode("Open") { new Button(() => UIService.GoToMenu(GameMenu.Leaderboard)) }.Fill());
        rows.Add(new Curtain { Raised = RemovePreviousRows });
        _neighbours.Add(rows);

        void RemovePreviousRows()
        {
            foreach (var row in previousRows) row.Destroy();
        }
    }

    private void RefreshIfShown()
    {
        if (!IsShowing) return;
        Refresh();
        _neighboursRequest = UpdateStanding();
    }
}
