using Varnolo.Core.Services;
using Varnolo.Economy.Wallets;
using Varnolo.Players.Wallets;

namespace Varnolo.Economy;

internal static class EconomyServices
{
    public static void RegisterGlobal(IServiceRegistry services)
    {
        services.RegisterService<IWalletDataProvider>(new WalletDataProvider());
        services.RegisterService(new PrizeService());
    }
}
