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
            if (isLimitReached || !IsEligibleForNotification(type)) continue;

            TimeSpan wait;
            if (GetTimeUntilDue(type) is { } timeUntilDue)
            {
                // Skip notifications that were already due while the player was in the game.
                if (timeUntilDue <= TimeSpan.Zero) continue;
                var hasFixedWait = message.OverrideWaitTimeMinutes >= 0;
                wait = hasFixedWait ? TimeSpan.FromMinutes(message.OverrideWaitTimeMinutes) : timeUntilDue;
            }
            else
            {
                // Notifications without a due time are shown at regular intervals.
                countWithoutDueTime++;
                wait = TimeSpan.FromMinutes(config.DefaultWaitTimeMinutes * countWithoutDueTime);
            }
            // If something is about to expire, remind the player after half of the remaining time at the latest.
            if (GetTimeLeft(type) is { } timeLeft && timeLeft / 2 < wait) wait = timeLeft / 2;
            _scheduled.Add((type, Now + (wait > TimeSpan.Zero ? wait : MinWait)));
        }
    }

    private bool IsEligibleForNotification(NotificationType type) => type switch
    {
        NotificationType.StoreChest => AdCounterService.IsOnCooldown,
        NotificationType.StarChest => GachaManager.IsStarBoxFull,
        NotificationType.PiggyBankFull => PiggyBankManager is { IsForSale: true, IsFull: true },
        // The life that is reserved for the level in progress doesn't count as missing.
        NotificationType.LivesFull => Lives.IsRegenerating,
        NotificationType.PvPMode => OnlineModes.IsPvPUnlocked && CharacterManager.Player.MultiplayerMatchesPlayed <= 0,
        NotificationType.EventInfiniteLives or NotificationType.EventStreak => GetTimeLeft(type) > TimeSpan.Zero,
        _ => GetTournamentTime(type) != null,
    };

    /// <summary>
    /// Whether a notification still applies when it's due. Some types always do. Others may have become outdated while
    /// the player was away or the machine was asleep.
    /// </summary>
    private bool IsStillValid(NotificationType type) =>
        type is NotificationType.StoreChest or NotificationType.LivesFull or NotificationType.StarTournamentReward or NotificationType.StarTournamentChangeRank
        || IsEligibleForNotification(type);

    /// <summary>The time until the notification is due. Null if any time is suitable.</summary>
    private TimeSpan? GetTimeUntilDue(NotificationType type) => type switch
    {
        NotificationType.StoreChest => TimeSpan.FromSeconds(AdCounterService.GetRemainingSeconds()),
        NotificationType.LivesFull => TimeSpan.FromSeconds((double)Lives.MissingCount * SagaLivesConfig.SecondsToRegenerateSagaLife),
        _ => GetTournamentTime(type),
    };

    /// <summary>The remaining time of something that runs out by itself. Null for everything else.</summary>
    private TimeSpan? GetTimeLeft(NotificationType type) => type switch
    {
        NotificationType.EventInfiniteLives => Lives.InfiniteRemainingDuration,
        NotificationType.EventStreak when Streaks.IsActive(out _, out var streak, out var end) && streak > 0 => end - Now,
        _ => null,
    };

    /// <summary>The time until the tournament has something of this type to report, or null if it has nothing.</summary>
    private TimeSpan? GetTournamentTime(NotificationType type) => type switch
    {
        NotificationType.StarTournamentReward when Tournaments.TryGetTimeTillCompletion(out var time) => time,
        NotificationType.StarTournamentChangeRank when Tournaments.DoesPlayerRankChangeInFuture(out var time) => time,
        NotificationType.StarTournamentEndingSoon when Tournaments.TryGetTimeTillEndingRange(out var time) => time,
        _ => null,
    };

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
            if (!Stage.Current.Window.IsVisible && IsStillValid(type)) Show(type);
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
