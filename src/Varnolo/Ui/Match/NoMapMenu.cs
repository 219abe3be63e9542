using Varnolo.Core.Services;
using Varnolo.Match.Session.Flow;
using Varnolo.Ui.Navigation;
using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Match;

/// <summary>Where the player is before there is a map: on the way to the next level, or, when that did not start, before another try.</summary>
public sealed class NoMapMenu : View, IView<GameMenu>
{
    private GameEvent _gameEvent = null!;
    private UIService _uiService = null!;

    public NoMapMenu() => Content = new PopupFrame("ONE MOMENT")
    {
        Body = [new Paragraph("The board is not ready. Nothing is lost.")],
        Main = new MainButton("TRY AGAIN", () => _gameEvent.SagaNextGame()),
    };

    public GameMenu ViewType => GameMenu.None;

    public override void ResolveDependencies(ServiceDependencyResolver dependencyResolver)
    {
        dependencyResolver.Inject(out _gameEvent);
        dependencyResolver.Inject(out _uiService);
    }

    protected override void EnableView()
    {
        Content!.Active = _gameEvent.NeedsAnotherTry;
        _uiService.SetBottomBar(BottomBarState.None);
        _uiService.SetTopPanel(TopBarState.None);
    }

    protected override void UpdateView() => Content!.Active = _gameEvent.NeedsAnotherTry;
}
