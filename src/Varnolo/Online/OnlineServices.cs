/*
 * Registers the services for online play in one pass: the clouds, then time, the player's identity
 * and sign-in, and finally the Firebase services. The options must be settled first, because they
 * decide which cloud and time source are registered.
 */
using Stagix;
using Varnolo.Core.Services;
using Varnolo.Online.Cloud;
using Varnolo.Online.Cloud.Remote;

namespace Varnolo.Online;

internal static class OnlineServices
{
    public static void RegisterGlobal(IServiceRegistry services)
    {
        var stage = Stage.Current;
        var options = FriendServer.Find(stage, OnlineOptions.Current);
        // Store this before taking the cloud: if nothing was preloaded, the OwnCloud constructor
        // reads the current options.
        OnlineOptions.Current = options;
        // Blocks until a preloaded cloud is ready, and rethrows the exception if preloading
        // failed.
        var ownCloud = OwnCloud.Take(stage);
        services.RegisterService(ownCloud);
        services.RegisterService(ownCloud.Conditions);
        // Without a friends' server, this is the cloud with the player's saves. Otherwise both
        // clouds share the same conditions.
        services.RegisterService(options.FriendsServer is { } server
            ? new FriendsCloud(ownCloud.Cloud, new(server.Addresses, ownCloud.Local, ownCloud.Conditions))
            : ownCloud.Cloud);
        services.RegisterService<IGatewayService>(new GatewayService());
        services.RegisterService<IConnectionService>(new ConnectionService());
        services.RegisterService<INetworkTime>(options.AsksTimeServers ? new PublicTimeServers() : null);
        services.RegisterService(new TimeService());

        // Both get the same folder; if it's null, they find no saves and rely on the preferences.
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
    }
}
