/*
 * Registers the services for online play in two separate steps, so a caller can add the match
 * service independently of the rest. Both methods create new service objects on each call, apart
 * from the two shared configuration instances.
 */
using Varnolo.Core.Services;
using Varnolo.Match.Online.Ranks;
using Varnolo.Match.Session.Games;
using Varnolo.Online;

namespace Varnolo.Match.Online;

internal static class OnlineMatchServices
{
    public static void RegisterGlobal(IServiceRegistry services)
    {
        services.RegisterService<ILeagues>(LeaguesConfig.Instance);
        services.RegisterService<IPwFConfigProvider>(PwFConfigProvider.Instance);
        services.RegisterService<IPwfSaveDataProvider>(new PwfSaveDataProvider());
        // Without a type argument, the service is registered under its own class.
        // MatchmakingManager, for example, has PvPManager injected by class, not by interface.
        services.RegisterService(new OnlineModes());
        services.RegisterService(new Leaderboards());
        services.RegisterService<INetworkAdaptor>(new NetworkAdaptor());
        services.RegisterService(new PvPManager());
        services.RegisterService(new MatchmakingManager());
        services.RegisterService<IPvPService>(new PvPService());
        services.RegisterService<IPwFService>(new PwFService());
        services.RegisterService(new RoomBill());
        services.RegisterService(new Rematches());
        services.RegisterService(new DuelSettlement());
        services.RegisterService(new DuelRankManager());
    }

    public static void RegisterBoard(IServiceRegistry services) => services.RegisterService<IPvPMatchService>(new PvPMatchService());
}
