/*
 * Adds the player's assets to the stage's resources and registers the services for profiles,
 * saves, sessions, powerups and inventory. RegisterGlobal adds the resources first and then
 * registers the services, leaving those that store the game and its sessions to RegisterSaveGame.
 * RegisterMain is a separate entry point for the services that live only as long as the menus.
 */
using Stagix;
using Varnolo.Config;
using Varnolo.Core.Services;
using Varnolo.Players.Loadouts;
using Varnolo.Players.Looks;
using Varnolo.Players.OlderSave;
using Varnolo.Players.Powerups;
using Varnolo.Players.Profiles;
using Varnolo.Players.SaveGame;
using Varnolo.Players.Sessions;
using Varnolo.Players.Wallets;
using Varnolo.Save;
using Varnolo.Ui.Navigation;

namespace Varnolo.Players;

internal static class PlayersServices
{
    public static void RegisterGlobal(IServiceRegistry services)
    {
        Stage.Current.Resources.Add("Data/asset_repository", PlayerAssets.Create());
        Stage.Current.Resources.Add("Data/sprite_repository", RewardSprites.Create());
        Stage.Current.Resources.Add("PlayerProfile/Player Profile", new PlayerProfile());

        // The two arguments must match the path "Data/asset_repository", under which the
        // repository was added above.
        services.RegisterService<IResourceLoadTask<AssetRepository>>(new ResourceLoadTask<AssetRepository>("Data", "asset_repository"));
        // Powerup reads its data from PowerUpsConfig.Instance directly, so the same object is
        // registered here. Both routes then use one cache of prices.
        services.RegisterService<IPowerUpsConfigProvider>(PowerUpsConfig.Instance);
        services.RegisterService<ICosmeticItemsConfigProvider>(CosmeticItemsConfig.Instance);

        RegisterSaveGame(services);
        services.RegisterService(new CharacterManager());
        services.RegisterService(new PlayerProfileLoader());
        services.RegisterService(new LocationSaver());
        services.RegisterService(new InventoryManager());
    }

    /// <summary>Registers the services that only exist while the menus do.</summary>
    public static void RegisterMain(IServiceRegistry services)
    {
        services.RegisterService(new LifeRegenService());
        services.RegisterService(new OfflineTrackingService());
    }

    /// <summary>Registers the older game state and its records.</summary>
    private static void RegisterSaveGame(IServiceRegistry services)
    {
        // Without a data folder, a MemoryDisk takes the place of the local disk. The converter and
        // SaveFileService must share one folder and disk: SaveFileService waits for the converter
        // and then reads the file, so with separate memory disks it wouldn't see what the
        // converter wrote.
        var (folder, disk) = Stage.Current.DataFolder is { } data ? (data, Disk.Local) : ("", new MemoryDisk());
        var state = new PlayerState();
        var lives = new Lives();
        services.RegisterService(new SaveConverterService(folder, disk));
        services.RegisterService(new SaveFileService(folder, disk));
        services.RegisterService(new OlderGameStateService());
        services.RegisterService(new SaveManager());
        services.RegisterService(new CloudSaveInitializer());
        services.RegisterService(new SaveGameManager());
        // One PlayerState is registered under three types, and one Lives under two, so code that
        // asks for an interface gets the same object as code that asks for the class.
        services.RegisterService(state);
        services.RegisterService<ISaveGame>(state);
        services.RegisterService<INextLevelProvider>(state);
        services.RegisterService(lives);
        services.RegisterService<ILives>(lives);
        services.RegisterService<INewUserWallet>(new NewUserWallet());

        services.RegisterService<ISessionDataProvider>(new SessionsDataProvider());
        services.RegisterService<ISessionSaveModule>(new SessionSaveModule(folder, disk));
        services.RegisterService(new SessionService());
        services.RegisterService(new SessionTrackingService());
    }
}
