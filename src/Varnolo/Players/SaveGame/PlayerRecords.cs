/*
 * Holds two sets of counters that are saved as JSON and loaded by copying the stored values into
 * the existing object, so references to it stay valid.
 */
using Newtonsoft.Json;

namespace Varnolo.Players.SaveGame;

/// <summary>The number of matches that the player has won or lost in a row.</summary>
public sealed class PlayerStats
{
    [JsonProperty("WinStreak")] public int WinStreak { get; set; }
    [JsonProperty("LoseStreak")] public int LoseStreak { get; set; }

    public string Serialize() => JsonConvert.SerializeObject(this);

    public void Deserialize(string? text)
    {
        // If no record can be read, both streaks become 0 instead of keeping their current values.
        var stored = SavedRecord.Read<PlayerStats>(text) ?? new();
        WinStreak = stored.WinStreak;
        LoseStreak = stored.LoseStreak;
    }
}

/// <summary>How many interstitial and rewarded adverts the player has seen.</summary>
public sealed class InterstitialAdsData
{
    [JsonProperty("InterstitialAdShownCount")] public int InterstitialAdShownCount { get; set; }
    [JsonProperty("RewardedAdShownCount")] public int RewardedAdShownCount { get; set; }

    public string Serialize() => JsonConvert.SerializeObject(this);

    public void Deserialize(string? text)
    {
        // Takes over both counts or neither: with stored counts of 3 and -1, the current ones stay
        // and the error is logged.
        if (SavedRecord.Read<InterstitialAdsData>(text) is { } stored && ValidateData(stored))
        {
            InterstitialAdShownCount = stored.InterstitialAdShownCount;
            RewardedAdShownCount = stored.RewardedAdShownCount;
        }
        else Log.Error($"Interstitial Ads Data failed validation on deserialize. Data string is: {text}");
    }

    /// <summary>
    /// Zero is valid, so a new record passes. The pattern also rejects null.
    /// </summary>
    public static bool ValidateData(InterstitialAdsData data) => data is { InterstitialAdShownCount: >= 0, RewardedAdShownCount: >= 0 };
}
