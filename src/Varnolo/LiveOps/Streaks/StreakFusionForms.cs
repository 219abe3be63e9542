/*
 * Turns the whole streak save object into JSON text and back, and copies it field by field into a
 * cloud record and back. The two paths treat bad input differently: reading text throws, while
 * reading a record drops single events with a warning and goes on. The public record methods split
 * the data into active event, outstanding reward and history, and a private pair of overloads
 * handles each. A field added to the save data therefore has to be copied in both overloads of its
 * pair, or it gets lost on the way through the cloud.
 */
using Newtonsoft.Json;
using Varnolo.Economy.Rewards;
using Varnolo.Online.Cloud;
using Varnolo.Players.SaveGame;
using Varnolo.Save.Data;

namespace Varnolo.LiveOps.Streaks;

/// <summary>Converts the player's streak events to and from their stored forms: the local text and the cloud record.</summary>
internal static class StreakFusionForms
{
    /// <summary>
    /// Stated in UTC because it's compared with stored times. A time exactly on this limit is still
    /// accepted.
    /// </summary>
    private static readonly DateTime EarliestPlausibleTime = new(2020, 1, 1, 0, 0, 0, DateTimeKind.Utc);
    /// <summary>
    /// Counted from the current game time, so the upper limit moves forward with the clock.
    /// </summary>
    private static readonly TimeSpan MaxTimeAhead = TimeSpan.FromDays(366);

    /// <summary>
    /// Shared by writing and reading. Seven decimals keep a time exact to the tick of 100 ns, and K
    /// adds the UTC mark. Null values are left out when writing and skipped when reading, so such a
    /// property keeps its initial value.
    /// </summary>
    private static readonly JsonSerializerSettings TextSettings = new()
    {
        DateTimeZoneHandling = DateTimeZoneHandling.Utc,
        DateFormatString = "yyyy-MM-ddTHH:mm:ss.fffffffK",
        NullValueHandling = NullValueHandling.Ignore,
    };

    public static string ToText(StreakFusionSaveData data) => JsonConvert.SerializeObject(data, TextSettings);

    /// <summary>
    /// Text that is just "null" parses without an error but gives no object. Throwing a
    /// JsonException here lets callers handle it like malformed text, for which the library throws
    /// the same type or one derived from it.
    /// </summary>
    public static StreakFusionSaveData FromText(string text) =>
        JsonConvert.DeserializeObject<StreakFusionSaveData>(text, TextSettings) ?? throw new JsonException("The saved data has no streaks");

    public static FirestoreStreakFusionData ToRecord(StreakFusionSaveData data) => new()
    {
        ActiveEvent = data.Active == null ? null : ToRecord(data.Active),
        OutStandingReward = data.OutstandingReward == null ? null : ToRecord(data.OutstandingReward),
        HistoricEvents = data.Historic.ConvertAll(ToRecord),
    };

    /// <summary>Reads a cloud record. Skips events without a variant or plausible times, and corrects numbers that are out of range.</summary>
    public static StreakFusionSaveData FromRecord(FirestoreStreakFusionData record) => new()
    {
        Active = record.ActiveEvent == null ? null : FromRecord(record.ActiveEvent),
        OutstandingReward = record.OutStandingReward == null ? null : FromRecord(record.OutStandingReward),
        Historic = [.. (record.HistoricEvents ?? []).Select(FromRecord).OfType<HistoricData>()],
    };

    /// <summary>
    /// The view is stored as JSON text inside the record, not as separate fields, and a missing
    /// view stays null. IsAtStake goes into the field IsStreakOnReserve.
    /// </summary>
    private static FirestoreStreakFusionEntry ToRecord(ActiveStreakFusion active) => new()
    {
        Config = new()
        {
            VariantID = active.Config.VariantID,
            Priority = active.Config.Priority,
            MinLevel = active.Config.MinLevel,
            MaxLevel = active.Config.MaxLevel,
            FulfillLimit = active.Config.FulfillLimit,
            ChestIds = active.Config.ChestIds,
            RewardItems = active.Config.RewardItems.ToFirestoreRewardItem(),
            View = active.Config.View == null ? null : JsonConvert.SerializeObject(active.Config.View),
        },
        StreakGoal = active.StreakGoal,
        StartingLevel = active.StartingLevel,
        CurrentStreak = active.CurrentStreak,
        HighestStreak = active.HighestStreak,
        NumberOfStreakResets = active.NumberOfStreakResets,
        NumberOfPopupViewed = active.NumberOfPopupViewed,
        IsStreakOnReserve = active.IsAtStake,
        StartDateTime = Timestamp.From(active.StartDateTime),
        EndDateTime = Timestamp.From(active.EndDateTime),
    };

