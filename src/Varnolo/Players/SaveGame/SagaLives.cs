using Newtonsoft.Json;

namespace Varnolo.Players.SaveGame;

/// <summary>The saved record of the player's lives. Times are UTC ticks, or 0 for none.</summary>
public sealed class SagaLives
{
    /// <summary>The number of lives, including reserved ones. Gifts can raise it above the maximum.</summary>
    [JsonProperty("currentLives")] public int CurrentLives { get; set; } = 3;

    /// <summary>The lives reserved for a level in progress.</summary>
    [JsonProperty("reservedLives")] public int ReservedLives { get; set; }
    [JsonProperty("nextLifeTicks")] public long NextLifeTicks { get; set; }
    [JsonProperty("lastRegeneratedLifeTicks")] public long LastRegeneratedLifeTicks { get; set; }
    [JsonProperty("infiniteLivesEnd")] public long InfiniteLivesEnd { get; set; }

    /// <summary>The remaining time of infinite lives. Only time spent in the game is deducted, whatever the clock says.</summary>
    [JsonProperty("infiniteLivesLength")] public long InfiniteLivesLength { get; set; }

    public string Serialize() => JsonConvert.SerializeObject(this);

    /// <summary>Loads the record from JSON. If it is invalid, resets the lives to those of a new player.</summary>
    public void Deserialize(string? text)
    {
        var stored = SavedRecord.Read<SagaLives>(text);
        if (stored == null || !ValidateData(stored)) stored = new();
        CurrentLives = stored.CurrentLives;
        ReservedLives = stored.ReservedLives;
        NextLifeTicks = stored.NextLifeTicks;
        LastRegeneratedLifeTicks = stored.LastRegeneratedLifeTicks;
        InfiniteLivesEnd = stored.InfiniteLivesEnd;
        InfiniteLivesLength = stored.InfiniteLivesLength;
    }

    public static bool ValidateData(SagaLives lives)
    {
        long[] times = [lives.NextLifeTicks, lives.LastRegeneratedLifeTicks, lives.InfiniteLivesEnd];
        return lives is { CurrentLives: >= 0, ReservedLives: >= 0, InfiniteLivesLength: >= 0 }
            && Array.TrueForAll(times, static ticks => ticks >= 0 && ticks <= DateTime.MaxValue.Ticks);
    }
}
