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
        if (Saves.Choice is { } choice) Offer(choice).LogFailure("[SaveNotice] The player could not choose");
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

    /// <summary>Who only closes it goes on as he has begun.</summary>
    /// <returns>Whether he wants the cloud's save.</returns>
    internal static Task<bool> Ask(SaveChoice choice) => Dialog.Ask(false, answer => new(Phrases.SaveTitle)
    {
        Hero = Signs.Shield,
        Body = [new Paragraph(Phrases.SaveChoice(choice.Here.Level, choice.Here.Stars, choice.InCloud.Level, choice.InCloud.Stars))],
        Second = new SideButton(Phrases.SaveChoiceCloud, () => answer(true)),
        Main = new MainButton(Phrases.SaveChoiceHere, () => answer(false)),
    });

    private async Task Offer(SaveChoice choice)
    {
        var isCloud = await Ask(choice);
        await Saves.Choose(isCloud);
        if (isCloud) Stage.Scenes.FindFirst<Game>()!.Restart();
    }

    private void TellOfFailure() => Notice.Show(Node, Phrases.SaveFailed, Signs.Shield);
}
