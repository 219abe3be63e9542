using Varnolo.Core.Services;
using Varnolo.Online;

namespace Varnolo.Save;

/// <summary>When a state was saved, and in which run of the game, so that no two are the same.</summary>
/// <param name="Id">The run's. Null where an earlier version of the game has not noted it.</param>
public readonly record struct SaveStamp(DateTime Time, string? Id)
{
    private const char Part = '#';

    public override string ToString() => $"{SaveDateTimeUtils.ToText(Time)} {Id}".TrimEnd();

    /// <summary>The whole save as a text, also for a part of it.</summary>
    public string Whole => FindWhole($"{this}");

    /// <summary>For a save that comes record by record, and this is the last one so far.</summary>
    public SaveStamp Until(string record) => this with { Id = $"{Id}{Part}{record}" };

    /// <summary>What the texts of all saves of a run have in common. One without a run is like no other.</summary>
    public static string FindRun(string save) => FindWhole(save).Split(' ') is [_, var run] ? run : save;

    /// <summary>Whether all of the other save is part of this one: it is the same, a part of it, or an earlier one of the same run.</summary>
    public static bool Includes(string save, string other) =>
        save == other || save == FindWhole(other) || FindRun(save) == FindRun(other) && IsLater(save, other);

    /// <summary>Their texts begin with the times.</summary>
    public static bool IsLater(string save, string other) => string.CompareOrdinal(save.Split(' ')[0], other.Split(' ')[0]) > 0;

    private static string FindWhole(string save) => save.Split(Part)[0];
}

/// <summary>
/// Gives every save its stamp, and knows which earlier ones are part of it. The times are whole seconds that rise
/// from save to save, whatever the clock says, so that of two files here the newer one is known.
/// </summary>
public sealed partial class SaveStamps() : BaseService(autoInitialize: false)
{
    /// <summary>Of so many runs of the game it is remembered that their saves are part of a state.</summary>
    private const int MostRuns = 50;

    private static readonly DateTime Unbelievable = new(9000, 1, 1, 0, 0, 0, DateTimeKind.Utc);

    [Injected] private partial TimeService TimeService { get; }

    private readonly string _run = $"{Guid.NewGuid():N}";

    /// <summary>The time of the save that is being taken or was taken last.</summary>
    public DateTime Latest { get; private set; }

    /// <inheritdoc cref="SavedState.Held"/>
    /// <remarks>Who begins with nothing knows that nothing was before.</remarks>
    public IReadOnlyList<string> Held { get; set; } = [$"{default(SaveStamp)}"];

    /// <param name="save">Null for none.</param>
    public static bool Contains(IReadOnlyList<string> held, string? save) => save == null || held.Any(other => SaveStamp.Includes(other, save));

    /// <summary>Whether a state has certainly gone on without the save. Of what was before all that it holds, nothing is known.</summary>
    public static bool Lacks(IReadOnlyList<string> held, string save) => !Contains(held, save) && held.Any(other => !SaveStamp.IsLater(other, save));

    /// <summary>What is held when more has come to it: the last save of each run. What came last is remembered longest.</summary>
    public static IReadOnlyList<string> Join(IReadOnlyList<string> held, params IReadOnlyList<string> more) =>
    [
        .. held.Concat(more).Reverse().GroupBy(SaveStamp.FindRun).Take(MostRuns)
            .Select(static run => run.Aggregate(static (last, other) => SaveStamp.Includes(other, last) ? other : last)).Reverse(),
    ];

    public void Saw(DateTime time)
    {
        if (time > Latest && time < Unbelievable) Latest = time;
    }

    public SaveStamp Next()
    {
        var (now, next) = (TimeService.GetOffsetUtcDateTime(), Latest.AddSeconds(1));
        Latest = now > next ? now : next;
        Latest = Latest.AddTicks(-(Latest.Ticks % TimeSpan.TicksPerSecond));
        return new(Latest, _run);
    }

    protected override Task OnInitialize() => Task.CompletedTask;
}
