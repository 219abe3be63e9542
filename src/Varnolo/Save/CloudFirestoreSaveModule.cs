using Newtonsoft.Json;
using Varnolo.Core.Files;
using Varnolo.Core.Services;
using Varnolo.Online;
using Varnolo.Online.Cloud;
using Varnolo.Save.Data;
using Varnolo.Tracking;
using Constants = Varnolo.Save.Data.Constants;

namespace Varnolo.Save;

/// <summary>
/// Keeps the records of all providers in the player's cloud document, in one merged write for each save. A state of
/// another machine that this one does not know is never written over.
/// </summary>
/// <param name="folder">Where it remembers when this machine and the cloud last held the same.</param>
public sealed partial class CloudFirestoreSaveModule(string folder, Disk? disk = null) : BaseService(autoInitialize: false), ICloudSaveModule
{
    private readonly GuardedFile _syncFile = new(Path.Combine(folder, "cloudSave.json"), disk: disk);

    [Injected] private partial IFirestoreProvider Firestore { get; }
    [Injected] private partial IPlayerIdProvider PlayerIds { get; }
    [Injected] private partial PlayerIdentity? Identity { get; }
    [Injected] private partial IGatewayService GatewayService { get; }
    [Injected] private partial ICrashReporter CrashReporter { get; }
    [Injected] private partial SaveStamps Stamps { get; }

    /// <summary>The times of the states from which this machine goes on.</summary>
    private readonly HashSet<DateTime> _known = [];

    private string _playerId = "";

    public SyncPoint LastSync { get; private set; }

    public async Task<Result<ISaveResult>> TryLoad(IReadOnlyList<ICloudSave> saveDataProviders) => (await Read()).LoadInto(saveDataProviders);

    public Task<Result<ISaveResult>> TrySave(IReadOnlyList<ICloudSave> saveDataProviders) => Capture(saveDataProviders, Stamps.Next())();

    public async Task<DateTime> GetLastUpdateTime() => (await Read()).State.Time;

    /// <summary>The player's document, or why there is none.</summary>
    public Task<Result<GameState>> ReadGameState() => Firestore.ReadDocument<GameState>(FirestoreConstants.UserSavesCollectionName, _playerId);

    public async Task<SavedState> Read()
    {
        await Initialize();
        var result = await Firestore.ReadDocument<IReadOnlyDictionary<string, object?>>(FirestoreConstants.UserSavesCollectionName, _playerId);
        if (result.Data is { } document) return new CloudState(document, CrashReporter);
        if (result.Error != FirestoreProvider.NotFound) Log.Warning($"[CloudFirestore] Connection error: {result.Error}");
        return new NoState(SaveSource.Cloud, result.Error == FirestoreProvider.NotFound ? SourceCondition.Empty : SourceCondition.Unreadable);
    }

    public void GoOnFrom(DateTime stamp) => _known.Add(stamp);

    public Task Choose(DateTime? stamp) => Remember(LastSync with { Chosen = stamp });

    public Func<Task<Result<ISaveResult>>> Capture(IReadOnlyList<ICloudSave> saveDataProviders, DateTime stamp)
    {
        var records = new List<Record>();
        foreach (var provider in saveDataProviders)
        {
            if (!provider.IsDirty || Convert(provider) is not { } record) continue;
            provider.ClearDirtyData();
            records.Add(record);
        }
        var wallet = saveDataProviders.OfType<IPossessions>().FirstOrDefault(static provider => provider.DataFieldName == Constants.WalletData);
        var purse = wallet == null ? null : new SaveContents(wallet.Possessions).GetPurse();
        return () => Write(records, stamp, purse);
    }

    protected override async Task OnInitialize()
    {
        LastSync = ReadSync();
        _playerId = await PlayerIds.Initialize();
        await Firestore.Initialize();
    }

    /// <summary>However old it is, another state in the cloud may hold what this machine lacks.</summary>
    private bool GoesOnFrom(DateTime cloud) => _known.Contains(cloud) || cloud == LastSync.Cloud && _known.Any(stamp => stamp >= LastSync.Local);

    /// <summary>Takes the record apart at once, so that later changes don't reach into this save.</summary>
    private Record? Convert(ICloudSave provider)
    {
        var name = provider.DataFieldName;
        try
        {
            var record = CloudValue.From(provider.ConvertToCloudFirestore());
            if (record == null && name == Constants.WalletData) throw new InvalidOperationException("The wallet gave no record");
            var fields = provider is ICloudFields ? (IReadOnlyDictionary<string, object?>?)record : new Dictionary<string, object?> { [name] = record };
            return fields == null ? null : new(provider, fields);
        }
        catch (Exception exception)
        {
            Log.Error($"[CloudFirestore] Failed to convert {name}: {exception.Message}");
            CrashReporter.ReportSave(name, "Critical conversion failure", exception.ToString());
            return null;
        }
    }

