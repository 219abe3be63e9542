using System.Text.RegularExpressions;
using Varnolo.Core.Services;
using Varnolo.Save.Data;

namespace Varnolo.Save;

/// <inheritdoc cref="ISaveGameService"/>
internal sealed partial class SaveGameService() : BaseService(autoInitialize: false), ISaveGameService
{
    [Injected] private partial ICloudSaveModule CloudSaveModule { get; }
    [Injected] private partial ILocalFileSaveModule LocalFileSaveModule { get; }
    [Injected] private partial SaveStamps Stamps { get; }

    private SavedState? _loadedState;

    /// <summary>The cloud's state, while the player has to choose between it and the local one.</summary>
    private SavedState? _undecidedCloudState;

    /// <summary>The cloud's state, if a later state that includes it was loaded instead.</summary>
    private SavedState? _baseCloudState;

    public SaveChoice? Choice { get; private set; }

    public SaveSource LoadedFrom => _loadedState?.Source ?? SaveSource.None;

    public async Task<Result<ISaveResult>> TryLoadLatestGameState(IReadOnlyList<ISaveDataProvider> gameState, bool includeCloud, TimeSpan? cloudTimeout = null)
    {
        Log.Info($"[SaveGameService] TIMESTAMP-BASED: Comparing save timestamps to load latest data (includeCloud: {includeCloud})...");
        var ownFileTime = gameState.OfType<IOwnFile>().Max(static provider => provider.FileTime);
        var cloudTask = includeCloud ? ReadCloud(cloudTimeout) : Task.FromResult<SavedState>(new NoState(SaveSource.Cloud, SourceCondition.Unreadable));
        var local = await LocalFileSaveModule.Read();
        var backup = local.Source == SaveSource.Local ? await LocalFileSaveModule.ReadBackup() : null;
        // Older versions of the game only update "gamestate.json", so that file may be newer than the local save.
        if (local is LocalState localState && ownFileTime > localState.Time) local = localState.At(ownFileTime.Value);
        else if (!local.IsReadable && backup?.IsReadable != true && ownFileTime is { } time)
            local = LocalState.Of(gameState.OfType<IOwnFile>(), time);

        var chosen = local.Time <= CloudSaveModule.LastSync.Local ? CloudSaveModule.ChosenState : null;

        var cloud = await cloudTask;
        SavedState[] states = [cloud, .. new[] { chosen, local, backup }.OfType<SavedState>()];
        foreach (var state in states)
        {
            Log.Info($"[SaveGameService] {state.Source} save timestamp: {state.Time:yyyy-MM-dd HH:mm:ss} UTC ({state.Condition})");
            Stamps.EnsureLaterThan(state.Time);
        }
        List<SavedState> order = [.. states[1..].Where(static state => state.IsReadable)];
        if (cloud.IsReadable)
        {
            // Try the cloud's state before the first local state that doesn't include it. If even the latest local
            // state doesn't include it, the two may have diverged, so compare them.
            var firstWithoutCloud = order.FindIndex(state => cloud.SaveId != null && !state.GetHistory(CloudSaveModule.LastSync).Includes(cloud.SaveId));
            var isCloudLast = firstWithoutCloud < 0 || firstWithoutCloud == 0 && !await ReplacesLocal(cloud, order, gameState, ownFileTime != null);
            order.Insert(isCloudLast ? order.Count : firstWithoutCloud, cloud);
        }
        foreach (var state in order)
            if (TryLoad(state, gameState, mayLackWallet: ownFileTime != null) is { } result) return await Finish(state, result);

        // No state has a valid wallet. Load one without it, so that the player keeps their level progress and everything else.
        ISaveDataProvider[] providersWithoutWallet = [.. gameState.Where(static provider => provider.DataFieldName != Constants.WalletData)];
        foreach (var state in order)
            if (TryLoad(state, providersWithoutWallet, mayLackWallet: true) is { } result)
            {
                result.Data!.AddResult(new SaveResult(SaveResultType.FieldNotFound, Constants.WalletData));
                return await Finish(state, result);
            }

        var isEmpty = Array.TrueForAll(states, static state => state.Condition == SourceCondition.Empty);
        if (isEmpty || cloud.Condition == SourceCondition.Unreadable && local.Condition == SourceCondition.Empty)
        {
            Log.Info("[SaveGameService] No existing save data found (expected for new users) - will create fresh save");
            return Result<ISaveResult>.Failure(new SaveResult("AllSources"), SaveResultType.FileNotFound);
        }
        Log.Error("[SaveGameService] All save sources failed to load - this may indicate data corruption or loss");
        return Result<ISaveResult>.Failure(new SaveResult("AllSources"), SaveResultType.FileLoadFailure);

        async Task<Result<ISaveResult>> Finish(SavedState state, Result<ISaveResult> result)
        {
            Log.Info($"[SaveGameService] TIMESTAMP-BASED SUCCESS: Loaded from {state.Source}");
            _loadedState = state;
            var includesCloud = _undecidedCloudState == null && order.Contains(cloud);
            var history = state.GetHistory(CloudSaveModule.LastSync);
            Stamps.History = includesCloud ? history.With(cloud.History.Saves) : history;
            _baseCloudState = includesCloud && state != cloud ? cloud : null;
            if (state.HasInvalidRecords) await LocalFileSaveModule.KeepCopy(state);
            foreach (var provider in gameState.Where(provider => result.Data!.AggregateResults.Any(part => part.Message == provider.DataFieldName)))
                TryLoadMissing(provider);
            return result;
        }
    }

