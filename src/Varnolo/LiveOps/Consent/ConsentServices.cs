/*
 * Registers the services behind the loading scene's full-screen prompts and the tracking prompt.
 */
using Varnolo.Core.Services;
using Varnolo.Tracking;

namespace Varnolo.LiveOps.Consent;

internal static class ConsentServices
{
    public static void RegisterGlobal(IServiceRegistry services)
    {
        services.RegisterService<IInitialViewController>(new InitialViewController());
        services.RegisterService<IATTPromptConfigProvider>(ATTPromptConfigProvider.Instance);
        // Both interfaces below get this one object, so callers of either share its state.
        var prompt = new ATTPromptService();
        services.RegisterService<IATTPromptService>(prompt);
        services.RegisterService<ITrackingPrompt>(prompt);
    }
}
