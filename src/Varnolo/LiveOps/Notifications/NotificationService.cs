using Stagix;
using Varnolo.Config;
using Varnolo.Core.Services;
using Varnolo.Economy.Ads;
using Varnolo.Economy.Chests;
using Varnolo.Economy.Offers;
using Varnolo.LiveOps.Streaks;
using Varnolo.LiveOps.Tournaments;
using Varnolo.Match.Online;
using Varnolo.Players;
using Varnolo.Players.SaveGame;
using Varnolo.Settings;
using Varnolo.Tracking;

namespace Varnolo.LiveOps.Notifications;

public interface INotificationService : IService
{
    /// <summary>The notifications that will be shown if the player stays away, with their times in UTC.</summary>
    IReadOnlyList<(NotificationType Type, DateTime Time)> Scheduled { get; }

    IReadOnlyList<NotificationType> GetNotifications();

    /// <summary>Shows a notification after 10 seconds for testing, even if it doesn't apply.</summary>
    void FireDebugNotification(NotificationType type);

    NotificationMessageData ToMessageData(NotificationType key);
}

/// <summary>
/// Reminds the player of what is waiting for them while the game is in the background. All reminders are cancelled when the player returns.
/// </summary>
internal sealed partial class NotificationService(INotifier notifier, TimeProvider? clock = null) : BaseService(autoInitialize: true), INotificationService
{
    private static readonly TimeSpan MinWait = TimeSpan.FromSeconds(1), CheckInterval = TimeSpan.FromSeconds(1);

    private readonly TimeProvider _clock = clock ?? GameClock.Instance;
    private readonly List<(NotificationType Type, DateTime Time)> _scheduled = [];
    private CancellationTokenSource _watchCancellation = new();

    [Injected] private partial INotificationConfigProvider NotificationConfigProvider { get; }
    [Injected] private partial OnlineModes OnlineModes { get; }
    [Injected] private partial ISagaLivesConfigProvider SagaLivesConfig { get; }
    [Injected] private partial IStagixHooksProvider Hooks { get; }
    [Injected] private partial AdCounterService AdCounterService { get; }
    [Injected] private partial GachaManager GachaManager { get; }
    [Injected] private partial PiggyBankManager PiggyBankManager { get; }
    [Injected] private partial Lives Lives { get; }
    [Injected] private partial IStreakFusionService Streaks { get; }
    [Injected] private partial IStarTournamentService Tournaments { get; }
    [Injected] private partial CharacterManager CharacterManager { get; }
    [Injected] private partial GameSettings GameSettings { get; }
    [Injected] private partial ITrackingManager TrackingManager { get; }
    [Injected] private partial ILoadingPhaseTrackingManager LoadingPhaseTracker { get; }

    public IReadOnlyList<(NotificationType Type, DateTime Time)> Scheduled => _scheduled;

    private DateTime Now => _clock.GetUtcNow().UtcDateTime;

    public IReadOnlyList<NotificationType> GetNotifications() => Enum.GetValues<NotificationType>();

    public NotificationMessageData ToMessageData(NotificationType key) => NotificationConfigProvider.Data.ToMessageData(key);

    public async void FireDebugNotification(NotificationType type)
    {
        Log.Info($"[NotificationManager] Scheduling notification: {type}");
        await Task.Delay(TimeSpan.FromSeconds(10));
        Show(type);
    }

    public override void Dispose()
    {
        _watchCancellation.Cancel();
        base.Dispose();
    }

    internal void OnApplicationFocus(bool focused)
    {
        _scheduled.Clear();
        _watchCancellation.Cancel();
        if (focused) return;

        ScheduleAll();
        _watchCancellation = new();
        WatchSchedule(_watchCancellation.Token);
    }

    protected override Task OnInitialize() => LoadingPhaseTracker.TrackLoadingPhaseTask(Prepare, "notifications_initialised", forceRunOnMainThread: true);

    private async Task Prepare()
    {
        await Task.WhenAll(
            NotificationConfigProvider.Initialize(),
            OnlineModes.Initialize(),
            PiggyBankManager.Initialize(),
            AdCounterService.Initialize(),
            GachaManager.Initialize());
        Hooks.OnApplicationFocusChanged += OnApplicationFocus;
        Own(new Subscription(() => Hooks.OnApplicationFocusChanged -= OnApplicationFocus));
    }

    private void ScheduleAll()
    {
        var config = NotificationConfigProvider.Data;
        var countWithoutDueTime = 0;
        foreach (var type in GetNotifications())
        {
            if (_scheduled.Count >= config.MaxNumberOfNotifications) return;
            var message = ToMessageData(type);
            var isLimitReached = GameSettings.NotificationFrequencyData[type] >= message.FrequencyPerDay;
            if (isLimitReached) continue;
            var reminder = GetReminder(type);
            if (!reminder.IsEligible) continue;

            // Skip notifications that were already due while the player was in the game.
            if (reminder.DueIn <= TimeSpan.Zero) continue;

            TimeSpan wait;
            if (reminder.DueIn is { } dueIn)
            {
                var hasFixedWait = message.OverrideWaitTimeMinutes >= 0;
                wait = hasFixedWait ? TimeSpan.FromMinutes(message.OverrideWaitTimeMinutes) : dueIn;
            }
            else
            {
                // Notifications without a due time are shown at regular intervals.
                countWithoutDueTime++;
                wait = TimeSpan.FromMinutes(config.DefaultWaitTimeMinutes * countWithoutDueTime);
            }
            _scheduled.Add((type, Now + LimitWait(wait, reminder.ExpiresIn)));
        }
    }

