using Stagix;
using Varnolo.Core.Services;
using Varnolo.Online;
using Varnolo.Online.Cloud;
using Varnolo.Online.Cloud.Remote;
using Varnolo.Tracking;
using Constants = Varnolo.Save.Data.Constants;

namespace Varnolo.Save;

/// <summary>
/// Stores the records of all providers in the player's cloud document, with one write per save.
/// Never overwrites a save that this machine's state doesn't include.
/// </summary>
/// <param name="folder">The folder for the <see cref="SyncFile"/>.</param>
public sealed partial class CloudFirestoreSaveModule(string folder, Disk? disk = null) : BaseService(autoInitialize: false), ICloudSaveModule
{
    private readonly SyncFile _syncFile = new(folder, disk);

    [Injected] private partial IFirestoreProvider Firestore { get; }
    [Injected] private partial IPlayerIdProvider PlayerIds { get; }
    [Injected] private partial PlayerIdentity? Identity { get; }
    [Injected] private partial IGatewayService GatewayService { get; }
    [Injected] private partial ICrashReporter CrashReporter { get; }
    [Injected] private partial SaveTracker Tracker { get; }

    private string _playerId = "";
    private IReadOnlyList<ICloudSave> _providers = [];

    /// <summary>The last save that the cloud has confirmed. If its records were sent one by one, this is the partial save with the last of them.</summary>
    private SaveId _lastConfirmed;

    /// <summary>Whether the current or next save contains all records rather than only the changed ones. The first save does.</summary>
    private bool _savesAllRecords = true;

    public SyncPoint LastSync => _syncFile.LastSync;

    /// <summary>The ID under which the cloud stores the player's document. Empty until the module is initialised.</summary>
    internal string PlayerId => _playerId;

    public async Task<SavedState> Read()
    {
        await Initialize();
        if (!await MayUseId()) return new NoState(SaveSource.Cloud, SourceCondition.Unreadable);
        var result = await Firestore.ReadDocument<IReadOnlyDictionary<string, object?>>(FirestoreConstants.UserSavesCollectionName, _playerId);
        if (result.Data is { } document) return new CloudState(document, CrashReporter);
        if (result.Error == FirestoreProvider.NotFound) return new NoState(SaveSource.Cloud, SourceCondition.Empty);
        Log.Warning($"[CloudFirestore] Connection error: {result.Error}");
        return new NoState(SaveSource.Cloud, SourceCondition.Unreadable);
    }

    public async Task StoreChosenState(DateTime localTime, SavedState cloud, Dictionary<string, int> amounts)
    {
        var chosen = (CloudState)cloud;
        var sync = new SyncPoint(localTime, chosen.Time, amounts, chosen.Id?.Origin, ChosenCloudState: chosen.ToWire());
        // Ignore failures, for example if the disk is full. The player then has to choose between the saves again at the next start.
        await _syncFile.Write(sync).ConfigureAwait(ConfigureAwaitOptions.SuppressThrowing | ConfigureAwaitOptions.ContinueOnCapturedContext);
    }

    public SavedState? ChosenState
    {
        get
        {
            try
            {
                return LastSync.ChosenCloudState is { } text ? new CloudState(CloudWire.ReadMap(text), CrashReporter) : null;
            }
            catch (CloudException exception)
            {
                Log.Exception(exception, "[CloudFirestore] Could not read the chosen save; the cloud still has it");
                return null;
            }
        }
    }

    public Func<Task<Result<ISaveResult>>> Capture(IReadOnlyList<ICloudSave> saveDataProviders, SaveId id)
    {
        _providers = saveDataProviders;
        var records = new List<Record>();
        foreach (var provider in saveDataProviders)
        {
            if (!provider.IsDirty) continue;
            var record = Convert(provider);
            if (record == null) continue;
            provider.ClearDirtyData();
            records.Add(record);
        }
        IEnumerable<Possession>[] possessions = [.. saveDataProviders.OfType<IPossessions>().Select(static provider => provider.Possessions)];
        return () => Write(records, id, possessions);
    }

    protected override async Task OnInitialize()
    {
        _playerId = await PlayerIds.Initialize();
        await Firestore.Initialize();
    }

