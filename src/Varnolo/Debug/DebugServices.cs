/*
 * Registers the remote config checker with the global services, and the logger of initialisation
 * exceptions with the main ones.
 */
using Varnolo.Core.Services;

namespace Varnolo.Debug;

internal static class DebugServices
{
    public static void RegisterGlobal(IServiceRegistry services) => services.RegisterService(new RemoteConfigChecker());

    public static void RegisterMain(IServiceRegistry services) => services.RegisterService(new InitialisationExceptionsLogger());
}
