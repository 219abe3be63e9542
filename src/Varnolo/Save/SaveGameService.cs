using Varnolo.Core.Services;
using Varnolo.Save.Data;

namespace Varnolo.Save;

/// <inheritdoc cref="ISaveGameService"/>
internal sealed partial class SaveGameService() : BaseService(autoInitialize: false), ISaveGameService
{
    [Injected] internal partial ICloudSaveModule CloudSaveModule { get; }
    [Injected] internal partial ILocalFileSaveModule LocalFileSaveModule { get; }
    [Injected] private partial SaveTracker Tracker { get; }

    /// <summary>The state that the game continues from. Null until one has been loaded.</summary>
    private SavedState? _loadedState;

    /// <summary>The cloud's state, if another one was loaded and will replace it. Records that the loaded state lacks are taken from here.</summary>
    private SavedState? _replacedCloudState;

    /// <summary>The choice that the player still has to make, and the cloud's state that they can choose. Otherwise null.</summary>
    private (SaveChoice Choice, SavedState CloudState)? _openChoice;

    public SaveChoice? Choice => _openChoice?.Choice;

    public SaveSource LoadedFrom => _loadedState?.Source ?? SaveSource.None;

    public async Task<Result<ISaveResult>> TryLoadLatestGameState(IReadOnlyList<ISaveDataProvider> gameState, bool includeCloud, TimeSpan? cloudTimeout = null)
    {
        Log.Info($"[SaveGameService] TIMESTAMP-BASED: Comparing save timestamps to load latest data (includeCloud: {includeCloud})...");
        var olderFile = gameState.FindOlderSaveFile();
        // Read the cloud's state and the local ones at the same time.
        var cloudTask = includeCloud ? ReadCloud(cloudTimeout) : Task.FromResult<SavedState>(new NoState(SaveSource.Cloud, SourceCondition.Unreadable));
        var localStates = await ReadLocalStates(olderFile);
        var cloud = await cloudTask;
        foreach (var state in localStates.Prepend(cloud))
        {
            Log.Info($"[SaveGameService] {state.Source} save timestamp: {state.Time:yyyy-MM-dd HH:mm:ss} UTC ({state.Condition})");
            Tracker.EnsureLaterThan(state.Time);
        }

        // A state without a wallet is only usable if "gamestate.json" exists, because the wallet may be in that file.
        var hasOlderFile = olderFile?.FileTime != null;
        var loader = new StateLoader(gameState, mayLackWallet: hasOlderFile, LocalFileSaveModule);
        var planner = new LoadPlanner(loader, LocalFileSaveModule, CloudSaveModule.LastSync);
        var plan = await planner.Plan(cloud, [.. localStates.Where(static state => state.IsReadable)]);
        if (plan.Choice != null) _openChoice = (plan.Choice, cloud);
        var loaded = loader.TryLoadFirst(plan.States) ?? TryLoadWithoutWallet(plan.States, gameState);
        if (loaded == null)
        {
            var isNewPlayer = !cloud.IsReadable && localStates.All(static state => state.Condition == SourceCondition.Empty);
            return FailToLoad(isNewPlayer);
        }
        await ContinueFrom(loaded.State, cloud);
        foreach (var provider in loader.FindUnloadedProviders(loaded)) LoadFromOtherState(provider, gameState);
        return loaded.Result;
    }

    public async Task ChooseSave(bool isCloud)
    {
        if (_openChoice == null) return;
        var (choice, cloudState) = _openChoice.Value;
        _openChoice = null;
        if (!isCloud)
        {
            // From now on, the local state counts as later than the cloud's, so the next save can replace that one.
            Tracker.Include(cloudState.History.Saves);
            return;
        }
        var local = await LocalFileSaveModule.Read();
        await LocalFileSaveModule.KeepCopy(local);
        await CloudSaveModule.StoreChosenState(localTime: local.Time, cloud: cloudState, amounts: choice.Cloud.GetAmounts());
    }

    public SaveSnapshot Capture(IReadOnlyList<ISaveDataProvider> gameState, bool includeCloud)
    {
        var id = Tracker.NextId();
        if (!ValidateDataBeforeSaving(gameState))
        {
            var failure = Result<ISaveResult>.Failure(new SaveResult(FileSaveType.LocalFile), SaveResultType.FileSaveFailure);
            return new SaveSnapshot(WriteLocal: () => Task.FromResult(failure), WriteCloud: null);
        }
        return new SaveSnapshot(
            WriteLocal: LocalFileSaveModule.Capture([.. gameState.OfType<ILocalFileSave>()], id),
            WriteCloud: includeCloud ? CloudSaveModule.Capture([.. gameState.OfType<ICloudSave>()], id) : null);
    }

    public void LoadLate(ISaveDataProvider provider, IReadOnlyList<ISaveDataProvider> allProviders)
    {
        if (!TryLoadFrom(_loadedState, provider)) LoadFromOtherState(provider, allProviders);
    }

    protected override Task OnInitialize() => LocalFileSaveModule.Initialize();

