using Stagix;
using Varnolo.Core.Services;
using Varnolo.Online.Cloud;
using Varnolo.Online.Cloud.Embedded;

namespace Varnolo.Online;

internal static class OnlineServices
{
    public static void RegisterGlobal(IServiceRegistry services)
    {
        var (stage, options) = (Stage.Current, OnlineOptions.Current);
        var conditions = services.RegisterService(new CloudConditions());
        services.RegisterService<ICloud>(new EmbeddedCloud(options.CloudFile ?? InDataFolder("cloud.db"), InDataFolder("account.json"), conditions));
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
