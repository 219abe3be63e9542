/*
 * Adds one new instance of each store service to the given registry, two under their interfaces
 * and InfoScreensController without naming one.
 */
using Varnolo.Core.Services;
using Varnolo.Economy.Payments;
using Varnolo.Economy.StandIns;

namespace Varnolo.Ui.Store;

internal static class StoreServices
{
    public static void RegisterGlobal(IServiceRegistry services)
    {
        services.RegisterService<IStandInScreens>(new StandInScreens());
        services.RegisterService<IPaymentNotices>(new PaymentNotices());
        services.RegisterService(new InfoScreensController());
    }
}
