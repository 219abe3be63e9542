using Stagix;
using Varnolo.Core.Services;
using Varnolo.Online.Cloud;
using Varnolo.Online.Cloud.Embedded;
using Varnolo.Online.Cloud.Remote;

namespace Varnolo.Online;

internal static class OnlineServices
{
    public static void RegisterGlobal(IServiceRegistry services)
    {
        var stage = Stage.Current;
        var options = OnlineOptions.Current = FriendServer.Find(stage, OnlineOptions.Current);
        var conditions = new CloudConditions();
        services.RegisterService(conditions);
        var file = options.CloudFile ?? InDataFolder("cloud.db");
        var account = InDataFolder("account.json");
        var local = new EmbeddedCloud(file, account, conditions);
        ICloud own = options.OwnServer is { } ownServer ? new RemoteCloud(ownServer.Addresses, local, conditions) : local;
        services.RegisterService(options.Server is { } server
            ? new FriendsCloud(own, new(server.Addresses, local, conditions))
            : own);
        services.RegisterService<IGatewayService>(new GatewayService());
        services.RegisterService<IConnectionService>(new ConnectionService());
        services.RegisterService<INetworkTime>(options.AsksTimeServers ? new PublicTimeServers() : null);
        services.RegisterService(new TimeService());

        services.RegisterService(new NewPlayer(stage.Prefs, stage.DataFolder));
        services.RegisterService(new PlayerIdentity(stage.Prefs, stage.DataFolder));
        services.RegisterService(new StagixServicesInitializer());
        services.RegisterService(new AuthenticationSignInService());
        services.RegisterService<IPlayerIdProvider>(new PlayerIdProvider());

        services.RegisterService<IFirebaseInitializer>(new FirebaseInitializer());
        services.RegisterService<IFirebaseAppProvider>(new FirebaseAppProvider());
        services.RegisterService<IFirebaseAuthInitializer>(new FirebaseAuthInitializer());
        services.RegisterService<IFirestoreProvider>(new FirestoreProvider());
        services.RegisterService<IFirebaseFunctionsProvider>(new FirebaseFunctionsProvider());

        string? InDataFolder(string name) => stage.DataFolder is { } folder ? Path.Combine(folder, name) : null;
    }
}