    public async Task Choose(bool isCloud)
    {
        if (_undecidedCloudState is not { } cloudState || Choice is not { } choice) return;
        Choice = null;
        _undecidedCloudState = null;
        if (!isCloud)
        {
            Stamps.History = Stamps.History.With(cloudState.History.Saves);
            return;
        }
        var local = await LocalFileSaveModule.Read();
        await LocalFileSaveModule.KeepCopy(local);
        await CloudSaveModule.ReplaceLocalAtNextStart(local.Time, cloudState, choice.Cloud.GetAmounts());
    }

    public Task<Result<ISaveResult>> TryLoadGameState(FileSaveType fileSaveType, IReadOnlyList<ISaveDataProvider> gameState) => fileSaveType switch
    {
        FileSaveType.LocalFile => LocalFileSaveModule.TryLoad([.. gameState.OfType<ILocalFileSave>()]),
        FileSaveType.CloudSave => CloudSaveModule.TryLoad([.. gameState.OfType<ICloudSave>()]),
        _ => Fail(fileSaveType, SaveResultType.LoadStrategyNotFound),
    };

    public Task<Result<ISaveResult>> TrySaveGameState(FileSaveType fileSaveType, IReadOnlyList<ISaveDataProvider> gameState)
    {
        if (!ValidateDataBeforeSaving(gameState)) return Fail(fileSaveType, SaveResultType.FileSaveFailure);
        return fileSaveType switch
        {
            FileSaveType.LocalFile => LocalFileSaveModule.TrySave([.. gameState.OfType<ILocalFileSave>()]),
            FileSaveType.CloudSave => CloudSaveModule.TrySave([.. gameState.OfType<ICloudSave>()]),
            _ => Fail(fileSaveType, SaveResultType.SaveStrategyNotFound),
        };
    }

    public SaveSnapshot Capture(IReadOnlyList<ISaveDataProvider> gameState, bool includeCloud)
    {
        var stamp = Stamps.Next();
        if (!ValidateDataBeforeSaving(gameState)) return new(static () => Fail(FileSaveType.LocalFile, SaveResultType.FileSaveFailure), null);
        return new(
            LocalFileSaveModule.Capture([.. gameState.OfType<ILocalFileSave>()], stamp),
            includeCloud ? CloudSaveModule.Capture([.. gameState.OfType<ICloudSave>()], stamp) : null);
    }

    public bool TryLoadLate(ISaveDataProvider provider) => TryLoadAlone(_loadedState, provider) || TryLoadMissing(provider);

    protected override Task OnInitialize() => LocalFileSaveModule.Initialize();

    private static Task<Result<ISaveResult>> Fail(FileSaveType target, string error) =>
        Task.FromResult(Result<ISaveResult>.Failure(new SaveResult(target), error));

    private async Task<SavedState> ReadCloud(TimeSpan? timeout)
    {
        try
        {
            return await CloudSaveModule.Read().WaitAsync(timeout ?? Timeout.InfiniteTimeSpan, GameClock.Instance);
        }
        catch (Exception exception)
        {
            Log.Warning($"[SaveGameService] Failed to get cloud timestamp: {exception.Message}");
            return new NoState(SaveSource.Cloud, SourceCondition.Unreadable);
        }
    }

