using Newtonsoft.Json;
using Varnolo.Match.Session;
using Varnolo.Players.Wallets;
using Varnolo.Save;
using Varnolo.Tracking;

namespace Varnolo.LiveOps.Streaks;

/// <summary>
/// The running event's own copy of its variant, so that changes to the table don't affect it. The property names of these records are saved.
/// </summary>
public sealed record StreakFusionConfigData
{
    public string VariantID { get; init; } = "";
    public int Priority { get; init; }
    public int MinLevel { get; init; }
    public int MaxLevel { get; init; }
    public int FulfillLimit { get; init; }
    public List<string> ChestIds { get; init; } = [];
    public List<RewardItem> RewardItems { get; init; } = [];
    public StreakFusionViewData? View { get; init; }

    public static StreakFusionConfigData CopyOf(StreakFusionOfferData offer) => new()
    {
        VariantID = offer.VariantID,
        Priority = offer.Priority,
        MinLevel = offer.MinLevel,
        MaxLevel = offer.MaxLevel,
        FulfillLimit = offer.FulfillLimit,
        ChestIds = offer.ChestIds,
        RewardItems = offer.RewardItems,
        View = offer.StreakFusionViewData,
    };
}

/// <summary>
/// A running streak event, with the rules for what a win or a loss does to the streak. Times are in UTC. Earlier versions of the
/// game drop new properties when they save, so save new values elsewhere (see docs/saves.md).
/// </summary>
public sealed record ActiveStreakFusion
{
    public StreakFusionConfigData Config { get; init; } = new();

    /// <summary>The number of consecutive wins needed.</summary>
    public int StreakGoal { get; init; }
    public int CurrentStreak { get; init; }

    /// <summary>The level at which the streak started, or last restarted.</summary>
    public int StartingLevel { get; init; }
    public int HighestStreak { get; init; }
    public int NumberOfStreakResets { get; init; }

    /// <summary>The number of times that the player has viewed the event's popups, including the invitation.</summary>
    public int NumberOfPopupViewed { get; init; } = 1;

    /// <summary>Whether the streak is at stake, because a level that may end it is in progress.</summary>
    [JsonProperty("IsStreakOnReserve")] public bool IsAtStake { get; init; }
    public DateTime StartDateTime { get; init; }
    public DateTime EndDateTime { get; init; }

    [JsonIgnore] public bool IsComplete => CurrentStreak >= StreakGoal;

    [JsonIgnore] public int StreakAfterWin => CurrentStreak + 1;

    /// <summary>A loss ends the streak, and so does closing the game during a level. docs/live-events.md lists the phrases that say so.</summary>
    [JsonIgnore] public int StreakAfterLoss => 0;

    /// <summary>Whether a loss would cost the player some of their wins.</summary>
    [JsonIgnore] public bool HasWinsToLose => StreakAfterLoss < CurrentStreak;

    public bool IsRunningAt(DateTime time) => StartDateTime <= time && time < EndDateTime;

    /// <summary>Returns the event after the player has won a level.</summary>
    public ActiveStreakFusion AfterWin() => this with { CurrentStreak = StreakAfterWin, HighestStreak = Math.Max(HighestStreak, StreakAfterWin) };

    /// <summary>Returns the event after the player has lost a level. The streak restarts at the given one.</summary>
    public ActiveStreakFusion AfterLoss(int newStartingLevel) => this with
    {
        CurrentStreak = StreakAfterLoss,
        StartingLevel = newStartingLevel,
        NumberOfStreakResets = NumberOfStreakResets + 1,
        IsAtStake = false,
    };

    /// <summary>Returns the event's variant as it was when the player joined.</summary>
    public StreakFusionOfferData ToOffer() => new()
    {
        VariantID = Config.VariantID,
        Priority = Config.Priority,
        MinLevel = Config.MinLevel,
        MaxLevel = Config.MaxLevel,
        FulfillLimit = Config.FulfillLimit,
        RewardItems = Config.RewardItems,
        ChestIds = Config.ChestIds,
        StreakGoal = StreakGoal,
        StreakFusionViewData = Config.View ?? new(),
    };

    public StreakReport ToReport() => new()
    {
        EventType = nameof(LiveEventType.StreakFusion),
        VariantID = Config.VariantID,
        Goal = StreakGoal,
        CurrentStreak = CurrentStreak,
        HighestStreak = HighestStreak,
        StartingLevel = StartingLevel,
        Resets = NumberOfStreakResets,
        PopupViews = NumberOfPopupViewed,
    };
}

/// <summary>A reward that was earned and is waiting for the player.</summary>
public sealed record OutStandingReward
{
    public List<string> ChestIds { get; init; } = [];
    public List<RewardItem> RewardItems { get; init; } = [];
    public int StreakGoal { get; init; }
    public int HighestStreak { get; init; }
}

/// <summary>An event that has ended.</summary>
/// <param name="EndDateTime">The planned end, even if the goal was reached earlier.</param>
internal readonly record struct HistoricData(string VariantID, int StreakGoal, int FinalStreak, int HighestStreak, DateTime StartDateTime, DateTime EndDateTime)
{
    [JsonIgnore] public bool IsComplete => FinalStreak >= StreakGoal;
}

internal sealed class StreakFusionSaveData : SaveData
{
    public StreakFusionSaveData() => MarkAsDirty();

    public ActiveStreakFusion? Active { get; set; }
    public OutStandingReward? OutstandingReward { get; set; }

    /// <summary>Oldest first.</summary>
    public List<HistoricData> Historic { get; init; } = [];
}
