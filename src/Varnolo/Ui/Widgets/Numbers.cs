namespace Varnolo.Ui.Widgets;

/// <summary>Formats numbers for players.</summary>
public static class Numbers
{
    private const int Million = 1_000_000;

    /// <summary>Formats a number in full up to seven digits, and in millions above that, for example "1,250" and "12.5M".</summary>
    public static CombinedText Write(long number) =>
        Math.Abs(number) < 10 * Million ? CombinedText.Number(number) : Phrases.NumberMillions(RoundToTenthOfMillion(number));

    /// <summary>Formats a quantity, for example "×3".</summary>
    public static CombinedText Times(decimal number) => Phrases.NumberTimes(number);

    /// <summary>Formats a duration in whole hours if possible, otherwise in minutes, for example "2 H" or "90 MIN".</summary>
    public static CombinedText WriteLength(TimeSpan time)
    {
        var isWholeHours = time.TotalMinutes >= 60 && time.Minutes == 0;
        return isWholeHours ? Phrases.TimeHours((int)Math.Round(time.TotalHours)) : Phrases.TimeMinutes((int)Math.Round(time.TotalMinutes));
    }

    /// <summary>Formats a time in digits, or in days and hours, for example "02:45", "5:02:45" or "2d 04h".</summary>
    public static CombinedText Write(TimeSpan time)
    {
        var seconds = CountSeconds(time);
        var days = seconds / 86400;
        var hours = seconds / 3600 % 24;
        var minutes = seconds / 60 % 60;
        if (days > 0) return Phrases.TimeDaysHours(days, CombinedText.Untranslated($"{hours:00}"));
        if (hours > 0) return CombinedText.Untranslated($"{hours}:{minutes:00}:{seconds % 60:00}");
        return CombinedText.Untranslated($"{minutes:00}:{seconds % 60:00}");
    }

    /// <summary>Formats a time for small spaces in days, hours, or minutes and seconds, for example "3 days", "47 h" or "02:45".</summary>
    public static CombinedText WriteShort(TimeSpan time)
    {
        var hours = CountSeconds(time) / 3600;
        if (hours >= 48) return Phrases.TimeDays(hours / 24);
        if (hours > 0) return Phrases.TimeShortHours(hours);
        return Write(time);
    }

    /// <summary>Returns the number in millions with one decimal place, rounded towards zero.</summary>
    private static decimal RoundToTenthOfMillion(long number) => number / (Million / 10) / 10m;

    /// <summary>Returns the time in whole seconds, rounded up so that a countdown shows 1 until its last second is over.</summary>
    private static long CountSeconds(TimeSpan time) => Math.Max(0, (long)Math.Ceiling(time.TotalSeconds));
}
