using Varnolo.Core.Services;
using Varnolo.Online;
using Varnolo.Save;

namespace Varnolo.Players.SaveGame;

/// <summary>The online service for cloud saves. It is online if the player's document can be read.</summary>
internal sealed partial class CloudSaveInitializer() : BaseOnlineService("CloudSave", "cloud_save_initialised", autoInitialize: true)
{
    [Injected] private partial IFirebaseAuthInitializer FirebaseAuthInitializer { get; }
    [Injected] private partial ICloudSaveModule CloudSaveModule { get; }

    public override async Task<bool> TryConnect() => (await CloudSaveModule.Read()).Condition != SourceCondition.Unreadable;

    protected override Task Prepare() => FirebaseAuthInitializer.Initialize();
}