    /// <summary>If something is about to expire, reminds the player after half of the remaining time at the latest.</summary>
    private static TimeSpan LimitWait(TimeSpan wait, TimeSpan? expiresIn)
    {
        if (expiresIn is { } timeLeft && timeLeft / 2 < wait) wait = timeLeft / 2;
        return wait > TimeSpan.Zero ? wait : MinWait;
    }

    /// <summary>Returns what a notification of this type would tell the player now.</summary>
    private Reminder GetReminder(NotificationType type)
    {
        switch (type)
        {
            case NotificationType.StoreChest:
                return new(AdCounterService.IsOnCooldown, DueIn: TimeSpan.FromSeconds(AdCounterService.GetRemainingSeconds()), StaysValid: true);
            case NotificationType.StarChest:
                return new(GachaManager.IsStarChestFull);
            case NotificationType.PiggyBankFull:
                return new(PiggyBankManager is { IsForSale: true, IsFull: true });
            case NotificationType.LivesFull:
                var regeneration = TimeSpan.FromSeconds((double)Lives.MissingCount * SagaLivesConfig.SecondsToRegenerateSagaLife);
                // The life that is reserved for the level in progress doesn't count as missing.
                return new(Lives.IsRegenerating, DueIn: regeneration, StaysValid: true);
            case NotificationType.PvPMode:
                return new(OnlineModes.IsPvPUnlocked && CharacterManager.Player.MultiplayerMatchesPlayed <= 0);
            case NotificationType.EventInfiniteLives:
                var infiniteLives = Lives.InfiniteRemainingDuration;
                return new(infiniteLives > TimeSpan.Zero, ExpiresIn: infiniteLives);
            case NotificationType.EventStreak:
                if (Streaks.Active is not { CurrentStreak: > 0 } streak) return default;
                return new(streak.EndDateTime > Now, ExpiresIn: streak.EndDateTime - Now);
            case NotificationType.StarTournamentReward:
                var timeUntilResult = Tournaments.GetTimeUntilResult();
                return new(timeUntilResult != null, DueIn: timeUntilResult, StaysValid: true);
            case NotificationType.StarTournamentChangeRank:
                var timeUntilOvertaken = Tournaments.GetTimeUntilOvertaken();
                return new(timeUntilOvertaken != null, DueIn: timeUntilOvertaken, StaysValid: true);
            case NotificationType.StarTournamentEndingSoon:
                var timeUntilEndingSoon = Tournaments.GetTimeUntilEndingSoon();
                return new(timeUntilEndingSoon != null, DueIn: timeUntilEndingSoon);
            default:
                return default;
        }
    }

    /// <summary>Shows the scheduled notifications on time. Doesn't depend on frames, because a minimised window has none.</summary>
    private async void WatchSchedule(CancellationToken cancellationToken)
    {
        while (!cancellationToken.IsCancellationRequested && _scheduled.Count > 0)
        {
            ShowDue();
            await Task.Delay(CheckInterval, cancellationToken)
                .ConfigureAwait(ConfigureAwaitOptions.SuppressThrowing | ConfigureAwaitOptions.ContinueOnCapturedContext);
        }
    }

    internal void ShowDue()
    {
        var now = Now;
        foreach (var (type, _) in _scheduled.FindAll(notice => notice.Time <= now))
        {
            // Don't show notifications while the game is still visible next to another window.
            if (Stage.Current.Window.IsVisible) continue;
            var reminder = GetReminder(type);
            if (reminder.StaysValid || reminder.IsEligible) Show(type);
        }
        _scheduled.RemoveAll(notice => notice.Time <= now);
    }

    private void Show(NotificationType type)
    {
        var message = ToMessageData(type);
        if (!notifier.Show($"{CombinedText.FromTable(message.Title)}", $"{CombinedText.FromTable(message.Description)}", () => OnOpened(type, message))) return;
        TrackingManager.LogNotificationShown(type.ToString(), message.Subtitle, message.Description);
        GameSettings.IncrementNotificationType(type);
    }

    private void OnOpened(NotificationType type, NotificationMessageData message)
    {
        TrackingManager.LogNotificationOpen(type.ToString(), message.Subtitle, message.Description);
        Stage.Current.BringToFront();
    }

    /// <summary>What a notification would tell the player now. The default value if it has nothing to tell.</summary>
    /// <param name="DueIn">The time until it should be shown. Null if any time is suitable.</param>
    /// <param name="ExpiresIn">The remaining time of what it's about. Null if that doesn't run out by itself.</param>
    /// <param name="StaysValid">
    /// Whether it's still true when it's due. Others may become outdated while the player is away or the machine is asleep, so they are checked again.
    /// </param>
    private readonly record struct Reminder(bool IsEligible, TimeSpan? DueIn = null, TimeSpan? ExpiresIn = null, bool StaysValid = false);
}
