using Stagix;
using Varnolo.Config;
using Varnolo.Core.Services;
using Varnolo.Players.Loadouts;
using Varnolo.Players.Looks;
using Varnolo.Players.Powerups;
using Varnolo.Players.Profiles;

namespace Varnolo.Players;

internal static class PlayersServices
{
    public static void RegisterGlobal(IServiceRegistry services)
    {
        Stage.Current.Resources.Add("Data/asset_repository", PlayerAssets.Create());
        Stage.Current.Resources.Add("PlayerProfile/Player Profile", new PlayerProfile());

        services.RegisterService<IResourceLoadTask<AssetRepository>>(new ResourceLoadTask<AssetRepository>("Data", "asset_repository"));
        services.RegisterService<IPowerUpsConfigProvider>(PowerUpsConfig.Instance);
        services.RegisterService<ICosmeticItemsConfigProvider>(CosmeticItemsConfig.Instance);

        // The saved game takes these places.
        services.RegisterService<ISaveGame>(null);
        services.RegisterService<ILives>(null);

        services.RegisterService(new CharacterManager());
        services.RegisterService(new PlayerProfileLoader());
        services.RegisterService(new InventoryManager());
    }
}
