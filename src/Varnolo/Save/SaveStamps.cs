using Varnolo.Core.Services;
using Varnolo.Online;

namespace Varnolo.Save;

/// <summary>
/// Uniquely identifies a save by its time and the run of the game that made it. Saves store stamps as text, such as "2026-03-14T15:09:26 5f1c…". If the cloud
/// only accepted some records of a save, the name of the last one follows: "2026-03-14T15:09:26 5f1c…#WalletData". The static methods compare these texts.
/// </summary>
/// <param name="Run">The ID of the run. Null if an earlier version of the game made the save without recording it.</param>
public readonly record struct SaveStamp(DateTime Time, string? Run)
{
    private const char PartSeparator = '#';

    public override string ToString() => $"{SaveDateTimeUtils.ToText(Time)} {Run}".TrimEnd();

    /// <summary>The stamp as text. For a partial save, this is the text of the whole save that it belongs to.</summary>
    public string Whole => FindWhole($"{this}");

    /// <summary>Returns the stamp of a partial save that was written record by record, up to and including the given record.</summary>
    public SaveStamp Until(string record) => this with { Run = $"{Run}{PartSeparator}{record}" };

    /// <summary>
    /// Returns the text that identifies the run of the game that made the save. A save without a run ID counts as a separate run.
    /// </summary>
    public static string FindRun(string save) => FindWhole(save).Split(' ') is [_, var run] ? run : save;

    /// <summary>
    /// Whether the first save includes the other: they are the same, or the other is a part of it or an earlier save of the same run.
    /// </summary>
    public static bool Includes(string save, string other)
    {
        if (save == other || save == FindWhole(other)) return true;
        return FindRun(save) == FindRun(other) && IsLater(save, other);
    }

    /// <summary>Whether the first save is later than the other.</summary>
    public static bool IsLater(string save, string other) => string.CompareOrdinal(FindTime(save), FindTime(other)) > 0;

    private static string FindWhole(string save) => save.Split(PartSeparator)[0];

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
