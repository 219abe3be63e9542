using Varnolo.Core.Services;

namespace Varnolo.LiveOps.Consent;

internal static class ConsentServices
{
    public static void RegisterGlobal(IServiceRegistry services)
    {
        services.RegisterService<IInitialViewController>(new InitialViewController());
        services.RegisterService<IATTPromptConfigProvider>(ATTPromptConfigProvider.Instance);
        services.RegisterService<IATTPromptService>(new ATTPromptService());
    }
}
