using Varnolo.Online.Cloud;

namespace Varnolo.Save.Data;

/// <summary>The current win-streak event, its unclaimed reward, and past events, as stored in the cloud.</summary>
public sealed class FirestoreStreakFusionData
{
    public FirestoreStreakFusionEntry? ActiveEvent { get; set; }
    public FirestoreOutstandingRewardEntry? OutStandingReward { get; set; }
    public List<FirestoreStreakFusionHistoricEntry> HistoricEvents { get; set; } = [];
}

/// <summary>The current win-streak event, as stored in the cloud.</summary>
public sealed class FirestoreStreakFusionEntry
{
    public FirestoreStreakFusionConfigData Config { get; set; } = new();
    public int StreakGoal { get; set; }

    /// <summary>The saga level at which the event began.</summary>
    public int StartingLevel { get; set; }

    public int CurrentStreak { get; set; }
    public int HighestStreak { get; set; }
    public int NumberOfStreakResets { get; set; }
    public int NumberOfPopupViewed { get; set; }
    public bool IsStreakOnReserve { get; set; }
    public Timestamp StartDateTime { get; set; }
    public Timestamp EndDateTime { get; set; }
}

/// <summary>A copy of the event's variant, as stored in the cloud.</summary>
public sealed class FirestoreStreakFusionConfigData
{
    public string VariantID { get; set; } = "";
    public int Priority { get; set; }
    public int MinLevel { get; set; }
    public int MaxLevel { get; set; }
    public int FulfillLimit { get; set; }
    public List<string> ChestIds { get; set; } = [];
    public List<FirestoreRewardItem> RewardItems { get; set; } = [];

    /// <summary>The variant's texts as JSON; null in older saves.</summary>
    public string? View { get; set; }
}

/// <summary>An unclaimed reward of the event, as stored in the cloud.</summary>
public sealed class FirestoreOutstandingRewardEntry
{
    public int StreakGoal { get; set; }
    public int HighestStreak { get; set; }
    public List<string> ChestIds { get; set; } = [];
    public List<FirestoreRewardItem> RewardItems { get; set; } = [];
}

/// <summary>A past win-streak event, as stored in the cloud.</summary>
public sealed class FirestoreStreakFusionHistoricEntry
{
    public string VariantID { get; set; } = "";
    public int StreakGoal { get; set; }
    public int StartingLevel { get; set; }
    public int FinalStreak { get; set; }
    public int HighestStreak { get; set; }
    public Timestamp StartDateTime { get; set; }
    public Timestamp EndDateTime { get; set; }
}
