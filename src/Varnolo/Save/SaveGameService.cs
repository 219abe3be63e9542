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

    private SavedState? _taken;
    private SavedState? _doubtful;

    /// <summary>The cloud's state, if the state that was loaded is a later one based on it.</summary>
    private SavedState? _before;

    public SaveChoice? Choice { get; private set; }

    public SaveSource LoadedFrom => _taken?.State.Source ?? SaveSource.None;

    public async Task<Result<ISaveResult>> TryLoadLatestGameState(IReadOnlyList<ISaveDataProvider> gameState, bool includeCloud, TimeSpan? cloudPatience = null)
    {
        Log.Info($"[SaveGameService] TIMESTAMP-BASED: Comparing save timestamps to load latest data (includeCloud: {includeCloud})...");
        var ownFile = gameState.OfType<IOwnFile>().Max(static provider => provider.FileTime);
        var cloud = includeCloud ? ReadCloud(cloudPatience) : Task.FromResult<SavedState>(new NoState(SaveSource.Cloud, SourceCondition.Unreadable));
        var local = await LocalFileSaveModule.Read();
        var backup = local.State.Source == SaveSource.Local ? await LocalFileSaveModule.ReadBackup() : null;
        // Earlier versions of the game update only that file.
        if (local is LocalState known && ownFile > known.State.Time) local = known.At(ownFile.Value);
        else if (local.State.Condition != SourceCondition.Readable && backup?.State.Condition != SourceCondition.Readable && ownFile is { } time)
            local = LocalState.Of(gameState.OfType<IOwnFile>(), time);

        var chosen = local.State.Time <= CloudSaveModule.LastSync.Local ? CloudSaveModule.Chosen : null;

        SavedState[] states = [await cloud, .. new[] { chosen, local, backup }.OfType<SavedState>()];
        foreach (var state in states)
        {
            Log.Info($"[SaveGameService] {state.State.Source} save timestamp: {state.State.Time:yyyy-MM-dd HH:mm:ss} UTC ({state.State.Condition})");
            Stamps.Saw(state.State.Time);
        }
        List<SavedState> order = [.. states[1..].Where(static state => state.State.Condition == SourceCondition.Readable)];
        if (states[0].State.Condition == SourceCondition.Readable)
        {
            var older = order.FindIndex(state => !SaveStamps.Contains(GetHeld(state), states[0].Held!.LastOrDefault()));
            var isLast = older < 0 || older == 0 && !await Replaces(states[0], order, gameState, ownFile != null);
            order.Insert(isLast ? order.Count : older, states[0]);
        }
        foreach (var state in order)
            if (TryTake(state, gameState, mayLackWallet: ownFile != null) is { } result) return await Finish(state, result);

        // A state without a valid wallet still has the player's level progress and all other records.
        ISaveDataProvider[] others = [.. gameState.Where(static provider => provider.DataFieldName != Constants.WalletData)];
        foreach (var state in order)
            if (TryTake(state, others, mayLackWallet: true) is { } result)
            {
                result.Data!.AddResult(new SaveResult(SaveResultType.FieldNotFound, Constants.WalletData));
                return await Finish(state, result);
            }

        var isEmpty = Array.TrueForAll(states, static state => state.State.Condition == SourceCondition.Empty);
        if (isEmpty || states[0].State.Condition == SourceCondition.Unreadable && local.State.Condition == SourceCondition.Empty)
        {
            Log.Info("[SaveGameService] No existing save data found (expected for new users) - will create fresh save");
            return Result<ISaveResult>.Failure(new SaveResult("AllSources"), SaveResultType.FileNotFound);
        }
        Log.Error("[SaveGameService] All save sources failed to load - this may indicate data corruption or loss");
        return Result<ISaveResult>.Failure(new SaveResult("AllSources"), SaveResultType.FileLoadFailure);

        async Task<Result<ISaveResult>> Finish(SavedState state, Result<ISaveResult> result)
        {
            Log.Info($"[SaveGameService] TIMESTAMP-BASED SUCCESS: Loaded from {state.State.Source}");
            _taken = state;
            var holdsCloud = _doubtful == null && order.Contains(states[0]);
            Stamps.Held = holdsCloud ? SaveStamps.Join(GetHeld(state), states[0].Held!) : GetHeld(state);
            _before = holdsCloud && state != states[0] ? states[0] : null;
            if (state.HasOddRecords) await LocalFileSaveModule.KeepAside(state);
            foreach (var provider in gameState.Where(provider => result.Data!.AggregateResults.Any(part => part.Message == provider.DataFieldName)))
                TryTakeMissing(provider);
            return result;
        }
    }

    public async Task Choose(bool isCloud)
    {
        if (_doubtful is not { } state || Choice is not { } choice) return;
        Choice = null;
        _doubtful = null;
        if (!isCloud)
        {
            Stamps.Held = SaveStamps.Join(Stamps.Held, state.Held!);
            return;
        }
        var here = await LocalFileSaveModule.Read();
        await LocalFileSaveModule.KeepAside(here);
        await CloudSaveModule.GiveUp(here.State.Time, state, choice.InCloud.GetAmounts());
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

    public bool TryLoadLate(ISaveDataProvider provider) => TryTakeAlone(_taken, provider) || TryTakeMissing(provider);

    protected override Task OnInitialize() => LocalFileSaveModule.Initialize();

    private static Task<Result<ISaveResult>> Fail(FileSaveType target, string error) =>
        Task.FromResult(Result<ISaveResult>.Failure(new SaveResult(target), error));

    private async Task<SavedState> ReadCloud(TimeSpan? patience)
    {
        try
        {
            return await CloudSaveModule.Read().WaitAsync(patience ?? Timeout.InfiniteTimeSpan, GameClock.Instance);
        }
        catch (Exception exception)
        {
            Log.Warning($"[SaveGameService] Failed to get cloud timestamp: {exception.Message}");
            return new NoState(SaveSource.Cloud, SourceCondition.Unreadable);
        }
    }

    /// <summary>
    /// Loads the state into the providers. Returns null if the state must not be used; the providers then keep their previous records.
    /// </summary>
    private Result<ISaveResult>? TryTake(SavedState state, IReadOnlyList<ISaveDataProvider> gameState, bool mayLackWallet)
    {
        var before = new List<(ILocalFileSave Provider, string Text)>();
        try
        {
            foreach (var provider in gameState.OfType<ILocalFileSave>()) before.Add((provider, provider.SerializeToString()));
            return ValidateLoadedData(state, gameState, mayLackWallet) ? state.LoadInto(gameState) : Refuse();
        }
        catch (Exception exception)
        {
            Log.Error($"[SaveGameService] Exception loading from {state.State.Source}: {exception.Message}");
            foreach (var (provider, text) in before)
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
            if (state.State.Source == SaveSource.Local) LocalFileSaveModule.Refuse();
            return null;
        }
    }

    /// <inheritdoc cref="SavedState.Held"/>
    private IReadOnlyList<string> GetHeld(SavedState state) =>
        state.IsOfEarlierVersion ? [.. state.Held ?? [], $"{CloudSaveModule.LastSync.Stamp}"] : state.Held ?? [];

    /// <summary>
    /// Whether the cloud's state replaces the local one, which isn't based on it. It does if nothing has been saved
    /// here since the last sync. Otherwise the two have diverged. If only one of them has something that the other
    /// lacks for good, that one is used, and the other is kept in a file. If both have, the player must choose.
    /// </summary>
    private async Task<bool> Replaces(SavedState cloud, IReadOnlyList<SavedState> own, IReadOnlyList<ISaveDataProvider> gameState, bool mayLackWallet)
    {
        // The local state is measured first, so that records that can't be read in the cloud's state keep the local values.
        var (state, here) = own.Select(state => (State: state, Contents: Measure(state, null))).FirstOrDefault(static other => other.Contents != null);
        var last = CloudSaveModule.LastSync;
        // Times in the cloud only ever increase, whatever the clocks say. An earlier time without an updated list of saves means
        // that an older state was restored there. If it has more of something that can be spent, the player has spent that since.
        var isEarlier = cloud.State.Time < last.Cloud && cloud.IsOfEarlierVersion;
        // If the cloud's state lacks the last synced save, another machine may have continued from a restored state.
        var goesOn = !isEarlier && !SaveStamps.Lacks(cloud.Held!, $"{last.Stamp}");
        var inCloud = Measure(cloud, FindBeginning());
        if (here == null || state.State.Time <= last.Local && goesOn || IsPart(state, cloud))
        {
            // On another machine the player has chosen to continue without this progress, or the cloud has lost it.
            if (inCloud != null && here?.FindMoreThan(inCloud).Any(static thing => !thing.CanBeSpent) == true) await LocalFileSaveModule.KeepAside(state);
            return true;
        }
        if (inCloud == null) return false;

        var purse = goesOn && SaveStamps.Contains(GetHeld(state), $"{last.Stamp}") ? last.Purse : null;
        var isMoreHere = here.HasOwn(inCloud, purse, isGivenUp: SaveStamps.Contains(cloud.Held!, $"{last.Stamp}"));
        var isMoreThere = inCloud.HasOwn(here, isEarlier ? inCloud.GetAmounts() : purse);
        if (isMoreHere && isMoreThere)
        {
            Log.Warning($"[SaveGameService] The player has to choose: this save has more of {Name(here, inCloud)}; the cloud save has more of {Name(inCloud, here)}");
            _doubtful = cloud;
            Choice = new(here, inCloud);
        }
        // If neither has gained anything, the one that has spent something is the later one.
        var isTaken = !isMoreHere && (isMoreThere || here.FindMoreThan(inCloud).Any());
        await LocalFileSaveModule.KeepAside(isTaken ? state : cloud);
        return isTaken;

        SaveContents? Measure(SavedState state, string? beginningHere)
        {
            if (TryTake(state, gameState, mayLackWallet) is not { Data: { } parts }) return null;
            // Skip this if both saves have the same origin. The player has then been
            // spending from the same older wallet, before or after getting a newer one.
            if (state == cloud && own[0].WalletText != null && FindBeginning() != beginningHere) TakeOlder(parts, gameState);
            return new(gameState.OfType<IPossessions>().SelectMany(static provider => provider.Possessions));
        }

        string? FindBeginning() => gameState.OfType<IOwnFile>().FirstOrDefault()?.Beginning;

        static string Name(SaveContents save, SaveContents other) => string.Join(", ", save.FindMoreThan(other));
    }

    /// <summary>
    /// Loads a missing record from the cloud's earlier state. Earlier versions of the game leave unknown records in the cloud
    /// and don't copy them here, so it may have the record of a provider that is new here, or whose local record is invalid.
    /// </summary>
    private bool TryTakeMissing(ISaveDataProvider provider) =>
        // Providers that can read the older generation's state start from the local one instead.
        provider is not (ISaveConverter or IOwnFile) && TryTakeAlone(_before, provider);

    private bool TryTakeAlone(SavedState? state, ISaveDataProvider provider) =>
        state != null && TryTake(state, [provider], mayLackWallet: true) is { Data.AggregateResults.Count: 0 };

    /// <summary>
    /// Fills records that a state lacks from the older game state, as a real load would.
    /// Otherwise the providers would still have the records of the state measured before.
    /// </summary>
    private static void TakeOlder(ISaveResult parts, IReadOnlyList<ISaveDataProvider> gameState)
    {
        var older = gameState.OfType<IOwnFile>().Select(static provider => provider.SerializeToString()).FirstOrDefault(static text => text != "");
        if (older == null) return;
        foreach (var provider in gameState.Where(provider => parts.AggregateResults.Any(part => part.Message == provider.DataFieldName)))
        {
            try
            {
                (provider as ISaveConverter)?.ConvertFromSaveGameGameState(older);
            }
            catch (Exception exception)
            {
                Log.Warning($"[SaveGameService] Could not restore {provider.DataFieldName} from the older game state: {exception.Message}");
            }
        }
    }

    /// <summary>Whether everything saved here has reached the cloud, even if this machine never got a confirmation.</summary>
    private static bool IsPart(SavedState here, SavedState cloud) =>
        here.Held is [.., var save] && save.StartsWith(SaveDateTimeUtils.ToText(here.State.Time), StringComparison.Ordinal)
        && SaveStamps.Contains(cloud.Held!, save);

    private static ILocalFileSave? FindWallet(IReadOnlyList<ISaveDataProvider> gameState) =>
        gameState.OfType<ILocalFileSave>().FirstOrDefault(static provider => provider.DataFieldName == Constants.WalletData);

    /// <summary>Checks that the wallet isn't empty. An empty one has not been initialised and would overwrite a valid one.</summary>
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
            // The save modules skip the wallet and keep the stored one, so that the other records are still saved.
            return true;
        }
    }

    /// <summary>Checks the wallet. Every player has currencies from the first start, so a wallet without any is damaged.</summary>
    private static bool ValidateLoadedData(SavedState state, IReadOnlyList<ISaveDataProvider> gameState, bool mayLackWallet)
    {
        if (FindWallet(gameState) == null) return true;
        if (state.WalletText is { } wallet && !Spaces().Replace(wallet, "").Contains("\"CurrencyItems\":[]", StringComparison.Ordinal)) return true;
        if (state.WalletText == null && mayLackWallet) return true;
        Log.Warning($"[SaveGameService] {state.State.Source} save has empty wallet data - rejecting to prevent data loss");
        return false;
    }

    [GeneratedRegex(@"\s+")]
    private static partial Regex Spaces();
}
