using Varnolo.Core.Services;
using Varnolo.Match.Online;
using Varnolo.Ui.Navigation;
using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Online;

/// <summary>Asks for confirmation before the player closes a room that a friend may be about to join.</summary>
internal sealed partial class PwfRoomCloseConfirm : View, IView<PopupMenu>
{
    [Injected] private partial UIService UIService { get; }
    [Injected] private partial IPwFService PwFService { get; }

    public PwfRoomCloseConfirm()
    {
        OnDismiss = () => UIService.GoBackPopup();
        Content = new PopupFrame(Phrases.FriendsLeaveTitle)
        {
            Body = [new Paragraph(Phrases.FriendsLeaveText)],
            Main = new MainButton(Phrases.FriendsStay, OnDismiss),
            Second = new SideButton(Phrases.FriendsLeave, Quit),
        };
    }

    public PopupMenu ViewType => PopupMenu.PwfRoomCloseConfirm;

    public override void Init()
    {
        base.Init();
        // Close the popup when a friend joins or the room is closed, because there is nothing left to confirm.
        PwFService.SubscribeToMatchFound(Close);
        PwFService.SubscribeToMatchCancel(Close);
    }

    private void Close() => UIService.ClosePopup(ViewType);

    private void Quit()
    {
        PwFService.CloseRoom();
        UIService.GoBackPopup();
        UIService.GoToMenu(GameMenu.PwFHome);
    }
}
