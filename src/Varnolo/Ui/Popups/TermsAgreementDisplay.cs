/*
 * Holds back what the caller wants to do until the player has agreed. Display runs the callback at
 * once or hands it to Ask, which shows a popup and waits for the answer. An acceptance is stored
 * as a tag on the profile, which Display looks for next time. After a refusal nothing is stored
 * and the callback isn't called.
 */
using Stagix;
using Varnolo.Art;
using Varnolo.Core.Services;
using Varnolo.Core.Timing;
using Varnolo.LiveOps.Consent;
using Varnolo.Online;
using Varnolo.Players;
using Varnolo.Players.Profiles;
using Varnolo.Ui.Parts;
using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Popups;

/// <summary>Asks the player to accept the terms and the privacy policy before they play online for the first time.</summary>
public sealed partial class TermsAgreementDisplay() : BaseService(autoInitialize: false)
{
    [Injected] private partial CharacterManager CharacterManager { get; }
    [Injected] private partial ISaveGame SaveGame { get; }
    [Injected] private partial IATTPromptService Prompt { get; }

    private PlayerProfile Player => CharacterManager.Player;

    /// <param name="accepted">Called when the player has accepted, now or earlier. Also called if the game has no server for online play.</param>
    public void Display(Action accepted)
    {
        var hasAgreed = Player.HasMigrationTag(PlayerProfile.HasAgreedTag);
        // Here the callback runs before Display returns. After the popup it runs later, because
        // the task isn't awaited.
        if (hasAgreed || !OnlineOptions.Current.CanHaveOtherPlayers) accepted();
        else Ask(accepted).LogFailure($"[{nameof(TermsAgreementDisplay)}] Could not ask the player to accept the terms");
    }

    protected override Task OnInitialize() => Task.CompletedTask;

    private async Task Ask(Action accepted)
    {
        Prompt.CreateViewOpenedTrackingEvent("native_tos_popup");
        var hasAgreed = await Dialog.Ask(escape: false, static answer => new PopupFrame(Phrases.TermsTitle)
        {
            Body = [new Paragraph(Phrases.TermsQuestion), BuildLinks()],
            Second = new SideButton(Phrases.ButtonLater, () => answer(false)),
            Main = new MainButton(Phrases.TermsAgree, () => answer(true)),
            Close = () => answer(false),
        });
        if (!hasAgreed) return;
        Prompt.CreateTOSUserResponseTrackingEvent();
        // The tag is set before the callback runs, so a call to Display from inside it doesn't ask
        // again.
        Player.AddMigrationTag(PlayerProfile.HasAgreedTag);
        SaveGame.ScheduleSave();
        accepted();
    }

    private static Stagenode BuildLinks()
    {
        const float width = (PopupFrame.ContentWidth - Grid.Gap) / 2, height = 2 * FontSize.Line;
        return new Stagenode("Links", Rect.Around(0, 0, PopupFrame.ContentWidth, height)) { LegalPages.Names.Select(BuildLink), new RtlLayout() };

        // Select passes the index as the page. Page 0 is centred half a step to the left and page
        // 1 half a step to the right, so two buttons and their gap fill the width exactly.
        static Stagenode BuildLink(CombinedText name, int page) =>
            new SideButton(name, () => LegalPages.Show(page)).In(Rect.Around((page - .5f) * (width + Grid.Gap), 0, width, height));
    }
}
