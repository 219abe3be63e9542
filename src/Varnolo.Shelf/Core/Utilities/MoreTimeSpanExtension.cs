namespace Varnolo.Core.Utilities;

/// <summary>Extension methods that the game doesn't use. <see cref="TimeSpanExtension"/> has the others.</summary>
internal static class MoreTimeSpanExtension
{
    /// <summary>Returns whole minutes, rounded up once a full second of the next minute has passed.</summary>
    public static string ShowTotalMinutes(this TimeSpan time)
    {
        var minutes = (int)Math.Floor(time.TotalMinutes);
        if (time.Seconds >= 1) minutes++;
        return $"{minutes} {(minutes > 1 ? "mins" : "min")}";
    }
}
