using System.Globalization;

namespace Varnolo.Save;

/// <summary>Converts the times in saves, which are in UTC and whole seconds. The minimum time means that the time is unknown.</summary>
public static class SaveDateTimeUtils
{
    public const string DateTimeFormat = "yyyy-MM-ddTHH:mm:ss";

    public static string ToText(DateTime time) => time.ToString(DateTimeFormat, CultureInfo.InvariantCulture);

    public static DateTime ToWholeSeconds(DateTime time) => time.AddTicks(-(time.Ticks % TimeSpan.TicksPerSecond));

    public static DateTime ParseStringAsDateTime(string? time) =>
        DateTime.TryParse(time, CultureInfo.InvariantCulture, DateTimeStyles.AssumeUniversal | DateTimeStyles.AdjustToUniversal, out var parsed)
            ? parsed
            : DateTime.MinValue;
}