    /// <summary>
    /// Whether the player's save may be stored in the cloud under this ID. False if their account
    /// already has saves under other IDs only, or if the cloud doesn't respond.
    /// </summary>
    private async Task<bool> MayUseId() => Identity == null || await Identity.ConfirmOrReplace(_playerId) == IdStatus.Confirmed;

    /// <summary>Converts a provider's record immediately, so that later changes don't affect this save. Returns null if it can't be converted.</summary>
    private Record? Convert(ICloudSave provider)
    {
        var name = provider.DataFieldName;
        try
        {
            var record = CloudValue.From(provider.ConvertToCloudFirestore());
            if (record == null && name == Constants.WalletData) throw new InvalidOperationException("The wallet returned no record");
            // Most records are a single field of the document.
            if (provider is not ICloudFields) return new(provider, new Dictionary<string, object?> { [name] = record });
            // The others already are a dictionary of fields.
            return record == null ? null : new(provider, (IReadOnlyDictionary<string, object?>)record);
        }
        catch (Exception exception)
        {
            Log.Error($"[CloudFirestore] Failed to convert {name}: {exception.Message}");
            CrashReporter.ReportFailedConversion(name, exception.ToString());
            return null;
        }
    }

    private async Task<Result<ISaveResult>> Write(IReadOnlyList<Record> records, SaveId id, IEnumerable<Possession>[] possessions)
    {
        var result = new SaveResult(FileSaveType.CloudSave);
        // Until the write has succeeded, all records count as failed.
        var failed = records;
        try
        {
            if (records.Count == 0) await RecordUnchangedSave(id);
            else
            {
                failed = await TryWrite(records, id);
                if (failed.Count == 0) await RecordUpload(id, possessions);
            }
        }
        catch (Exception exception)
        {
            Log.Error($"[CloudFirestore] Save operation failed: {exception.Message}");
        }
        foreach (var record in failed) record.Provider.SavingFailed();
        return failed.Count == 0 ? Result<ISaveResult>.Success(result) : Result<ISaveResult>.Failure(result, SaveResultType.NoConnection);
    }

    /// <summary>Records that the cloud already has everything in this save.</summary>
    private Task RecordUnchangedSave(SaveId id)
    {
        Log.Info("[CloudFirestore] No dirty data to save");
        return _syncFile.Write(LastSync with { LocalTime = id.Time, ChosenCloudState = null });
    }

    /// <summary>Records that the cloud has received this save.</summary>
    private async Task RecordUpload(SaveId id, IEnumerable<Possession>[] possessions)
    {
        // The next save only has to contain the changed records.
        _savesAllRecords = false;
        // Listing the possessions parses large records, which takes too long for the main thread.
        var amounts = await Task.Run(() => new SaveContents(possessions.SelectMany(static things => things)).GetAmounts());
        await _syncFile.Write(new SyncPoint(LocalTime: id.Time, CloudTime: _lastConfirmed.Time, amounts, CloudOrigin: _lastConfirmed.Origin));
    }

    /// <summary>Writes records to the cloud, and returns those that could not be written.</summary>
    private async Task<IReadOnlyList<Record>> TryWrite(IReadOnlyList<Record> records, SaveId id)
    {
        if (!GatewayService.IsOnline())
        {
            Log.Warning("[CloudFirestore] Gateway service reports offline - skipping cloud save attempt");
            return records;
        }
        await Initialize();
        if (!await MayUseId()) return records;
        switch (await Send(records, id))
        {
            case WriteOutcome.Saved:
                return [];
            case WriteOutcome.WrongAccount:
                return TryMoveToOwnAccount() ? await TryWrite(records, id) : records;
            case WriteOutcome.Rejected when records.Count > 1 && GatewayService.IsOnline():
                Log.Warning("[CloudFirestore] Batch save failed, attempting individual saves as fallback");
                return await TryWriteOneByOne(records, id);
            default:
                return records;
        }
    }

