using Stagix;
using Varnolo.Core.Services;
using Varnolo.Save.Providers;

namespace Varnolo.Save;

internal static class SaveServices
{
    /// <param name="keepsNothing">Whether the data folder is temporary, so that its content is lost after this run.</param>
    public static void RegisterGlobal(IServiceRegistry services, bool keepsNothing)
    {
        // Without a data folder, saves are only kept in memory.
        var (folder, disk) = Stage.Current.DataFolder is { } data ? (data, Disk.Local) : ("", new MemoryDisk());
        services.RegisterService(new SaveTracker());
        services.RegisterService<ILocalFileSaveModule>(new LocalFileSaveModule(folder, disk));
        services.RegisterService<ICloudSaveModule>(new CloudFirestoreSaveModule(folder, disk));
        services.RegisterService<ISaveGameService>(new SaveGameService());
        services.RegisterService<IGameStateService>(new GameStateService { KeepsNothing = keepsNothing });
        services.RegisterService<IPlayerStatsDataProvider>(new PlayerStatsDataProvider());
        services.RegisterService<IProgressDataProvider>(new ProgressDataProvider());
        services.RegisterService(new GameStateServiceInitializer());
    }
}
