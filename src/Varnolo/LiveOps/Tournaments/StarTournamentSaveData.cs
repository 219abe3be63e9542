using Newtonsoft.Json;
using Varnolo.Economy.Offers;

namespace Varnolo.LiveOps.Tournaments;

/// <summary>
/// A running tournament, with its own copy of everything it needs. Saves contain its property names. Earlier versions of the game drop new properties when they
/// save, so save new values elsewhere (see docs/saves.md).
/// </summary>
public sealed record ActiveStarTournament
{
    /// <summary>How long before the end the opponents stop collecting stars.</summary>
    private static readonly TimeSpan TournamentCutoff = TimeSpan.FromMinutes(5);

    public StarTournamentOfferData Config { get; init; } = new();
    public ActiveBot[] ActiveBots { get; init; } = [];

    /// <summary>The player's score: the new stars that they have earned in levels since they joined. After the last level, all stars count.</summary>
    public int PlayerStarCount { get; init; }
    public int LeaderboardViewCount { get; init; }

    /// <summary>Only read by other versions of the game.</summary>
    public string[] ReceivedMilestoneRewards { get; init; } = [];
    public DateTime StartTime { get; init; }
    public DateTime EndTime { get; init; }

    /// <summary>The position that the player last saw.</summary>
    public int LastSeenPosition { get; init; } = int.MaxValue;

    /// <summary>Whether the player has enough stars to take part.</summary>
    [JsonIgnore] public bool IsEntered => PlayerStarCount >= Config.StarsToEnter;

    public bool IsRunningAt(DateTime time) => StartTime <= time && time < EndTime;

    /// <summary>From 0 at the start to 1 shortly before the end.</summary>
    public double GetNormalizedTime(DateTime time)
    {
        var cutoff = EndTime - TournamentCutoff;
        if (time <= StartTime) return 0;
        if (time >= cutoff) return 1;
        return (time - StartTime) / (cutoff - StartTime);
    }

    public string GetChestIdForPosition(int position) => Config.GetReward(position)?.ChestId ?? "";
}

/// <summary>The reward for a finished tournament.</summary>
public sealed record OutStandingRewardData(
    [property: JsonProperty("finalPosition")] int FinalPosition, [property: JsonProperty("finalStarCount")] int FinalStarCount,
    [property: JsonProperty("chestId")] string ChestId, [property: JsonProperty("rewardItems")] List<StoreBundleItem> RewardItems);

/// <summary>A finished tournament.</summary>
/// <param name="Score">The player's final score. The average of the recent scores determines how strong the opponents of later tournaments are.</param>
public readonly record struct HistoricData(
    [property: JsonProperty("variantId")] string VariantId, [property: JsonProperty("score")] int Score,
    [property: JsonProperty("finalPosition")] int FinalPosition, [property: JsonProperty("endTime")] DateTime EndTime);

internal sealed class StarTournamentSaveData
{
    public ActiveStarTournament? Active { get; set; }
    public OutStandingRewardData? OutstandingReward { get; set; }

    /// <summary>Oldest first. This is a list because natively compiled builds can't deserialise an array of this type.</summary>
    public List<HistoricData> Historic { get; set; } = [];

    /// <summary>How many times the player has viewed the rules. Not used by the game, only for analysing saved games.</summary>
    public int InfoPopupViewCount { get; set; }
}
