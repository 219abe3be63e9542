using System.Diagnostics.CodeAnalysis;
using Varnolo.Config;
using Varnolo.Core.Services;
using Varnolo.Match.Session;
using Varnolo.Players;
using Varnolo.Save;
using Varnolo.Save.Data;
using Varnolo.Tracking;
using SavedFields = Varnolo.Save.Data.Constants;

namespace Varnolo.LiveOps.Streaks;

/// <summary>
/// The player's streak event, from joining it to its reward. <see cref="ActiveStreakFusion"/> defines what a win or a loss does to the streak. Every change is
/// saved.
/// </summary>
public interface IStreakFusionSaveDataProvider : IService
{
    /// <summary>Whether a streak event is running now. False while the feature is switched off.</summary>
    bool HasActiveStreak([NotNullWhen(true)] out ActiveStreakFusion? active);

    /// <summary>Starts a streak event, replacing the current one.</summary>
    void SetActiveStreakFusion(ActiveStreakFusion streakFusion);

    /// <summary>Whether a reward is waiting. False while the feature is switched off.</summary>
    bool HasOutstandingReward([NotNullWhen(true)] out OutStandingReward? reward);

    /// <summary>
    /// Whether the event is available: the player is taking part in one, has a reward waiting, or can join because they haven't
    /// completed an event in this period.
    /// </summary>
    bool IsStreakFusionAvailable();

    /// <summary>Extends the streak after a won level. Returns whether the win counts.</summary>
    bool TryIncreaseStreak();

    /// <summary>Applies a lost level to the streak, which restarts there. <see cref="ActiveStreakFusion.AfterLoss"/> defines what the player loses.</summary>
    void ClearStreak(int failedLevel);

    /// <summary>The number of recent streak events that the player has completed.</summary>
    int CompletedCount { get; }

    /// <summary>Archives the event and sets its reward aside. <see cref="TryIncreaseStreak"/> already does this when the player reaches the goal.</summary>
    void CompleteStreakFusion();

    /// <summary>Archives the event if its time is over.</summary>
    void ArchiveIfExpired();

    /// <summary>Grants the waiting reward and returns its chests.</summary>
    IReadOnlyList<PaidChest> GrantReward();

    void IncrementPopupShown();

    /// <summary>Sets whether closing the game costs the player their streak. True from the start of a level until it's over.</summary>
    void SetAtStake(bool isAtStake);

    /// <summary>Call this at launch. If the streak is still at stake, the player closed the game during a level, which counts as a loss.</summary>
    void LoseStreakAtStake();

    // For testers.
    void DebugResetActiveStreak();
    void DebugResetAllStreakData();
}

