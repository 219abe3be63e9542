using Varnolo.Online;

namespace Varnolo.Ui.Navigation;

/// <summary>Leads the player to what needs the line. To find out about it can take seconds, in which he may go on to something else.</summary>
internal static class GoingOnline
{
    /// <summary>
    /// Whether the player can be led there now. If the line is away, he has been told so; if he has gone elsewhere, he wants neither any more.
    /// One question at a time: a tap during it is dropped.
    /// </summary>
    public static Task<bool> CanGoOnline(this UIService screens, IGatewayService gateway) => screens.CanGo(gateway, gateway.IsOnlineAsync);

    /// <summary>The same for where others are met.</summary>
    public static Task<bool> CanMeetOthers(this UIService screens, IGatewayService gateway) => screens.CanGo(gateway, gateway.CanMeetOthersAsync);

    private static async Task<bool> CanGo(this UIService screens, IGatewayService gateway, Func<Task<bool>> ask)
    {
        if (gateway.IsCheckingConnectivity) return false;
        var asked = (screens.CurrentMenu, screens.CurrentPopup);
        var isOnline = await ask();
        if (asked != (screens.CurrentMenu, screens.CurrentPopup)) return false;
        if (!isOnline) screens.ShowPopup(PopupMenu.Offline);
        return isOnline;
    }
}
