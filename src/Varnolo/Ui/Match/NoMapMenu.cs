using Varnolo.Art;
using Varnolo.Core.Services;
using Varnolo.Match.Session.Flow;
using Varnolo.Ui.Navigation;
using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Match;

/// <summary>Shown instead of the map until it is unlocked, while the next level starts. If that fails, the player can try again.</summary>
internal sealed partial class NoMapMenu : View, IView<GameMenu>
{
    [Injected] private partial GameEvent GameEvent { get; }
    [Injected] private partial LevelStarter Levels { get; }
    [Injected] private partial UIService UIService { get; }

    public NoMapMenu() => Content = new PopupFrame(Phrases.MatchMoment)
    {
        Hero = BoostArt.Tile(ColorScheme.Sun, MenuIcons.Clock),
        Body = [new Paragraph(Phrases.MatchMomentText)],
        Main = new MainButton(Phrases.ButtonTryAgain, () => GameEvent.OpenMapOrStartNextLevel()),
    };

    public GameMenu ViewType => GameMenu.None;

    protected override void EnableView()
    {
        Content!.Active = Levels.NeedsAnotherTry;
        UIService.SetBottomBar(BottomBarState.None);
        UIService.SetTopPanel(TopBarState.None);
    }

    protected override void UpdateView() => Content!.Active = Levels.NeedsAnotherTry;
}