    private async Task<Result<ISaveResult>> Write(IReadOnlyList<Record> records, DateTime stamp, Dictionary<string, int>? purse)
    {
        var result = new SaveResult(FileSaveType.CloudSave);
        if (records.Count == 0)
        {
            Log.Info("[CloudFirestore] No dirty data to save");
            await Remember(LastSync with { Local = stamp });
            return Result<ISaveResult>.Success(result);
        }
        var failed = records;
        try
        {
            failed = await TryWrite(records, stamp, purse);
        }
        catch (Exception exception)
        {
            Log.Error($"[CloudFirestore] Save operation failed: {exception.Message}");
        }
        foreach (var record in failed) record.Provider.SavingFailed();
        return failed.Count == 0 ? Result<ISaveResult>.Success(result) : Result<ISaveResult>.Failure(result, SaveResultType.NoConnection);
    }

    /// <summary>Answers the records that the cloud has not taken.</summary>
    private async Task<IReadOnlyList<Record>> TryWrite(IReadOnlyList<Record> records, DateTime stamp, Dictionary<string, int>? purse)
    {
        if (!GatewayService.IsOnline())
        {
            Log.Warning("[CloudFirestore] Gateway service reports offline - skipping cloud save attempt");
            return records;
        }
        var there = (await Read()).State;
        if (there.Condition == SourceCondition.Unreadable) return records;
        if (there.Condition == SourceCondition.Empty) Stamps.IsProvisional = false;
        if (there.Condition == SourceCondition.Readable && !GoesOnFrom(there.Time))
        {
            Log.Warning($"[CloudFirestore] The cloud holds a save of {there.Time:yyyy-MM-dd HH:mm:ss} from which this machine does not go on; it is left alone");
            return records;
        }

        // A write that is given up may arrive after all.
        GoOnFrom(stamp);
        var fields = records.SelectMany(static record => record.Fields).Append(new(Constants.LastUpdated, Timestamp.From(stamp))).ToDictionary();
        var saved = await Firestore.TrySaveDataBatch(FirestoreConstants.UserSavesCollectionName, _playerId, fields);
        if (saved.IsSuccess)
        {
            Log.Info($"[CloudFirestore] Successfully saved {records.Count} providers");
            await Remember(new(stamp, stamp, Purse: purse));
            return [];
        }
        if (saved.Error == FirestoreProvider.NotAllowed)
        {
            if (Identity?.MoveToOwnAccount() is not { } own || own == _playerId) return records;
            Log.Warning($"[CloudFirestore] {_playerId} belongs to another account; the progress goes on under {own}");
            _playerId = own;
            return await TryWrite(records, stamp, purse);
        }
        if (there.Condition == SourceCondition.Empty || !GatewayService.IsOnline()) return records;
        Log.Warning("[CloudFirestore] Batch save failed, attempting individual saves as fallback");
        return await TryWriteOneByOne(records);
    }

    /// <summary>One record that the cloud refuses must not keep the others out.</summary>
    private async Task<IReadOnlyList<Record>> TryWriteOneByOne(IReadOnlyList<Record> records)
    {
        var failed = new List<Record>();
        foreach (var record in records)
            foreach (var (name, value) in record.Fields)
            {
                if (GatewayService.IsOnline() && await Firestore.SaveDataIndividualAsync(FirestoreConstants.UserSavesCollectionName, _playerId, name, value))
                    continue;
                Log.Error($"[CloudFirestore] Individual save failed: {name}");
                CrashReporter.ReportSave(name, "Save Failure", "Provider failed to save during individual fallback");
                failed.Add(record);
                break;
            }
        Log.Warning($"[CloudFirestore] Partial save success via individual fallback: {records.Count - failed.Count}/{records.Count} providers saved");

        // Each write has put the cloud's own time there. The next save is to be newer than this mixture.
        var time = await GetLastUpdateTime();
        Stamps.Saw(time);
        GoOnFrom(time);
        return failed;
    }

    private SyncPoint ReadSync()
    {
        try
        {
            return _syncFile.Read().Text is { } text ? JsonConvert.DeserializeObject<SyncPoint>(text) : default;
        }
        catch (JsonException)
        {
            // Not knowing only means that a state may be kept aside without need.
            return default;
        }
    }

    private Task Remember(SyncPoint sync)
    {
        LastSync = sync;
        return _syncFile.WriteAsync(JsonConvert.SerializeObject(sync));
    }

    private sealed record Record(ICloudSave Provider, IReadOnlyDictionary<string, object?> Fields);
}
