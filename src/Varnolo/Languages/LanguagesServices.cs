/*
 * Registers the service that selects the game's language.
 */
using Stagix;
using Varnolo.Core.Services;

namespace Varnolo.Languages;

internal static class LanguagesServices
{
    /// <summary>
    /// A null locale leaves the choice to the saved language, then the system's.
    /// </summary>
    public static void RegisterGlobal(IServiceRegistry services, Locale? requestedLocale) =>
        services.RegisterService(new LocalizationService(Stage.Current.Prefs, requestedLocale));
}
