using Stagix;
using Varnolo.Core.Services;
using Varnolo.Match.Online;
using Varnolo.Ui.Navigation;
using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Online;

/// <summary>Asks for confirmation before the player closes a room that a friend may be about to join, or stops waiting for a rematch.</summary>
internal sealed partial class PwfRoomCloseConfirm : FreshPopup
{
    [Injected] private partial UIService UIService { get; }
    [Injected] private partial IPwFService PwFService { get; }

    public PwfRoomCloseConfirm() => OnDismiss = () => UIService.GoBackPopup();

    public override PopupMenu ViewType => PopupMenu.PwfRoomCloseConfirm;

    public override void Init()
    {
        base.Init();
        // Close the popup when a friend joins or the room is closed, because there is nothing left to confirm.
        PwFService.SubscribeToMatchFound(Close);
        PwFService.SubscribeToMatchCancel(Close);
    }

    protected override IEnumerable<Stagenode> Build()
    {
        var isRematch = PwFService.IsRematch;
        yield return new PopupFrame(isRematch ? Phrases.FriendsRematchLeaveTitle : Phrases.FriendsLeaveTitle)
        {
            Body = [new Paragraph(isRematch ? Phrases.FriendsRematchLeaveText : Phrases.FriendsLeaveText)],
            Main = new MainButton(Phrases.FriendsStay, OnDismiss),
            Second = new SideButton(Phrases.FriendsLeave, Quit),
        };
    }

    private void Close() => UIService.ClosePopup(ViewType);

    private void Quit()
    {
        PwFService.CloseRoom();
        UIService.GoBackPopup();
        UIService.GoToMenu(GameMenu.PwFHome);
    }
}
