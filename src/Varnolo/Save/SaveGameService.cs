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

    /// <summary>The cloud's state, where the one that was taken goes on from it.</summary>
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
        // Earlier versions of the game have gone on in that file alone.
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

        // A state without a wallet that makes sense still has the player's way and all the rest.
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

    /// <inheritdoc cref="SavedState.Held"/>
    private IReadOnlyList<string> GetHeld(SavedState state) =>
        state.IsOfEarlierVersion ? [.. state.Held ?? [], $"{CloudSaveModule.LastSync.Stamp}"] : state.Held ?? [];

    /// <summary>
    /// Whether the cloud's state, which is not part of the one here, takes its place. It does where nothing was saved here since. Else
    /// they have parted: the one that leaves nothing behind counts, and the other stays in a file. If both would, the player must choose.
    /// </summary>
    private async Task<bool> Replaces(SavedState cloud, IReadOnlyList<SavedState> own, IReadOnlyList<ISaveDataProvider> gameState, bool mayLackWallet)
    {
        // What nobody can read in the cloud stays as it is here.
        var (state, here) = own.Select(state => (State: state, Contents: Measure(state, null))).FirstOrDefault(static other => other.Contents != null);
        var last = CloudSaveModule.LastSync;
        // From state to state their times rise in the cloud, whatever the clocks say. So an earlier one was brought back where nobody
        // has noted what is part of it, and what the player can spend of it he has spent since.
        var isEarlier = cloud.State.Time < last.Cloud && cloud.IsOfEarlierVersion;
        // Else somebody may have gone on from one that was brought back.
        var goesOn = !isEarlier && !SaveStamps.Lacks(cloud.Held!, $"{last.Stamp}");
        var inCloud = Measure(cloud, FindBeginning());
        if (here == null || state.State.Time <= last.Local && goesOn || IsPart(state, cloud))
        {
            // Elsewhere the player has chosen to go on without it, or the cloud has lost it.
            if (inCloud != null && here?.FindMoreThan(inCloud).Any(static thing => !thing.CanBeSpent) == true) await LocalFileSaveModule.KeepAside(state);
            return true;
        }
        if (inCloud == null) return false;

        var purse = goesOn && SaveStamps.Contains(GetHeld(state), $"{last.Stamp}") ? last.Purse : null;
        var isMoreHere = here.HasOwn(inCloud, purse, isGivenUp: SaveStamps.Contains(cloud.Held!, $"{last.Stamp}"));
        var isMoreThere = inCloud.HasOwn(here, isEarlier ? inCloud.GetAmounts() : purse);
        if (isMoreHere && isMoreThere)
        {
            Log.Warning($"[SaveGameService] The player has to choose: here is more of {Name(here, inCloud)}; in the cloud is more of {Name(inCloud, here)}");
            _doubtful = cloud;
            Choice = new(here, inCloud);
        }
        // Where neither has got anything, the one that has spent something is the later one.
        var isTaken = !isMoreHere && (isMoreThere || here.FindMoreThan(inCloud).Any());
        await LocalFileSaveModule.KeepAside(isTaken ? state : cloud);
        return isTaken;

        SaveContents? Measure(SavedState state, string? beginningHere)
        {
            if (TryTake(state, gameState, mayLackWallet) is not { Data: { } parts }) return null;
            // Who comes from the older generation himself has spent from the same purse, be it before he had a newer wallet or since.
            if (state == cloud && own[0].WalletText != null && FindBeginning() != beginningHere) TakeOlder(parts, gameState);
            return new(gameState.OfType<IPossessions>().SelectMany(static provider => provider.Possessions));
        }

        string? FindBeginning() => gameState.OfType<IOwnFile>().FirstOrDefault()?.Beginning;

        static string Name(SaveContents save, SaveContents other) => string.Join(", ", save.FindMoreThan(other));
    }

    /// <summary>
    /// An earlier version of the game leaves in the cloud what it does not know, and brings none of it here. So the record of a
    /// provider that is new here may lie there, and that of one whose record here makes no sense.
    /// </summary>
    private bool TryTakeMissing(ISaveDataProvider provider) =>
        // Those that the older generation knows begin with what it has here.
        provider is not (ISaveConverter or IOwnFile) && TryTakeAlone(_before, provider);

    private bool TryTakeAlone(SavedState? state, ISaveDataProvider provider) =>
        state != null && TryTake(state, [provider], mayLackWallet: true) is { Data.AggregateResults.Count: 0 };

    /// <summary>What a state lacks would begin with what the older generation knew. Else it would seem to hold what the one before it did.</summary>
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
                Log.Warning($"[SaveGameService] {provider.DataFieldName} cannot be told from the older game state: {exception.Message}");
            }
        }
    }

    /// <summary>Whether all that was saved here has arrived in the cloud, though this machine may not know.</summary>
    private static bool IsPart(SavedState here, SavedState cloud) =>
        here.Held is [.., var save] && save.StartsWith(SaveDateTimeUtils.ToText(here.State.Time), StringComparison.Ordinal)
        && SaveStamps.Contains(cloud.Held!, save);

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
