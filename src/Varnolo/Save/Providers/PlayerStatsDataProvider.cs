/*
 * Counts the player's online games of two types and remembers the type of the last one, in a
 * single record that can be turned into JSON text or into an object for the cloud. An accepted
 * update changes the record in memory, marks it dirty and schedules a save; a rejected one does
 * none of this. Both ways of loading end in Load, which replaces the whole record. Counting a game
 * doesn't set the last type, so a caller that wants both must make both calls.
 */
using Newtonsoft.Json;
using Varnolo.Core.Services;
using Varnolo.Save.Data;

namespace Varnolo.Save.Providers;

/// <summary>The types of online games that are counted.</summary>
internal static class PlayerStatsConstants
{
    /// <summary>
    /// Game types are matched against these strings exactly, including case, so "pvp" counts as
    /// unknown. The last type is saved as text, so saves can contain them too.
    /// </summary>
    public const string PvP = "PvP";
    public const string PwF = "PwF";
}

/// <summary>How many online games the player has started, and the type of the last game.</summary>
internal sealed class PlayerStatsData : SaveData
{
    /// <summary>
    /// A new record starts out dirty, even when Load builds it from saved values.
    /// </summary>
    public PlayerStatsData() => MarkAsDirty();

    public int PwfGamesPlayed { get; set; }
    public int PvpGamesPlayed { get; set; }
    public string LastGameModePlayed { get; set; } = "";
}

public interface IPlayerStatsDataProvider : IService
{
    /// <summary>Counts a game. The type must be one of <see cref="PlayerStatsConstants"/>.</summary>
    void UpdateGamePlayedCount(string? gameType);

    /// <summary>
    /// Ignores null and empty text with a warning. Other text is stored as it is, without a check
    /// against the known types.
    /// </summary>
    void UpdateLastGameModePlayed(string? gameType);
    /// <summary>
    /// Returns 0 for an unknown, null or empty type.
    /// </summary>
    int GetGameTypeGamesPlayed(string? gameType);

    /// <summary>Returns the type of the last game, or an empty string before the first one.</summary>
    string GetLastGameModePlayed();
}

internal sealed class PlayerStatsDataProvider() : BaseCloudSaveDataProvider<PlayerStatsData>(autoInitialize: true), IPlayerStatsDataProvider
{
    public override string DataFieldName => Constants.PlayerStatsData;

    /// <summary>
    /// Creates an empty record on first use, so the methods also work before anything has been
    /// loaded. A later Load replaces that record, so don't hold on to it.
    /// </summary>
    private PlayerStatsData Stats => _data ??= CreateEmptyData();

    public void UpdateGamePlayedCount(string? gameType)
    {
        switch (gameType)
        {
            case null or "":
                Log.Warning("[PlayerStatsDataProvider] Attempted to update with null or empty game type");
                return;
            case PlayerStatsConstants.PvP:
                Stats.PvpGamesPlayed++;
                Log.Info($"[PlayerStats] PvP game count updated to: {Stats.PvpGamesPlayed}");
                break;
            case PlayerStatsConstants.PwF:
                Stats.PwfGamesPlayed++;
                Log.Info($"[PlayerStats] PwF game count updated to: {Stats.PwfGamesPlayed}");
                break;
            default:
                Log.Warning($"[PlayerStatsDataProvider] Unknown game type: {gameType}");
                // Leaves before SaveChange, so an unknown type changes no count and schedules no
                // save.
                return;
        }
        SaveChange();
    }

    public void UpdateLastGameModePlayed(string? gameType)
    {
        if (string.IsNullOrEmpty(gameType))
        {
            Log.Warning("[PlayerStatsDataProvider] Attempted to update with null or empty game type");
            return;
        }
        // Playing the same type again leaves the record as it is, so no save is needed.
        if (gameType == Stats.LastGameModePlayed) return;
        Stats.LastGameModePlayed = gameType;
        SaveChange();
        Log.Info($"[PlayerStats] Last Game Mode updated to: {gameType}");
    }

    public int GetGameTypeGamesPlayed(string? gameType)
    {
        if (string.IsNullOrEmpty(gameType)) Log.Warning("[PlayerStatsDataProvider] Requested games played for null or empty game type");
        return gameType switch
        {
            PlayerStatsConstants.PvP => Stats.PvpGamesPlayed,
            PlayerStatsConstants.PwF => Stats.PwfGamesPlayed,
            _ => 0,
        };
    }

    public string GetLastGameModePlayed() => Stats.LastGameModePlayed;

    public override object ConvertToCloudFirestore() => new FirestorePlayerStatsData
    {
        PwfGamesPlayed = Stats.PwfGamesPlayed,
        PvpGamesPlayed = Stats.PvpGamesPlayed,
        LastGameModePlayed = Stats.LastGameModePlayed,
    };

    public override string SerializeToString() => JsonConvert.SerializeObject(Stats);

    public override void DeserializeFromString(string serializedData)
    {
        // Empty text and the JSON text "null" both give null here. Throwing before Load keeps the
        // current record, and lets LocalState report this one as missing.
        var stats = JsonConvert.DeserializeObject<PlayerStatsData>(serializedData) ?? throw new JsonException("The saved text has no player stats");
        Load(stats.PwfGamesPlayed, stats.PvpGamesPlayed, stats.LastGameModePlayed);
    }

    protected override object? ExtractFieldData(GameState gameState) => gameState.PlayerStatsData;

    protected override ConversionResult ConvertDataInternal(object fieldData)
    {
        if (fieldData is not FirestorePlayerStatsData stats) return ConversionResult.InvalidData("PlayerStatsData is not of expected type");
        Load(stats.PwfGamesPlayed, stats.PvpGamesPlayed, stats.LastGameModePlayed);
        return ConversionResult.Success();
    }

    protected override PlayerStatsData CreateEmptyData() => new();

    private void Load(int pwfGames, int pvpGames, string? lastMode)
    {
        // Negative counts are raised to 0, so a saved -3 loads as 0, and a missing type becomes an
        // empty string. Counting therefore continues from a valid number.
        _data = new() { PwfGamesPlayed = Math.Max(0, pwfGames), PvpGamesPlayed = Math.Max(0, pvpGames), LastGameModePlayed = lastMode ?? "" };
        Log.Info($"[PlayerStats] Successfully loaded stats - PwF: {_data.PwfGamesPlayed}, PvP: {_data.PvpGamesPlayed}, Last Mode: {_data.LastGameModePlayed}");
    }

    private void SaveChange()
    {
        MarkAsDirty();
        Saves.ScheduleSave();
    }
}
