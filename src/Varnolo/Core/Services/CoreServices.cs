namespace Varnolo.Core.Services;

internal static class CoreServices
{
    public static void RegisterGlobal(IServiceRegistry services)
    {
        services.RegisterService<IStagixHooksProvider>(new StagixHooksService());
        services.RegisterService<ISignalService>(new SignalService());
        services.RegisterService(new ExceptionsStore());
    }
}
