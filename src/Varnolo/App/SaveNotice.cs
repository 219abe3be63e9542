using Stagix;
using Varnolo.Art;
using Varnolo.Core.Services;
using Varnolo.Save;
using Varnolo.Ui.Widgets;

namespace Varnolo.App;

/// <summary>Tells the player on arrival when his progress is not what he expects, or will not be kept.</summary>
internal sealed class SaveNotice : StageletServiceReceiver
{
    private IGameStateService _gameStateService = null!;

    public override void ResolveDependencies(ServiceDependencyResolver dependencyResolver) => dependencyResolver.Inject(out _gameStateService);

    protected override async void Start()
    {
        await MainScene.StartScreens();
        var text = GameOptions.Current.SavesNothing ? "Nothing can be saved here. What you win is gone when you leave." : _gameStateService.Outcome switch
        {
            LoadOutcome.RestoredFromBackup => "Your last save was damaged. The one before it is back.",
            LoadOutcome.Damaged => "Your save is damaged. It was set aside, and you begin anew.",
            _ => null,
        };
        if (IsDestroyed) return;
        if (text != null) Notice.Show(Node, text, Signs.Shield);
        _gameStateService.OnSavingFailed += TellOfFailure;
        Own(new Subscription(() => _gameStateService.OnSavingFailed -= TellOfFailure));
    }

    private void TellOfFailure() => Notice.Show(Node, "Your progress can't be saved just now. Is the disk full?", Signs.Shield);
}
