/*
 * Answers from the enum's own values, in ascending unsigned order, so the service it is called on
 * isn't consulted.
 */
using Varnolo.Settings;

namespace Varnolo.LiveOps.Notifications;

internal static class NotificationServiceExtensions
{
    extension(INotificationService notifications)
    {
        /// <summary>Returns all types of notifications.</summary>
        public IReadOnlyList<NotificationType> GetNotifications() => Enum.GetValues<NotificationType>();
    }
}
