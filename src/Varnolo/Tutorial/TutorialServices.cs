using Varnolo.Core.Services;
using Varnolo.Match.Session;

namespace Varnolo.Tutorial;

internal static class TutorialServices
{
    public static void RegisterGlobal(IServiceRegistry services)
    {
        var tutorials = new TutorialService();
        services.RegisterService(tutorials);
        services.RegisterService<ITutorialService>(tutorials);
        services.RegisterService<ITutorialUIElementRegistry>(new TutorialUIElementRegistry());
    }
}
