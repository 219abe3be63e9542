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

    /// <summary>Shows a notification after 10 seconds, whether or not it applies, for testing.</summary>
    void FireDebugNotification(NotificationType type);

    NotificationMessageData ToMessageData(NotificationType key);
}

/// <summary>
/// Reminds the player of what is waiting for them while the game is in the background. All reminders are cancelled when the player returns.
/// </summary>
internal sealed partial class NotificationService(INotifier notifier, TimeProvider? clock = null) : BaseService(autoInitialize: true), INotificationService
{
    private static readonly TimeSpan Soon = TimeSpan.FromSeconds(1), Period = TimeSpan.FromSeconds(1);

    private readonly TimeProvider _clock = clock ?? GameClock.Instance;
    private readonly List<(NotificationType Type, DateTime Time)> _scheduled = [];
    private CancellationTokenSource _return = new();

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
        _return.Cancel();
        base.Dispose();
    }

    internal void OnApplicationFocus(bool focused)
    {
        _scheduled.Clear();
        _return.Cancel();
        if (focused) return;

        // Notifications without a time of their own are shown one after another.
        var config = NotificationConfigProvider.Data;
        var offset = 1;
        foreach (var type in GetNotifications())
        {
            if (_scheduled.Count >= config.MaxNumberOfNotifications) break;
            var message = ToMessageData(type);
            if (GameSettings.NotificationFrequencyData[type] >= message.FrequencyPerDay || !IsEligibleForNotification(type)) continue;
            var ownTime = GetOwnTime(type);
            // The player was here when this became due.
            if (ownTime <= TimeSpan.Zero) continue;
            var wait = ownTime is not { } time ? TimeSpan.FromMinutes(config.DefaultWaitTimeMinutes * offset++)
                : message.OverrideWaitTimeMinutes >= 0 ? TimeSpan.FromMinutes(message.OverrideWaitTimeMinutes)
                : time;
            // Remind the player of something that runs out while there is still time left.
            if (GetTimeLeft(type) is { } left && left / 2 < wait) wait = left / 2;
            _scheduled.Add((type, Now + (wait > TimeSpan.Zero ? wait : Soon)));
        }
        _return = new();
        Watch(_return.Token);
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

    private bool IsEligibleForNotification(NotificationType type) => type switch
    {
        NotificationType.StoreChest => AdCounterService.IsOnCooldown,
        NotificationType.StarChest => GachaManager.IsStarBoxFull,
        NotificationType.PiggyBankFull => PiggyBankManager is { IsForSale: true, IsFull: true },
        // A life that is reserved for the level in progress isn't missing.
        NotificationType.LivesFull => Lives.IsRegenerating,
        NotificationType.PvPMode => OnlineModes.IsPvPUnlocked && CharacterManager.Player.MultiplayerMatchesPlayed <= 0,
        NotificationType.EventInfiniteLives or NotificationType.EventStreak => GetTimeLeft(type) > TimeSpan.Zero,
        _ => GetTournamentTime(type) != null,
    };

    /// <summary>
    /// Most notifications with a time of their own are true once it's reached. The others may have become outdated while
    /// the player was away or the machine was asleep.
    /// </summary>
    private bool StillHolds(NotificationType type) =>
        type is NotificationType.StoreChest or NotificationType.LivesFull or NotificationType.StarTournamentReward or NotificationType.StarTournamentChangeRank
        || IsEligibleForNotification(type);

    /// <summary>The time until the event is due. Null if any time is suitable.</summary>
    private TimeSpan? GetOwnTime(NotificationType type) => type switch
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

    /// <summary>Null if the tournament has nothing of this type to report.</summary>
    private TimeSpan? GetTournamentTime(NotificationType type) => type switch
    {
        NotificationType.StarTournamentReward when Tournaments.TryGetTimeTillCompletion(out var time) => time,
        NotificationType.StarTournamentChangeRank when Tournaments.DoesPlayerRankChangeInFuture(out var time) => time,
        NotificationType.StarTournamentEndingSoon when Tournaments.TryGetTimeTillEndingRange(out var time) => time,
        _ => null,
    };

    /// <summary>Doesn't rely on frames to check the time, because a minimised window has none.</summary>
    private async void Watch(CancellationToken end)
    {
        while (!end.IsCancellationRequested && _scheduled.Count > 0)
        {
            ShowDue();
            await Task.Delay(Period, end).ConfigureAwait(ConfigureAwaitOptions.SuppressThrowing | ConfigureAwaitOptions.ContinueOnCapturedContext);
        }
    }

    internal void ShowDue()
    {
        var now = Now;
        foreach (var (type, _) in _scheduled.FindAll(notice => notice.Time <= now))
        {
            // The window may be visible next to the one that the player is working in.
            if (!Stage.Current.Window.IsVisible && StillHolds(type)) Show(type);
        }
        _scheduled.RemoveAll(notice => notice.Time <= now);
    }

    private void Show(NotificationType type)
    {
        var message = ToMessageData(type);
        if (!notifier.Show($"{CombinedText.FromTable(message.Title)}", $"{CombinedText.FromTable(message.Description)}", () => Follow(type, message))) return;
        TrackingManager.LogNotificationShown(type.ToString(), message.Subtitle, message.Description);
        GameSettings.IncrementNotificationType(type);
    }

    private void Follow(NotificationType type, NotificationMessageData message)
    {
        TrackingManager.LogNotificationOpen(type.ToString(), message.Subtitle, message.Description);
        Stage.Current.BringToFront();
    }
}