    /// <summary>Replaces these records in the cloud's document, unless that contains a save that this machine doesn't know.</summary>
    private async Task<WriteOutcome> Send(IReadOnlyList<Record> records, SaveId id)
    {
        var fields = records.SelectMany(static record => record.Fields).ToDictionary();
        fields[Constants.LastUpdated] = Timestamp.From(id.Time);
        fields[Constants.SaveId] = $"{id}";
        var wasSent = false;
        var hasEnded = false;
        var saved = await Firestore.TrySaveDataBatch(FirestoreConstants.UserSavesCollectionName, _playerId, fields, mayReplace: document =>
        {
            // After a timeout, this may still be called, but by then, the cloud may contain a later save.
            if (hasEnded || !MayReplace(document, id)) return false;
            fields[Constants.IncludedSaves] = Tracker.History.Add(id).ToTexts();
            wasSent = true;
            return true;
        });
        hasEnded = true;
        if (saved.IsSuccess)
        {
            Log.Info($"[CloudFirestore] Successfully saved {records.Count} providers");
            Tracker.Include(id);
            _lastConfirmed = id;
            return WriteOutcome.Saved;
        }
        if (saved.Error == FirestoreProvider.NotAllowed) return WriteOutcome.WrongAccount;
        // If the document changes during the write, the cloud asks again whether it may be replaced, and the answer can be no.
        if (!wasSent || saved.Error == FirestoreProvider.NotReplaced) return WriteOutcome.NotSent;
        return WriteOutcome.Rejected;
    }

    /// <summary>Whether this save may replace the cloud's current document, which is null if the player has none.</summary>
    private bool MayReplace(IReadOnlyDictionary<string, object?>? document, SaveId id)
    {
        var cloudState = document == null ? null : new CloudState(document, CrashReporter);
        if (cloudState?.Id is { } cloudSave && !IsIncluded(cloudSave, id))
        {
            Log.Warning($"[CloudFirestore] Not overwriting the cloud's save {cloudSave}, because the local save does not include it");
            return false;
        }
        // Don't write only the changed records if the cloud has gone back to an older document. The result would be a mixture of two saves.
        var hasLostLastSave = cloudState == null || cloudState.Time < LastSync.CloudTime;
        if (hasLostLastSave && !_savesAllRecords)
        {
            Log.Warning("[CloudFirestore] The cloud has lost the last save; the next one will be complete");
            SaveAllRecordsNextTime();
            return false;
        }
        return true;
    }

    /// <summary>Whether the new save includes the cloud's, so that nothing is lost by replacing that one.</summary>
    private bool IsIncluded(SaveId cloudSave, SaveId newSave)
    {
        if (Tracker.History.Includes(cloudSave)) return true;
        // An earlier save of this run, or a part of this save, may have reached the cloud without a confirmation.
        return newSave.CompleteSave.Includes(cloudSave);
    }

    private void SaveAllRecordsNextTime()
    {
        foreach (var provider in _providers) provider.MarkAsDirty();
        _savesAllRecords = true;
    }

    /// <summary>Continues under an ID of the player's own account, because the current one belongs to another. Returns false if there is no other ID.</summary>
    private bool TryMoveToOwnAccount()
    {
        if (Identity?.MoveToOwnAccount() is not { } newId || newId == _playerId) return false;
        Log.Warning($"[CloudFirestore] {_playerId} belongs to another account; continuing as {newId}");
        _playerId = newId;
        return true;
    }

    /// <summary>Writes each record separately, so that one that the cloud rejects doesn't block the others.</summary>
    private async Task<IReadOnlyList<Record>> TryWriteOneByOne(IReadOnlyList<Record> records, SaveId id)
    {
        var failed = new List<Record>();
        foreach (var record in records)
        {
            var name = record.Provider.DataFieldName;
            // Mark the save as partial: a machine that reads the document now doesn't get the remaining records.
            var partialSave = id.ToPartialSave(lastRecord: name);
            var unwritten = await TryWrite([record], partialSave);
            if (unwritten.Count == 0) continue;
            Log.Error($"[CloudFirestore] Individual save failed: {name}");
            CrashReporter.ReportSave(name, "Save Failure", "Provider failed to save during individual fallback");
            failed.Add(record);
        }
        Log.Warning($"[CloudFirestore] Partial save success via individual fallback: {records.Count - failed.Count}/{records.Count} providers saved");
        return failed;
    }

    /// <summary>The outcome of sending records to the cloud.</summary>
    private enum WriteOutcome
    {
        Saved,

        /// <summary>The cloud couldn't be reached, or its document must not be replaced.</summary>
        NotSent,

        /// <summary>The cloud has received the records, but not accepted all of them.</summary>
        Rejected,

        /// <summary>The player's ID belongs to another account.</summary>
        WrongAccount,
    }

    private sealed record Record(ICloudSave Provider, IReadOnlyDictionary<string, object?> Fields);
}
