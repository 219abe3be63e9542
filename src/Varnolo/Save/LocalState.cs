using Newtonsoft.Json;
using Varnolo.Core.Services;
using Varnolo.Save.Data;

namespace Varnolo.Save;

/// <summary>The records of the local save file or of its backup.</summary>
internal sealed class LocalState : SavedState
{
    private readonly SerializationContainer _container;

    public LocalState(SaveSource source, SerializationContainer container) : this(source, container, container.Time) { }

    private LocalState(SaveSource source, SerializationContainer container, DateTime time) : base(source, SourceCondition.Readable, time)
    {
        _container = container;
        History = SaveHistory.Parse(container.IncludedSaves ?? []);
        if (History.LastSave is { } lastSave && IsOwnId(lastSave)) Id = lastSave;
        // Earlier versions only update the second of these times.
        IsOfEarlierVersion = container.IncludedSavesUpdated != container.LastUpdated;
    }

    /// <summary>
    /// Creates a state from "gamestate.json" alone, for use if no other save can be read. It copies the
    /// data, because other states may be loaded into the provider before this one.
    /// </summary>
    public static LocalState Of(IOlderSaveFile file, DateTime time)
    {
        var record = new SaveDataWrapper(file.DataFieldName, file.SerializeToString());
        return new(SaveSource.Local, new() { GameState = [record], IncludedSaves = [] }, time);
    }

    /// <summary>Returns a copy of the state with a later time.</summary>
    public LocalState At(DateTime later) => new(Source, _container, later);

    public override string? WalletText => _container.Find(Constants.WalletData)?.SerializedData;

    public override Result<ISaveResult> LoadInto(IReadOnlyList<ISaveDataProvider> providers)
    {
        ISaveResult result = new SaveResult(FileSaveType.LocalFile);
        foreach (var provider in providers.OfType<ILocalFileSave>())
            if (!TryLoad(provider)) result.AddMissingRecord(provider.DataFieldName);
        return result.MissingRecords.Count == 0 ? Result<ISaveResult>.Success(result) : Result<ISaveResult>.Failure(result, SaveResultType.FieldNotFound);
    }

    public override string ToText() => JsonConvert.SerializeObject(_container);

    private bool TryLoad(ILocalFileSave provider)
    {
        var name = provider.DataFieldName;
        if (_container.Find(name)?.SerializedData is not { } text)
        {
            Log.Warning($"Failed to deserialize data for TypeName: {name}. No matching wrapper found.");
            return false;
        }
        try
        {
            provider.DeserializeFromString(text);
            return true;
        }
        catch (Exception exception)
        {
            if (name != Constants.WalletData)
            {
                Log.Exception(exception, $"[LocalFileSave] Failed to deserialize {name}: {exception.Message}");
                NeedsCopy = true;
                return false;
            }
            var message = $"[LocalFileSave] CRITICAL: Failed to deserialize WalletData from local save: {exception.Message}";
            Log.Exception(exception, message);
            throw new InvalidWalletException(message, exception);
        }
    }
}

/// <summary>The result of reading a source that is empty or unreadable.</summary>
internal sealed class NoState(SaveSource source, SourceCondition condition) : SavedState(source, condition, DateTime.MinValue)
{
    public override string? WalletText => null;

    public override Result<ISaveResult> LoadInto(IReadOnlyList<ISaveDataProvider> providers)
    {
        var isCloud = Source == SaveSource.Cloud;
        var result = new SaveResult(isCloud ? FileSaveType.CloudSave : FileSaveType.LocalFile);
        if (Condition == SourceCondition.Empty) return Result<ISaveResult>.Failure(result, SaveResultType.FileNotFound);
        return Result<ISaveResult>.Failure(result, isCloud ? SaveResultType.NoConnection : SaveResultType.FileLoadFailure);
    }

    public override string ToText() => "";
}