    private static ActiveStreakFusion? FromRecord(FirestoreStreakFusionEntry record)
    {
        // The pattern fails for a missing config, a null VariantID and an empty one alike.
        if (record.Config is not { VariantID.Length: > 0 } config)
        {
            Log.Warning($"[StreakFusion] Active streak missing {(record.Config == null ? "config data" : "VariantID")}");
            return null;
        }
        // If the start is rejected, the end isn't checked, so the log names only the first bad
        // field.
        if (!IsPlausible(record.StartDateTime, "StartDateTime") || !IsPlausible(record.EndDateTime, "EndDateTime"))
        {
            Log.Warning("[StreakFusion] Invalid timestamps for active streak");
            return null;
        }
        // Numbers are raised to their lower limit instead of costing the player the event: a goal
        // of 0 becomes 1, a streak of -2 becomes 0. There is no upper limit, so a streak above the
        // goal stays as it is.
        return new()
        {
            Config = new()
            {
                VariantID = config.VariantID,
                Priority = Math.Max(0, config.Priority),
                MinLevel = Math.Max(0, config.MinLevel),
                MaxLevel = Math.Max(config.MinLevel, config.MaxLevel),
                FulfillLimit = Math.Max(0, config.FulfillLimit),
                ChestIds = config.ChestIds ?? [],
                RewardItems = config.RewardItems.ToRewardItem(),
                View = SavedRecord.Read<StreakFusionViewData>(config.View),
            },
            StreakGoal = Math.Max(1, record.StreakGoal),
            StartingLevel = Math.Max(0, record.StartingLevel),
            CurrentStreak = Math.Max(0, record.CurrentStreak),
            HighestStreak = Math.Max(0, record.HighestStreak),
            NumberOfStreakResets = Math.Max(0, record.NumberOfStreakResets),
            NumberOfPopupViewed = Math.Max(0, record.NumberOfPopupViewed),
            IsAtStake = record.IsStreakOnReserve,
            StartDateTime = record.StartDateTime.ToDateTime(),
            EndDateTime = record.EndDateTime.ToDateTime(),
        };
    }

    private static FirestoreOutstandingRewardEntry ToRecord(OutStandingReward reward) => new()
    {
        StreakGoal = reward.StreakGoal,
        HighestStreak = reward.HighestStreak,
        ChestIds = reward.ChestIds,
        RewardItems = reward.RewardItems.ToFirestoreRewardItem(),
    };

    /// <summary>
    /// Unlike events, a reward is never dropped, since it has no variant or times to check.
    /// </summary>
    private static OutStandingReward FromRecord(FirestoreOutstandingRewardEntry record) => new()
    {
        StreakGoal = Math.Max(1, record.StreakGoal),
        HighestStreak = Math.Max(0, record.HighestStreak),
        ChestIds = record.ChestIds ?? [],
        RewardItems = record.RewardItems.ToRewardItem(),
    };

    private static FirestoreStreakFusionHistoricEntry ToRecord(HistoricData past) => new()
    {
        VariantID = past.VariantID,
        StreakGoal = past.StreakGoal,
        FinalStreak = past.FinalStreak,
        HighestStreak = past.HighestStreak,
        StartDateTime = Timestamp.From(past.StartDateTime),
        EndDateTime = Timestamp.From(past.EndDateTime),
    };

    private static HistoricData? FromRecord(FirestoreStreakFusionHistoricEntry? record)
    {
        // Also catches a null entry in the list. The caller filters out the null returned here, so
        // one bad entry doesn't affect the others.
        if (string.IsNullOrEmpty(record?.VariantID))
        {
            Log.Warning("[StreakFusion] Skipping invalid historic entry");
            return null;
        }
        // No further warning is needed, as the check has already logged the field.
        if (!IsPlausible(record.StartDateTime, "Historic StartDateTime") || !IsPlausible(record.EndDateTime, "Historic EndDateTime")) return null;
        return new(
            record.VariantID,
            StreakGoal: Math.Max(1, record.StreakGoal),
            FinalStreak: Math.Max(0, record.FinalStreak),
            HighestStreak: Math.Max(0, record.HighestStreak),
            record.StartDateTime.ToDateTime(),
            record.EndDateTime.ToDateTime());
    }

    /// <summary>Whether an event may have this time. Logs a warning if not.</summary>
    private static bool IsPlausible(Timestamp timestamp, string field)
    {
        // Both limits are inclusive. At noon on 1 March 2025, for example, times up to noon on 2
        // March 2026 pass.
        var isPlausible = timestamp.CompareTo(Timestamp.From(EarliestPlausibleTime)) >= 0
            && timestamp.CompareTo(Timestamp.From(GameClock.UtcNow + MaxTimeAhead)) <= 0;
        if (!isPlausible) Log.Warning($"[StreakFusion] Timestamp for {field} outside reasonable range: {timestamp}");
        return isPlausible;
    }
}
