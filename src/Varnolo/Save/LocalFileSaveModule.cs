using Newtonsoft.Json;
using Stagix;
using Varnolo.Core.Files;
using Varnolo.Core.Services;
using Varnolo.Online;
using Varnolo.Save.Data;

namespace Varnolo.Save;

/// <summary>
/// Stores the records of all providers in "localFileSave.json". Records
/// of providers that this version of the game doesn't have are preserved.
/// </summary>
internal sealed partial class LocalFileSaveModule(string folder, Disk? disk = null) : BaseService(autoInitialize: false), ILocalFileSaveModule
{
    private const string SaveFilename = "localFileSave.json";

    private readonly Disk _disk = disk ?? Disk.Local;
    private readonly GuardedFile _file = new(Path.Combine(folder, SaveFilename), disk: disk);

    [Injected] private partial SaveTracker Tracker { get; }
    [Injected] private partial NewPlayer? NewPlayer { get; }
    [Injected] private partial PlayerIdentity? Identity { get; }

    /// <summary>The content of the file as it was last read or saved. That save may still be running.</summary>
    private SerializationContainer? _stored;

    public Task<SavedState> Read() => Read(_file.Read);

    public async Task<List<SavedState>> ReadVersions()
    {
        var latest = await Read();
        // If the file itself is missing or isn't valid JSON, this is already the backup.
        var isBackup = latest.Source != SaveSource.Local;
        return isBackup ? [latest] : [latest, await Read(_file.ReadBackup)];
    }

    public void RejectStoredFile() => _file.RejectNewest();

    public async Task KeepCopy(SavedState state)
    {
        var origin = state.Source == SaveSource.Cloud ? "cloudSave" : "localFileSave";
        var name = $"{origin}.json.kept-{state.Time:yyyyMMddHHmmss}";
        try
        {
            await Task.Run(() => _disk.Write(Path.Combine(folder, name), state.ToText()));
            Log.Warning($"[LocalFileSave] Backing up an unused save as {name}");
        }
        catch (Exception exception)
        {
            Log.Exception(exception, $"[LocalFileSave] Could not back up the unused save as {name}");
        }
    }

    public Func<Task<Result<ISaveResult>>> Capture(IReadOnlyList<ILocalFileSave> saveDataProviders, SaveId id)
    {
        var entries = new List<SaveDataWrapper>();
        foreach (var provider in saveDataProviders)
            if (TrySerialize(provider) is { } entry) entries.Add(entry);
        // Keep stored records that no provider returns now, for example those of another version of the game.
        foreach (var stored in _stored?.GameState ?? [])
            if (!entries.Exists(entry => entry.DataFieldName == stored.DataFieldName)) entries.Add(stored);
        var time = SaveDateTimeUtils.ToText(id.Time);
        var container = new SerializationContainer
        {
            GameState = entries,
            LastUpdated = time,
            IncludedSaves = [.. Tracker.History.ToTexts(), $"{id}"],
            IncludedSavesUpdated = time,
            PlayerId = Identity?.PlayerId ?? _stored?.PlayerId,
            UnknownFields = _stored?.UnknownFields,
        };
        // The next save continues from this one, even if it's captured before this one has been written.
        _stored = container;
        return () => Write(container, saveDataProviders.FindOlderSaveFile());
    }

    protected override Task OnInitialize() => Task.CompletedTask;

    /// <summary>Returns the provider's current record, or null if it is invalid.</summary>
    private static SaveDataWrapper? TrySerialize(ILocalFileSave provider)
    {
        var name = provider.DataFieldName;
        try
        {
            var text = provider.SerializeToString() ?? throw new InvalidOperationException($"Serialization returned null for {name}");
            // Other records may be empty, but an empty wallet hasn't been initialised.
            if (name == Constants.WalletData && string.IsNullOrWhiteSpace(text)) throw new InvalidOperationException("The wallet returned an empty string");
            return new(name, text);
        }
        catch (Exception exception)
        {
            Log.Exception(exception, $"[LocalFileSave] Failed to serialize {name}; keeping the stored record");
            return null;
        }
    }

    private async Task<Result<ISaveResult>> Write(SerializationContainer container, IOlderSaveFile? olderFile)
    {
        var result = new SaveResult(FileSaveType.LocalFile);
        try
        {
            await _file.WriteAsync(await Task.Run(() => JsonConvert.SerializeObject(container)));
            NewPlayer?.MarkUserAsReturning();
            if (olderFile != null) await WriteOlderFile(olderFile, container);
            return Result<ISaveResult>.Success(result);
        }
        catch (Exception exception)
        {
            Log.Exception(exception, $"[LocalFileSave] Atomic save to local file failed: {exception.Message}");
            return Result<ISaveResult>.Failure(result, SaveResultType.FileSaveFailure);
        }
    }

    /// <summary>Also writes the record of "gamestate.json" to that file, so that older versions of the game can load it.</summary>
    private static async Task WriteOlderFile(IOlderSaveFile olderFile, SerializationContainer container)
    {
        var record = container.Find(olderFile.DataFieldName);
        if (record?.SerializedData != null) await olderFile.WriteFile(record.SerializedData);
    }

    private async Task<SavedState> Read(Func<StoredText> read)
    {
        var stored = await Task.Run(read);
        var source = stored.State == StoredState.Intact ? SaveSource.Local : SaveSource.Backup;
        if (stored.Text == null) return new NoState(source, stored.State == StoredState.Missing ? SourceCondition.Empty : SourceCondition.Unreadable);
        try
        {
            var container = JsonText.Read<SerializationContainer>(stored.Text);
            // The next save keeps records and fields that no provider has. Take them from the backup only if nothing newer has been read or saved.
            var isNewest = source == SaveSource.Local || _stored == null;
            if (isNewest) _stored = container;
            return new LocalState(source, container);
        }
        catch (JsonException exception)
        {
            if (source == SaveSource.Local) RejectStoredFile();
            Log.Error($"[LocalFileSave] {SaveFilename} is invalid: {exception.Message}");
            return new NoState(source, SourceCondition.Unreadable);
        }
    }
}
