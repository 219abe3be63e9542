using Newtonsoft.Json;
using Varnolo.Players.Wallets;
using Varnolo.Save;

namespace Varnolo.LiveOps.Streaks;

/// <summary>What a running event keeps of its variant, whatever becomes of the table. These records are stored under the names that they have here.</summary>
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
}

/// <summary>A streak that runs. Times are UTC.</summary>
public sealed record ActiveStreakFusion
{
    public StreakFusionConfigData Config { get; init; } = new();

    /// <summary>Wins in a row that are needed, and there are.</summary>
    public int StreakGoal { get; init; }
    public int CurrentStreak { get; init; }

    /// <summary>Where the streak began, or began anew.</summary>
    public int StartingLevel { get; init; }
    public int HighestStreak { get; init; }
    public int NumberOfStreakResets { get; init; }

    /// <summary>The invitation counts.</summary>
    public int NumberOfPopupViewed { get; init; } = 1;

    /// <summary>A level is played that may end it.</summary>
    public bool IsStreakOnReserve { get; init; }
    public DateTime StartDateTime { get; init; }
    public DateTime EndDateTime { get; init; }

    [JsonIgnore] public bool IsComplete => CurrentStreak >= StreakGoal;

    public bool IsRunningAt(DateTime time) => StartDateTime <= time && time < EndDateTime;
}

/// <summary>A reward that has been earned and waits for the player.</summary>
public sealed record OutStandingReward
{
    public List<string> ChestIds { get; init; } = [];
    public List<RewardItem> RewardItems { get; init; } = [];
    public int StreakGoal { get; init; }
    public int HighestStreak { get; init; }
}

/// <summary>An event that is over.</summary>
/// <param name="EndDateTime">As it was planned, also when the goal was reached before.</param>
internal readonly record struct HistoricData(string VariantID, int StreakGoal, int FinalStreak, int HighestStreak, DateTime StartDateTime, DateTime EndDateTime)
{
    [JsonIgnore] public bool IsComplete => FinalStreak >= StreakGoal;
}

internal sealed class StreakFusionSaveData : SaveData
{
    public StreakFusionSaveData() => MarkAsDirty();

    public ActiveStreakFusion? Active { get; set; }
    public OutStandingReward? OutstandingReward { get; set; }

    /// <summary>The oldest comes first.</summary>
    public List<HistoricData> Historic { get; init; } = [];
}
