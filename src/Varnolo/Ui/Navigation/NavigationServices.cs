/*
 * Registers a new UIService and a new HomeNews with the given registry on each call.
 */
using Varnolo.Core.Services;

namespace Varnolo.Ui.Navigation;

internal static class NavigationServices
{
    public static void RegisterGlobal(IServiceRegistry services)
    {
        services.RegisterService(new UIService());
        services.RegisterService(new HomeNews());
    }
}
