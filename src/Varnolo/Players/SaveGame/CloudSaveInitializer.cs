using Varnolo.Core.Services;
using Varnolo.Online;
using Varnolo.Save;

namespace Varnolo.Players.SaveGame;

/// <summary>Stands for saving to the cloud among the online services: it is online when the player's document can be read.</summary>
public sealed class CloudSaveInitializer() : OnlineStart("CloudSave", "cloud_save_initialised", autoInitialize: true)
{
    private IFirebaseAuthInitializer _firebaseAuthInitializer = null!;
    private ICloudSaveModule _cloudSaveModule = null!;

    public override async Task<bool> TryConnect() => (await _cloudSaveModule.Read()).State.Condition != SourceCondition.Unreadable;

    public override void ResolveDependencies(ServiceDependencyResolver dependencyResolver)
    {
        base.ResolveDependencies(dependencyResolver);
        dependencyResolver.Inject(out _firebaseAuthInitializer);
        dependencyResolver.Inject(out _cloudSaveModule);
    }

    protected override Task Prepare() => _firebaseAuthInitializer.Initialize();
}
