/*
 * Registers one hooks object under two types, so that both lead to the same instance, and the
 * signal service.
 */
namespace Varnolo.Core.Services;

internal static class CoreServices
{
    public static void RegisterGlobal(IServiceRegistry services)
    {
        var hooks = services.RegisterService(new StagixHooksService());
        services.RegisterService<IStagixHooksProvider>(hooks);
        services.RegisterService<ISignalService>(new SignalService());
    }
}
