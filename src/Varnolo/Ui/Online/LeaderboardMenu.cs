/*
 * Loads one or two leaderboards in the background and shows the one whose tab is open. EnableView
 * creates the Leaderboard objects, lets the base class build the page, and then starts a request
 * for each. UpdateView polls these requests and hands finished ones to Receive, which stores the
 * page or schedules another try. Show brings the widgets in line with the open leaderboard,
 * whether after a build, an answer or a tab change, and the list calls Fill for its rows.
 * _leaderboards and _openTab must be valid before the page is built, because Build already calls
 * Show.
 */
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
    private const float ListBottom = 1560;

    /// <summary>
    /// The wait before a leaderboard whose answer was empty or failed is requested again.
    /// </summary>
    private static readonly TimeSpan RetryPause = TimeSpan.FromSeconds(5);

    /// <summary>The worldwide leaderboard and, if the player's country is known, that of the country.</summary>
    private Leaderboard[] _leaderboards = [];

    /// <summary>The index of the leaderboard that is shown.</summary>
    private int _openTab;
    private ScrollList<EntryDisplay> _list = null!;
    private Curtain _listCurtain = null!;
    private EntryDisplay _ownRow = null!;
    private Stagenode _waitingStones = null!, _ownRowNode = null!;
    private Label _note = null!;

    [Injected] private partial Leaderboards Leaderboards { get; }

    public LeaderboardMenu() => OnDismiss = () => UIService.GoToMenu(GameMenu.Pvp);

    public override GameMenu ViewType => GameMenu.Leaderboard;

    protected override TopBarState TopBar => TopBarState.None;

    private bool HasTabs => _leaderboards.Length > 1;

    /// <summary>
    /// Throws until EnableView has filled the array, so nothing may call Show before that.
    /// </summary>
    private Leaderboard OpenLeaderboard => _leaderboards[_openTab];

    protected override void EnableView()
    {
        // An empty country name leaves just the worldwide leaderboard, whose own key is also "".
        // New objects on each opening mean that answers to requests of an earlier visit are
        // dropped, as nothing polls them any more.
        var country = Player.CountryName;
        _leaderboards = country == "" ? [new Leaderboard("")] : [new Leaderboard(""), new Leaderboard(country)];
        // The tab stays open between visits, but the country may be gone by then: tab 1 with one
        // leaderboard left becomes Math.Min(1, 0) = 0.
        _openTab = Math.Min(_openTab, _leaderboards.Length - 1);
        base.EnableView();
        foreach (var leaderboard in _leaderboards) leaderboard.Request = Load(leaderboard.Country);
    }

    protected override void UpdateView()
    {
        // Receive replaces Request with null or a new task, so no finished task is handled twice.
        foreach (var leaderboard in _leaderboards)
            if (leaderboard.Request is { IsCompleted: true } request) Receive(leaderboard, request);
    }

    private void Receive(Leaderboard leaderboard, Task<LeaderboardPage?> request)
    {
        var isFirstAnswer = leaderboard.Page == null;
        // A failed or cancelled request counts as an empty page. Checking for success first keeps
        // Result from throwing.
        var page = request.IsCompletedSuccessfully ? request.Result : null;
        leaderboard.Page = page ?? new LeaderboardPage(Entries: [], Own: null);
        var isEmpty = leaderboard.Page.Entries.Count == 0;
        // An empty page may mean that the cloud is temporarily unavailable, so try again later.
        leaderboard.Request = isEmpty ? Load(leaderboard.Country, RetryPause) : null;
        // The first answer is shown even if it is empty, to replace the waiting stones with the
        // note. Further empty answers change nothing, so the page isn't refreshed every few
        // seconds.
        if (leaderboard == OpenLeaderboard && (isFirstAnswer || !isEmpty)) Show();
    }

    /// <summary>
    /// Being async, it keeps exceptions in the returned task, where Receive finds them. The default
    /// delay of zero requests at once.
    /// </summary>
    private async Task<LeaderboardPage?> Load(string country, TimeSpan delay = default)
    {
        await Task.Delay(delay, GameClock.Instance);
        return await Leaderboards.Load(country);
    }

    protected override IEnumerable<Stagenode> Build()
    {
        // Tabs need 120 units above the list, so its height is 1560 - 304 = 1256 with them and
        // 1560 - 184 = 1376 without.
        var listTop = HasTabs ? 304 : 184;
        _list = new(EntryDisplay.Height, static () => new EntryDisplay(), Fill) { CoveredHeight = ReachesBar.RaisedButton };
        _listCurtain = new();
        _ownRow = new();
        _note = new(Typography.Text) { Fit = TextFit.WrapAndShrink };
        _ownRowNode = _ownRow.In(Grid.Box(Grid.Margin, 1584, 1000, EntryDisplay.Height));
        _waitingStones = new WaitingStones().In(Grid.Box(396, 840, 288, 100));
        var list = _list.In(Grid.Box(Grid.Margin, listTop, 1000, ListBottom - listTop));
        list.Add(new ReachesBar(ListBottom));
        // Needs the widgets created above, and gives them their state before the page is returned.
        Show();
        return
        [
            PagePart.FullRight(listTop, ListBottom, new Stagenode("Entries") { list, _listCurtain }.Fill()),
            PagePart.Right(middle: 885, Grid.At("Note", 120, 800, 840, 160, _note), _waitingStones),
            PagePart.TopLeft(
                top: TitleTop,
                [
                    new RoundButton(IconArt.Back, OnDismiss).In(Grid.Box(Grid.Margin, 48, 96, 96)),
                    Grid.At("Title", 160, TitleTop, 760, 112, new Label(Phrases.LeaderboardTitle, Typography.Bold(FontSize.Action)) { Fit = TextFit.Shrink }),
                    .. BuildTabs(),
                ]),
            PagePart.Left(middle: 1584 + EntryDisplay.Height / 2, _ownRowNode),
        ];
    }

    /// <summary>
    /// The order of the phrases must match _leaderboards, with the world at 0 and the country at 1,
    /// because Open uses the tab's number as an index.
    /// </summary>
    private IEnumerable<Stagenode> BuildTabs()
    {
        if (HasTabs)
            yield return new TabRow(Phrases.LeaderboardWorld, Phrases.LeaderboardCountry) { OpenTab = _openTab, Changed = Open }.At(Grid.Margin, 176);
    }

    private void Open(int tab)
    {
        _openTab = tab;
        Show();
    }

    private void Show()
    {
        // A null page means that no answer has come yet: the stones show, and the list, note and
        // own row stay empty or hidden.
        var page = OpenLeaderboard.Page;
        _waitingStones.Active = page == null;
        _ownRowNode.Active = page?.Own != null;
        _list.Count = page?.Entries.Count ?? 0;
        _listCurtain.Lower();
        _note.Phrase = page is { Entries.Count: 0 } ? Phrases.LeaderboardAway : null;
        if (page?.Own is not { } own) return;
        _ownRow.Display(own, isOwn: true);
        const int rowsAbove = 2, alwaysVisibleRows = 5;
        var ownIndex = own.Ranking - 1;
        // Scrolls if the player is on the list but not among its first five. Rank 6 has index 5
        // and scrolls to index 3, while rank 5 stays at the top. Rank 250 on a list of 100 doesn't
        // scroll and appears in the separate row alone.
        if (ownIndex >= alwaysVisibleRows && ownIndex < page.Entries.Count) _list.ScrollTo(ownIndex - rowsAbove);
    }

    private void Fill(EntryDisplay row, int index)
    {
        // The list may still show rows of a longer leaderboard.
        if (OpenLeaderboard.Page is not { } page || index >= page.Entries.Count) return;
        var entry = page.Entries[index];
        row.Display(entry, isOwn: entry.PlayerId == Player.PlayerId);
    }

    /// <param name="country">The country whose players are compared, or "" for the whole world.</param>
    private sealed class Leaderboard(string country)
    {
        public string Country => country;

        /// <summary>The request that is running, or null.</summary>
        public Task<LeaderboardPage?>? Request { get; set; }

        /// <summary>The last answer, or null if there is none yet. Empty if the cloud wasn't available.</summary>
        public LeaderboardPage? Page { get; set; }
    }
}
