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

    /// <summary>Clocks may differ by so much, and a machine may take its own time of the day for that of all.</summary>
    private static readonly TimeSpan ClockDifference = TimeSpan.FromDays(1);

    private SavedState? _taken;
    private SavedState? _doubtful;

    public SaveChoice? Choice { get; private set; }

    public SaveSource LoadedFrom => _taken?.State.Source ?? SaveSource.None;

    public async Task<Result<ISaveResult>> TryLoadLatestGameState(IReadOnlyList<ISaveDataProvider> gameState, bool includeCloud, TimeSpan? cloudPatience = null)
    {
        Log.Info($"[SaveGameService] TIMESTAMP-BASED: Comparing save timestamps to load latest data (includeCloud: {includeCloud})...");
        var ownFile = gameState.OfType<IOwnFile>().Max(static provider => provider.FileTime);
        var cloud = includeCloud ? ReadCloud(cloudPatience) : Task.FromResult<SavedState>(new NoState(SaveSource.Cloud, SourceCondition.Unreadable));
        var local = await LocalFileSaveModule.Read();
        var backup = local.State.Source == SaveSource.Local ? await LocalFileSaveModule.ReadBackup() : null;
        if (local.State.Condition != SourceCondition.Readable && backup?.State.Condition != SourceCondition.Readable && ownFile is { } time)
            local = new LocalState(SaveSource.Local, new(), time);

        SavedState[] states = backup == null ? [await cloud, local] : [await cloud, local, backup];
        foreach (var state in states)
            Log.Info($"[SaveGameService] {state.State.Source} save timestamp: {state.State.Time:yyyy-MM-dd HH:mm:ss} UTC ({state.State.Condition})");
        List<SavedState> order = [.. LoadOrder.Of([.. states.Select(static state => state.State)])
            .Select(source => Array.Find(states, state => state.State.Source == source)!)];
        if (order.Find(static state => state.State.Source == SaveSource.Cloud) is { } inCloud) await Weigh(inCloud, order, gameState, ownFile != null);
        foreach (var state in states.Where(state => state.State.Time != _doubtful?.State.Time))
        {
            Stamps.Saw(state.State.Time);
            CloudSaveModule.GoOnFrom(state.State.Time);
        }
        foreach (var state in order)
            if (TryTake(state, gameState, mayLackWallet: ownFile != null) is { } result) return await Finish(state, result);

        // A state without a wallet that makes sense still has the player's way and all the rest.
        ISaveDataProvider[] others = [.. gameState.Where(static provider => provider.DataFieldName != Constants.WalletData)];
        foreach (var state in order)
            if (TryTake(state, others, mayLackWallet: true) is { } result)
            {
                result.Data!.AddResult(new SaveResult(SaveResultType.FieldNotFound, Constants.WalletData));
                return await Finish(state, result);
            }

        var isEmpty = Array.TrueForAll(states, static state => state.State.Condition == SourceCondition.Empty);
        // Without the cloud's word nobody knows whether there is something.
        Stamps.IsProvisional = states[0].State.Condition == SourceCondition.Unreadable;
        if (isEmpty || Stamps.IsProvisional && local.State.Condition == SourceCondition.Empty)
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
            if (state.HasOddRecords) await LocalFileSaveModule.KeepAside(state);
            await KeepLosers(state, states);
            return result;
        }
    }

    public async Task Choose(bool isCloud)
    {
        if (_doubtful is not { } state) return;
        Choice = null;
        _doubtful = null;
        if (isCloud) await CloudSaveModule.Choose(state.State.Time);
        else
        {
            // Whatever the clock of the other machine said, the next save here is the newer one.
            Stamps.Saw(state.State.Time);
            CloudSaveModule.GoOnFrom(state.State.Time);
        }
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
        if (!ValidateDataBeforeSaving(gameState)) return new(stamp, static () => Fail(FileSaveType.LocalFile, SaveResultType.FileSaveFailure), null);
        return new(
            stamp,
            LocalFileSaveModule.Capture([.. gameState.OfType<ILocalFileSave>()], stamp),
            includeCloud ? CloudSaveModule.Capture([.. gameState.OfType<ICloudSave>()], stamp) : null);
    }

    public bool TryLoadLate(ISaveDataProvider provider) =>
        _taken != null && TryTake(_taken, [provider], mayLackWallet: true) is { Data.AggregateResults.Count: 0 };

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

    /// <summary>Answers null when the state must not be used; the providers then have what they had before.</summary>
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
                    Log.Exception(failure, $"[SaveGameService] {provider.DataFieldName} cannot be put back");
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

    /// <summary>
    /// The cloud's state takes the place of the one here only if it goes on from there, by all appearances. Where the two have
    /// parted, neither is left behind with something that the other lacks. Else the player must choose, and until he has,
    /// neither replaces the other.
    /// </summary>
    private async Task Weigh(SavedState cloud, List<SavedState> order, IReadOnlyList<ISaveDataProvider> gameState, bool mayLackWallet)
    {
        if (cloud.State.Time == CloudSaveModule.LastSync.Chosen)
        {
            order.Remove(cloud);
            foreach (var other in order.Take(1)) await LocalFileSaveModule.KeepAside(other);
            order.Insert(0, cloud);
            await CloudSaveModule.Choose(null);
            return;
        }
        var isNewest = order[0] == cloud;
        if (!isNewest && !HasParted(order[0]) || Measure(cloud) is not { } inCloud) return;
        var (own, here) = order.Where(state => state != cloud)
            .Select(state => (State: state, Contents: Measure(state)))
            .FirstOrDefault(static other => other.Contents != null);
        if (here == null) return;
        var (left, taken) = isNewest ? (here, inCloud) : (inCloud, here);
        var isLoss = HasParted(own) && left.HasOwn(taken, CloudSaveModule.LastSync.Purse);
        if (!isLoss && (!isNewest || GoesOn())) return;

        Log.Warning($"[SaveGameService] The player has to choose: here is more of {Name(here, inCloud)}; in the cloud is more of {Name(inCloud, here)}");
        order.Remove(cloud);
        _doubtful = cloud;
        Choice = new(here, inCloud);
        await LocalFileSaveModule.KeepAside(cloud);

        bool HasParted(SavedState state) => LoadOrder.HaveParted(state.State.Time, cloud.State.Time, CloudSaveModule.LastSync);

        bool GoesOn()
        {
            var isWhole = !cloud.HasOddRecords && (cloud.State.HasWallet || !own.State.HasWallet);
            // Where nothing has changed here, the clock of the machine that saved it does not matter.
            var isFromFuture = cloud.State.Time > Stamps.Now + ClockDifference && HasParted(own);
            return isWhole && !isFromFuture && !here.FindMoreThan(inCloud).Any(static thing => thing.Kind is PossessionKind.Level or PossessionKind.Stars);
        }

        SaveContents? Measure(SavedState state) =>
            TryTake(state, gameState, mayLackWallet) == null ? null : new(gameState.OfType<IPossessions>().SelectMany(static provider => provider.Possessions));

        static string Name(SaveContents save, SaveContents other) => string.Join(", ", save.FindMoreThan(other));
    }

    /// <summary>Of two states that have gone ways of their own the other is not lost: it stays in a file.</summary>
    private async Task KeepLosers(SavedState taken, SavedState[] states)
    {
        var cloud = states[0];
        var local = taken.State.Source == SaveSource.Cloud ? Array.Find(states[1..], static state => state.State.Condition == SourceCondition.Readable) : taken;
        if (local == null
                || cloud.State.Condition != SourceCondition.Readable
                || !LoadOrder.HaveParted(local.State.Time, cloud.State.Time, CloudSaveModule.LastSync))
            return;
        if (cloud != _doubtful) await LocalFileSaveModule.KeepAside(taken == cloud ? local : cloud);
    }

    private static ILocalFileSave? FindWallet(IReadOnlyList<ISaveDataProvider> gameState) =>
        gameState.OfType<ILocalFileSave>().FirstOrDefault(static provider => provider.DataFieldName == Constants.WalletData);

    /// <summary>A wallet that gives nothing has not been initialised, and would take the place of a good one.</summary>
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
            // The modules leave it out and keep the one that is stored, so that the rest is saved.
            return true;
        }
    }

    /// <summary>Every player has currencies from his first start, so a wallet without any is a damaged one.</summary>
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
