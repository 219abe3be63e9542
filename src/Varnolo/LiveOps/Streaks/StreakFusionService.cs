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
public interface IStreakFusionService : IStreakReserve
{
    /// <summary>Returns the popups to show when the streak event appears by itself. (The method has the same name in all events.)</summary>
    IReadOnlyList<PopupMenu> TryGetTournamentSurfacingPopups(SurfacingTriggerType trigger);

    /// <summary>Returns the popups to show when the player taps the event's button, and counts them as viewed.</summary>
    IReadOnlyList<PopupMenu> TryGetStreakFusionAccessPointPopups();

    /// <summary>Gets the event that the player is taking part in or, if there is none, the one that they are invited to.</summary>
    bool TryGetCurrentOfferData(out StreakFusionOfferData offer, out DateTime endDateTime);

    bool HasOutstandingRewards();

    /// <summary>Starts the event that the player is invited to.</summary>
    void ActivateStreakFusion();

    /// <summary>Archives the last event if its time is over. Until then, it's only hidden.</summary>
    void TryExpireEvent();

    bool IsActive(out int goal, out int current, out DateTime endDateTime);
    bool IsActive(out int goal, out int current) => IsActive(out goal, out current, out _);
    bool IsActive() => IsActive(out _, out _, out _);

    /// <summary>
    /// Whether this level can extend or end a streak: only the player's next level can, or any level once they have completed the last one.
    /// </summary>
    bool DependsOn(int level);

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

    public bool HasWinsAtStake => SaveData.HasActiveStreak(out var active) && active is { IsStreakOnReserve: true, HasWinsToLose: true };

    private bool IsOn => Features.GetFeatureState("streakFusion");

    public IReadOnlyList<PopupMenu> TryGetTournamentSurfacingPopups(SurfacingTriggerType trigger)
    {
        if (!IsOn || !SurfaceConditions.IsValidTriggerForLiveEvent(trigger, LiveEventType.StreakFusion)) return [];
        if (HasOutstandingRewards()) return [PopupMenu.StreakFusionReward];
        // The popup invites players to join, so those who already have needn't see it.
        var hasJoined = SaveData.HasActiveStreak(out _);
        return hasJoined ? [] : [PopupMenu.StreakFusionMain];
    }

    public IReadOnlyList<PopupMenu> TryGetStreakFusionAccessPointPopups()
    {
        if (HasOutstandingRewards()) return [PopupMenu.StreakFusionReward];
        // The same popup shows the progress of players who have joined.
        var hasJoined = SaveData.HasActiveStreak(out _);
        if (!hasJoined) return [];
        SaveData.IncrementPopupShown();
        return [PopupMenu.StreakFusionMain];
    }

    public bool TryGetCurrentOfferData(out StreakFusionOfferData offer, out DateTime endDateTime)
    {
        if (SaveData.HasActiveStreak(out var active))
        {
            endDateTime = active.EndDateTime;
            offer = active.ToOffer();
            return true;
        }
        var invitation = PopUps.CurrentLiveEvent;
        endDateTime = invitation.EndDateTime;
        var isInvited = invitation.LiveEventType == LiveEventType.StreakFusion;
        if (isInvited) return Offers.GetStreakFusionOfferData(invitation.VariantID, out offer);
        Log.Warning("[StreakFusionService] Current live event is not StreakFusion, something went wrong.");
        // Sets the offer to an empty one and returns false.
        return Offers.GetStreakFusionOfferData(variantID: null, out offer);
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

    public void TryExpireEvent() => SaveData.StreakFusionExpired();

    public bool IsActive(out int goal, out int current, out DateTime endDateTime)
    {
        var isActive = SaveData.HasActiveStreak(out var active);
        goal = active?.StreakGoal ?? 0;
        current = active?.CurrentStreak ?? 0;
        endDateTime = active?.EndDateTime ?? default;
        return isActive;
    }

    public bool DependsOn(int level)
    {
        // After the last level, there is no next one to win, so any level counts.
        var hasCompletedMap = PlayerState.NextLevel > SagaProgression.LastLevel;
        return hasCompletedMap || level == PlayerState.NextLevel;
    }

    public bool IsAtStakeOn(int level) => DependsOn(level) && SaveData.HasActiveStreak(out _);

    public bool CanShowOnVictoryScreen() => StreakStateBeforeResult != null;

    public bool CanShowOnDefeatScreen() => StreakStateBeforeResult is { HasWinsToLose: true } && SaveData.HasActiveStreak(out _);

    public void TryReserveStreakFusion(int level)
    {
        if (IsOn && DependsOn(level)) SaveData.ReserveStreakFusion();
    }

    public void ResetReserveStreakFusion() => SaveData.ClearReserveStreakFusion();

    public void ReportShown(bool isOpenedByPlayer)
    {
        if (!SaveData.HasActiveStreak(out var active)) return;
        TrackingManager.LogStreakFusionOfferShown(
            active.ToReport(), isOpenedByPlayer ? "PlayerUsedAccessPoint" : "AutoSurface", nameof(SurfacingTriggerType.MainMenuHome));
    }

    protected override async Task OnInitialize()
    {
        await Task.WhenAll(Features.Initialize(), PlayerState.Initialize(), Offers.Initialize(), SaveData.Initialize());
        // If a level is still at stake now, the game was closed in the middle of it. That counts as a loss.
        HasLostByLeaving = HasWinsAtStake;
        SaveData.CheckIfPlayerShouldLoseStreak();
        // Don't wait for OnLevelSettled: a win has unlocked the next level by then, so DependsOn would ignore it.
        GameEvent.OnSagaLevelCompleted += OnSagaLevelCompleted;
        Own(new Subscription(() => GameEvent.OnSagaLevelCompleted -= OnSagaLevelCompleted));
    }

    private void OnSagaLevelCompleted(int level, bool isWon)
    {
        StreakStateBeforeResult = null;
        ResetReserveStreakFusion();
        if (!DependsOn(level) || !SaveData.HasActiveStreak(out var before)) return;
        StreakStateBeforeResult = before;
        if (isWon) SaveData.TryIncreaseStreak();
        else SaveData.ClearStreak(level);
    }
}