    /// <summary>
    /// Loads the state into the providers. If the state can't be used, returns null and the providers keep their previous records.
    /// </summary>
    private Result<ISaveResult>? TryLoad(SavedState state, IReadOnlyList<ISaveDataProvider> gameState, bool mayLackWallet)
    {
        var previousRecords = new List<(ILocalFileSave Provider, string Text)>();
        try
        {
            foreach (var provider in gameState.OfType<ILocalFileSave>()) previousRecords.Add((provider, provider.SerializeToString()));
            return ValidateLoadedData(state, gameState, mayLackWallet) ? state.LoadInto(gameState) : Refuse();
        }
        catch (Exception exception)
        {
            Log.Error($"[SaveGameService] Exception loading from {state.Source}: {exception.Message}");
            foreach (var (provider, text) in previousRecords)
            {
                try
                {
                    provider.DeserializeFromString(text);
                }
                catch (Exception failure)
                {
                    Log.Exception(failure, $"[SaveGameService] Could not restore {provider.DataFieldName}");
                }
            }
            return Refuse();
        }

        Result<ISaveResult>? Refuse()
        {
            if (state.Source == SaveSource.Local) LocalFileSaveModule.Refuse();
            return null;
        }
    }

    /// <summary>
    /// Whether the cloud's state replaces a local one that doesn't include it. It does if nothing has been saved here since the last
    /// sync. Otherwise, the two have diverged, and the player continues with the one whose loss would cost them something. The other is
    /// kept in a file. If either loss would cost them something, they have to choose.
    /// </summary>
    private async Task<bool> ReplacesLocal(
        SavedState cloud, IReadOnlyList<SavedState> localStates, IReadOnlyList<ISaveDataProvider> gameState, bool mayLackWallet)
    {
        // Load the local state first. If the cloud's state has records that can't be read, the providers then keep the local ones.
        var (local, localContents) = localStates.Select(state => (State: state, Contents: LoadContents(state, null)))
            .FirstOrDefault(static other => other.Contents != null);
        var lastSync = CloudSaveModule.LastSync;
        // The times of cloud saves only ever increase, even if a clock is wrong. An earlier time than at the last sync, in a save from an older
        // version of the game, therefore means that an older save was restored. If it has more gems, coins or boosts, don't count them as a
        // gain, because the player has spent them since.
        var isRestored = cloud.Time < lastSync.Cloud && cloud.IsOfEarlierVersion;
        // If the cloud's state lacks the last synced save, another machine may have continued from a restored state.
        var continuesLastSync = !isRestored && !cloud.History.Lacks($"{lastSync.Stamp}");
        var cloudContents = LoadContents(cloud, FindBeginning());
        if (localContents == null || local.Time <= lastSync.Local && continuesLastSync || IsUploaded(local, cloud))
        {
            // Keep a copy if the local state has something permanent that the cloud's lacks. The player may have
            // given it up on another machine, or the cloud may have lost it.
            if (cloudContents != null && localContents?.FindMoreThan(cloudContents).Any(static thing => !thing.CanBeSpent) == true)
                await LocalFileSaveModule.KeepCopy(local);
            return true;
        }
        if (cloudContents == null) return false;

        var syncedAmounts = continuesLastSync && local.GetHistory(lastSync).Includes($"{lastSync.Stamp}") ? lastSync.Purse : null;
        var cloudContinuesLastSync = cloud.History.Includes($"{lastSync.Stamp}");
        var hasMoreLocally = localContents.LosesIfReplacedBy(cloudContents, syncedAmounts, otherContinues: cloudContinuesLastSync);
        var hasMoreInCloud = cloudContents.LosesIfReplacedBy(localContents, isRestored ? cloudContents.GetAmounts() : syncedAmounts);
        if (hasMoreLocally && hasMoreInCloud)
        {
            var moreHere = Name(localContents, cloudContents);
            var moreInCloud = Name(cloudContents, localContents);
            Log.Warning($"[SaveGameService] The player has to choose: the local save has more of {moreHere}; the cloud save has more of {moreInCloud}");
            _undecidedCloudState = cloud;
            Choice = new(localContents, cloudContents);
        }
        // If the player wouldn't lose anything either way, use the state in which they have spent more, because it is the later one.
        var useCloud = !hasMoreLocally && (hasMoreInCloud || localContents.FindMoreThan(cloudContents).Any());
        await LocalFileSaveModule.KeepCopy(useCloud ? local : cloud);
        return useCloud;

        SaveContents? LoadContents(SavedState state, string? localBeginning)
        {
            if (TryLoad(state, gameState, mayLackWallet) is not { Data: { } result }) return null;
            // Fill gaps in the cloud's state from the older game state that is stored with it. Don't do
            // so if both saves have the same origin, because the player has already spent from that older wallet.
            if (state == cloud && localStates[0].WalletText != null && FindBeginning() != localBeginning) LoadMissingFromOlderState(result, gameState);
            return new(gameState.OfType<IPossessions>().SelectMany(static provider => provider.Possessions));
        }

        string? FindBeginning() => gameState.OfType<IOwnFile>().FirstOrDefault()?.Beginning;

        static string Name(SaveContents save, SaveContents other) => string.Join(", ", save.FindMoreThan(other));
    }