/// <inheritdoc cref="IStreakFusionSaveDataProvider"/>
internal sealed partial class StreakFusionSaveDataProvider()
    : BaseCloudSaveDataProvider<StreakFusionSaveData>(autoInitialize: true), IStreakFusionSaveDataProvider
{
    private const string LogPrefix = "[StreakFusionSaveDataProvider]";

    /// <summary>How many ended events are kept: those of about a year.</summary>
    private const int MaxHistory = 100;

    [Injected] private partial IFeaturesConfigProvider Features { get; }
    [Injected] private partial ITrackingManager TrackingManager { get; }
    [Injected] private partial PlayerState PlayerState { get; }
    [Injected] private partial EventRewards Rewards { get; }

    public override string DataFieldName => SavedFields.StreakFusionData;

    public int CompletedCount => Saved.Historic.Count(static past => past.IsComplete);

    private StreakFusionSaveData Saved => _data ??= CreateEmptyData();

    private bool IsOn => Features.GetFeatureState("streakFusion");

    /// <summary>
    /// The event in progress. A saved event is kept but ignored while the feature is switched off. The same applies after its end until
    /// the next one starts, because the clock may only have been ahead.
    /// </summary>
    private ActiveStreakFusion? RunningStreak => IsOn && Saved.Active?.IsRunningAt(GameClock.UtcNow) == true ? Saved.Active : null;

    /// <summary>The reward that is waiting, or null. While the feature is switched off, a saved reward is kept but ignored.</summary>
    private OutStandingReward? AvailableReward => IsOn ? Saved.OutstandingReward : null;

    public bool HasActiveStreak([NotNullWhen(true)] out ActiveStreakFusion? active)
    {
        active = RunningStreak;
        return active != null;
    }

    public void SetActiveStreakFusion(ActiveStreakFusion streakFusion)
    {
        Saved.Active = streakFusion;
        Save();
    }

    public bool HasOutstandingReward([NotNullWhen(true)] out OutStandingReward? reward)
    {
        reward = AvailableReward;
        return reward != null;
    }

    public bool IsStreakFusionAvailable()
    {
        if (!IsOn) return false;
        if (AvailableReward != null) return true;
        if (RunningStreak is { } active) return !active.IsComplete;
        // Players can rejoin an event that they haven't completed, because it may have been archived too early while the clock was ahead.
        var now = GameClock.UtcNow;
        return !Saved.Historic.Exists(past => past.IsComplete && past.StartDateTime <= now && now <= past.EndDateTime);
    }

    public bool TryIncreaseStreak()
    {
        if (RunningStreak is not { } before) return false;
        var after = before.AfterWin();
        Saved.Active = after;
        TrackingManager.StreakFusionIncreaseStreak(after.ToReport(), PlayerState.NextLevel);
        if (after.IsComplete) CompleteStreakFusion();
        Save();
        return true;
    }

    public void ClearStreak(int failedLevel)
    {
        if (RunningStreak is not { } before) return;
        var after = before.AfterLoss(newStartingLevel: failedLevel);
        Saved.Active = after;
        TrackingManager.StreakFusionReset(after.ToReport(), failedLevel, streakBeforeReset: before.CurrentStreak);
        Save();
        Log.Info("[StreakFusion] clear streak");
    }

    public void CompleteStreakFusion()
    {
        if (RunningStreak is not { } active)
        {
            Log.Warning($"{LogPrefix} No active streak fusion On complete. This is a bad path and something went wrong.");
            return;
        }
        TrackingManager.StreakFusionComplete(active.ToReport(), PlayerState.NextLevel);
        // If the player hasn't collected the previous reward, grant it now. They receive all of it, but its chests aren't shown.
        if (AvailableReward != null) GrantReward();
        Saved.OutstandingReward = new()
        {
            StreakGoal = active.StreakGoal,
            HighestStreak = active.HighestStreak,
            ChestIds = active.Config.ChestIds,
            RewardItems = active.Config.RewardItems,
        };
        Archive(active);
    }

    public void ArchiveIfExpired()
    {
        if (!IsOn || Saved.Active is not { } active || active.EndDateTime > GameClock.UtcNow) return;
        TrackingManager.StreakFusionExpired(active.ToReport(), PlayerState.NextLevel, active.StartDateTime, active.EndDateTime);
        Archive(active);
    }

    public IReadOnlyList<PaidChest> GrantReward()
    {
        if (AvailableReward is not { } reward)
        {
            Log.Warning($"{LogPrefix} No outstanding reward to collect.");
            return [];
        }
        // The reward belongs to the last event that reached its goal. Others may have ended without a reward since.
        var completedEvent = Saved.Historic.FindLast(static past => past.IsComplete);
        var variant = completedEvent.VariantID ?? "unknown";
        TrackingManager.StreakFusionRewardReceived(
            nameof(LiveEventType.StreakFusion), variant, reward.ChestIds, reward.RewardItems.Select(static item => $"{item}"));
        Saved.OutstandingReward = null;
        Save();
        return Rewards.Pay(LiveEventType.StreakFusion, variant, completedEvent.EndDateTime, reward.RewardItems, reward.ChestIds);
    }

    public void IncrementPopupShown()
    {
        if (RunningStreak is { } active) SetActiveStreakFusion(active with { NumberOfPopupViewed = active.NumberOfPopupViewed + 1 });
    }

    public void SetAtStake(bool isAtStake)
    {
        if (Saved.Active is { } active && active.IsAtStake != isAtStake) SetActiveStreakFusion(active with { IsAtStake = isAtStake });
    }

    public void LoseStreakAtStake()
    {
        if (RunningStreak is not { IsAtStake: true }) return;
        Log.Info("[StreakFusion] Lose Streak");
        ClearStreak(failedLevel: PlayerState.NextLevel);
    }

    public void DebugResetActiveStreak()
    {
        Saved.Active = null;
        Save();
    }

    public void DebugResetAllStreakData()
    {
        _data = CreateEmptyData();
        Save();
    }

    public override object ConvertToCloudFirestore() => StreakFusionForms.ToRecord(Saved);

    public override string SerializeToString() => StreakFusionForms.ToText(Saved);

    public override void DeserializeFromString(string serializedData) => _data = StreakFusionForms.FromText(serializedData);

    protected override async Task OnInitializeInternal()
    {
        await Features.Initialize();
        _data ??= CreateEmptyData();
    }

    protected override object? ExtractFieldData(GameState gameState) => gameState.StreakFusionData;

    protected override ConversionResult ConvertDataInternal(object fieldData)
    {
        if (fieldData is not FirestoreStreakFusionData record) return ConversionResult.InvalidData("StreakFusionData is not of expected type");
        _data = StreakFusionForms.FromRecord(record);
        Log.Info($"[StreakFusion] Successfully loaded streak data - Historic count: {_data.Historic.Count}");
        return ConversionResult.Success();
    }

    protected override StreakFusionSaveData CreateEmptyData() => new();

    /// <summary>Moves the event to the list of those that have ended.</summary>
    private void Archive(ActiveStreakFusion active)
    {
        Saved.Historic.Add(new(
            active.Config.VariantID, active.StreakGoal, active.CurrentStreak, active.HighestStreak, active.StartDateTime, active.EndDateTime));
        Saved.Historic.RemoveRange(0, Math.Max(0, Saved.Historic.Count - MaxHistory));
        Saved.Active = null;
        Save();
    }

    private void Save()
    {
        MarkAsDirty();
        Saves.ScheduleSave();
    }
}
