using Stagix;
using Varnolo.Core.Services;
using Varnolo.Settings;
using Varnolo.Tracking;

namespace Varnolo.LiveOps.Notifications;

public interface INotificationService : IService
{
    /// <summary>The notifications that will be shown if the player stays away, with their times in UTC.</summary>
    IReadOnlyList<(NotificationType Type, DateTime Time)> Scheduled { get; }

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
    [Injected] private partial Reminders Reminders { get; }
    [Injected] private partial IStagixHooksProvider Hooks { get; }
    [Injected] private partial GameSettings GameSettings { get; }
    [Injected] private partial ITrackingManager TrackingManager { get; }
    [Injected] private partial ILoadingPhaseTrackingManager LoadingPhaseTracker { get; }

    public IReadOnlyList<(NotificationType Type, DateTime Time)> Scheduled => _scheduled;

    private DateTime Now => _clock.GetUtcNow().UtcDateTime;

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
        await Task.WhenAll(NotificationConfigProvider.Initialize(), Reminders.Initialize());
        Hooks.OnApplicationFocusChanged += OnApplicationFocus;
        Own(new Subscription(() => Hooks.OnApplicationFocusChanged -= OnApplicationFocus));
    }

    private void ScheduleAll()
    {
        var config = NotificationConfigProvider.Data;
        var countWithoutDueTime = 0;
        foreach (var type in Enum.GetValues<NotificationType>())
        {
            if (_scheduled.Count >= config.MaxNumberOfNotifications) return;
            var message = ToMessageData(type);
            var isLimitReached = GameSettings.NotificationFrequencyData[type] >= message.FrequencyPerDay;
            if (isLimitReached) continue;
            var reminder = Reminders.Find(type, Now);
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
            var reminder = Reminders.Find(type, now);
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
}
