using Varnolo.Config;
using Varnolo.Settings;

namespace Varnolo.LiveOps.Notifications;

/// <summary>What one type of notification says, and how often.</summary>
/// <param name="Subtitle">Not shown: reports tell by it which text it was.</param>
/// <param name="FrequencyPerDay">Below 0 for never.</param>
/// <param name="OverrideWaitTimeMinutes">In place of the moment at which something is due; below 0 for none.</param>
public sealed record NotificationMessageData(
    string Id = "", string Title = "", string Subtitle = "", string Description = "", int FrequencyPerDay = -1, int OverrideWaitTimeMinutes = -1);

internal sealed class NotificationConfigData
{
    public int MaxNumberOfNotifications { get; init; }
    public int DefaultWaitTimeMinutes { get; init; }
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
        _ => throw new ArgumentOutOfRangeException(nameof(key), key, "There is no such notification"),
    };
}

internal interface INotificationConfigProvider : IRemoteConfigDataProvider<NotificationConfigData>;

internal sealed class NotificationConfig : RemoteConfig<NotificationConfig, NotificationConfigData>, INotificationConfigProvider
{
    private NotificationConfig() { }

    protected override string DataPath => "Data/Notifications";
    protected override string RemoteConfigPath => "notifications";
}
