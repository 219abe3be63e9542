using Varnolo.Core.Services;
using Varnolo.Online;
using Varnolo.Save;

namespace Varnolo.Players.SaveGame;

/// <summary>Stands for saving to the cloud among the online services: it is online when the player's document can be read.</summary>
internal sealed partial class CloudSaveInitializer() : OnlineStart("CloudSave", "cloud_save_initialised", autoInitialize: true)
{
    [Injected] private partial IFirebaseAuthInitializer FirebaseAuthInitializer { get; }
    [Injected] private partial ICloudSaveModule CloudSaveModule { get; }

    public override async Task<bool> TryConnect() => (await CloudSaveModule.Read()).State.Condition != SourceCondition.Unreadable;

    protected override Task Prepare() => FirebaseAuthInitializer.Initialize();
}
