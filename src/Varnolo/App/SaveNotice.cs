using Stagix;
using Varnolo.Art;
using Varnolo.Core.Services;
using Varnolo.Save;
using Varnolo.Ui.Widgets;

namespace Varnolo.App;

/// <summary>Tells the player on arrival when his progress is not what he expects, or will not be kept.</summary>
internal sealed partial class SaveNotice : StageletServiceReceiver
{
    [Injected] private partial IGameStateService Saves { get; }

    protected override async void Start()
    {
        await MainScene.StartScreens();
        var text = GameOptions.Current.SavesNothing ? "Nothing can be saved here. What you win is gone when you leave." : Saves.Outcome switch
        {
            LoadOutcome.RestoredFromBackup => "Your last save was damaged. The one before it is back.",
            LoadOutcome.Damaged => "Your save is damaged. It was set aside, and you begin anew.",
            _ => null,
        };
        if (IsDestroyed) return;
        if (text != null) Notice.Show(Node, text, Signs.Shield);
        Saves.OnSavingFailed += TellOfFailure;
        Own(new Subscription(() => Saves.OnSavingFailed -= TellOfFailure));
    }

    private void TellOfFailure() => Notice.Show(Node, "Your progress can't be saved just now. Is the disk full?", Signs.Shield);
}
