/*
 * Creates the economy's services and adds them to the registry that the caller passes in.
 * RegisterGlobal is the one entry point: it registers the wallet, prize and reporting services
 * itself, then calls a private method for each remaining group. Few constructors here take
 * arguments, because services such as EconomyReports and the prize managers declare what they need
 * as injected properties. Stage.Current is read along the way, so the stage must be set before
 * RegisterGlobal runs.
 */
using Stagix;
using Varnolo.Core.Services;
using Varnolo.Economy.Ads;
using Varnolo.Economy.Chests;
using Varnolo.Economy.Cosmetics;
using Varnolo.Economy.CustomerServices;
using Varnolo.Economy.LevelPrizes;
using Varnolo.Economy.Minigames;
using Varnolo.Economy.Offers;
using Varnolo.Economy.Payments;
using Varnolo.Economy.Rewards;
using Varnolo.Economy.Spends;
using Varnolo.Economy.StandIns;
using Varnolo.Economy.Store;
using Varnolo.Economy.Wallets;
using Varnolo.Match.Online;
using Varnolo.Players.Wallets;

namespace Varnolo.Economy;

internal static class EconomyServices
{
    public static void RegisterGlobal(IServiceRegistry services)
    {
        // The type argument sets the type that the service is registered under. EconomicManager
        // and EconomyReports both ask for IWalletDataProvider, so another implementation can be
        // put here without changing them.
        services.RegisterService<IWalletDataProvider>(new WalletDataProvider());
        services.RegisterService(new WalletBoosts());
        services.RegisterService<ICollectiblesService>(new CollectiblesService());

        services.RegisterService(new PrizeService());
        services.RegisterService(new RewardGranter());
        services.RegisterService(new EconomyReports());
        // Passes on a shared instance, where most lines here create a new object. A second call to
        // RegisterGlobal would therefore reuse this provider but make new, separate services.
        services.RegisterService<IAssetDataProvider>(VisualAssetDataProvider.Instance);
        services.RegisterService(new BoostConsumptionService());

        RegisterCosmetics(services);
        RegisterPrizes(services);
        RegisterStandIns(services);
        RegisterPayments(services);
        RegisterAdverts(services);
        RegisterSpends(services);
        RegisterOffers(services);
    }

    private static void RegisterCosmetics(IServiceRegistry services)
    {
        services.RegisterService<IBoardCosmeticsDataProvider>(BoardCosmeticsDataProvider.Instance);
        services.RegisterService<IStoneCosmeticsDataProvider>(StoneCosmeticsDataProvider.Instance);
        services.RegisterService(new CosmeticOptions());
        // The two cosmetics services share one generic interface and differ only in its type
        // argument, which makes them two distinct registered types. Leaving out the argument would
        // register the class itself instead.
        services.RegisterService<ICosmeticsService<BoardCosmeticCollectible>>(new BoardCosmeticService());
        services.RegisterService<ICosmeticsService<StoneCosmeticCollectible>>(new StoneCosmeticService());
    }

    private static void RegisterPrizes(IServiceRegistry services)
    {
        services.RegisterService<ICustomerServiceRewardsConfigProvider>(CustomerServiceRewardsConfig.Instance);
        services.RegisterService<IPendingRewards>(new PendingRewards());
        // RewardsConfig has a private constructor, so the shared instance is the only way to get
        // one. Its level table is empty until the data loads, which is why ChallengePrizeManager
        // awaits Initialize before it subscribes its manager to the saga.
        services.RegisterService<IRewardsConfigProvider>(RewardsConfig.Instance);
        // These three managers share the base class PrizeManager but are registered by their own
        // classes, so none replaces another. Each handles a different game type: Saga, PvP and
        // Multiplayer, in this order.
        services.RegisterService(new ChallengePrizeManager());
        services.RegisterService(new DuelRankPrizeManager());
        services.RegisterService(new DuelPrizeManager());
        // DuelRankPrizeManager, created above, injects this provider and GachaManager. The order
        // of these lines is thus not the order of dependencies, and a constructor here can't count
        // on the services registered after it.
        services.RegisterService<IChestConfigProvider>(ChestConfig.Instance);
        services.RegisterService(new ChestUnpacker());
        services.RegisterService(new GachaManager());
        services.RegisterService(new ChestEconomyService());
        services.RegisterService<ISwingMeterMiniGameDataConfigProvider>(SwingMeterMiniGameDataConfigProvider.Instance);
        services.RegisterService(new SwingMeterService());
        services.RegisterService(new LevelGems());
    }

