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
        var text = GameOptions.Current.SavesNothing ? Phrases.SaveNowhere : Saves.Outcome switch
        {
            LoadOutcome.RestoredFromBackup => Phrases.SaveRestored,
            LoadOutcome.Damaged => Phrases.SaveDamaged,
            _ => null,
        };
        if (IsDestroyed) return;
        if (text != null) Notice.Show(Node, text, Signs.Shield);
        Saves.OnSavingFailed += TellOfFailure;
        Own(new Subscription(() => Saves.OnSavingFailed -= TellOfFailure));
    }

    private void TellOfFailure() => Notice.Show(Node, Phrases.SaveFailed, Signs.Shield);
}
