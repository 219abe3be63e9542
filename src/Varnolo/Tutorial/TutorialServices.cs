/*
 * Puts the tutorial services into the registry that the caller passes, with a separate method for
 * the global, main scene and dialogue scene groups.
 */
using Varnolo.Core.Services;
using Varnolo.Match.Session;

namespace Varnolo.Tutorial;

internal static class TutorialServices
{
    public static void RegisterGlobal(IServiceRegistry services)
    {
        // Created with autoInitialize off, because TutorialService initialises it last, once the
        // lesson tables are ready.
        services.RegisterService(new TutorialTopics());
        var tutorials = new TutorialService();
        // Registered under the class and the interface as one instance, so both lookups share the
        // same session and dialogue views.
        services.RegisterService(tutorials);
        services.RegisterService<ITutorialService>(tutorials);
        services.RegisterService<ITutorialUIElementRegistry>(new TutorialUIElementRegistry());
    }

    /// <summary>Registers the services for the main scene.</summary>
    public static void RegisterMain(IServiceRegistry services) => services.RegisterService<ITutorialStrategySelector>(new TutorialStrategySelector());

    /// <summary>Registers the services for the dialogue scene.</summary>
    public static void RegisterDialogues(IServiceRegistry services) => services.RegisterService(new DialogueSceneService());
}
