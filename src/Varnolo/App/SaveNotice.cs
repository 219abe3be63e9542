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
/// Tells players when their progress isn't what they expect, or can't be saved. The messages stay until they're closed, except for reminders.
/// </summary>
internal sealed partial class SaveNotice : StageletServiceReceiver
{
    [Injected] private partial IGameStateService Saves { get; }
    [Injected] private partial EMailManager Mail { get; }
    [Injected] private partial CharacterManager CharacterManager { get; }

    private bool _hasShownFailure;

    protected override async void Start()
    {
        await MainScene.StartScreens();
        if (IsDestroyed) return;
        if (Saves.Outcome == LoadOutcome.RestoredFromBackup) ShowLoss(Phrases.SaveRestored);
        else if (Saves.Outcome == LoadOutcome.Damaged) ShowLoss(Phrases.SaveDamaged);
        if (Saves.Choice is { } choice) OfferChoice(choice).LogFailure("[SaveNotice] Could not let the player choose a save");
        if (GameOptions.Current.SavesNothing)
        {
            ShowMessage([new Paragraph(Phrases.SaveNowhere)]);
            return;
        }
        Saves.OnSavingFailed += ShowFailure;
        Own(new Subscription(() => Saves.OnSavingFailed -= ShowFailure));
        // The first saves happen before the first screen is shown, so one may already have failed.
        if (!Saves.IsSafe) ShowFailure();
    }

    /// <summary>Tells the player that progress is lost, and lets them contact support if there is an address for it.</summary>
    private void ShowLoss(CombinedText text)
    {
        List<Stagenode> body = [new Paragraph(text)];
        if (EMailManager.SupportEmail != null)
            body.Add(new SideButton(Phrases.SettingsContact, () => Mail.ContactSupport(CharacterManager.Player.PlayerId)) { Icon = MenuIcons.Mail });
        ShowMessage(body);
    }

    private static void ShowMessage(IReadOnlyList<Stagenode> body) => Dialog.Ask(escape: true, answer => new PopupFrame(Phrases.SaveTitle)
    {
        Hero = MenuIcons.Alarm,
        Body = body,
        Main = new MainButton(Phrases.ButtonOk, () => answer(true)),
    }).LogFailure("[SaveNotice] Could not show a message about the save");

    /// <summary>Asks the player which save to use. If they just close the dialog, the game continues with the save on this machine.</summary>
    /// <returns>Whether the player wants the cloud's save.</returns>
    internal static Task<bool> Ask(SaveChoice choice) => Dialog.Ask(escape: false, answer => new PopupFrame(Phrases.SaveTitle)
    {
        Hero = MenuIcons.Shield,
        Body = [new SaveComparison(choice), new Paragraph(Phrases.SaveChoice)],
        Second = new SideButton(Phrases.SaveChoiceCloud, () => answer(true)),
        Main = new MainButton(Phrases.SaveChoiceHere, () => answer(false)),
    });

    private async Task OfferChoice(SaveChoice choice)
    {
        var wantsCloudSave = await Ask(choice);
        await Saves.ChooseSave(wantsCloudSave);
        if (wantsCloudSave) Stage.Scenes.FindFirst<Game>()!.Restart();
    }

    /// <summary>Shows the full message once, and after that only a reminder.</summary>
    private void ShowFailure()
    {
        if (_hasShownFailure) Notice.Show(Node, Phrases.SaveFailed, MenuIcons.Alarm);
        else ShowMessage([new Paragraph(Phrases.SaveFailed), new Paragraph(Phrases.SaveLater)]);
        _hasShownFailure = true;
    }
}