    /// <summary>
    /// Loads a missing or invalid record from the cloud's state, on which the loaded state is based. Earlier versions of the game leave
    /// records they don't know about in the cloud, without copying them to this machine.
    /// </summary>
    private bool TryLoadMissing(ISaveDataProvider provider) =>
        // Exclude providers that can load their record from the local "gamestate.json".
        provider is not (ISaveConverter or IOwnFile) && TryLoadAlone(_baseCloudState, provider);

    private bool TryLoadAlone(SavedState? state, ISaveDataProvider provider) =>
        state != null && TryLoad(state, [provider], mayLackWallet: true) is { Data.AggregateResults.Count: 0 };

    /// <summary>
    /// Loads a state's missing records from the older game state that is stored with it, as at startup.
    /// Otherwise, the providers would keep the records of the previously loaded state.
    /// </summary>
    private static void LoadMissingFromOlderState(ISaveResult result, IReadOnlyList<ISaveDataProvider> gameState)
    {
        var olderState = gameState.OfType<IOwnFile>().Select(static provider => provider.SerializeToString()).FirstOrDefault(static text => text != "");
        if (olderState == null) return;
        foreach (var provider in gameState.Where(provider => result.AggregateResults.Any(part => part.Message == provider.DataFieldName)))
        {
            try
            {
                (provider as ISaveConverter)?.ConvertFromSaveGameGameState(olderState);
            }
            catch (Exception exception)
            {
                Log.Warning($"[SaveGameService] Could not restore {provider.DataFieldName} from the older game state: {exception.Message}");
            }
        }
    }

    /// <summary>Whether the cloud's state includes the local one, even if this machine never received confirmation of the upload.</summary>
    private static bool IsUploaded(SavedState local, SavedState cloud) => local.SaveId != null && cloud.History.Includes(local.SaveId);

    private static ILocalFileSave? FindWallet(IReadOnlyList<ISaveDataProvider> gameState) =>
        gameState.OfType<ILocalFileSave>().FirstOrDefault(static provider => provider.DataFieldName == Constants.WalletData);

    /// <summary>Returns false if the wallet is empty. It hasn't been initialised then, and would overwrite a valid one.</summary>
    private static bool ValidateDataBeforeSaving(IReadOnlyList<ISaveDataProvider> gameState)
    {
        try
        {
            if (FindWallet(gameState) is not { } wallet || !string.IsNullOrEmpty(wallet.SerializeToString())) return true;
            Log.Error("[SaveGameService] VALIDATION FAILED: WalletData serialized to empty string - likely uninitialized");
            return false;
        }
        catch (Exception)
        {
            // The wallet can't be serialised. Save anyway: the save modules keep the stored wallet and write the other records.
            return true;
        }
    }

    /// <summary>Returns false if the wallet has no currencies. Every player has some from the start, so the save must be damaged.</summary>
    private static bool ValidateLoadedData(SavedState state, IReadOnlyList<ISaveDataProvider> gameState, bool mayLackWallet)
    {
        if (FindWallet(gameState) == null) return true;
        if (state.WalletText is { } wallet && !Spaces().Replace(wallet, "").Contains("\"CurrencyItems\":[]", StringComparison.Ordinal)) return true;
        if (state.WalletText == null && mayLackWallet) return true;
        Log.Warning($"[SaveGameService] {state.Source} save has empty wallet data - rejecting to prevent data loss");
        return false;
    }

    [GeneratedRegex(@"\s+")]
    private static partial Regex Spaces();
}
