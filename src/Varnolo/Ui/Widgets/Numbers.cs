using Stagix;

namespace Varnolo.Ui.Widgets;

/// <summary>Numbers as players read them.</summary>
public static class Numbers
{
    private const int Million = 1_000_000;

    /// <summary>Whole up to seven digits, then in millions: 1,250 and 12.5M.</summary>
    public static string Write(long number) => Math.Abs(number) < 10 * Million
        ? number.ToString("N0", PlayerCulture.Current)
        : $"{(number / (Million / 10) / 10m).ToString("#,0.#", PlayerCulture.Current)}M";

    /// <summary>The two largest units: 02:45, 5:02:45, 2d 04h.</summary>
    public static string Write(TimeSpan time)
    {
        // A countdown shows 1 until its last second is over.
        var seconds = Math.Max(0, (long)Math.Ceiling(time.TotalSeconds));
        var (days, hours, minutes) = (seconds / 86400, seconds / 3600 % 24, seconds / 60 % 60);
        return days > 0 ? $"{days}d {hours:00}h"
            : hours > 0 ? $"{hours}:{minutes:00}:{seconds % 60:00}"
            : $"{minutes:00}:{seconds % 60:00}";
    }
}
