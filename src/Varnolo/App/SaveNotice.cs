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

/// <summary>Tells players when their progress isn't what they expect, or can't be saved. The message stays until they close it.</summary>
internal sealed partial class SaveNotice : StageletServiceReceiver
{
    [Injected] private partial IGameStateService Saves { get; }
    [Injected] private partial EMailManager Mail { get; }
    [Injected] private partial CharacterManager CharacterManager { get; }

    private bool _hasToldOfFailure;

    protected override async void Start()
    {
        await MainScene.StartScreens();
        if (IsDestroyed) return;
        if (Saves.Outcome == LoadOutcome.RestoredFromBackup) TellOfLoss(Phrases.SaveRestored);
        else if (Saves.Outcome == LoadOutcome.Damaged) TellOfLoss(Phrases.SaveDamaged);
        if (Saves.Choice is { } choice) Offer(choice).LogFailure("[SaveNotice] The player could not choose");
        if (GameOptions.Current.SavesNothing)
        {
            Tell([new Paragraph(Phrases.SaveNowhere)]);
            return;
        }
        Saves.OnSavingFailed += TellOfFailure;
        Own(new Subscription(() => Saves.OnSavingFailed -= TellOfFailure));
        // The first saves happen before the first screen is shown.
        if (!Saves.IsSafe) TellOfFailure();
    }

    private void TellOfLoss(CombinedText text) => Tell(
    [
        new Paragraph(text),
        .. EMailManager.SupportEmail == null
            ? (Stagenode[])[]
            : [new SideButton(Phrases.SettingsContact, () => Mail.ContactSupport(CharacterManager.Player.PlayerId)) { Sign = MenuIcons.Mail }],
    ]);

    private static void Tell(IReadOnlyList<Stagenode> body) => Dialog.Ask(true, answer => new(Phrases.SaveTitle)
    {
        Hero = MenuIcons.Alarm,
        Body = body,
        Main = new MainButton(Phrases.ButtonOk, () => answer(true)),
    }).LogFailure("[SaveNotice] The player could not be told");

    /// <summary>Players who just close the dialog continue with the save on this machine.</summary>
    /// <returns>Whether the player wants the cloud's save.</returns>
    internal static Task<bool> Ask(SaveChoice choice) => Dialog.Ask(false, answer => new(Phrases.SaveTitle)
    {
        Hero = MenuIcons.Shield,
        Body = [new SaveComparison(choice), new Paragraph(Phrases.SaveChoice)],
        Second = new SideButton(Phrases.SaveChoiceCloud, () => answer(true)),
        Main = new MainButton(Phrases.SaveChoiceHere, () => answer(false)),
    });

    private async Task Offer(SaveChoice choice)
    {
        var isCloud = await Ask(choice);
        await Saves.Choose(isCloud);
        if (isCloud) Stage.Scenes.FindFirst<Game>()!.Restart();
    }

    /// <summary>Shows the full message once, and after that only a reminder.</summary>
    private void TellOfFailure()
    {
        if (_hasToldOfFailure) Notice.Show(Node, Phrases.SaveFailed, MenuIcons.Alarm);
        else Tell([new Paragraph(Phrases.SaveFailed), new Paragraph(Phrases.SaveLater)]);
        _hasToldOfFailure = true;
    }
}
