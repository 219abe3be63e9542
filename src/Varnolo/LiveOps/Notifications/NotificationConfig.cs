/*
 * Supplies the texts, daily limits and delays for the reminders that NotificationService schedules
 * when the game loses focus. The service initialises the provider before it subscribes to focus
 * changes, then reads the general limits from the data and looks up each type's message through
 * ToMessageData.
 */
using Varnolo.Config;
using Varnolo.Settings;

namespace Varnolo.LiveOps.Notifications;

/// <summary>The texts and frequency of a type of notification.</summary>
/// <param name="Subtitle">Not shown. Identifies the text in reports.</param>
/// <param name="FrequencyPerDay">The maximum per day. Never shown if it's 0 or less.</param>
/// <param name="OverrideWaitTimeMinutes">The delay to use instead of the time until the event is due. Ignored if negative.</param>
public sealed record NotificationMessageData(
    string Id = "", string Title = "", string Subtitle = "", string Description = "", int FrequencyPerDay = -1, int OverrideWaitTimeMinutes = -1);

internal sealed class NotificationConfigData
{
    /// <summary>
    /// Scheduling goes through the types in enum order and stops once the list holds this many
    /// entries. At 0, it stops before the first type.
    /// </summary>
    public int MaxNumberOfNotifications { get; init; }
    /// <summary>
    /// Multiplied by a running count for reminders without a due time, which spreads them out. With
    /// 60, the first waits 60 minutes and the second 120, unless something expires sooner.
    /// </summary>
    public int DefaultWaitTimeMinutes { get; init; }
    /// <summary>
    /// A message that isn't set keeps the record's default limit of -1. With none shown yet, 0
    /// &gt;= -1 already counts as limit reached, so the type is skipped.
    /// </summary>
    public NotificationMessageData StoreChest { get; init; } = new();
    public NotificationMessageData StarChest { get; init; } = new();
    public NotificationMessageData EventStreak { get; init; } = new();
    public NotificationMessageData PiggyBankFull { get; init; } = new();
    public NotificationMessageData LivesFull { get; init; } = new();
    public NotificationMessageData PvpMode { get; init; } = new();
    public NotificationMessageData EventInfiniteLives { get; init; } = new();
    public NotificationMessageData StarTournamentReward { get; init; } = new();
    public NotificationMessageData StarTournamentChangeRank { get; init; } = new();
    public NotificationMessageData StarTournamentEndingSoon { get; init; } = new();

    /// <summary>
    /// The scheduler calls this before it checks whether a type applies, so an enum value without a
    /// case here would throw halfway through scheduling.
    /// </summary>
    public NotificationMessageData ToMessageData(NotificationType key) => key switch
    {
        NotificationType.StoreChest => StoreChest,
        NotificationType.StarChest => StarChest,
        NotificationType.EventStreak => EventStreak,
        NotificationType.PiggyBankFull => PiggyBankFull,
        NotificationType.LivesFull => LivesFull,
        NotificationType.PvPMode => PvpMode,
        NotificationType.EventInfiniteLives => EventInfiniteLives,
        NotificationType.StarTournamentReward => StarTournamentReward,
        NotificationType.StarTournamentChangeRank => StarTournamentChangeRank,
        NotificationType.StarTournamentEndingSoon => StarTournamentEndingSoon,
        _ => throw new ArgumentOutOfRangeException(nameof(key), key, "Unknown notification"),
    };
}

internal interface INotificationConfigProvider : IRemoteConfigDataProvider<NotificationConfigData>;

internal sealed class NotificationConfig : RemoteConfig<NotificationConfig, NotificationConfigData>, INotificationConfigProvider
{
    private NotificationConfig() { }

    protected override string DataPath => "Data/Notifications";
    protected override string RemoteConfigPath => "notifications";
}
