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
        else OnboardSequenceManager.Instance!.Init();
    }
}
