using Varnolo.Core.Services;
using Varnolo.Online;

namespace Varnolo.Save;

/// <summary>When a state was saved, and what else tells it from all others in the cloud.</summary>
/// <param name="Id">Null for a state that stays here, or that an earlier version of the game has saved.</param>
public readonly record struct SaveStamp(DateTime Time, string? Id)
{
    private const char Part = '#';

    public override string ToString() => $"{SaveDateTimeUtils.ToText(Time)} {Id}".TrimEnd();

    /// <summary>The whole save as a text, also for a part of it.</summary>
    public string Whole => FindWhole($"{this}");

    /// <summary>For a save that comes record by record, and this is the last one so far.</summary>
    public SaveStamp Until(string record) => this with { Id = $"{Id}{Part}{record}" };

    public static string FindWhole(string stamp) => stamp.Split(Part)[0];
}

/// <summary>
/// Gives every save its stamp, and knows from which of the cloud's states it goes on. The times are whole seconds that rise
/// from save to save, whatever the clock says, so that of two files here the newer one is known.
/// </summary>
public sealed partial class SaveStamps() : BaseService(autoInitialize: false)
{
    private static readonly DateTime Unbelievable = new(9000, 1, 1, 0, 0, 0, DateTimeKind.Utc);

    [Injected] private partial TimeService TimeService { get; }

    /// <summary>The time of the save that is being taken or was taken last.</summary>
    public DateTime Latest { get; private set; }

    /// <inheritdoc cref="SavedState.Held"/>
    public IReadOnlyList<string> Held { get; set; } = [];

    /// <summary>Whether these states are among those that are held. Who has a whole save has every part of it.</summary>
    public static bool Contains(IReadOnlyList<string> held, IReadOnlyList<string> states) =>
        states.All(state => held.Contains(state) || held.Contains(SaveStamp.FindWhole(state)));

    public void Saw(DateTime time)
    {
        if (time > Latest && time < Unbelievable) Latest = time;
    }

    public SaveStamp Next(bool isForCloud)
    {
        var (now, next) = (TimeService.GetOffsetUtcDateTime(), Latest.AddSeconds(1));
        Latest = now > next ? now : next;
        Latest = Latest.AddTicks(-(Latest.Ticks % TimeSpan.TicksPerSecond));
        return new(Latest, isForCloud ? $"{Guid.NewGuid():N}" : null);
    }

    protected override Task OnInitialize() => Task.CompletedTask;
}
