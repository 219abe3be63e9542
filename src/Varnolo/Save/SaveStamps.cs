using Varnolo.Core.Services;
using Varnolo.Online;

namespace Varnolo.Save;

/// <summary>
/// Uniquely identifies a save by its time and origin. Saves store stamps as text, such as "2026-03-14T15:09:26 5f1c…". The static methods compare these texts.
/// </summary>
/// <param name="Origin">
/// The ID of the run of the game that made the save, such as "5f1c…". If the cloud only accepted some records of the save, the name of the last one follows:
/// "5f1c…#WalletData". Null if an earlier version of the game made the save.
/// </param>
public readonly record struct SaveStamp(DateTime Time, string? Origin)
{
    private const char RecordSeparator = '#';

    public override string ToString() => $"{SaveDateTimeUtils.ToText(Time)} {Origin}".TrimEnd();

    /// <summary>Returns the stamp of a partial save: one that only contains the records up to the given one.</summary>
    public SaveStamp UpTo(string record) => this with { Origin = $"{Origin}{RecordSeparator}{record}" };

    /// <summary>For a partial save, returns the whole save that it belongs to. Any other save is returned unchanged.</summary>
    public static string FindWholeSave(string save) => save.Split(RecordSeparator)[0];

    public static string? FindOrigin(string save) => save.Split(' ') is [_, var origin] ? origin : null;

    /// <summary>Returns text that is the same for all saves of one run of the game. A save of unknown origin counts as a separate run.</summary>
    public static string FindRun(string save) => FindOrigin(FindWholeSave(save)) ?? save;

    /// <summary>
    /// Whether the first save includes the other: they are the same, or the other is a part of it or an earlier save of the same run.
    /// </summary>
    public static bool Includes(string save, string other)
    {
        if (save == other || save == FindWholeSave(other)) return true;
        return FindRun(save) == FindRun(other) && IsLater(save, other);
    }

    /// <summary>Whether the first save is later than the other.</summary>
    public static bool IsLater(string save, string other) => string.CompareOrdinal(FindTime(save), FindTime(other)) > 0;

    private static string FindTime(string save) => save.Split(' ')[0];
}

/// <summary>
/// Assigns a stamp to every save, and tracks which earlier saves the current state includes. Times are whole seconds that
/// increase with every save, even if the clock is wrong, so that the newer of two local files can be identified.
/// </summary>
public sealed partial class SaveStamps() : BaseService(autoInitialize: false)
{
    private static readonly DateTime MaxPlausibleTime = new(9000, 1, 1, 0, 0, 0, DateTimeKind.Utc);

    [Injected] private partial TimeService TimeService { get; }

    private readonly string _run = $"{Guid.NewGuid():N}";

    /// <summary>The time of the latest save, which may still be running.</summary>
    public DateTime Latest { get; private set; }

    /// <summary>The saves that the current state includes. A new state starts with an empty stamp, which means that it includes no earlier saves.</summary>
    public SaveHistory History { get; set; } = new($"{default(SaveStamp)}");

    /// <summary>Ensures that the next save gets a later time than the given one. Ignores implausible times.</summary>
    public void EnsureLaterThan(DateTime time)
    {
        if (time > Latest && time < MaxPlausibleTime) Latest = time;
    }

    public SaveStamp Next()
    {
        var now = TimeService.GetOffsetUtcDateTime();
        var earliest = Latest.AddSeconds(1);
        Latest = now > earliest ? now : earliest;
        Latest = Latest.AddTicks(-(Latest.Ticks % TimeSpan.TicksPerSecond));
        return new(Latest, _run);
    }

    protected override Task OnInitialize() => Task.CompletedTask;
}
