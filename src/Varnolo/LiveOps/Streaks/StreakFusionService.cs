using Stagix;
using Varnolo.Config;
using Varnolo.Core.Services;
using Varnolo.LiveOps.Schedule;
using Varnolo.Match.Session;
using Varnolo.Match.Session.Flow;
using Varnolo.Players;
using Varnolo.Players.SaveGame;
using Varnolo.Tracking;
using Varnolo.Ui.Navigation;

namespace Varnolo.LiveOps.Streaks;

/// <summary>The event that rewards winning levels in a row. While it's switched off, none of it is visible.</summary>
public interface IStreakFusionService : IStreakStake
{
    /// <summary>The event that the player is taking part in, or null.</summary>
    ActiveStreakFusion? Active { get; }

    /// <summary>Returns the popups to show when the event appears by itself: an invitation, or the reward that is waiting.</summary>
    IReadOnlyList<PopupMenu> FindPopupsFor(SurfacingTriggerType trigger);

    /// <summary>Returns the popups to show when the player taps the event's button, and counts them as viewed.</summary>
    IReadOnlyList<PopupMenu> CountTapAndFindPopups();

    /// <summary>Returns the event that the player is taking part in or, if there is none, the one that they are invited to. Null if there is neither.</summary>
    (StreakFusionOfferData Offer, DateTime End)? FindOffer();

    bool HasOutstandingRewards();

    /// <summary>Starts the event that the player is invited to.</summary>
    void ActivateStreakFusion();

    /// <summary>Archives the last event if its time is over. Until then, it's only hidden.</summary>
    void TryExpireEvent();

    /// <summary>
    /// Whether this level can extend or end a streak: only the player's next level can, or any level once they have completed the last one.
    /// </summary>
    bool CountsForStreak(int level);

    /// <summary>Reports that the player is viewing the running event.</summary>
    /// <param name="isOpenedByPlayer">Whether the player tapped its button. Otherwise they have just joined.</param>
    void ReportShown(bool isOpenedByPlayer);

    /// <summary>Whether the last level changed a streak, and no screen has shown the change yet.</summary>
    bool CanShowOnVictoryScreen();
    bool CanShowOnDefeatScreen();

    /// <summary>Whether giving up the current level would cost the player wins of their streak.</summary>
    bool HasWinsAtStake { get; }

    /// <summary>Whether the player has lost wins of their streak because they last closed the game in the middle of a level.</summary>
    bool HasLostByLeaving { get; }

    /// <summary>The streak before the last level. Set it to null after showing the change.</summary>
    ActiveStreakFusion? StreakStateBeforeResult { get; set; }
}

/// <inheritdoc cref="IStreakFusionService"/>
internal sealed partial class StreakFusionService() : BaseService(autoInitialize: true), IStreakFusionService
{
    [Injected] private partial IStreakFusionSaveDataProvider SaveData { get; }
    [Injected] private partial IStreakFusionConfigProvider Offers { get; }
    [Injected] private partial ISurfaceConditionsService SurfaceConditions { get; }
    [Injected] private partial ILiveEventPopUpManager PopUps { get; }
    [Injected] private partial IFeaturesConfigProvider Features { get; }
    [Injected] private partial PlayerState PlayerState { get; }
    [Injected] private partial GameEvent GameEvent { get; }
    [Injected] private partial ITrackingManager TrackingManager { get; }

    public ActiveStreakFusion? StreakStateBeforeResult { get; set; }

    public bool HasLostByLeaving { get; private set; }

    public ActiveStreakFusion? Active => SaveData.HasActiveStreak(out var active) ? active : null;

    public bool HasWinsAtStake => Active is { IsAtStake: true, HasWinsToLose: true };

    private bool IsOn => Features.GetFeatureState("streakFusion");

    public IReadOnlyList<PopupMenu> FindPopupsFor(SurfacingTriggerType trigger)
    {
        if (!IsOn || !SurfaceConditions.HasTrigger(LiveEventType.StreakFusion, trigger)) return [];
        if (HasOutstandingRewards()) return [PopupMenu.StreakFusionReward];
        // The popup invites players to join, so those who already have needn't see it.
        return Active == null ? [PopupMenu.StreakFusionMain] : [];
    }

