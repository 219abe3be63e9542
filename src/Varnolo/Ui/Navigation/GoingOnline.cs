using Varnolo.Online;

namespace Varnolo.Ui.Navigation;

/// <summary>Checks the connection before an online feature opens. This can take seconds, and the player may leave the screen meanwhile.</summary>
internal static class GoingOnline
{
    /// <summary>
    /// Returns whether the player can go online now. If they can't, a popup says so. If they have left the screen in the meantime, returns false without a
    /// popup. Only one check runs at a time, and taps during it are ignored.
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
