/*
 * Tells the player that the opponent of the last duel is gone and leads them back to the friends
 * menu, whichever way they leave the popup.
 */
using Stagix;
using Varnolo.Core.Services;
using Varnolo.Match.Online;
using Varnolo.Ui.Navigation;
using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Online;

/// <summary>Shown when the friend has left while the player was waiting for a rematch.</summary>
internal sealed partial class RematchDeclinedPopup : FreshPopup
{
    [Injected] private partial IPvPService PvPService { get; }
    [Injected] private partial UIService UIService { get; }

    /// <summary>
    /// Dismissing does the same as the OK button, so neither way returns to waiting for the
    /// rematch.
    /// </summary>
    public RematchDeclinedPopup() => OnDismiss = Close;

    public override PopupMenu ViewType => PopupMenu.PwfRematchDeclined;

    protected override IEnumerable<Stagenode> Build()
    {
        // The profile may be missing, in which case the name passed on is null.
        var friend = CombinedText.Untranslated(PvPService.GetDuel().OpponentProfile?.Username);
        yield return new PopupFrame(Phrases.FriendsRematch)
        {
            Body = [new Paragraph(Phrases.FriendsGone(friend))],
            Main = new MainButton(Phrases.ButtonOk, Close),
        };
    }

    private void Close()
    {
        UIService.GoBackPopup();
        UIService.GoToMenu(GameMenu.PwFHome);
    }
}
