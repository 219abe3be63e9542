using System.Globalization;

namespace Varnolo.Save;

/// <summary>Times as texts in saved records: UTC, in whole seconds. The smallest time means that none is known.</summary>
public static class SaveDateTimeUtils
{
    public const string DateTimeFormat = "yyyy-MM-ddTHH:mm:ss";

    public static string ToText(DateTime time) => time.ToString(DateTimeFormat, CultureInfo.InvariantCulture);

    public static DateTime ParseStringAsDateTime(string? time) =>
        DateTime.TryParse(time, CultureInfo.InvariantCulture, DateTimeStyles.AssumeUniversal | DateTimeStyles.AdjustToUniversal, out var parsed)
            ? parsed
            : DateTime.MinValue;
}