    public IReadOnlyList<PopupMenu> CountTapAndFindPopups()
    {
        if (HasOutstandingRewards()) return [PopupMenu.StreakFusionReward];
        if (Active == null) return [];
        SaveData.IncrementPopupShown();
        // To players who have joined, the same popup shows their progress.
        return [PopupMenu.StreakFusionMain];
    }

    public (StreakFusionOfferData Offer, DateTime End)? FindOffer()
    {
        if (Active is { } active) return (active.ToOffer(), active.EndDateTime);
        var invitation = PopUps.CurrentLiveEvent;
        if (invitation.LiveEventType != LiveEventType.StreakFusion)
        {
            Log.Warning("[StreakFusionService] Current live event is not StreakFusion, something went wrong.");
            return null;
        }
        return Offers.GetStreakFusionOfferData(invitation.VariantID, out var offer) ? (offer, invitation.EndDateTime) : null;
    }

    public bool HasOutstandingRewards() => SaveData.HasOutstandingReward(out _);

    public void ActivateStreakFusion()
    {
        var invitation = PopUps.CurrentLiveEvent;
        if (!IsOn || invitation.LiveEventType != LiveEventType.StreakFusion) return;
        if (!Offers.GetStreakFusionOfferData(invitation.VariantID, out var offer))
            throw new InvalidOperationException("Unable to activate streak fusion with non-existant config.");
        // Otherwise, the new event would replace the last one before that has been archived.
        TryExpireEvent();
        SaveData.SetActiveStreakFusion(new()
        {
            Config = StreakFusionConfigData.CopyOf(offer),
            StreakGoal = offer.StreakGoal,
            StartingLevel = PlayerState.NextLevel,
            StartDateTime = invitation.StartDateTime,
            EndDateTime = invitation.EndDateTime,
        });
    }

    public void TryExpireEvent() => SaveData.ArchiveIfExpired();

    public bool CountsForStreak(int level)
    {
        // After the last level, there is no next one to win, so any level counts.
        var hasCompletedMap = PlayerState.HasWon(SagaProgression.LastLevel);
        return hasCompletedMap || level == PlayerState.NextLevel;
    }

    public bool IsAtStakeOn(int level) => CountsForStreak(level) && Active != null;

    public bool CanShowOnVictoryScreen() => StreakStateBeforeResult != null;

    public bool CanShowOnDefeatScreen() => StreakStateBeforeResult is { HasWinsToLose: true } && Active != null;

    public void PutAtStake(int level)
    {
        if (IsOn && CountsForStreak(level)) SaveData.SetAtStake(true);
    }

    public void ClearStake() => SaveData.SetAtStake(false);

    public void ReportShown(bool isOpenedByPlayer)
    {
        if (Active is not { } active) return;
        TrackingManager.LogStreakFusionOfferShown(
            active.ToReport(), isOpenedByPlayer ? "PlayerUsedAccessPoint" : "AutoSurface", nameof(SurfacingTriggerType.MainMenuHome));
    }

    protected override async Task OnInitialize()
    {
        // Wait for tracking too, because it ignores reports until it's ready, and losing the streak is reported below.
        await Task.WhenAll(Features.Initialize(), PlayerState.Initialize(), Offers.Initialize(), SaveData.Initialize(), TrackingManager.Initialize());
        // If a level is still at stake now, the game was closed in the middle of it. That counts as a loss.
        HasLostByLeaving = HasWinsAtStake;
        SaveData.LoseStreakAtStake();
        // Don't wait for OnLevelSettled: a win has unlocked the next level by then, so CountsForStreak would ignore it.
        GameEvent.OnSagaLevelCompleted += OnSagaLevelCompleted;
        Own(new Subscription(() => GameEvent.OnSagaLevelCompleted -= OnSagaLevelCompleted));
    }

    private void OnSagaLevelCompleted(int level, bool isWon)
    {
        StreakStateBeforeResult = null;
        SaveData.SetAtStake(false);
        if (!CountsForStreak(level) || Active is not { } before) return;
        StreakStateBeforeResult = before;
        if (isWon) SaveData.TryIncreaseStreak();
        else SaveData.ClearStreak(level);
    }
}
