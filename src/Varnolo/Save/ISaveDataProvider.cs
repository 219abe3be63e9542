using Varnolo.Core.Services;

namespace Varnolo.Save;

/// <summary>
/// Owns one record of the player's saved state. Most providers derive from <see cref="BaseCloudSaveDataProvider{TData}"/>.
/// </summary>
public interface ISaveDataProvider
{
    /// <summary>The record's name in the local save file and in the cloud. It must be unique.</summary>
    string DataFieldName { get; }

    /// <summary>Marks the record as changed since its last upload to the cloud.</summary>
    void MarkAsDirty();
}

/// <summary>A provider whose record is stored in the player's cloud document.</summary>
public interface ICloudSave : ISaveDataProvider
{
    bool IsDirty { get; }

    /// <summary>Marks the record as unchanged. Called just before it is written to the cloud.</summary>
    void ClearDirtyData();

    /// <summary>Called when the record could not be written to the cloud.</summary>
    void SavingFailed();

    /// <summary>Returns the record in the format of the cloud document, or null if there is none.</summary>
    object? ConvertToCloudFirestore();

    /// <summary>
    /// Loads the record from the full cloud document, which is a <see cref="Data.GameState"/>. The conversion's status says what was found. The result is only
    /// a failure if something unexpected went wrong, which must be reported.
    /// </summary>
    Result<ConversionResult> ConvertFromCloudFirestore(object? data);
}

/// <summary>A provider whose record is stored in the local save file.</summary>
public interface ILocalFileSave : ISaveDataProvider
{
    string SerializeToString();

    /// <summary>
    /// Loads the record from text that <see cref="SerializeToString"/> returned, possibly in an
    /// older version of the game. If the text is invalid, throws and keeps the current record.
    /// </summary>
    void DeserializeFromString(string serializedData);
}

/// <summary>A provider that can also load its record from "gamestate.json", the save file of older versions of the game.</summary>
public interface ISaveConverter
{
    /// <param name="oldSerializedGamesState">The contents of "gamestate.json".</param>
    void ConvertFromSaveGameGameState(string oldSerializedGamesState);
}

/// <summary>
/// A provider whose record consists of several fields of the cloud document. It converts the record
/// to a dictionary of these fields, and receives the whole document as a dictionary.
/// </summary>
public interface ICloudFields : ICloudSave;

/// <summary>
/// The provider of "gamestate.json", the save file of older versions of the game. Its record is part of every save, and is also written to that file, so
/// that those versions can load it.
/// </summary>
public interface IOlderSaveFile : ILocalFileSave
{
    /// <summary>When "gamestate.json" was saved, or null if there is no readable file.</summary>
    DateTime? FileTime { get; }

    /// <summary>When the player first started to play, according to the record. Two saves with the same value belong to the same game.</summary>
    string? FirstPlayed { get; }

    /// <summary>Writes the record to "gamestate.json". Called after the text was saved together with the other records.</summary>
    Task WriteFile(string serializedData);
}

internal static class OlderSaveFiles
{
    public static IOlderSaveFile? FindOlderSaveFile(this IEnumerable<ISaveDataProvider> providers) => providers.OfType<IOlderSaveFile>().FirstOrDefault();

    /// <summary>Returns the older game state that is loaded now, in the format of "gamestate.json". Null if there is none.</summary>
    public static string? GetOlderGameState(this IEnumerable<ISaveDataProvider> providers)
    {
        var text = providers.FindOlderSaveFile()?.SerializeToString();
        return string.IsNullOrEmpty(text) ? null : text;
    }

    /// <summary>Loads a record from the older game state that is loaded now. If that isn't possible, the provider keeps its current record.</summary>
    public static void LoadFromOlderGameState(this IReadOnlyList<ISaveDataProvider> providers, ISaveDataProvider provider)
    {
        if (provider is not ISaveConverter converter) return;
        try
        {
            if (providers.GetOlderGameState() is { } olderGameState) converter.ConvertFromSaveGameGameState(olderGameState);
        }
        catch (Exception exception)
        {
            Log.Exception(exception, $"[OlderSaveFiles] Could not load {provider.DataFieldName} from the older game state");
        }
    }
}
