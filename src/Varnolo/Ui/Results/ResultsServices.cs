using Varnolo.Core.Services;
using Varnolo.Economy.CustomerServices;

namespace Varnolo.Ui.Results;

internal static class ResultsServices
{
    public static void RegisterMain(IServiceRegistry services)
    {
        services.RegisterService<IThankYouPopup>(new ThankYouPopup());
        services.RegisterService(new CustomerServicesService());
    }
}
