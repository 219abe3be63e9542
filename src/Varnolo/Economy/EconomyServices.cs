using Stagix;
using Varnolo.Core.Files;
using Varnolo.Core.Services;
using Varnolo.Economy.Ads;
using Varnolo.Economy.Payments;
using Varnolo.Economy.Rewards;
using Varnolo.Economy.StandIns;
using Varnolo.Economy.Store;
using Varnolo.Economy.Wallets;
using Varnolo.Players.Wallets;

namespace Varnolo.Economy;

internal static class EconomyServices
{
    public static void RegisterGlobal(IServiceRegistry services)
    {
        services.RegisterService<IWalletDataProvider>(new WalletDataProvider());
        services.RegisterService<ICollectiblesService>(new CollectiblesService());
        services.RegisterService(new PrizeService());
        services.RegisterService(new RewardGranter());

        RegisterStandIns(services);
        services.RegisterService<IIAPService>(new StagixIAPService());
        services.RegisterService<IPaymentsDataProvider>(new PaymentsDataProvider());
        services.RegisterService<ITransactionModule>(new TransactionModule());
        services.RegisterService(new PaymentManager());
        services.RegisterService(new PurchaseFlow());

        services.RegisterService(new MaxSdkInitializer());
        services.RegisterService<IAdPlacementService>(new AdPlacementService());
        services.RegisterService(new AdManager());
    }

    /// <summary>Where a real store or real advertisers would come in.</summary>
    private static void RegisterStandIns(IServiceRegistry services)
    {
        var (folder, disk) = Stage.Current.DataFolder is { } data ? (data, Disk.Local) : ("", new MemoryDisk());
        services.RegisterService(new StandInAnswers(Stage.Current.Prefs));
        services.RegisterService<IPlatformStore>(new TestStore(new(Path.Combine(folder, "testStore.json"), disk: disk)));
        services.RegisterService<IReceiptValidator>(new NoReceiptValidator());
        services.RegisterService<IAdNetwork>(new LocalAdverts());
    }
}
