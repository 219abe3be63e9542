/*
 * Registers one consent flow under its interface, and one terms display under its own type.
 */
using Varnolo.Core.Services;
using Varnolo.Settings;

namespace Varnolo.Ui.Popups;

internal static class PopupsServices
{
    public static void RegisterGlobal(IServiceRegistry services)
    {
        services.RegisterService<IConsentFlow>(new ConsentFlow());
        services.RegisterService(new TermsAgreementDisplay());
    }
}
