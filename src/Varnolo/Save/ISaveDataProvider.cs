using Varnolo.Core.Services;

namespace Varnolo.Save;

/// <summary>
/// Owns one record of the player's saved state. As a rule derive it from <see cref="BaseCloudSaveDataProvider{TData}"/>.
/// </summary>
public interface ISaveDataProvider
{
    /// <summary>The record's name in the local save file and in the cloud. No two providers share one.</summary>
    string DataFieldName { get; }

    /// <summary>Tells that the cloud does not have the record as it is now.</summary>
    void MarkAsDirty();
}

/// <summary>A provider whose record lies in the player's cloud document.</summary>
public interface ICloudSave : ISaveDataProvider
{
    bool IsDirty { get; }

    /// <summary>Called just before the record is written to the cloud.</summary>
    void ClearDirtyData();

    /// <summary>Called when the cloud did not take the record.</summary>
    void SavingFailed();

    /// <summary>The record as the cloud document keeps it, or null when there is none.</summary>
    object? ConvertToCloudFirestore();

    /// <summary>Takes the provider's record out of the whole cloud document, a <see cref="Data.GameState"/>.</summary>
    Result<ConversionResult> ConvertFromCloudFirestore(object? data);
}

/// <summary>A provider whose record lies in the local save file.</summary>
public interface ILocalFileSave : ISaveDataProvider
{
    string SerializeToString();

    /// <summary>
    /// Takes the record from a text that <see cref="SerializeToString"/> gave, maybe in an older version of the game.
    /// Throws when it makes nothing of the text, and keeps the record that it has.
    /// </summary>
    void DeserializeFromString(string serializedData);
}

/// <summary>A provider that finds its record in the older game state too, for players who come from there.</summary>
public interface ISaveConverter
{
    /// <param name="oldSerializedGamesState">The whole text of "gamestate.json".</param>
    void ConvertFromSaveGameGameState(string oldSerializedGamesState);
}

/// <summary>
/// A provider whose record is several fields of the cloud document, under names of its own: it gives a map of them, and
/// is handed the whole document as a map.
/// </summary>
public interface ICloudFields : ICloudSave;

/// <summary>A provider whose record also lies in a file of its own, for those who look for it there.</summary>
public interface IOwnFile : ILocalFileSave
{
    /// <summary>When that file was saved, or null when there is none that can be read.</summary>
    DateTime? FileTime { get; }

    /// <summary>When the player began, as his record tells it. Two saves with the same beginning come from one.</summary>
    string? Beginning { get; }

    /// <summary>Writes the text that was just saved with the other records.</summary>
    Task WriteFile(string serializedData);
}
