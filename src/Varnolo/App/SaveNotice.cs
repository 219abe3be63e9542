using Stagix;
using Varnolo.Art;
using Varnolo.Core.Services;
using Varnolo.Core.Timing;
using Varnolo.Players;
using Varnolo.Save;
using Varnolo.Settings;
using Varnolo.Ui.Parts;
using Varnolo.Ui.Widgets;

namespace Varnolo.App;

/// <summary>
/// Tells the player on arrival when his progress is not what he expects, or will not be kept. What is lost he must read,
/// so that waits for him.
/// </summary>
internal sealed partial class SaveNotice : StageletServiceReceiver
{
    [Injected] private partial IGameStateService Saves { get; }
    [Injected] private partial EMailManager Mail { get; }
    [Injected] private partial CharacterManager CharacterManager { get; }

    protected override async void Start()
    {
        await MainScene.StartScreens();
        if (IsDestroyed) return;
        if (GameOptions.Current.SavesNothing) Notice.Show(Node, Phrases.SaveNowhere, Signs.Shield);
        else if (Saves.Outcome == LoadOutcome.RestoredFromBackup) TellOfLoss(Phrases.SaveRestored);
        else if (Saves.Outcome == LoadOutcome.Damaged) TellOfLoss(Phrases.SaveDamaged);
        Saves.OnSavingFailed += TellOfFailure;
        Own(new Subscription(() => Saves.OnSavingFailed -= TellOfFailure));
    }

    private void TellOfLoss(CombinedText text) => Dialog.Ask(true, answer => new(Phrases.SaveTitle)
    {
        Hero = Signs.Shield,
        Body =
        [
            new Paragraph(text),
            new SideButton(Phrases.SettingsContact, () => Mail.ContactSupport(CharacterManager.Player.PlayerId)) { Sign = Signs.Mail },
        ],
        Main = new MainButton(Phrases.ButtonOk, () => answer(true)),
    }).LogFailure("[SaveNotice] The player could not be told");

    private void TellOfFailure() => Notice.Show(Node, Phrases.SaveFailed, Signs.Shield);
}
