using Stagix;
using Varnolo.Art;
using Varnolo.Core.Services;
using Varnolo.Match.Online;
using Varnolo.Players.Profiles;
using Varnolo.Ui.Navigation;
using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Online;

/// <summary>All steps of the leagues on one road, the highest above, with what each of them gives.</summary>
public sealed class LeagueRoadMenu : OnlineMenu
{
    private LeagueData[] _steps = [];
    private Action? _goToOwn;

    public LeagueRoadMenu() => WayOut = () => UIService.GoToMenu(GameMenu.Pvp);

    public override GameMenu ViewType => GameMenu.LeagueRoad;

    protected override void EnableView()
    {
        base.EnableView();
        UIService.SetTopPanel(TopBarState.None);
    }

    protected override IEnumerable<Stagenode> Build()
    {
        _steps = [.. LeaguesConfig.Leagues.Values.OrderByDescending(static step => step.League)];
        var own = LeaguesConfig.GetLeagueFromTrophies(Player.Trophies);
        var road = new ScrollList<LeagueDisplay>(LeagueDisplay.Height, static () => new LeagueDisplay(), (row, index) => row.Display(_steps[index], own, isLast: index == _steps.Length - 1)) { Count = _steps.Length };
        yield return road.In(Grid.Box(Grid.Margin, 184, 1000, 1536));
        yield return new RoundButton(IconArt.Back, WayOut).In(Grid.Box(Grid.Margin, 48, 96, 96));
        yield return Grid.At("Title", 160, 40, 760, 112, new Label(Phrases.LeagueTitle, Words.Bold(Words.Action)) { Fit = TextFit.Shrink });
        _goToOwn = () => road.ScrollTo(Math.Max(0, _steps.Length - own - 3));
    }

    protected override void UpdateView()
    {
        _goToOwn?.Invoke();
        _goToOwn = null;
    }
}
