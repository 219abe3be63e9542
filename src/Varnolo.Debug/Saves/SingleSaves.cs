using Varnolo.Core.Services;
using Varnolo.Debug.Overlay;
using Varnolo.Online;
using Varnolo.Save;
using Varnolo.Save.Data;

namespace Varnolo.Debug.Saves;

/// <summary>Saves to a single place, or loads from it: this machine's file or the cloud. The game itself always considers both.</summary>
internal static class SingleSaves
{
    extension(GameStateService saves)
    {
        /// <summary>Waits for the startup load, and then loads all records again.</summary>
        public async Task<Result<ISaveResult>> TryLoadGameState(FileSaveType fileSaveType)
        {
            await GameServices.Find<GameStateServiceInitializer>()!.Initialize();
            return await GameServices.Find<ISaveGameService>()!.TryLoadGameState(fileSaveType, [.. saves.ProvidersByName.Values]);
        }

        /// <summary>Waits for the startup load, and then saves all records.</summary>
        public async Task<Result<ISaveResult>> SaveGameState(FileSaveType fileSaveType)
        {
            await GameServices.Find<GameStateServiceInitializer>()!.Initialize();
            return await GameServices.Find<ISaveGameService>()!.TrySaveGameState(fileSaveType, [.. saves.ProvidersByName.Values]);
        }
    }

    extension(ISaveGameService saves)
    {
        public Task<Result<ISaveResult>> TryLoadGameState(FileSaveType fileSaveType, IReadOnlyList<ISaveDataProvider> gameState) => fileSaveType switch
        {
            FileSaveType.LocalFile => ((SaveGameService)saves).LocalFileSaveModule.TryLoad([.. gameState.OfType<ILocalFileSave>()]),
            FileSaveType.CloudSave => ((SaveGameService)saves).CloudSaveModule.TryLoad([.. gameState.OfType<ICloudSave>()]),
            _ => Fail(fileSaveType, SaveResultType.LoadStrategyNotFound),
        };

        public Task<Result<ISaveResult>> TrySaveGameState(FileSaveType fileSaveType, IReadOnlyList<ISaveDataProvider> gameState)
        {
            if (!SaveGameService.ValidateDataBeforeSaving(gameState)) return Fail(fileSaveType, SaveResultType.FileSaveFailure);
            return fileSaveType switch
            {
                FileSaveType.LocalFile => ((SaveGameService)saves).LocalFileSaveModule.TrySave([.. gameState.OfType<ILocalFileSave>()]),
                FileSaveType.CloudSave => ((SaveGameService)saves).CloudSaveModule.TrySave([.. gameState.OfType<ICloudSave>()]),
                _ => Fail(fileSaveType, SaveResultType.SaveStrategyNotFound),
            };
        }
    }

    /// <summary>Returns the player's document, or the reason why it can't be read.</summary>
    public static Task<Result<GameState>> ReadGameState(this CloudFirestoreSaveModule module) =>
        GameServices.Find<IFirestoreProvider>()!.ReadDocument<GameState>(FirestoreConstants.UserSavesCollectionName, module.PlayerId);

    /// <summary>Loads the cloud's state. If a record is missing, the others are still loaded, but the result is a failure.</summary>
    public static async Task<Result<ISaveResult>> TryLoad(this ICloudSaveModule module, IReadOnlyList<ICloudSave> saveDataProviders) =>
        (await module.Read()).LoadInto(saveDataProviders);

    /// <summary>Loads the state on this machine. If its wallet is invalid, loads the backup instead.</summary>
    public static async Task<Result<ISaveResult>> TryLoad(this ILocalFileSaveModule module, IReadOnlyList<ILocalFileSave> saveDataProviders)
    {
        foreach (var state in await module.ReadVersions())
        {
            try
            {
                return state.LoadInto(saveDataProviders);
            }
            catch (InvalidWalletException)
            {
                module.RejectStoredFile();
            }
        }
        return Result<ISaveResult>.Failure(new SaveResult(FileSaveType.LocalFile), SaveResultType.FileLoadFailure);
    }

    public static Task<Result<ISaveResult>> TrySave<T>(this ISaveModule<T> module, IReadOnlyList<T> saveDataProviders) where T : ISaveDataProvider
    {
        var write = module.Capture(saveDataProviders, GameServices.Find<SaveTracker>()!.NextId());
        return write();
    }

    private static Task<Result<ISaveResult>> Fail(FileSaveType target, string error) =>
        Task.FromResult(Result<ISaveResult>.Failure(new SaveResult(target), error));
}