    private static Result<ISaveResult> FailToLoad(bool isNewPlayer)
    {
        if (isNewPlayer) Log.Info("[SaveGameService] No existing save data found (expected for new users) - will create fresh save");
        else Log.Error("[SaveGameService] All save sources failed to load - this may indicate data corruption or loss");
        return Result<ISaveResult>.Failure(new SaveResult("AllSources"), isNewPlayer ? SaveResultType.FileNotFound : SaveResultType.FileLoadFailure);
    }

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

    /// <summary>Reads the states on this machine, latest first.</summary>
    private async Task<IReadOnlyList<SavedState>> ReadLocalStates(IOlderSaveFile? olderFile)
    {
        var states = await LocalFileSaveModule.ReadVersions();
        if (olderFile?.FileTime is { } olderFileTime)
        {
            var isAnyReadable = states.Exists(static state => state.IsReadable);
            if (isAnyReadable) states[0] = CorrectTime(states[0], olderFileTime);
            // Only "gamestate.json" is readable.
            else states[0] = LocalState.Of(olderFile, olderFileTime);
        }
        // If the player has chosen the cloud's state and nothing was saved here since, it comes before the local ones.
        var isUnchangedSinceSync = states[0].Time <= CloudSaveModule.LastSync.LocalTime;
        if (isUnchangedSinceSync && CloudSaveModule.ChosenState is { } chosen) states.Insert(0, chosen);
        return states;
    }

    /// <summary>
    /// Sets the local state's time to that of "gamestate.json" if that file is newer. The player has then continued in an older version of the game, which only
    /// updates that file. Its provider loads the newer content by itself.
    /// </summary>
    private static SavedState CorrectTime(SavedState local, DateTime olderFileTime) =>
        local is LocalState localState && olderFileTime > localState.Time ? localState.At(olderFileTime) : local;

    /// <summary>For use if no state has a valid wallet. Loads the first one without it, so that the player keeps everything else.</summary>
    private LoadedState? TryLoadWithoutWallet(IReadOnlyList<SavedState> states, IReadOnlyList<ISaveDataProvider> providers)
    {
        ISaveDataProvider[] otherProviders = [.. providers.Where(static provider => provider.DataFieldName != Constants.WalletData)];
        var loaded = new StateLoader(otherProviders, mayLackWallet: true, LocalFileSaveModule).TryLoadFirst(states);
        loaded?.Result.Data!.AddMissingRecord(Constants.WalletData);
        return loaded;
    }

    /// <summary>Makes the next saves continue from the loaded state. Unless the player has to choose first, they also replace the cloud's state.</summary>
    private async Task ContinueFrom(SavedState state, SavedState cloud)
    {
        Log.Info($"[SaveGameService] TIMESTAMP-BASED SUCCESS: Loaded from {state.Source}");
        _loadedState = state;
        _replacedCloudState = null;
        Tracker.ContinueFrom(state.GetLikelyHistory(CloudSaveModule.LastSync));
        var mayReplaceCloud = cloud.IsReadable && _openChoice == null;
        if (mayReplaceCloud)
        {
            // A save can only replace others that it includes.
            Tracker.Include(cloud.History.Saves);
            if (state != cloud) _replacedCloudState = cloud;
        }
        if (state.NeedsCopy) await LocalFileSaveModule.KeepCopy(state);
    }

    /// <summary>
    /// Loads a record that the loaded state lacks from another state that may have it: the older game state or the replaced cloud state. Earlier
    /// versions of the game leave records they don't know about in the cloud, without copying them to this machine.
    /// </summary>
    private void LoadFromOtherState(ISaveDataProvider provider, IReadOnlyList<ISaveDataProvider> allProviders)
    {
        if (provider is ISaveConverter) allProviders.LoadFromOlderGameState(provider);
        else if (provider is not IOlderSaveFile) TryLoadFrom(_replacedCloudState, provider);
    }

    /// <summary>Loads a single provider's record from a state. Returns false if the state doesn't have a valid record for it.</summary>
    private bool TryLoadFrom(SavedState? state, ISaveDataProvider provider)
    {
        if (state == null) return false;
        var loaded = new StateLoader([provider], mayLackWallet: true, LocalFileSaveModule).TryLoad(state);
        return loaded != null && loaded.MissingRecords.Count == 0;
    }

    /// <summary>Returns false if the wallet is empty. It hasn't been initialised then, and would overwrite a valid one.</summary>
    internal static bool ValidateDataBeforeSaving(IReadOnlyList<ISaveDataProvider> gameState)
    {
        var wallet = gameState.OfType<ILocalFileSave>().FirstOrDefault(static provider => provider.DataFieldName == Constants.WalletData);
        try
        {
            if (wallet == null || !string.IsNullOrEmpty(wallet.SerializeToString())) return true;
            Log.Error("[SaveGameService] VALIDATION FAILED: WalletData serialized to empty string - likely uninitialized");
            return false;
        }
        catch (Exception)
        {
            // The wallet can't be serialised. Save anyway: the save modules keep the stored wallet and write the other records.
            return true;
        }
    }
}