    /// <summary>Registers the test store and the test adverts. Replace them to connect a real store or ad network.</summary>
    private static void RegisterStandIns(IServiceRegistry services)
    {
        var folder = Stage.Current.DataFolder;
        // Without a data folder there is nowhere to put the order file, so it goes to a MemoryDisk
        // instead of the local one. With a folder such as "/data", the path is
        // "/data/testStore.json".
        var disk = folder == null ? new MemoryDisk() : Disk.Local;
        var orders = new GuardedFile(Path.Combine(folder ?? "", "testStore.json"), disk: disk);
        services.RegisterService(new StandInAnswers(Stage.Current.Prefs));
        services.RegisterService<IPlatformStore>(new TestStore(orders));
        services.RegisterService<IReceiptValidator>(new NoReceiptValidator());
        services.RegisterService<IAdNetwork>(new LocalAdverts());
    }

    private static void RegisterPayments(IServiceRegistry services)
    {
        // None of these constructors receives the store or the receipt validator. Those are
        // registered under their own interfaces in RegisterStandIns, so exchanging them there
        // leaves this group as it is.
        services.RegisterService<IIAPService>(new StagixIAPService());
        services.RegisterService<IPaymentsDataProvider>(new PaymentsDataProvider());
        services.RegisterService<ITransactionModule>(new TransactionModule());
        services.RegisterService(new PurchaseReports());
        services.RegisterService(new PaymentManager());
        services.RegisterService(new PurchaseFlow());
    }

    private static void RegisterAdverts(IServiceRegistry services)
    {
        services.RegisterService(new MaxSdkInitializer());
        services.RegisterService<IAdPlacementService>(new AdPlacementService());
        // With no type argument, the type is inferred from the expression, here AdManager. Passing
        // a subclass would register it under the subclass, and requests for AdManager would need
        // the argument written out.
        services.RegisterService(new AdManager());
        services.RegisterService(new InterstitialAds());
        services.RegisterService(new InterstitialControl());
        services.RegisterService(new InterstitialAdsBlockerControl());
        services.RegisterService(new AdRewardMultiplierManager());
    }

    private static void RegisterSpends(IServiceRegistry services)
    {
        services.RegisterService(new PersistentTimeCounterManager());
        // Takes the preferences through its constructor, from the same property that supplies
        // StandInAnswers.
        services.RegisterService(new AdCounterService(Stage.Current.Prefs));
        services.RegisterService<IInGameSpendService>(new InGameSpendService());
        services.RegisterService<IRoomPayments>(new RoomPayments());
    }

    private static void RegisterOffers(IServiceRegistry services)
    {
        // The five config providers are shared instances registered under interfaces, while the
        // offer services below them are new objects, registered by class except for the inventory
        // allocator.
        services.RegisterService<IStoreConfigProvider>(StoreConfig.Instance);
        services.RegisterService<INoAdsConfigProvider>(NoAdsConfigProvider.Instance);
        services.RegisterService<IInventoryPurchaseConfigProvider>(InventoryPurchaseConfig.Instance);
        services.RegisterService<IPiggyBankConfigProvider>(PiggyBankConfig.Instance);
        services.RegisterService<ISagaEndGameOfferConfigProvider>(SagaEndGameOfferConfig.Instance);
        services.RegisterService<IInventoryAllocatorService>(new InventoryAllocatorService());
        services.RegisterService(new BundleController());
        services.RegisterService(new StoreChests());
        services.RegisterService(new NoAdsShopOffer());
        services.RegisterService(new GemsPurchaseService());
        services.RegisterService(new BoosterPurchaseService());
        services.RegisterService(new OutOfLivesService());
        services.RegisterService(new PiggyBankManager());
        services.RegisterService(new PiggyBankService());
    }
}
