using Varnolo.Core.Services;
using Varnolo.Tutorial;
using Varnolo.Ui.Navigation;
using Varnolo.Ui.Widgets;

namespace Varnolo.App;

/// <summary>Takes the player to where he plays: his next level, the map, or what a developer has asked for.</summary>
internal sealed class FirstScreen : StageletServiceReceiver
{
    private UIService _uiService = null!;

    public override void ResolveDependencies(ServiceDependencyResolver dependencyResolver) => dependencyResolver.Inject(out _uiService);

    protected override async void Start()
    {
        await MainScene.StartScreens();
        if (IsDestroyed) return;
        Node.Add(Rehearsal.Build());
        if (GameOptions.Current.Screen is PopupMenu popup) _uiService.ShowPopup(popup);
        else if (GameOptions.Current.Screen is GameMenu menu) _uiService.GoToMenu(menu);
        else if (_uiService.HasView(GameMenu.GameOver) && (_uiService.HasView(GameMenu.Saga) || !_uiService.IsSagaMapUnlocked)) OnboardSequenceManager.Instance!.Init();
        else
        {
            // Levels need the screens that follow them. Until those are there, matches are played one by one.
            _uiService.GoToMenu(GameMenu.Board);
            Node.Add(new QuickMatch(static () => Task.CompletedTask));
        }
    }
}
