using Varnolo.Online;

namespace Varnolo.Ui.Navigation;

/// <summary>Checks the connection before an online feature opens. That can take seconds, so the player may go elsewhere.</summary>
internal static class GoingOnline
{
    /// <summary>
    /// Returns whether the player can go online now. If not, a popup tells them so. If they have gone to another screen in
    /// the meantime, the result is false and no popup is shown. Only one check runs at a time: taps during it are ignored.
    /// </summary>
    public static Task<bool> CanGoOnline(this UIService screens, IGatewayService gateway) => screens.CanGo(gateway, gateway.IsOnlineAsync);

    /// <summary>Like <see cref="CanGoOnline"/>, but for features that need other players.</summary>
    public static Task<bool> CanPlayOnline(this UIService screens, IGatewayService gateway) => screens.CanGo(gateway, gateway.CanPlayOnlineAsync);

    private static async Task<bool> CanGo(this UIService screens, IGatewayService gateway, Func<Task<bool>> checkOnline)
    {
        if (gateway.IsCheckingConnectivity) return false;
        var startScreen = (screens.CurrentMenu, screens.CurrentPopup);
        var isOnline = await checkOnline();
        if (startScreen != (screens.CurrentMenu, screens.CurrentPopup)) return false;
        if (!isOnline) screens.ShowPopup(PopupMenu.Offline);
        return isOnline;
    }
}
