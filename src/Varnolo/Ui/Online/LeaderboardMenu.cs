using Stagix;
using Varnolo.Art;
using Varnolo.Core.Services;
using Varnolo.Core.Timing;
using Varnolo.Match.Online;
using Varnolo.Ui.Navigation;
using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Online;

/// <summary>The players with the most trophies, worldwide and in the player's country. The player's own row is always visible.</summary>
internal sealed partial class LeaderboardMenu : OnlineMenu
{
    private static readonly TimeSpan RetryPause = TimeSpan.FromSeconds(5);

    private readonly Task<LeaderboardPage?>?[] _requests = new Task<LeaderboardPage?>?[2];
    private readonly LeaderboardPage?[] _pages = new LeaderboardPage?[2];
    private int _openPage;
    private ScrollList<EntryDisplay> _list = null!;
    private Curtain _listCurtain = null!;
    private EntryDisplay _ownRow = null!;
    private Stagenode _waitingStones = null!, _ownRowNode = null!;
    private Label _note = null!;

    [Injected] private partial Leaderboards Leaderboards { get; }

    public LeaderboardMenu() => OnDismiss = () => UIService.GoToMenu(GameMenu.Pvp);

    public override GameMenu ViewType => GameMenu.Leaderboard;

    protected override TopBarState TopBar => TopBarState.None;

    protected override void EnableView()
    {
        Array.Clear(_pages);
        base.EnableView();
        _requests[0] = LoadPage(0);
        _requests[1] = Player.CountryName.Length > 0 ? LoadPage(1) : null;
    }

    protected override void UpdateView()
    {
        for (var i = 0; i < _requests.Length; i++)
        {
            if (_requests[i] is not { IsCompleted: true } request) continue;
            var page = request.IsCompletedSuccessfully && request.Result is { } found ? found : new([], null);
            // An empty page may mean that the cloud is temporarily unavailable, so try again later.
            _requests[i] = page.Entries.Count > 0 ? null : LoadPage(i, RetryPause);
            var hasChanged = _pages[i] == null || page.Entries.Count > 0;
            _pages[i] = page;
            if (hasChanged && i == _openPage) Show();
        }
    }

    private async Task<LeaderboardPage?> LoadPage(int page, TimeSpan delay = default)
    {
        await Task.Delay(delay, GameClock.Instance);
        return await Leaderboards.Load(page == 0 ? "" : Player.CountryName);
    }

    protected override IEnumerable<Stagenode> Build()
    {
        var hasCountry = Player.CountryName.Length > 0;
        _openPage = Math.Min(_openPage, hasCountry ? 1 : 0);
        _list = new(EntryDisplay.Height, static () => new EntryDisplay(), Fill);
        _listCurtain = new();
        _ownRow = new();
        _note = new(Typography.Text) { Fit = TextFit.WrapAndShrink };
        _ownRowNode = _ownRow.In(Grid.Box(Grid.Margin, 1584, 1000, EntryDisplay.Height));
        _waitingStones = new WaitingStones().In(Grid.Box(396, 840, 288, 100));
        var parts = new List<Stagenode>
        {
            new RoundButton(IconArt.Back, OnDismiss).In(Grid.Box(Grid.Margin, 48, 96, 96)),
            Grid.At("Title", 160, 40, 760, 112, new Label(Phrases.LeaderboardTitle, Typography.Bold(Typography.Action)) { Fit = TextFit.Shrink }),
            new Stagenode("Entries") { _list.In(Grid.Box(Grid.Margin, hasCountry ? 304 : 184, 1000, hasCountry ? 1256 : 1376)), _listCurtain }.Fill(),
            Grid.At("Note", 120, 800, 840, 160, _note),
            _waitingStones,
            _ownRowNode,
        };
        if (hasCountry)
            parts.Add(new TabRow(Phrases.LeaderboardWorld, Phrases.LeaderboardCountry) { OpenTab = _openPage, Changed = OpenPage }.At(Grid.Margin, 176));
        Show();
        return parts;
    }

    private void OpenPage(int page)
    {
        _openPage = page;
        Show();
    }

    private void Show()
    {
        var page = _pages[_openPage];
        _waitingStones.Active = page == null;
        _ownRowNode.Active = page?.Own != null;
        _list.Count = page?.Entries.Count ?? 0;
        _listCurtain.Lower();
        _note.Phrase = page is { Entries.Count: 0 } ? Phrases.LeaderboardAway : null;
        if (page?.Own is not { } own) return;
        _ownRow.Display(own, isOwn: true);
        // Leave two rows visible above the player's own.
        if (own.Ranking > 5 && own.Ranking <= page.Entries.Count) _list.ScrollTo(own.Ranking - 3);
    }

    private void Fill(EntryDisplay row, int index)
    {
        if (_pages[_openPage]?.Entries.ElementAtOrDefault(index) is { PlayerId: not null } entry) row.Display(entry, entry.PlayerId == Player.PlayerId);
    }
}
