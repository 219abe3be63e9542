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
    /// <summary>What is going to be shown if the player stays away, in that order, each with its moment in UTC.</summary>
    IReadOnlyList<(NotificationType Type, DateTime Time)> Scheduled { get; }

    IReadOnlyList<NotificationType> GetNotifications();

    /// <summary>Shows one in 10 seconds, to try it out, whether it is true or not.</summary>
    void FireDebugNotification(NotificationType type);

    NotificationMessageData ToMessageData(NotificationType key);
}

/// <summary>
/// Reminds the player of what waits for him while the game runs in the background. Whoever comes back needs no reminder,
/// so everything is called off then.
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

        // Those without a moment of their own come one after another.
        var config = NotificationConfigProvider.Data;
        var offset = 1;
        foreach (var type in GetNotifications())
        {
            if (_scheduled.Count >= config.MaxNumberOfNotifications) break;
            var message = ToMessageData(type);
            if (GameSettings.NotificationFrequencyData[type] >= message.FrequencyPerDay || !IsEligibleForNotification(type)) continue;
            var ownTime = GetOwnTime(type);
            // What was due while the player was here he has seen.
            if (ownTime <= TimeSpan.Zero) continue;
            var wait = ownTime is not { } time ? TimeSpan.FromMinutes(config.DefaultWaitTimeMinutes * offset++)
                : message.OverrideWaitTimeMinutes >= 0 ? TimeSpan.FromMinutes(message.OverrideWaitTimeMinutes)
                : time;
            // A reminder of what runs out comes while there is something left of it.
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
        // One that is set aside for the level that he plays is not gone.
        NotificationType.LivesFull => Lives.IsRegenerating,
        NotificationType.PvPMode => OnlineModes.IsPvPUnlocked && CharacterManager.Player.MultiplayerMatchesPlayed <= 0,
        NotificationType.EventInfiniteLives or NotificationType.EventStreak => GetTimeLeft(type) > TimeSpan.Zero,
        _ => GetTournamentTime(type) != null,
    };

    /// <summary>Most of what has a moment of its own has come true with it. The rest may have ended while the player was away, or the machine slept.</summary>
    private bool StillHolds(NotificationType type) =>
        type is NotificationType.StoreChest or NotificationType.LivesFull or NotificationType.StarTournamentReward or NotificationType.StarTournamentChangeRank
        || IsEligibleForNotification(type);

    /// <summary>When the thing itself is due; null where any time is as good.</summary>
    private TimeSpan? GetOwnTime(NotificationType type) => type switch
    {
        NotificationType.StoreChest => TimeSpan.FromSeconds(AdCounterService.GetRemainingSeconds()),
        NotificationType.LivesFull => TimeSpan.FromSeconds((double)Lives.MissingCount * SagaLivesConfig.SecondsToRegenerateSagaLife),
        _ => GetTournamentTime(type),
    };

    /// <summary>How long that goes on which runs out by itself; null for all else.</summary>
    private TimeSpan? GetTimeLeft(NotificationType type) => type switch
    {
        NotificationType.EventInfiniteLives => Lives.InfiniteRemainingDuration,
        NotificationType.EventStreak when Streaks.IsActive(out _, out var streak, out var end) && streak > 0 => end - Now,
        _ => null,
    };

    /// <summary>Null when the tournament has nothing of this kind to tell.</summary>
    private TimeSpan? GetTournamentTime(NotificationType type) => type switch
    {
        NotificationType.StarTournamentReward when Tournaments.TryGetTimeTillCompletion(out var time) => time,
        NotificationType.StarTournamentChangeRank when Tournaments.DoesPlayerRankChangeInFuture(out var time) => time,
        NotificationType.StarTournamentEndingSoon when Tournaments.TryGetTimeTillEndingRange(out var time) => time,
        _ => null,
    };

    /// <summary>A minimised window has no frames, so time is looked at without them.</summary>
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
            // It may lie beside the window where the player works.
            if (!Stage.Current.Window.IsInSight && StillHolds(type)) Show(type);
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
        Stage.Current.ComeForward();
    }
}
