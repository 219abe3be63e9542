using System.Globalization;

namespace Varnolo.Debug.Essentials;

internal static class DateTimeHelper
{
    /// <summary>Describes how long ago something happened, such as "3 hours ago". Uses the largest unit that is shorter than the time span.</summary>
    public static string GetRelativeString(TimeSpan span)
    {
        var (amount, unit) = span switch
        {
            { TotalDays: > 1 } => (span.TotalDays, "days"),
            { TotalHours: > 1 } => (span.TotalHours, "hours"),
            { TotalMinutes: > 1 } => (span.TotalMinutes, "minutes"),
            _ => (span.TotalSeconds, "seconds"),
        };
        return string.Create(CultureInfo.InvariantCulture, $"{(int)amount} {unit} ago");
    }
}
